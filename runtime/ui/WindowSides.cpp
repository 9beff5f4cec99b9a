#include "runtime/ui/WindowSides.h"

#include <algorithm>
#include <utility>

#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"

namespace rt {

void WindowSides::Describe(Fields<WindowSides>& saved) {
    saved("widest", &WindowSides::widest);
}

float WindowSides::Way() const {
    const Vec2 screen = Canvas::ScreenSize();
    const float most = std::max((widest * screen.y - screen.x) / 2, 0.f);
    return Screen::ShowsWorld() ? std::min(Screen::Current().Beside(), most) : 0;
}

void WindowSides::Follow() {
    const Canvas* canvas = Canvas::Above(Owner());
    const float now = canvas ? Way() / canvas->Scale() : 0, more = now - std::exchange(way, now);
    if (more == 0) return;
    UiBox& box = UiBox::Of(Owner());
    box.SetOffsets(box.OffsetMin() - Vec2{more, 0}, box.OffsetMax() + Vec2{more, 0});
}

}   // namespace rt
