/*
 * Paints the pictures of skins, boots, gloves, faces, beards, hair and glasses from formulas, with
 * no drawn source. Small tests in metres say whether a point lies on a lace, a brow or a beard;
 * the painters turn texels into those metres with the constants of the sheet and pick an ink by
 * the answer. The four public functions each loop over a table of names and inks and write one or
 * more pictures per entry. They share constants alone, so they can run in any order. Names and
 * places must agree with whoever reads the pictures, such as the catalogue's icons.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "game/ui/Inks.h"
#include "runtime/core/Format.h"
#include "runtime/draw/blocks/CompressedTexture.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/models/Models.h"
#include "tools/contentc/players/Body.h"
#include "tools/contentc/players/Paint.h"
#include "tools/contentc/players/Sheet.h"

namespace content::figure {

using rt::Color;

namespace {

// Used for bodies and faces alike, so that each skin has both: an entry added here yields one body
// picture and six faces.
const std::pair<const char*, Ink> skins[] = {{"northeuropean", inks::Skins[0]},
                                             {"asian", inks::GoldenSkin},
                                             {"southeuropean", inks::Skins[1]},
                                             {"metis", inks::Skins[2]},
                                             {"african", inks::Skins[3]}};
constexpr Color Darkest = inks::Night.shade;

/// Where a boot has its second ink: metres above the ground and from the heel.
using BootDesign = bool (*)(float height, float along);

bool IsOnSlash(float height, float along) {
    return height < 0.07f && std::abs(along - 0.035f - height) < 0.011f;
}
bool IsOnTigerStripe(float height, float along) {
    // Stripes 36 mm apart that lean with height. They start as a point at 18 mm and widen upwards:
    // at 0.058 the half width is 0.006. Lower down the right side is negative and nothing matches.
    return std::abs(std::remainder(along - height * 0.25f, 0.036f)) < (height - 0.018f) * 0.15f;
}
bool IsOnChecker(float height, float along) {
    constexpr float square = 0.019f;
    // Squares of 19 mm, ending before the toe. Height 0.03 and 0.06 along are squares 1 and 3, an
    // even sum, so the second ink; 0.05 along is square 2 and keeps the first.
    return along < 0.125f && (int(height / square) + int(along / square)) % 2 == 0;
}
bool IsOnBolt(float height, float along) {
    // Shifts the slanted line by 2 cm at a height of 5 cm, which makes the jag of the bolt: its
    // middle is at 0.095 just below and at 0.075 just above.
    const float kink = height > 0.05f ? 0.01f : -0.01f;
    return height < 0.085f && std::abs(along - 0.085f - (height - 0.05f) * 0.8f + kink) < 0.0125f;
}
bool IsDipped(float height, float along) {
    // The toe end, with a slanted border: from 0.146 along at a height of 0.03, and from 0.09 at
    // 0.1.
    return along > 0.17f - height * 0.8f;
}

/// Four, across the instep; a high boot has none on its cuff.
bool IsOnLace(float height, float along) {
    constexpr float cuff = 0.112f;
    // The line of the instep, falling from 0.108 to about 0.074 over the laces. With a lace every
    // 18 mm, each 8 mm wide, they begin at 0.090, 0.108, 0.126 and 0.144.
    const float instep = 0.108f - (along - 0.09f) * 0.49f;
    return along > 0.088f && along < 0.16f && height > instep - 0.02f && height < cuff &&
           std::fmod(along, 0.018f) < 0.008f;
}

/// A boot from its side: texels of its picture. Its sole has an edge in the second ink.
Color BootAt(float x, float y, const Ink& ink, const Ink& second, BootDesign isSecond) {
    const float height = (x - 6) / sheet::BootUp, along = (y - 4) / sheet::BootAlong;
    // Comes first, so that no design can reach the sole. The picture has the boot lying down:
    // height runs across it and length from top to bottom.
    if (height < 0.021f) return inks::Night.color;
    return (height < 0.027f || IsOnLace(height, along) || isSecond(height, along) ? second : ink).color;
}

bool InEgg(float x, float y, float centerX, float centerY, float radiusX, float radiusY) {
    return std::hypot((x - centerX) / radiusX, (y - centerY) / radiusY) < 1;
}

/// Paints the unrolled head. The painter gets metres to his left on the face, the height above the middle of
/// the head, and the share of a turn from the front.
rt::Image PaintHead(const std::function<Color(float x, float up, float turn)>& colorAt) {
    return Paint(256, 328, [&](float column, float row) {
        const float turn = sheet::TurnOfHeadColumn(column - 128),
                    up = sheet::HeadTop - row / sheet::HeadDown - 1.655f;
        // Metres sideways on a head seen from the front: a twelfth of a turn gives sin 30, half of
        // 0.082. Past a quarter turn the value is held, or the back of the head would repeat the
        // face. Below -0.03 the head narrows towards the chin: at -0.08 it is 0.076.
        const float x = std::sin(2 * Pi * std::min(std::abs(turn), 0.25f)) *
                        (0.082f - 0.12f * std::max(0.f, -0.03f - up));
        return colorAt(std::copysign(x, turn), up, std::abs(turn));
    });
}

// The measures of one face in metres, heights being relative to the middle of the head. `ending`
// goes on the end of the file name, and the first of each list has none.
struct Face {
    const char* ending;
    float browInside, browOutside, browArch, browHalf;   // heights; half its thickness
    float eyeWidth, eyeHeight;                           // halves
};
constexpr Face mensFaces[] = {{"", 0.021f, 0.031f, 0.002f, 0.0058f, 0.0135f, 0.0066f},
                              {"_2", 0.027f, 0.026f, 0.006f, 0.0046f, 0.0125f, 0.0074f},
                              {"_3", 0.017f, 0.032f, 0, 0.0068f, 0.0140f, 0.0056f},
                              {"_4", 0.025f, 0.025f, 0.001f, 0.0062f, 0.0130f, 0.0062f}};
constexpr Face womensFaces[] = {{"", 0.026f, 0.028f, 0.006f, 0.0032f, 0.0142f, 0.0078f},
                                {"_2", 0.023f, 0.032f, 0.004f, 0.0036f, 0.0148f, 0.0068f}};

/// Brows, eyes and the shade under the nose; the mouth is a part of the mesh.
Color FaceAt(const Face& face, const Ink& skin, bool isFemale, float x, float up) {
    const float side = std::abs(x), along = Ramp(side, 0.013f, 0.057f);
    const float brow =
        rt::Lerp(face.browInside, face.browOutside, along) + face.browArch * std::sin(along * Pi);
    // The brow runs from 13 to 57 mm off the middle and is half as thick at its outer end. For the
    // first man's face its centre lies halfway at 0.026 + 0.002 = 0.028.
    if (along > 0 && along < 1 && std::abs(up - brow) < face.browHalf * (1 - 0.5f * along * along))
        return Darkest;
    // 10 mm high in the middle, and lower towards the sides as its under edge rises.
    if (side < (isFemale ? 0.011f : 0.014f) && up < -0.032f && up > -0.042f + side * 0.45f) return skin.shade;

    // An almond under a heavy lid; the dark of the eye fills most of it.
    const float across = (side - 0.034f) / face.eyeWidth, open = face.eyeHeight * (1 - across * across),
                high = up - 0.004f;
    // Lashes, drawn out past the outer corner and thinning to nothing at 1.45. They must precede
    // the next test, which clears all beyond 1.08.
    if (isFemale && across > 0.6f && across < 1.45f &&
        std::abs(high - (across - 0.6f) * 0.006f - 0.002f) < (1.45f - across) * 0.003f)
        return Darkest;
    if (std::abs(across) > 1.08f || high < -open * 0.8f || high > open + 0.0022f) return Clear;
    // The dark is the line of the lid along the upper edge or the egg of the iris; what remains is
    // the white.
    return high > open - 0.0006f || InEgg(side, high, 0.033f, 0.001f, 0.0068f, 0.008f) ? Darkest
                                                                                       : inks::Chalk.color;
}

using BeardShape = bool (*)(float side, float up, float turn);

bool IsMoustache(float side, float up) {
    // A band 11 mm thick that droops outwards: 20 mm from the middle it hangs 3.6 mm lower.
    return side < 0.028f && up < -0.042f - side * side * 9 && up > -0.053f - side * side * 9;
}

/// Below the line from the sideburn to the corner of the mouth, and not down the neck.
bool IsOnJaw(float side, float up, float turn) {
    // The upper line climbs from the mouth to the sideburn between 0.10 and 0.20 of a turn; at
    // 0.15 it is at -0.0255. The egg below cuts the mouth out of the beard.
    const float top = rt::Lerp(-0.056f, 0.005f, Ramp(turn, 0.10f, 0.20f)),
                bottom = rt::Lerp(-0.122f, -0.055f, Ramp(turn, 0.10f, 0.24f));
    return turn < 0.225f && up < top && up > bottom && !InEgg(side, up, 0, -0.060f, 0.029f, 0.017f);
}

bool IsWholeBeard(float side, float up, float turn) {
    return IsOnJaw(side, up, turn) || IsMoustache(side, up);
}

// The names become those of the files. "none" paints nothing but has to exist, as a portrait with
// a modelled beard reads it. Stubble and the short beard share a shape and differ in strength
// alone.
const std::pair<const char*, BeardShape> paintedBeards[] = {
    {"none", [](float, float, float) { return false; }},
    {"stubble", IsWholeBeard},
    {"short", IsWholeBeard},
    {"moustache",
     [](float side, float up, float) { return IsMoustache(side, up) || IsMoustache(side, up - 0.003f); }},
    {"goatee",
     [](float side, float up, float turn) {
         // The whole beard cut off 36 mm from the middle.
         return IsMoustache(side, up) || (side < 0.036f && IsOnJaw(side, up, turn));
     }},
    {"chinstrap",
     [](float side, float up, float turn) {
         // In front only the lowest strip of the jaw counts, below -0.094 at the chin. The limit
         // rises towards the ear, and from 0.17 of a turn the full width is taken.
         return IsOnJaw(side, up, turn) &&
                (turn > 0.17f || up < rt::Lerp(-0.094f, -0.06f, Ramp(turn, 0.07f, 0.17f)));
     }},
    {"sideburns", [](float side, float up, float turn) { return turn > 0.15f && IsOnJaw(side, up, turn); }},
};

/// A few bold strokes from the hairline towards the crown: 1 on one, 0 between.
float StrokesAt(float u, float v, std::initializer_list<float> places, float from, float to, float width) {
    // A stroke swells from nothing to its full width and back. Outside `from` and `to` the sine is
    // about 0, and taking off 0.001 makes the limit negative, so that nothing matches there.
    const float fullness = std::sin(Ramp(v, from, to) * Pi);
    for (const float place : places)
        if (std::abs(u - place - (v - from) * 0.10f) < width * fullness - 0.001f) return 1;
    return 0;
}

/// `side`: metres from the middle of the hand, the thumb's below 0.
bool IsGlovePanel(float side, float along) {
    const bool isThumb = side < -0.047f && along < 0.826f;
    const bool isOnKnuckles = std::abs(side) < 0.033f && along > 0.772f && along < 0.808f;
    return isThumb || isOnKnuckles;
}

}   // namespace

void PaintSkins(Job& job) {
    for (const auto& [name, ink] : skins)
        WritePicture(job, rt::Format("{0}skin/skin_{1}.png", PartsFolder, name),
                     Paint(512, 512, [ink = ink](float x, float y) {
                         // The corner with the mouth is tested before the strip of the boots,
                         // which would otherwise cover it, as rows beyond 380 are also beyond 124.
                         if (x < 128 && y > 380)
                             return x < 64 ? Darkest : inks::Chalk.color;   // the mouth's patches
                         return x < 128 && y > 124 ? inks::Night.color
                                                   : ink.color;   // boots, for who has no others
                     }));

    using namespace inks;
    // A boot that names no design gets the slash.
    struct Boot {
        const char* name;
        Ink ink, second;
        BootDesign isSecond = IsOnSlash;
    };
    const Boot boots[] = {{"night", Night, Chalk},
                          {"chalk", Chalk, Night},
                          {"sun", Sun, Night},
                          {"flare", Flare, Chalk},
                          {"sky", Sky, Night},
                          {"orange", Orange, Night},
                          {"rose", Rose, Plum},
                          {"violet", Violet, Mint},
                          {"royal", Royal, Chalk},
                          {"mint", Mint, Bottle},
                          {"stone", Stone, Flare},
                          {"high", Claret, Straw},
                          {"tiger", Orange, Night, IsOnTigerStripe},
                          {"checker", Chalk, Flare, IsOnChecker},
                          {"bolt", Royal, Straw, IsOnBolt},
                          {"dipped", Mint, Claret, IsDipped},
                          {"gilded", Night, Sun, IsDipped},
                          {"high_zebra", Chalk, Night, IsOnTigerStripe}};
    for (const Boot& boot : boots)
        WritePicture(job, rt::Format("{0}shoe/shoe_{1}.png", PartsFolder, boot.name),
                     Paint(128, 220, [&](float x, float y) {
                         return BootAt(x, y, boot.ink, boot.second, boot.isSecond);
                     }));
    WritePicture(job, PartsFolder + "shoe/bengdai_mask.tga", Filled(128, 220, {}));

    // Cuff and glove, with the cuff's ink on thumb and knuckles; a band is a cuff alone.
    const std::tuple<const char*, Color, Color> gloves[] = {
        {"wrist_band_chalk", Chalk.color, Clear},      {"wrist_band_flare", Flare.color, Clear},
        {"warm_glove04", Stone.color, Night.color},    {"keeper_glove01", Night.color, Chalk.color},
        {"keeper_glove02", Chalk.color, Orange.color}, {"keeper_glove03", Plum.color, Mint.color}};
    for (const auto& glove : gloves)
        WritePicture(job, rt::Format("{0}glove/{1}.png", PartsFolder, std::get<0>(glove)),
                     Paint(128, 220, [&, isBand = std::get<2>(glove).a == 0](float x, float y) {
                         const float along = sheet::HandStart + (y - 4) / sheet::HandAlong;
                         // The cuff ends at 0.73 along the arm, the same place where the hoops
                         // below change from cuff to hand.
                         return along < 0.73f || (!isBand && IsGlovePanel((x - 64) / 700, along))
                                    ? std::get<1>(glove)
                                    : std::get<2>(glove);
                     }));

    // Hoops, each up to so far along the arm.
    const std::pair<const char*, std::vector<std::pair<float, Color>>> hooped[] = {
        {"wrist_band_hoops",
         {{0.684f, Royal.color}, {0.707f, Chalk.color}, {0.73f, Flare.color}, {1, Clear}}},
        {"warm_glove05",
         {{0.73f, Claret.color},
          {0.765f, Straw.color},
          {0.80f, Claret.color},
          {0.835f, Straw.color},
          {1, Claret.color}}},
        {"keeper_glove04", {{0.73f, Royal.color}, {0.82f, Sky.color}, {1, Straw.color}}}};
    for (const auto& [name, hoops] : hooped)
        WritePicture(job, rt::Format("{0}glove/{1}.png", PartsFolder, name),
                     Paint(128, 220, [&hoops = hoops](float, float y) {
                         const float along = sheet::HandStart + (y - 4) / sheet::HandAlong;
                         // Takes the first hoop whose limit lies beyond the point: on
                         // warm_glove05, 0.78 gives the one up to 0.80, Claret. The limits must
                         // rise, and the last must exceed any point of the picture, for the result
                         // is used without a check for the end.
                         return std::ranges::find_if(hoops,
                                                     [=](const auto& hoop) { return along < hoop.first; })
                             ->second;
                     }));
}

void PaintFaces(Job& job) {
    // "female_" in the name is also what the icons go by when they choose a head and hair.
    for (const bool isFemale : {false, true})
        for (const Face& face :
             isFemale ? std::span<const Face>(womensFaces) : std::span<const Face>(mensFaces))
            for (const auto& skin : skins)
                WritePicture(job,
                             rt::Format("{0}face/skin_{1}{2}{3}.png", PartsFolder, isFemale ? "female_" : "",
                                        skin.first, face.ending),
                             PaintHead([&](float x, float up, float turn) {
                                 // The face covers the front; from a fifth of a turn on, the
                                 // picture is clear.
                                 return turn < 0.2f ? FaceAt(face, skin.second, isFemale, x, up) : Clear;
                             }));
    for (const auto& [name, covers] : paintedBeards) {
        // White, since the colour of the beard is chosen later and the alpha alone tells how much
        // of it to lay on.
        const Color ink{1, 1, 1, std::string_view(name) == "stubble" ? 0.3f : 1};
        WritePicture(job, rt::Format("{0}beard/beard_{1}.png", PartsFolder, name),
                     PaintHead([&, covers = covers](float x, float up, float turn) {
                         return covers(std::abs(x), up, turn) ? ink : Clear;
                     }));
    }
}

void PaintHeadwear(Job& job) {
    const auto strands = [](int size) {
        return Paint(size, size, [size](float x, float y) {
            // v runs upwards, against the rows. Red and green carry separate sets of strokes, so
            // that a reader can tint each on its own.
            const float u = x / static_cast<float>(size), v = 1 - y / static_cast<float>(size);
            return Color{StrokesAt(u, v, {0.29f, 0.58f, 0.72f, 0.86f}, 0.25f, 0.85f, 0.012f),
                         StrokesAt(u, v, {0.37f, 0.43f, 0.49f}, 0.15f, 0.7f, 0.014f), 0};
        });
    };
    const rt::Image plain = strands(128);
    // Those of the fine hair are tiles of a match's pages, which are copied as they are compressed.
    const std::string fine = rt::CompressedTexture::Encode(strands(256));
    // Sixteen waves across the width, 16 texels each, with red swinging between 0.28 and 0.72 and
    // green level at 0.5.
    const std::string bumps = rt::CompressedTexture::Encode(Paint(256, 256, [](float x, float) {
        return Color{0.5f + 0.22f * std::sin(x / 256 * 2 * Pi * 16), 0.5f, 1};
    }));
    for (const std::string& name : HairNames()) {
        WritePicture(job, PartsFolder + "hair/" + name + ".png", plain);
        // These bytes are already encoded as a compressed texture and are written as they are,
        // whatever the ending of the name says.
        job.Write(PartsFolder + "hair/" + name + "_lod1.png", fine);
        job.Write(PartsFolder + "hair/" + name + "_lod1_n.png", bumps);
    }
    for (const char* beard : {"beard21", "beard22", "beard_viking"})
        WritePicture(job, rt::Format("{0}beard/{1}_texture.tga", PartsFolder, beard),
                     Filled(8, 8, {0, 0, 0}));

    using namespace inks;
    // Two inks for each pair, in the left and right half of the picture. The mesh's coordinates
    // choose between them, so the same ink twice gives a single colour. The start of each name
    // must match a form, by which the portrait finds the mesh.
    const std::tuple<const char*, Ink, Ink> glasses[] = {
        {"glasses_white", Chalk, Chalk},    {"glasses_red", Flare, Flare},
        {"glasses_blue", Royal, Royal},     {"glasses_yellow", Straw, Straw},
        {"sunglasses", Night, Plum},        {"sunglasses_green", Straw, Bottle},
        {"glasses_cycling", Night, Orange}, {"glasses_cycling1", Chalk, Royal},
        {"goggles", Night, Orange},         {"face_mask", Night, Night},
        {"glasses_round", Straw, Sky},      {"glasses_star", Rose, Claret},
        {"sunglasses_flare", Flare, Night}, {"glasses_cycling2", Mint, Violet}};
    for (const auto& item : glasses)
        WritePicture(job, rt::Format("{0}glasses/{1}.png", PartsFolder, std::get<0>(item)),
                     Paint(8, 8, [&](float x, float) {
                         return (x < 4 ? std::get<1>(item) : std::get<2>(item)).color;
                     }));
}

}   // namespace content::figure
