/*
 * Draws a lookup picture that gives for a colour what it prints as, lit and shaded. `InkSamples`
 * pairs the known inks with the colours they may be seen as, and `Printed` measures a colour
 * against that list. `DrawInkTable` asks `Printed` for a grid of colours, then stamps the samples
 * over the result. `Picture` hands out the texture made from it.
 */
#include "game/avatar/poster/InkTable.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "runtime/core/Statics.h"

namespace {

constexpr int InkCells = 32;
constexpr float InkReach = 0.06f;

struct InkSample {
    rt::Vec3 seen;
    Ink ink;
    // A factor for each channel that turns the lit colour into the shaded one; `Printed` blends
    // these for colours that are near no ink.
    rt::Vec3 darkening{ink.shade.r / ink.color.r, ink.shade.g / ink.color.g, ink.shade.b / ink.color.b};
};

rt::Vec3 AsVector(rt::Color color) {
    return {color.r, color.g, color.b};
}

/// What the default limit of kit colours, 235, makes of it.
rt::Vec3 UnderKitLimit(rt::Vec3 color) {
    constexpr float limit = 235.f / 255, grey = 127.f / 255;
    const float most = std::max({color.x, color.y, color.z});
    if (most < 1 - limit) return {1 - limit, 1 - limit, 1 - limit};
    // The brightest channel lands exactly on the limit. White goes (1 - 0.922) / (1 - 0.498) =
    // 0.156 of the way to grey, which leaves 0.922 in each channel.
    return most > limit ? rt::Lerp(color, rt::Vec3{grey, grey, grey}, (most - limit) / (most - grey)) : color;
}

const std::vector<InkSample>& InkSamples() {
    static const std::vector<InkSample> samples = [] {
        using namespace inks;
        std::vector<InkSample> list;
        const auto add = [&list](rt::Color seen, const Ink& ink) {
            list.push_back({AsVector(seen), ink});
            list.push_back({UnderKitLimit(AsVector(seen)), ink});
        };
        for (const Ink& ink : {Chalk,    Night,    Paper,      Sun,       Pitch,     Flare,    Claret,
                               Sky,      Orange,   Straw,      Rose,      Violet,    Royal,    Teal,
                               Mint,     Bottle,   Stone,      Plum,      Lime,      Skins[0], Skins[1],
                               Skins[2], Skins[3], GoldenSkin, BrownHair, BlackHair, RedHair,  BlondHair})
            add(ink.color, ink);
        list.push_back({AsVector(Night.shade), {0x0F0F28, 0x0F0F28}});   // inside sleeves, brows
        add({1, 1, 1}, Chalk);
        add({0, 0, 0}, Night);
        return list;
    }();
    return samples;
}

int InkCellOf(float channel) {
    // Rounds to the nearest cell for channels from 0 to 1: 0.5 gives 15.5 + 0.5, so cell 16.
    return static_cast<int>(channel * (InkCells - 1) + 0.5f);
}

rt::Image DrawInkTable() {
    rt::Image image(InkCells * InkCells, 2 * InkCells);
    const auto set = [&image](int red, int green, int blue, const Ink& ink) {
        image.SetPixel(blue * InkCells + red, green, ink.color);
        image.SetPixel(blue * InkCells + red, green + InkCells, ink.shade);
    };
    const auto channel = [](int cell) { return static_cast<float>(cell) / (InkCells - 1); };
    for (int blue = 0; blue < InkCells; ++blue)
        for (int green = 0; green < InkCells; ++green)
            for (int red = 0; red < InkCells; ++red)
                set(red, green, blue, InkTable::Printed({channel(red), channel(green), channel(blue)}));
    // The middle of a cell may lie nearer to a neighbour than to the ink within it.
    for (const InkSample& sample : InkSamples())
        set(InkCellOf(sample.seen.x), InkCellOf(sample.seen.y), InkCellOf(sample.seen.z), sample.ink);
    return image;
}

struct InkTableTexture {
    std::shared_ptr<rt::Texture> texture;
    InkTableTexture() {
        static const rt::Image image = DrawInkTable();
        // Filtering between pixels would mix unrelated colours: x = 31 is full red without blue, x
        // = 32 is the next block, without red.
        texture = std::make_shared<rt::Texture>(
            image, rt::TextureOptions{.filter = rt::Filter::Nearest, .isData = true, .readable = true});
    }
};
rt::Static<InkTableTexture> inkTableTexture;

}   // namespace

Ink InkTable::Printed(rt::Color color) {
    const InkSample* nearest = nullptr;
    // Starts at the squared reach, so `nearest` stays null unless a sample lies closer than 0.06.
    float least = InkReach * InkReach, weights = 0;
    rt::Vec3 darkening;
    for (const InkSample& sample : InkSamples()) {
        // Channel by channel: the table comes here two million times.
        const float red = sample.seen.x - color.r, green = sample.seen.y - color.g,
                    blue = sample.seen.z - color.b;
        const float square = red * red + green * green + blue * blue;
        if (square < least) least = square, nearest = &sample;
        // Falls with the fourth power of the distance: a sample ten times as far counts ten
        // thousand times less. The small term keeps an exact hit from dividing by zero.
        const float weight = 1 / (square * square + 1e-9f);
        darkening.x += sample.darkening.x * weight;
        darkening.y += sample.darkening.y * weight;
        darkening.z += sample.darkening.z * weight;
        weights += weight;
    }
    if (nearest) return nearest->ink;
    darkening = darkening / weights;
    Ink own;
    own.color = color;
    own.shade = color * rt::Color{darkening.x, darkening.y, darkening.z};
    return own;
}

const std::shared_ptr<rt::Texture>& InkTable::Picture() {
    return inkTableTexture->texture;
}
