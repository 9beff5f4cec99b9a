/*
 * Drives one sign with two independent animations: the fade is bound to the component and the
 * blink to the plate, so either can be stopped without the other. Reset stops both before it sets
 * the resting look.
 */
#include "game/match/tools/GoalBlock.h"

#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiText.h"

namespace PZ {

void GoalBlock::Describe(rt::Fields<GoalBlock>& saved) {
    saved("plate", &GoalBlock::plate);
    saved("color", &GoalBlock::color);
}

void GoalBlock::Reset(bool isShown, int score) {
    rt::Tweens::KillOf(*this);
    rt::Tweens::KillOf(*plate);
    Owner().SetActive(isShown);
    Get<rt::UiGroup>()->alpha = 1;
    plate->SetColor(color);
    ShowScore(score);
}

void GoalBlock::ShowScore(int score) {
    Owner().GetBelow<rt::UiText>(true)->SetText(std::to_string(score));
}

void GoalBlock::Blink() {
    rt::Tweens::KillOf(*plate);
    // Back to the resting colour first, or a blink cut short would leave its tint behind.
    plate->SetColor(color);
    rt::Animate(*plate, &rt::UiGraphic::Color, &rt::UiGraphic::SetColor, rt::Color::Hex(0xBF1C1C), 0.2f)
        .SetLoops(2, rt::Tween::Loop::BackAndForth);
}

void GoalBlock::Fade(float from, float to) {
    const auto show = [this](float alpha) { Get<rt::UiGroup>()->alpha = alpha; };
    rt::Tweens::KillOf(*this);
    // Fading from 0 to 0 switches the sign off; fading out from above 0 leaves it active at alpha
    // 0.
    Owner().SetActive(from > 0 || to > 0);
    show(from);
    rt::AnimateNumber(this, from, to, 0.5f, show);
}

float GoalBlock::Alpha() const {
    return Owner().IsActive() ? Get<rt::UiGroup>()->alpha : 0;
}

}   // namespace PZ
