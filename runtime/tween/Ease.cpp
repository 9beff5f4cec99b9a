/*
 * Turns a time or a share into a value: by an ease formula, by a curve of keys, or by a way
 * through points. Eases other than the linear one are worked out from the slow start of their
 * family. Curve and Path both search a sorted list for the two neighbours of the wanted place and
 * mix these. A path measures its samples when it is built, so that equal shares are equal
 * distances.
 */
#include "runtime/tween/Ease.h"

#include <algorithm>
#include <cmath>

namespace rt {

namespace {

/// The slow start of each family; ends and middles are mirrored from it.
float Begin(Ease family, float t, float overshoot) {
    switch (family) {
        case Ease::InQuad:
            return t * t;
        case Ease::InCubic:
            return t * t * t;
        case Ease::InExpo:
            // The power gives about 0.001 at 0, so the start is set to a true 0.
            return t == 0 ? 0 : std::pow(2.0f, 10 * (t - 1));
        case Ease::InCirc:
            return 1 - std::sqrt(std::max(1 - t * t, 0.0f));
        case Ease::InBack:
            // Below 0 until t reaches overshoot / (overshoot + 1), about 0.63 with the default,
            // and 1 at the end.
            return t * t * ((overshoot + 1) * t - overshoot);
        default:
            return t;
    }
}

Vec3 CatmullRom(Vec3 before, Vec3 from, Vec3 to, Vec3 after, float t) {
    const Vec3 slope = to - before;
    const Vec3 bend = before * 2 - from * 5 + to * 4 - after;
    const Vec3 twist = (from - to) * 3 + after - before;
    return from + (slope * t + bend * (t * t) + twist * (t * t * t)) / 2;
}

}   // namespace

float Eased(Ease ease, float time, float overshoot) {
    if (ease == Ease::Linear) return time;
    // The enumeration holds families of three: in, out, in-out
    const int place = static_cast<int>(ease) - static_cast<int>(Ease::InQuad);
    // OutCubic is at place 4: 4 / 3 * 3 = 3 leads to InCubic, and 4 % 3 = 1 picks the mirrored
    // end.
    const Ease family = static_cast<Ease>(static_cast<int>(Ease::InQuad) + place / 3 * 3);
    switch (place % 3) {
        case 0:
            return Begin(family, time, overshoot);
        case 1:
            return 1 - Begin(family, 1 - time, overshoot);
        default:
            overshoot *= 1.525f;   // the same height of the swing in half the time
            return time < 0.5f ? Begin(family, 2 * time, overshoot) / 2
                               : 1 - Begin(family, 2 - 2 * time, overshoot) / 2;
    }
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    // The first key later than `time`. The key before it is not later, so the division below is
    // never by zero; of several keys at the same time the last one counts.
    const auto after = std::upper_bound(keys.begin(), keys.end(), time,
                                        [](float t, const Key& key) { return t < key.time; });
    if (after == keys.begin()) return keys.front().value;
    if (after == keys.end()) return keys.back().value;
    const Key& before = *(after - 1);
    const float share = (time - before.time) / (after->time - before.time);
    return Lerp(before.value, after->value, isSmooth ? share * share * (3 - 2 * share) : share);
}

Path::Path(std::span<const Vec3> points) {
    constexpr int samplesOfPart = 10;
    if (points.empty()) return;
    samples.push_back({points[0], 0});
    // The first and the last point stand in for the neighbours that the ends lack.
    const auto point = [&](ptrdiff_t place) {
        return points[static_cast<size_t>(std::clamp<ptrdiff_t>(place, 0, std::ssize(points) - 1))];
    };
    for (ptrdiff_t part = 0; part + 1 < std::ssize(points); ++part)
        for (int step = 1; step <= samplesOfPart; ++step) {
            const Vec3 place = CatmullRom(point(part - 1), point(part), point(part + 1), point(part + 2),
                                          float(step) / samplesOfPart);
            samples.push_back({place, samples.back().distance + rt::Length(place - samples.back().place)});
        }
}

Vec3 Path::At(float share) const {
    if (samples.empty()) return {};
    const float distance = share * Length();
    // The sample before is nearer than `distance` and the one after is not, so the division is
    // never by zero, even where points repeat.
    const auto after =
        std::lower_bound(samples.begin(), samples.end(), distance,
                         [](const Sample& sample, float wanted) { return sample.distance < wanted; });
    if (after == samples.begin()) return samples.front().place;
    if (after == samples.end()) return samples.back().place;
    const Sample& before = *(after - 1);
    return Lerp(before.place, after->place,
                (distance - before.distance) / (after->distance - before.distance));
}

}   // namespace rt
