/*
 * Compares each picture of a sight with the one before and keeps the share of it that changed,
 * until 36 shares are gathered. See then asks HasLeapt once whether a single share stands out, and
 * adds the answer to the sight's count, which Print tells. `before` and `after` hold the two
 * pictures around the largest change so far, so they are ready when See returns true. Another
 * sight starts the gathering anew.
 */
#include "tools/robot/Leaps.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <utility>

namespace robot {

namespace {

constexpr size_t picturesWatched = 36;   // then the player has taken it in, and acts
constexpr double leastLeap = 0.002;      // of the picture: a portrait in a row

/// Of every fourth pixel.
double ShareThatDiffers(const rt::Image& one, const rt::Image& other) {
    if (one.width != other.width || one.height != other.height) return 1;
    constexpr int apart = 24;   // of 255
    int differing = 0;
    for (int y = 0; y < one.height; y += 2)
        for (int x = 0; x < one.width; x += 2) {
            const uint8_t *a = one.At(x, y), *b = other.At(x, y);
            differing += std::abs(a[0] - b[0]) > apart || std::abs(a[1] - b[1]) > apart ||
                         std::abs(a[2] - b[2]) > apart;
        }
    // One pixel in four is compared, hence the factor: of 100 x 100 pixels 2500 are looked at, and
    // 25 that differ give 0.01.
    return 4.0 * differing / (double(one.width) * one.height);
}

}   // namespace

bool Leaps::See(const rt::Image* picture, const std::string& now) {
    if (std::exchange(sight, now) != now) shown = {}, changes.clear();
    if ((shown.width == 0 && !picture) || changes.size() == picturesWatched) return false;
    if (shown.width == 0) {
        shown = *picture;
        leaps.try_emplace(sight);
        return false;
    }
    // A frame that kept its picture counts as no change, so a still sight also comes to its 36
    // shares.
    const double change = picture ? ShareThatDiffers(shown, *picture) : 0;
    if (std::ranges::all_of(changes, [change](double other) { return other < change; }))
        before = shown, after = picture ? *picture : shown;
    if (picture) shown = *picture;
    changes.push_back(change);
    const bool hasLeapt = changes.size() == picturesWatched && HasLeapt();
    leaps[sight] += hasLeapt;
    return hasLeapt;
}

bool Leaps::HasLeapt() const {
    const auto largest = std::ranges::max_element(changes);
    std::vector<double> order = changes;
    std::ranges::sort(order, std::greater());
    const double before = largest == changes.begin() ? 0 : largest[-1];
    const double after = largest + 1 == changes.end() ? 0 : largest[1];
    // A largest share of 0.03 needs both neighbours below 0.006, and the third largest anywhere
    // below 0.01.
    return *largest >= leastLeap && std::max(before, after) < *largest / 5 && order[2] < *largest / 3;
}

void Leaps::Print() const {
    size_t leaping = 0;
    for (const auto& [name, times] : leaps) {
        if (times == 0) continue;
        ++leaping;
        std::printf("robot: leaps into place after it was seen: %s (%d)\n", name.c_str(), times);
    }
    std::printf("robot: %zu of %zu windows and screens leap into place after they were seen\n", leaping,
                leaps.size());
}

}   // namespace robot
