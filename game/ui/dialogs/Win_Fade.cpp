/*
 * Fades a graphic from opaque to clear over the given seconds, then closes the window. A time of 0
 * closes it at the first update.
 */
#include "game/ui/dialogs/Win_Fade.h"

void Win_Fade::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    duration = ParameterAs<float>(parameter);
    image = Owner().GetBelow<rt::UiGraphic>(true);
}

void Win_Fade::OnUpdate(float deltaTime) {
    nowTime = rt::Clamp(nowTime + deltaTime, 0, duration);
    const float share = duration > 0 ? nowTime / duration : 1;
    if (image) image->SetAlpha(1 - share);
    if (share >= 1) Close();
}
