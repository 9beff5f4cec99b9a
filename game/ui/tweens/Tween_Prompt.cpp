/*
 * Lets a window grow from nothing while it rises to its place, at every enabling. `Start` runs
 * once and fades the parent's backdrop from the darkness that the previous window left.
 */
#include "game/ui/tweens/Tween_Prompt.h"

#include "game/ui/tweens/Backdrop.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Slide.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiGraphic.h"

/// The window has opened by now, and some take their backdrop away.
void Tween_Prompt::Start() {
    auto* backdrop = Owner().Parent() ? Owner().Parent()->Get<rt::UiGraphic>() : nullptr;
    if (!backdrop || backdrop->Alpha() >= 1) return;
    // The template's alpha is the goal of the fade, so it is read before `TakeOver` replaces it.
    const float alpha = backdrop->Alpha();
    backdrop->SetAlpha(Backdrop::TakeOver());
    rt::Animate(*backdrop, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, alpha, DT);
}

void Tween_Prompt::Enabled() {
    // Hides the content during the frame that `DelayPrompt` waits; `Created` has already kept the
    // real scale.
    Place().SetLocalScale({});
    StartCoroutine(DelayPrompt());
}

rt::Routine Tween_Prompt::DelayPrompt() {
    co_await rt::NextFrame();
    rt::UiBox& box = rt::UiBox::Of(Owner());
    // The goal has to be read before the box is shifted down by 0.34 of the screen's height.
    const rt::Vec2 home = box.AnchoredPosition();
    rt::SlideBy(box, {0, -0.34f * rt::Canvas::ScreenSize().y});
    rt::SlideTo(box, home, DT).SetEase(rt::Ease::OutBack);
    rt::ScaleTo(Owner(), localScale, DT).SetEase(rt::Ease::OutBack);
}
