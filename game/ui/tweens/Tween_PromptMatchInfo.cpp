/*
 * Opens the window before a match: the panel rises, the two sides run in from left and right, and
 * `V` swells between them. `Start` puts everything in its starting place and `DelayPrompt` moves
 * it from there, so the two have to agree on distances and on the training case. The base's
 * backdrop fade and growth are both replaced.
 */
#include "game/ui/tweens/Tween_PromptMatchInfo.h"

#include "game/gamedata/match/MatchKind.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Slide.h"
#include "runtime/ui/UiText.h"

void Tween_PromptMatchInfo::Describe(rt::Fields<Tween_PromptMatchInfo>& saved) {
    saved("bg", &Tween_PromptMatchInfo::bg);
    saved("left", &Tween_PromptMatchInfo::left);
    saved("right", &Tween_PromptMatchInfo::right);
    saved("V", &Tween_PromptMatchInfo::V);
    saved("PromptBG", &Tween_PromptMatchInfo::PromptBG);
}

void Tween_PromptMatchInfo::Start() {
    // `DelayPrompt` adds the same half screen again: at a height of 1000 the box goes from 0 to
    // -500, and its goal is -500 + 500 = 0.
    if (PromptBG) rt::SlideBy(rt::UiBox::Of(Owner()), {0, -0.5f * rt::Canvas::ScreenSize().y});
    if (bg) bg->SetColor({0, 0, 0, 0});
    // In training `V` is hidden and the sides keep their places, as the sequence that would bring
    // them in does not run.
    if (PZ::GameData::IsTraining(PZ::CurrentMode().MatchSceneId)) {
        V->Owner().SetActive(false);
    } else {
        left->SetAnchoredPosition({-1000, 0});
        right->SetAnchoredPosition({1000, 0});
        V->Place().SetLocalScale({1.5f, 1.5f, 1.5f});
        if (auto* label = V->Get<rt::UiText>()) label->SetAlpha(0);
    }
    StartCoroutine(DelayPrompt());
}

// `DT` is this class's 0.3 s here; it hides the 0.15 s of the base.
rt::Routine Tween_PromptMatchInfo::DelayPrompt() {
    co_await rt::NextFrame();
    rt::UiBox& box = rt::UiBox::Of(Owner());
    if (PromptBG) {
        const rt::Vec2 home = box.AnchoredPosition() + rt::Vec2{0, 0.5f * rt::Canvas::ScreenSize().y};
        rt::SlideTo(box, home, DT).SetEase(rt::Ease::OutExpo);
        const rt::Color dark{0, 0, 0, 0.85f};
        if (bg)
            rt::Animate(*bg, &rt::UiGraphic::Color, &rt::UiGraphic::SetColor, dark, DT)
                .SetEase(rt::Ease::OutExpo);
    }
    if (PZ::GameData::IsTraining(PZ::CurrentMode().MatchSceneId)) co_return;

    rt::Sequence sequence;
    sequence.SetTarget(*this);
    // The appended steps add up to 0.3 + 0.3 + 0.075 + 0.3 + 0.15 = 1.125 s. The sides and the
    // label's fade share the second step; `V` then grows from 1.5 to 2.5 and settles at 1.
    sequence.AppendPause(0.3f);
    sequence.Append(rt::SlideTo(*left, {-220, left->AnchoredPosition().y}, DT).SetEase(rt::Ease::OutBack));
    sequence.Join(rt::SlideTo(*right, {220, right->AnchoredPosition().y}, DT).SetEase(rt::Ease::OutBack));
    if (auto* label = V->Get<rt::UiText>())
        sequence.Join(rt::Animate(*label, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 1.f, 0.15f));
    sequence.AppendPause(0.075f);
    sequence.Append(rt::ScaleTo(V->Owner(), 2.5f, DT));
    sequence.Append(rt::ScaleTo(V->Owner(), 1, 0.15f));
}
