/*
 * Fits the plate to the text, fades both together and closes at the end.
 */
#include "game/ui/dialogs/Win_Hint.h"

#include <algorithm>
#include <cmath>

void Win_Hint::Describe(rt::Fields<Win_Hint>& saved) {
    saved("plate", &Win_Hint::plate);
    saved("text", &Win_Hint::text);
}

void Win_Hint::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto given = ParameterAs<Parameter>(parameter);
    constexpr float margins = 140, widest = 1170;
    text->SetText(given.text);
    // A text 500 wide gets a plate of 640; from 1030 on the plate stays at 1170.
    plate->Box().SetWidth(std::min(text->PreferredWidth() + margins, widest));
    duration = given.duration;
    textColor = given.color;
}

void Win_Hint::OnUpdate(float deltaTime) {
    nowTime = rt::Clamp(nowTime + deltaTime, 0, duration);
    const float share = duration > 0 ? nowTime / duration : 1;
    // Stays readable for long and drops late: about 0.87 at half time, 0.63 at nine tenths, 0 at
    // the end.
    const float alpha = std::pow(1 - share, 0.2f);
    text->SetColor({textColor.r, textColor.g, textColor.b, alpha});
    plate->SetColor({plate->Color().r, plate->Color().g, plate->Color().b, alpha});
    if (share >= 1) Close();
}
