/*
 * Draws the pictures that clothe the players: masks for shirts, shorts and socks, finished shirts
 * for referees, fold shading and shirt numbers. PaintGarments turns each pattern word into a
 * function from a constant table, ShirtMaskAt maps a sheet pixel to the paper that function is
 * written for, and Paint samples the result into an image for WritePicture. PaintDigits goes the
 * same way through Paint, with DigitShape in place of a pattern.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "game/ui/Inks.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/models/Models.h"
#include "tools/contentc/pictures/Draw.h"
#include "tools/contentc/pictures/Pictures.h"
#include "tools/contentc/players/Paint.h"
#include "tools/contentc/players/Sheet.h"

namespace content::figure {

using rt::Color;
using rt::Vec2;

namespace {

// What a mask says.
constexpr Color First{0, 0, 0}, Second{1, 0, 0}, Trim{0, 1, 0}, Inside{0, 0, 1};

/// Kits are designed on paper, 240 wide with y down: the chest reaches from 60 to 180, the shirt from 14 to
/// 266. True where the second ink prints.
using Pattern = bool (*)(float x, float y, bool isSleeve);

// Ranges are half open, from x up to but not including y, so two that touch don't both claim the
// edge.
bool IsWithin(float value, std::initializer_list<Vec2> ranges) {
    return std::ranges::any_of(ranges, [value](Vec2 range) { return value >= range.x && value < range.y; });
}

/// By the words of `assets/world/clubs.json`.
const std::map<std::string, Pattern> patterns = {
    {"plain", [](float, float, bool) { return false; }},
    {"stripes",
     [](float x, float, bool) {
         return IsWithin(x, {{70, 92}, {109, 131}, {148, 170}});
     }},
    {"hoops",
     [](float, float y, bool) {
         return IsWithin(y, {{62, 96}, {130, 164}, {198, 232}});
     }},
    {"halves", [](float x, float, bool) { return x > 120; }},
    {"quarters", [](float x, float y, bool isSleeve) { return (x > 120) == (isSleeve || y < 140); }},
    {"sash",
     [](float x, float y, bool isSleeve) {
         // Two slanted lines bound the sash, and it falls as x grows: at x = 60 it covers about 33
         // to 117, at x = 120 about 103 to 179.
         return !isSleeve && y > 40 + (x - 66) * 1.164f && y < 96 + (x - 40) * 1.0375f;
     }},
    {"band",
     [](float, float y, bool isSleeve) {
         return !isSleeve && IsWithin(y, {{118, 168}});
     }},
    {"slash", [](float x, float y, bool isSleeve) { return !isSleeve && y > 130 + (x - 40) * 0.575f; }},
    {"pins", [](float x, float, bool) { return x > 60 && x < 180 && std::fmod(x - 45.5f, 20.6f) < 5; }},
    {"sleeves", [](float, float, bool isSleeve) { return isSleeve; }},
    {"chevron",
     [](float x, float y, bool isSleeve) {
         // The band rises away from the centre, so its point is at the bottom: 140 to 184 at x =
         // 120, but 98 to 142 at x = 60 and x = 180.
         return !isSleeve && IsWithin(y + std::abs(x - 120) * 0.7f, {{140, 184}});
     }},
    {"yoke", [](float x, float y, bool isSleeve) { return isSleeve || y < 68 + std::abs(x - 120) * 0.2f; }},
};

// Takes a pixel of the shirt's sheet, row 0 at the top. The first test that fits decides: right
// sleeve, left sleeve, the strip of patches, and what is left is the body.
Color ShirtMaskAt(Pattern pattern, float column, float row) {
    using namespace sheet;
    const auto printed = [pattern](float x, float paperY, bool isSleeve) {
        // 120 is the middle of the paper and 353 its units for one unit of the body: x = 0.17
        // lands on 180, the edge of the chest.
        return pattern(120 + x * 353, paperY, isSleeve) ? Second : First;
    };
    const auto onSleeve = [&](float along, float side) {
        const bool isLongPart = along > (ShortTo + LongFrom) / 2;
        const float out = isLongPart ? rt::Lerp(LongStart, LongEnd, Ramp(along, LongFrom, LongTo))
                                     : rt::Lerp(SleeveStart, SleeveEnd, Ramp(along, ShortFrom, ShortTo));
        // Tested before the pattern, so that no pattern prints over the cuff.
        if (out > (isLongPart ? LongEnd - 0.03f : SleeveEnd - 0.021f)) return Trim;
        return printed(side * out, 30 + (out - SleeveStart) * 430, true);   // hoops run round the arm
    };
    // Must come first: pixels past column 357 in rows past 362 would otherwise be taken for
    // patches.
    if (column > 357) return onSleeve(row - RightSleeveRow, -1);
    if (row > 362 && column < 177) return onSleeve(column, 1);
    if (row > 362)
        return column < (ShirtPatch.x + TrimPatch.x) / 2    ? First
               : column < (TrimPatch.x + InsidePatch.x) / 2 ? Trim
                                                            : Inside;
    // Rows past 200 repeat what row 200 prints, so the pattern's last colours run straight down
    // from there.
    return printed(XOfColumn(column), 14 + std::min(row, 200.f) / ShirtDown * 430, false);
}

/// Red: soft strokes that bend the edge between the tones, armpit and hip to navel, hip to crotch.
/// Green: the shirt's shade on the shorts, without which a kit of one ink is a dress.
rt::Image PaintFolds() {
    return Paint(256, 128, [](float x, float y) {
        const float column = x * 4, row = y * 4;
        if (column > 356 || row > 362) return Color{0, 0, 0};
        // The pixel's place on the body: x across, y as height. Shirt and shorts have their own
        // top and scale, so each row is converted by the part it lies in; otherwise a stroke would
        // break at the waist.
        const Vec2 p{sheet::XOfColumn(column),
                     row < sheet::ShortsRow
                         ? sheet::ShirtTop - row / sheet::ShirtDown
                         : sheet::ShortsTop - (row - sheet::ShortsRow) / sheet::ShortsDown};
        float fold = 0;
        for (const auto& [from, to] : {std::pair<Vec2, Vec2>{{-0.16f, 1.36f}, {0.01f, 1.10f}},
                                       {{0.17f, 1.00f}, {-0.02f, 1.13f}},
                                       {{0.015f, 0.86f}, {0.16f, 0.95f}}}) {
            // Distance to the nearest point of the stroke. Clamp01 holds that point between the
            // two ends, without which the stroke would run on as an endless line. With Ramp within
            // 0 to 1, three overlapping strokes add up to 0.99 at most.
            const Vec2 axis = to - from;
            fold +=
                0.33f * Ramp(rt::Length(p - from - axis * rt::Clamp01(Dot(p - from, axis) / Dot(axis, axis))),
                             0.10f, 0);
        }
        return Color{fold, row > sheet::ShortsRow ? Ramp(p.y + p.x * 0.08f, 0.895f, 0.925f) : 0, 0};
    });
}

/// The ink of one digit in its cell of 80 x 180, 0 to 1. It stands in the upper four fifths: the shorts' hem
/// runs through the rest. A "1" keeps to the left, where the game expects it.
class DigitShape {
public:
    // Draws the digit once, then measures where its ink lies. Covers uses the same limit of 127,
    // so the measured box and the lookups agree.
    DigitShape(int digit, const char* lettering)
        : drawn(DrawSvg(rt::Format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400">)"
                                   R"(<text x="60" y="330" font-size="380" {0}>{1}</text></svg>)",
                                   lettering, digit))),
          place(digit == 1 ? rt::Rect{5, 6, 40, 134} : rt::Rect{5, 6, 70, 134}) {
        for (int y = 0; y < drawn.height; ++y)
            for (int x = 0; x < drawn.width; ++x)
                if (drawn.Pixel(x, y).a > 127) ink.Add({static_cast<float>(x), static_cast<float>(y), 0});
    }

    bool Covers(float x, float y) const {
        if (!place.Contains({x, y}) || ink.IsEmpty()) return false;
        // Stretches the measured ink over `place`, whatever space the font leaves around it. The
        // drawing's rows count from the bottom, hence most before least in y. The 0.99 gives the
        // last pixel its full share: ink from 100 to 199 spans 100 to 199.99 before the fraction
        // is cut off.
        return drawn
                   .Pixel(static_cast<int>(
                              rt::Lerp(ink.least.x, ink.most.x + 0.99f, (x - place.x) / place.width)),
                          static_cast<int>(
                              rt::Lerp(ink.most.y + 0.99f, ink.least.y, (y - place.y) / place.height)))
                   .a > 127;
    }

    // Tries twelve points, 30 degrees apart, on a circle and not inside it. A point within the ink
    // can be missed, so ask Covers first.
    bool IsNear(float x, float y, float reach) const {
        for (int step = 0; step < 12; ++step) {
            const float angle = Pi * static_cast<float>(step) / 6;
            if (Covers(x + std::cos(angle) * reach, y + std::sin(angle) * reach)) return true;
        }
        return false;
    }

private:
    rt::Image drawn;
    rt::Rect place;
    rt::Bounds ink;
};

}   // namespace

// `colorAt` gets y down, while the image stores its rows from the bottom. Pixels without cover are
// left as the image was created.
rt::Image Paint(int width, int height, const std::function<Color(float x, float y)>& colorAt) {
    constexpr Vec2 samples[] = {{0.375f, 0.125f}, {0.875f, 0.375f}, {0.625f, 0.875f}, {0.125f, 0.625f}};
    rt::Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            rt::Vec3 sum;
            float cover = 0;
            for (const Vec2 sample : samples) {
                const Color color =
                    colorAt(static_cast<float>(x) + sample.x, static_cast<float>(y) + sample.y);
                // Weighting by alpha keeps clear samples from tinting an edge: two white and two
                // clear samples give pure white at alpha 2 / 4 = 0.5.
                sum += rt::Vec3{color.r, color.g, color.b} * color.a;
                cover += color.a;
            }
            if (cover > 0)
                image.SetPixel(x, height - 1 - y,
                               Color{sum.x / cover, sum.y / cover, sum.z / cover, cover / 4});
        }
    return image;
}

rt::Image Filled(int width, int height, Color color) {
    return Paint(width, height, [color](float, float) { return color; });
}

void PaintGarments(Job& job) {
    for (const char* base : {"coat/jersey_up_white.tga", "shorts/down.tga", "sock/sock.tga"})
        WritePicture(job, PartsFolder + base, Filled(8, 8, {}));
    for (const auto& [word, texture] : ReadPatterns(job)) {
        const auto pattern = patterns.find(word);
        if (pattern == patterns.end())
            throw rt::DataError(PatternFile,
                                word + " needs its shape in tools/contentc/players/PaintKit.cpp");
        WritePicture(job, rt::Format("{0}coat/{1}.png", PartsFolder, texture),
                     Paint(512, 512, [paints = pattern->second](float x, float y) {
                         return ShirtMaskAt(paints, x, y);
                     }));
    }
    WritePicture(job, PartsFolder + "shorts/down.png", Paint(354, 159, [](float, float y) {
                     return sheet::ShortsTop - y / sheet::ShortsDown < 0.678f ? Second : First;   // the hem
                 }));
    // Row 0 of this picture is row 29 on the scale of SockRow, hence the 29 added before the
    // height is worked out.
    WritePicture(job, PartsFolder + "sock/sock.png", Paint(152, 151, [](float, float y) {
                     return sheet::SockTop - (29 + y - sheet::SockRow) / sheet::SockDown > 0.401f
                                ? Second
                                : First;   // the cuff
                 }));

    // Referees' shirts are finished pictures.
    for (const auto& [name, ink] : {std::pair{"uniform_referee_1", inks::Lime},
                                    {"uniform_referee_2", inks::Night},
                                    {"referee_jersey", inks::Sky}})
        WritePicture(
            job, rt::Format("{0}coat/{1}.png", PartsFolder, name),
            Paint(512, 512, [ink = ink](float x, float y) {
                // Two flaps, 80 to 106 and 134 to 160 across. The lambda captures nothing, which
                // lets it pass as a Pattern.
                const auto pockets = [](float across, float down, bool) {
                    return IsWithin(std::abs(across - 120), {{14, 40}}) && IsWithin(down, {{88, 95}});
                };
                // Comparing masks with == works because this runs for each sample, before Paint
                // mixes them.
                const Color mask = ShirtMaskAt(pockets, x, y);
                const bool isMarked = mask == Trim || (mask == Second && x > 177 && y < 200);
                return mask == Inside ? inks::Night.shade
                       : isMarked     ? (ink == inks::Night ? inks::Chalk : inks::Night).color
                                      : ink.color;
            }));

    WritePicture(job, "Assets/Models/player/Textures/vest/Substitute_cloth.png",
                 Paint(64, 128, [](float, float y) {
                     return y > 112 ? Color{0.1f, 0.1f, 0.25f} : Color{};   // a dark hem
                 }));
    WritePicture(job, "Assets/Models/player/Textures/christmas_suit.png",
                 Paint(8, 8, [](float x, float) { return (x < 4 ? inks::Flare : inks::Chalk).color; }));
    WritePicture(job, "Assets/Models/player/Textures/folds.png", PaintFolds());
}

void PaintDigits(Job& job) {
    const std::pair<const char*, const char*> styles[] = {
        {"", R"(font-family="Noto Sans" font-weight="800" font-stretch="extra-condensed")"},
        {"2", R"(font-family="Noto Serif" font-weight="900" font-stretch="extra-condensed")"}};
    const struct {
        const char* folder;
        Color ink, outline;
    } colors[] = {{"white", {}, Clear},
                  {"white_outline", {}, inks::Night.color},
                  {"black", inks::Night.color, Clear},
                  {"black_outline", inks::Night.color, inks::Chalk.color}};
    for (const auto& [ending, lettering] : styles)
        for (int digit = 0; digit < 10; ++digit) {
            const DigitShape shape(digit, lettering);
            for (const auto& color : colors)
                WritePicture(
                    job,
                    rt::Format("{0}coat_number/{1}{2}/{3}.png", PartsFolder, color.folder, ending, digit),
                    Paint(80, 180, [&](float x, float y) {
                        // The outline must fit the margins of the cell: the place runs from x = 5
                        // to 75 of 80, so a reach of 4.8 ends at 0.2 and 79.8.
                        return shape.Covers(x, y)                                ? color.ink
                               : color.outline.a > 0 && shape.IsNear(x, y, 4.8f) ? color.outline
                                                                                 : Clear;
                    }));
        }
}

}   // namespace content::figure
