/*
 * Watches the brightness of small squares over time and tells when too many of them flicker at
 * once. See cuts each frame into spots, and each spot keeps its own history of turns from bright
 * to dark and back; the share that flickers is compared with the limit. The worst share is kept
 * for each sight until Print lists them.
 */
#include "tools/robot/Flashes.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "runtime/draw/Image.h"

namespace robot {

namespace {

constexpr int spotSide = 16;   // pixels: finer things that pass by are no flashes
constexpr float leastFlash = 0.1f, brightest = 0.8f;
constexpr double mostFlickering = 0.25;   // of the picture

/// Of the light that a screen gives for such a byte.
const std::array<float, 256> lightOf = [] {
    std::array<float, 256> light{};
    for (int byte = 0; byte < 256; ++byte) light[byte] = std::pow(float(byte) / 255, 2.2f);
    return light;
}();

float BrightnessOf(const rt::Image& picture, int left, int bottom) {
    float sum = 0;
    for (int y = bottom; y < bottom + spotSide; ++y)
        for (int x = left; x < left + spotSide; ++x) {
            const uint8_t* pixel = picture.At(x, y);
            sum += 0.2126f * lightOf[pixel[0]] + 0.7152f * lightOf[pixel[1]] + 0.0722f * lightOf[pixel[2]];
        }
    return sum / (spotSide * spotSide);
}

}   // namespace

void Flashes::Spot::Show(float light, double seconds) {
    // While the light goes on in its direction, the turn follows it. A step back counts only from
    // 0.1 on: rising with a turn of 0.5, a light of 0.45 is ignored, but 0.38 becomes the new turn
    // and reverses the direction.
    if (rises ? light >= turn : light <= turn) {
        turn = light;
    } else if (std::abs(light - turn) >= leastFlash && std::min(light, turn) < brightest) {
        turn = light;
        rises = !rises;
        changes[next] = seconds;
        // Now next points at the oldest of the seven changes, the one that Flickers compares with
        // the present time.
        next = (next + 1) % changes.size();
    }
}

bool Flashes::See(const rt::Image& picture, double seconds, const std::string& sight) {
    // Whole squares only: a strip narrower than 16 pixels at the right or top is not looked at.
    const int columns = picture.width / spotSide, rows = picture.height / spotSide;
    spots.resize(size_t(columns) * rows);
    int flickering = 0;
    for (size_t place = 0; place < spots.size(); ++place) {
        Spot& spot = spots[place];
        spot.Show(BrightnessOf(picture, int(place) % columns * spotSide, int(place) / columns * spotSide),
                  seconds);
        flickering += spot.Flickers(seconds);
    }
    const double share = double(flickering) / double(spots.size());
    Worst& worst = sights[sight];
    // Strictly greater, so the time kept is the first at which the worst share was reached.
    if (share > worst.share) worst = {share, seconds};
    return share <= mostFlickering;
}

void Flashes::Print() const {
    std::vector<std::pair<std::string, Worst>> order(sights.begin(), sights.end());
    std::ranges::sort(order, std::greater(), [](const auto& one) { return one.second.share; });
    for (const auto& [sight, worst] : order)
        if (worst.share >= 0.01)
            std::printf("robot: more than three flashes a second on %2.0f %% of the picture at %.1f s: %s\n",
                        100 * worst.share, worst.seconds, sight.c_str());
}

}   // namespace robot
