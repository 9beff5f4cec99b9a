/*
 * Merges many rectangles into eight at most: a new one joins the patch that grows least by it, or
 * starts another.
 */
#include "runtime/draw/Patches.h"

#include <algorithm>

namespace rt {

static constexpr size_t mostPatches = 8;
static constexpr float worthOne = 8192;   // pixels that are not covered for nothing

static float AreaOf(const Rect& rect) {
    return rect.width * rect.height;
}

static Rect Joined(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Top(), b.Top()) - y};
}

void Patches::Add(const Rect& part) {
    const auto growth = [&](const Rect& patch) { return AreaOf(Joined(patch, part)) - AreaOf(patch); };
    const auto nearest = std::ranges::min_element(patches, {}, growth);
    // The first part finds no patch and begins one. Two squares of 32 with a gap of 32 join: 96 *
    // 32 - 32 * 32 = 2048, below 8192.
    const bool isFar = nearest == patches.end() || growth(*nearest) > worthOne;
    if (isFar && patches.size() < mostPatches)
        patches.push_back(part);
    else
        *nearest = Joined(*nearest, part);
}

}   // namespace rt
