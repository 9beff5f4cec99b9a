/*
 * Sets the scroll position along one axis, chosen by a member pointer. The hidden length is
 * measured in the window's own units, so a scaled content counts as it looks.
 */
#include "game/ui/lists/ScrollRectStripped.h"

#include <cmath>

namespace PZ {

rt::Vec2 ScrollRectStripped::Hidden() const {
    if (!content) return {};
    const rt::UiBox& view = window ? *window : rt::UiBox::Of(Owner());
    const auto corners = content->WorldCorners();
    return view.WorldToLocal(corners[2]) - view.WorldToLocal(corners[0]) - view.Size();
}

void ScrollRectStripped::SetNormalizedPosition(float value, float rt::Vec2::*axis) {
    rt::Vec2 position = Position(), speed = Velocity();
    // Compares in units: with 500 hidden, a change of up to 0.00002 does nothing, nor does one
    // along an axis with nothing hidden.
    if (std::abs(value - position.*axis) * Hidden().*axis <= 0.01f) return;
    position.*axis = value;
    speed.*axis = 0;
    SetVelocity(speed);
    SetPosition(position);
}

}   // namespace PZ
