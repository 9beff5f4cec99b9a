#pragma once

#include <array>
#include <optional>
#include <vector>

#include "runtime/math/Vec.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {
class UiText;
}

/// What a clip leaves or a sheet covers, in the screen's pixels: as it is painted, also beside the screen.
struct PaintedShape {
    std::array<rt::Vec2, 4> corners;

    /// `endsThere`: though it is as wide as the screen, it ends where that does.
    PaintedShape(const rt::Object& object, rt::ScreenPlace place, bool endsThere);
    bool Contains(rt::Vec2 pixel) const;

    /// The screen in the window's picture, as far as that goes on beside it.
    static rt::ScreenPlace OfScreen();
};

/// One graphic as it is painted.
struct Painted {
    /// Of a label, in pixels: the ink, without the room that the font keeps around it.
    struct Line {
        rt::Rect ink;
        std::vector<rt::Rect> letters;
    };

    const rt::UiGraphic* graphic;
    const rt::UiText* text;           // none: it is no label
    std::vector<PaintedShape> cuts;   // by clips above it
    bool scrolls;
    std::vector<Line> lines;
    std::optional<PaintedShape> paper;   // a plate or a plain sheet: its outline is what one sees of it

    bool IsUncutAt(rt::Vec2 pixel) const;
    bool IsPaperAt(rt::Vec2 pixel) const { return paper && paper->Contains(pixel) && IsUncutAt(pixel); }
    /// Also a letter, or a picture. What flies about, such as confetti, hides nothing.
    bool Hides(rt::Vec2 pixel) const;

    /// All on the screen that are at least so opaque, back to front.
    static std::vector<Painted> OnScreen(float leastAlpha);
};
