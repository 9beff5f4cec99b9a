/*
 * Measures, in pixels, how much of the window beside the screen the UI may use.
 */
#include "runtime/ui/WindowShape.h"

#include <algorithm>
#include <cmath>

#include "runtime/ui/Canvas.h"

namespace rt {

bool WindowShape::HasSides() {
    const Screen& screen = Screen::Current();
    return Screen::ShowsWorld() && float(screen.world.width) >= Pages * float(screen.windowHeight);
}

float WindowShape::WidthTo(float shape) {
    const Vec2 screen = Canvas::ScreenSize();
    // Per side: shape 16:9 at height 900 allows 1600, so a screen 1200 wide gets at most 200 on
    // each side.
    const float most = std::max((shape * screen.y - screen.x) / 2, 0.f);
    return screen.x + 2 * (Screen::ShowsWorld() ? std::min(Screen::Current().Beside(), most) : 0);
}

bool WindowShape::IsOnPage(Vec2 pixel) {
    const float screen = Canvas::ScreenSize().x;
    return HasSides() && std::abs(pixel.x - screen / 2) <= WidthTo(Widest) / 2;
}

}   // namespace rt
