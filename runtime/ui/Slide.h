#pragma once

#include "runtime/tween/Tween.h"
#include "runtime/ui/UiBox.h"

namespace rt {

/// Moves a box in canvas units; the rest of its place stays.
inline Tween SlideTo(UiBox& box, Vec2 place, float seconds) {
    return Animate(box, &UiBox::AnchoredPosition, &UiBox::SetAnchoredPosition, place, seconds);
}

/// At once.
inline void SlideBy(UiBox& box, Vec2 step) {
    box.SetAnchoredPosition(box.AnchoredPosition() + step);
}

}   // namespace rt
