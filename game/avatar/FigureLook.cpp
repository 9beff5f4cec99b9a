/*
 * Turns a man's look into two small images: a sheet with one ink number a texel, and a row that
 * gives those numbers their colours. PaintSheet fills blocks of the sheet for limbs, shorts, shirt
 * and head, and order counts where one step paints over another, as letters do on the back of the
 * shirt. InkRow stores a lit and a shaded colour under the same numbers. A change of colour alone
 * therefore touches the row, while pattern, sleeves, gloves, letters and face change the sheet.
 */
#include "game/avatar/FigureLook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/avatar/SheetLayout.h"
#include "runtime/text/TextDraw.h"

using rt::Vec2;
using rt::Vec3;
using namespace sheet;

namespace {

/// Kits are designed on paper, 240 wide with y down: the chest reaches from 60 to 180, the shirt from 14 to
/// 266.
bool HasSecondInk(KitPattern pattern, float x, float y, bool isSleeve) {
    // Ranges are half open: Hoops takes y = 62 but not y = 96.
    const auto in = [](float value, std::initializer_list<Vec2> ranges) {
        return std::any_of(ranges.begin(), ranges.end(), [&](Vec2 r) { return value >= r.x && value < r.y; });
    };
    const float fromMiddle = std::fabs(x - 120);
    switch (pattern) {
        case KitPattern::Plain:
            return false;
        case KitPattern::Slash:
            return !isSleeve && y > 130 + (x - 40) * 0.575f;
        case KitPattern::Sash:
            // Two lines that are not quite parallel bound the sash; at x = 120 it reaches from
            // about y = 103 to y = 179.
            return !isSleeve && y > 40 + (x - 66) * 1.164f && y < 96 + (x - 40) * 1.0375f;
        case KitPattern::Hoops:
            return in(y, {{62, 96}, {130, 164}, {198, 232}});
        case KitPattern::Stripes:
            // Sleeves begin about 76 from the middle of the paper, at x = 44 and x = 196, so these
            // upright bands and the pins stay on the trunk.
            return in(x, {{70, 92}, {109, 131}, {148, 170}});
        case KitPattern::Pins:
            return in(x, {{66, 71}, {87, 92}, {107, 112}, {128, 133}, {148, 153}, {169, 174}});
        case KitPattern::Band:
            return !isSleeve && in(y, {{118, 168}});
        case KitPattern::Chevron:
            return !isSleeve && y > 140 - fromMiddle * 0.7f && y < 184 - fromMiddle * 0.7f;
        case KitPattern::Halves:
            return x > 120;
        case KitPattern::Quarters:
            return (x > 120) == (y < 140);
        case KitPattern::Sleeves:
            return isSleeve;
        case KitPattern::Yoke:
            return y < 68 + fromMiddle * 0.2f;
    }
    return false;
}

// Writes straight along each row without clipping, so the block has to lie inside an image of one
// byte a texel.
void FillBlock(rt::Image& image, int x, int y, int width, int height, Part ink) {
    for (int row = y; row < y + height; ++row) std::fill_n(image.At(x, row), width, ink);
}

// Front and back get the same print, the back 256 columns further on. The whole shirt block is
// covered, so letters have to come later.
void PaintShirt(rt::Image& image, const FigureLook& look) {
    // Metres per row. Row 0 is the hem, so rows climb while y on the paper runs down.
    constexpr float rowHeight = (ShirtTop - ShirtHem) / 300;
    for (int row = 0; row < 300; ++row)
        for (int column = 0; column < 256; ++column) {
            const float x = ShirtX(static_cast<float>(column) + 0.5f);
            const float y = ShirtHem + (static_cast<float>(row) + 0.5f) * rowHeight;
            const float out = std::fabs(x);
            const bool isSleeve = out > 0.215f;
            // Hoops run round the arm, not along it.
            const float paperY = isSleeve ? 30 + (out - 0.215f) * 430 : 14 + (1.53f - y) * 430;
            // A metre is 353 units of paper across, so x = 0.17 lands on the chest's edge at 180.
            // On the sleeve the hoop that starts at 62 begins 0.289 m from the middle.
            sheet::Part ink =
                HasSecondInk(look.kit.pattern, 120 + x * 353, paperY, isSleeve) ? Second : Shirt;
            if (out > 0.358f && !look.longSleeves) ink = Trim;
            *image.At(column, 212 + row) = ink;
            *image.At(256 + column, 212 + row) = ink;
        }
}

/// On the back, seen from behind: the own right is on the right.
void PaintLetters(rt::Image& image, const std::string& words, float middle, float height, float widest,
                  bool isArched) {
    if (words.empty()) return;
    constexpr float texelsPerMetre = 1000;
    const float size = height * texelsPerMetre / 0.714f;   // capitals fill this part of a letter's size
    const rt::TextLayout text(
        words, {.font = std::string(rt::Fonts::Headline), .size = size, .wrap = false, .upperCase = true});
    const int width = static_cast<int>(text.Size().x), rows = static_cast<int>(text.Size().y);
    const rt::Image letters = rt::TextImage(text, width, rows);
    // Long words shrink sideways, short ones are not stretched: 400 texels are 0.4 m, which at a
    // widest of 0.30 gives 1.33.
    const float squeeze = std::max(1.f, static_cast<float>(width) / texelsPerMetre / widest);
    for (int row = 212; row < 512; ++row)
        for (int column = 0; column < 256; ++column) {
            const float x = ShirtX(static_cast<float>(column) + 0.5f);
            float y =
                ShirtHem + (static_cast<float>(row - 212) + 0.5f) / 300 * (ShirtTop - ShirtHem) - middle;
            // Reads higher in the letters the further out it is, which lowers them on the shirt:
            // by 0.036 m at x = 0.15.
            if (isArched) y += x * x * 1.6f;
            const int letterX =
                static_cast<int>(-x * texelsPerMetre * squeeze + static_cast<float>(width) / 2);
            const int letterY = static_cast<int>(y * texelsPerMetre + static_cast<float>(rows) / 2);
            // Ink numbers cannot blend, so a letter's soft edge is cut at half cover. Texels
            // outside the text keep the shirt's ink.
            if (letterX >= 0 && letterX < width && letterY >= 0 &&
                letterY<rows&& * letters.At(letterX, letterY)> 127)
                *image.At(256 + column, row) = Number;
        }
}

void PaintShorts(rt::Image& image) {
    // The rows below 0.680 m. The hem lies over the shorts, so it is filled second.
    constexpr int hemRows = static_cast<int>((0.680f - ShortsBottom) / (ShortsTop - ShortsBottom) * 170);
    FillBlock(image, 0, 42, 512, 170, Shorts);
    FillBlock(image, 0, 42, 512, hemRows, sheet::ShortsHem);
}

/// Legs and arms change inks along their length only.
void PaintLimbs(rt::Image& image, const FigureLook& look) {
    for (int column = 0; column < 512; ++column) {
        // Column 2 is the top of the leg and column 510 the ground. The columns beyond run on a
        // little, so a smooth read at either end still finds the right ink.
        const float y = LegTop - static_cast<float>(column - 2) / 508 * LegTop;
        FillBlock(image, column, 21, 1, 21, y > 0.439f ? Skin : y > 0.401f ? Cuff : Sock);
        const float x = ArmStart + static_cast<float>(column - 2) / 508 * (ArmEnd - ArmStart);
        // Tested before the sleeves, so hands stay skin or glove under long ones.
        const bool isHand = x > 0.735f;
        FillBlock(image, 512 + column, 21, 1, 43,
                  isHand             ? (look.gloves ? Glove : Skin)
                  : look.longSleeves ? Shirt
                                     : Skin);
    }
}

bool InEgg(float x, float y, float centerX, float centerY, float radiusX, float radiusY) {
    const float a = (x - centerX) / radiusX, b = (y - centerY) / radiusY;
    return a * a + b * b < 1;
}

/// x to the own left, y from the middle of the head; metres on the front of the face.
sheet::Part FaceInk(float x, float y, const Face& face) {
    const float side = std::fabs(x);
    // Brows: from the nose outwards, thinner and rounder when glad.
    const float along = rt::Clamp01((side - 0.014f) / 0.040f);
    const float arch = face.glad * 0.006f * std::sin(along * 3.1f);
    // The inner end moves most with the mood, from 0.0175 when fierce to 0.0305 when glad, against
    // 0.033 and 0.036 at the outer end; that makes a fierce brow steep. As 3.1 is close to pi, the
    // arch almost vanishes at both ends.
    const float browY = rt::Lerp(0.0175f + 0.013f * face.glad, 0.033f + 0.003f * face.glad, along) + arch;
    const float browHalf = rt::Lerp(0.0075f - 0.002f * face.glad, 0.0042f, along);
    if (side > 0.012f && side < 0.056f && std::fabs(y - browY) < browHalf) return Brow;
    if (InEgg(side, y, 0.033f, 0.004f, 0.0125f, 0.0062f + 0.002f * face.glad)) return Eye;
    if (face.mouth <= 0) return std::fabs(y + 0.062f) < 0.0030f && side < 0.020f ? Mouth : Skin;
    // At 0.02 m from the middle the upper lip rises 1.6 mm on a fierce face and 4 mm on a glad
    // one. The egg closes the mouth below, deeper as `mouth` grows.
    const float top = -0.055f + side * side * (4 + 6 * face.glad);   // corners go up
    if (y < top && InEgg(x, y, 0, -0.055f, 0.030f, 0.012f + 0.022f * face.mouth))
        return y > top - 0.0085f ? Teeth : Mouth;
    return Skin;
}

/// One point of the unrolled head: its direction from the middle (0, -1 = front) and its height above that.
sheet::Part HeadInk(const Face& face, Vec2 direction, float up) {
    // Hair grows here, so that no skin shines through its mesh.
    const Vec3 p{direction.x * 0.077f, 1.655f + up, direction.y * 0.098f - 0.006f};
    // Two slanting planes end the hair at forehead and nape, with 2 mm to spare. It starts about
    // 0.102 m above the middle of the head at the very front and 0.046 m below it at the very
    // back.
    const bool belowForehead = (p.y - 1.713f) * -0.55f + (p.z + 0.078f) * -0.85f > -0.002f;
    const bool belowNape = 1.635f - p.y + (p.z - 0.012f) * -0.35f > -0.002f;
    if (face.hair != HairForm::Bald && !belowForehead && !belowNape) return Hair;

    const bool isFront = direction.y < -0.2f && up > -0.125f && up < 0.050f;
    if (!isFront) return Skin;
    // At up = -0.08 the half width is 0.076 instead of 0.082, so a mouth measured in metres keeps
    // its size on the jaw.
    const float x = direction.x * (0.082f - 0.12f * std::max(0.f, -0.03f - up));   // the jaw is narrower
    const sheet::Part ink = FaceInk(x, up, face);
    // Leaves a window round the mouth, 0.030 to each side between -0.072 and -0.048, with a
    // moustache above. Lips and teeth stay, since skin alone turns to hair.
    const bool hasBeard = up < -0.036f && (up < -0.072f || std::fabs(x) > 0.030f || up > -0.048f);
    return face.beard && ink == Skin && hasBeard ? Hair : ink;
}

void PaintHead(rt::Image& image, const Face& face) {
    for (int column = 0; column < 512; ++column) {
        // Dividing by 511 puts the first and the last column both at half a turn, the middle of
        // the back, so the seam closes with equal inks.
        const float turn = (static_cast<float>(column) + 0.5f - 256) / 511 * 2 * std::numbers::pi_v<float>;
        const Vec2 direction{std::sin(turn), -std::cos(turn)};
        for (int row = 0; row < 448; ++row) {
            const float y = HeadBottom + (static_cast<float>(row) + 0.5f) / 448 * (HeadTop - HeadBottom);
            *image.At(512 + column, 64 + row) = HeadInk(face, direction, y - 1.655f);
        }
    }
}

}   // namespace

rt::Image PaintSheet(const FigureLook& look) {
    rt::Image image(Width, Height, rt::PixelFormat::Single);
    // A small block of each ink, starting at row 0. Inner, Boot and Sole are painted nowhere else,
    // so geometry in those inks has to take its texture coordinates from here.
    for (int ink = 0; ink < PartCount; ++ink)
        FillBlock(image, ink * 16, 0, 16, 21, static_cast<sheet::Part>(ink));
    PaintLimbs(image, look);
    PaintShorts(image);
    PaintShirt(image, look);
    PaintLetters(image, look.number ? std::to_string(look.number) : "", 1.215f, 0.215f, 0.30f, false);
    PaintLetters(image, look.name, 1.385f, 0.050f, 0.31f, true);
    PaintHead(image, look.face);
    return image;
}

rt::Image InkRow(const FigureLook& look) {
    rt::Image row(64, 1);
    // Lit colour on the even pixel, shade on the odd one, as the shader reads them. The 64 pixels
    // have room for ink numbers 0 to 31.
    const auto set = [&](sheet::Part place, const Ink& ink) {
        row.SetPixel(place * 2, 0, ink.color);
        row.SetPixel(place * 2 + 1, 0, ink.shade);
    };
    // Colour and shade are equal, so brows, eyes and mouth look the same in sun and shadow.
    constexpr Ink dark{0x0F0F28, 0x0F0F28};
    const Kit& kit = look.kit;
    set(Shirt, kit.shirt), set(Second, kit.second), set(Trim, kit.trim), set(Number, kit.number);
    set(Shorts, kit.shorts), set(sheet::ShortsHem, kit.shortsHem), set(Inner, dark);
    set(Sock, kit.sock), set(Cuff, kit.cuff), set(Boot, look.boot), set(Sole, inks::Night),
        set(Glove, inks::Chalk);
    set(Skin, look.face.skin), set(Hair, look.face.hairInk);
    set(Brow, dark), set(Eye, dark), set(Mouth, dark), set(Teeth, inks::Chalk);
    return row;
}
