#include "game/ui/dialogs/Win_Hint.h"

#include <cmath>

void Win_Hint::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto given = ParameterAs<Parameter>(parameter);
    text->SetText(given.text);
    duration = given.duration;
    textColor = given.color;
}

void Win_Hint::OnUpdate(float deltaTime) {
    nowTime = rt::Clamp(nowTime + deltaTime, 0, duration);
    const float share = duration > 0 ? nowTime / duration : 1;
    text->SetColor({textColor.r, textColor.g, textColor.b, std::pow(1 - share, 0.2f)});
    if (share >= 1) Close();
}
