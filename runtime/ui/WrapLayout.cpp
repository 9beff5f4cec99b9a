/*
 * Breaks children into lines, shares out the width left over and may enlarge them all by one
 * scale. Widths come first; Measure for the vertical axis then picks the scale, because heights
 * depend on the lines, and arranges the widths again if it has changed. Sizes and spacing are in
 * the children's units, so Room divides by scale and positions multiply by it.
 */
#include "runtime/ui/WrapLayout.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "runtime/scene/Fields.h"

namespace rt {

void WrapLayout::Describe(Fields<WrapLayout>& saved) {
    saved.Inherit<LayoutGroup>();
    saved("spacing", &WrapLayout::spacing);
    saved("most", &WrapLayout::most);
    saved("isEven", &WrapLayout::isEven);
    saved("largest", &WrapLayout::largest);
}

static float WishOf(const UiBox* item, int axis) {
    return Layout::WishOf(item->Owner(), axis).preferred;
}

// Starting at minus one gap leaves gaps only between items: 40 and 60 with spacing 10 give 110.
float WrapLayout::WidthOf(const Line& line) const {
    return std::accumulate(line.begin(), line.end(), -spacing.x,
                           [&](float sum, const UiBox* item) { return sum + spacing.x + WishOf(item, 0); });
}

static float HeightOfLine(const std::vector<UiBox*>& line) {
    float highest = 0;
    for (const UiBox* item : line) highest = std::max(highest, WishOf(item, 1));
    return highest;
}

float WrapLayout::HeightOf(const std::vector<Line>& lines) const {
    return std::accumulate(lines.begin(), lines.end(), lines.empty() ? 0 : -spacing.y,
                           [&](float sum, const Line& line) { return sum + spacing.y + HeightOfLine(line); });
}

std::vector<WrapLayout::Line> WrapLayout::LinesWithin(float room) const {
    std::vector<Line> lines;
    for (UiBox* item : Items()) {
        // Every line gets an item at once, so most = 0 never matches a line's size and sets no
        // limit. An item wider than the room gets a line of its own.
        const bool isFull = lines.empty() || std::ssize(lines.back()) == most ||
                            WidthOf(lines.back()) + spacing.x + WishOf(item, 0) > room;
        (isFull ? lines.emplace_back() : lines.back()).push_back(item);
    }
    return lines;
}

/// In less room as many lines are more even.
std::vector<WrapLayout::Line> WrapLayout::Lines(float room) const {
    std::vector<Line> lines = LinesWithin(room);
    // Five items of 100 in a room of 450, without spacing, first break into 4 and 1. Narrowed by
    // 3% at a time, the room drops below 400 and gives 3 and 2; below 300 a third line would be
    // needed, so 3 and 2 stay.
    while (isEven && room > 1 && lines.size() < Items().size()) {
        std::vector<Line> narrower = LinesWithin(room *= 0.97f);
        if (narrower.size() > lines.size()) break;
        lines = std::move(narrower);
    }
    return lines;
}

/// Of the box, in the children's units.
float WrapLayout::Room() const {
    return (UiBox::Of(Owner()).Size().x - Padding(0)) / scale;
}

void WrapLayout::ChooseScale() {
    const UiBox* window = UiBox::Of(Owner()).ParentBox();
    // The member itself counts down, because Room depends on it. The first scale that fits stays;
    // if none above 1 does, 1 is taken without a test.
    for (scale = largest; scale > 1; scale -= 0.05f) {
        const auto lines = Lines(Room());
        const bool isTooWide =
            std::ranges::any_of(lines, [&](const Line& line) { return WidthOf(line) > Room(); });
        if (!isTooWide && window && HeightOf(lines) * scale + Padding(1) <= window->Size().y) return;
    }
    scale = 1;
}

/// Heights are known only now: with another scale the widths change once more.
void WrapLayout::Measure(int axis) {
    if (!axis) return;
    const float before = std::exchange(scale, 1);
    ChooseScale();
    if (scale != before) Arrange(0);
    const float height = HeightOf(Lines(Room())) * scale + Padding(1);
    measured[1] = {height, height, 0};
}

void WrapLayout::Arrange(int axis) {
    const float room = Room();
    const auto lines = Lines(room);
    float top = StartOf(1, HeightOf(lines) * scale), more = 0;
    for (const Line& line : lines) {
        // Unless isEven, only the first line sets the extra width: three items of 80 in a room of
        // 300 without spacing get 20 each, and a lone item below them gets 20 as well. Too wide a
        // line gets nothing and isn't shrunk.
        if (isEven || &line == &lines.front())
            more = std::max(room - WidthOf(line), 0.f) / static_cast<float>(line.size());
        const float height = HeightOfLine(line);
        float left = padding.x;
        for (UiBox* item : line) {
            const float width = WishOf(item, 0) + more;
            axis ? PutScaled(*item, 1, top, height) : PutScaled(*item, 0, left, width);
            left += (width + spacing.x) * scale;
        }
        top += (height + spacing.y) * scale;
    }
}

/// The pivot of what is larger lies farther from its beginning.
void WrapLayout::PutScaled(UiBox& item, int axis, float start, float size) const {
    Put(item, axis, start, size);
    if (item.Place().LocalScale().x != scale) item.Place().SetLocalScale({scale, scale, 1});
    // Scaling grows an item around its pivot. At size 100, scale 1.2 and pivot 0.5 each edge moves
    // out by 10, so the item is shifted 10 away from the edge it was placed by: right from the
    // left edge, down from the top.
    const bool isFromEnd = axis || item.AnchorMin().x == 1;
    const float pivot = axis ? item.Pivot().y : item.Pivot().x,
                more = size * (scale - 1) * (isFromEnd ? pivot - 1 : pivot);
    if (more != 0) item.SetAnchoredPosition(item.AnchoredPosition() + (axis ? Vec2{0, more} : Vec2{more, 0}));
}

}   // namespace rt
