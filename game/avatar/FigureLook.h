#pragma once

#include <string>

#include "game/avatar/BodyModel.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Image.h"

enum class KitPattern : uint8_t {
    Plain,
    Slash,
    Sash,
    Hoops,
    Stripes,
    Pins,
    Band,
    Chevron,
    Halves,
    Quarters,
    Sleeves,
    Yoke,
};

struct Kit {
    Ink shirt = inks::Chalk, second = inks::Flare;
    KitPattern pattern = KitPattern::Plain;
    Ink trim = inks::Night, shorts = inks::Night, shortsHem = inks::Flare;
    Ink sock = inks::Chalk, cuff = inks::Flare;
    Ink number = inks::Night;
};

struct Face {
    Ink skin = inks::Skins[1];
    HairForm hair = HairForm::Crop;
    Ink hairInk = inks::BrownHair;
    float glad = 0;    // 0 fierce, 1 glad: brows
    float mouth = 0;   // 0 shut, 0.4 smiles, 1 shouts
    bool beard = false;
};

/// All that tells one man from another.
struct FigureLook {
    Kit kit;
    Face face;
    int number = 0;     // on the back; 0 = none
    std::string name;   // above the number
    Ink boot = inks::Night;
    bool longSleeves = false, gloves = false;
    float height = 1.8f;   // metres
    float build = 0;       // -1 thin, 1 strong
};

/// His sheet of ink numbers (`SheetLayout.h`), one byte a texel.
rt::Image PaintSheet(const FigureLook& look);
/// His inks and their shades by those numbers: two pixels each, one row.
rt::Image InkRow(const FigureLook& look);
