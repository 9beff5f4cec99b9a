/*
 * Animates prompts, buttons, the match introduction, pulses and turning objects, and passes fade
 * events on to listeners. The prompt components set a starting pose at once, then wait a frame in
 * DelayPrompt before they move to the final one. Tween_Breathing keeps going by letting the end of
 * each half start the other. Sizes to return to are read before the code changes them.
 */
#include "game/ui/Tweens.h"

#include "game/gamedata/MatchKind.h"
#include "runtime/ui/Canvas.h"

using rt::Ease;

namespace {

/// Moves its box in canvas units; the rest of its place stays.
rt::Tween SlideTo(rt::UiBox& box, rt::Vec2 place, float seconds) {
    return rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition, place, seconds);
}

void SlideBy(rt::UiBox& box, rt::Vec2 step) {
    box.SetAnchoredPosition(box.AnchoredPosition() + step);
}

}   // namespace

void Tween_Prompt::Enabled() {
    // Zero scale hides the object until DelayPrompt grows it; localScale was taken in Created,
    // before this.
    Place().SetLocalScale({});
    StartCoroutine(DelayPrompt());
}

rt::Routine Tween_Prompt::DelayPrompt() {
    co_await rt::NextFrame();
    rt::UiBox& box = rt::UiBox::Of(Owner());
    // Home must be read before the shift below, as the slide ends there. On a canvas 1000 units
    // high the box starts 340 units lower.
    const rt::Vec2 home = box.AnchoredPosition();
    SlideBy(box, {0, -0.34f * rt::Canvas::ScreenSize().y});
    SlideTo(box, home, DT).SetEase(Ease::OutBack);
    rt::ScaleTo(Owner(), localScale, DT).SetEase(Ease::OutBack);
}

void Tween_PromptButton::Enabled() {
    localScale = Place().LocalScale();
    Place().SetLocalScale({});
    StartCoroutine(DelayPrompt());
}

rt::Routine Tween_PromptButton::DelayPrompt() {
    co_await rt::NextFrame();
    rt::ScaleTo(Owner(), localScale, DT).SetEase(Ease::OutBack, overshoot).OnComplete([this] {
        if (onlyOnce) SetEnabled(false);
    });
}

void Tween_PromptButton::Disabled() {
    rt::Tweens::PauseOf(Owner());
    // Enabled reads the scale afresh each time, so a half-grown or zero scale left here would
    // become the size of the next pop.
    Place().SetLocalScale(localScale);
}

void Tween_PromptMatchInfo::Describe(rt::Fields<Tween_PromptMatchInfo>& saved) {
    saved("bg", &Tween_PromptMatchInfo::bg);
    saved("left", &Tween_PromptMatchInfo::left);
    saved("right", &Tween_PromptMatchInfo::right);
    saved("V", &Tween_PromptMatchInfo::V);
    saved("PromptBG", &Tween_PromptMatchInfo::PromptBG);
}

// The inherited Enabled is overridden to do nothing, so this motion runs once from here and not at
// each showing.
void Tween_PromptMatchInfo::Start() {
    if (PromptBG) SlideBy(rt::UiBox::Of(Owner()), {0, -0.5f * rt::Canvas::ScreenSize().y});
    if (bg) bg->SetColor({0, 0, 0, 0});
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

rt::Routine Tween_PromptMatchInfo::DelayPrompt() {
    co_await rt::NextFrame();
    rt::UiBox& box = rt::UiBox::Of(Owner());
    if (PromptBG) {
        // Undoes the half screen that Start moved the box down; the two factors must stay equal.
        const rt::Vec2 home = box.AnchoredPosition() + rt::Vec2{0, 0.5f * rt::Canvas::ScreenSize().y};
        SlideTo(box, home, DT).SetEase(Ease::OutExpo);
        const rt::Color dark{0, 0, 0, 0.85f};
        if (bg)
            rt::Animate(*bg, &rt::UiGraphic::Color, &rt::UiGraphic::SetColor, dark, DT)
                .SetEase(Ease::OutExpo);
    }
    if (PZ::GameData::IsTraining(PZ::CurrentMode().MatchSceneId)) co_return;

    // Timeline in seconds: the sides slide from 0.3 to 0.6 while the label fades in until 0.45,
    // then after a short pause V grows from 0.675 to 0.975 and is back at scale 1 at 1.125.
    rt::Sequence sequence;
    sequence.SetTarget(*this);
    sequence.AppendPause(0.3f);
    sequence.Append(SlideTo(*left, {-220, left->AnchoredPosition().y}, DT).SetEase(Ease::OutBack));
    sequence.Join(SlideTo(*right, {220, right->AnchoredPosition().y}, DT).SetEase(Ease::OutBack));
    if (auto* label = V->Get<rt::UiText>())
        sequence.Join(rt::Animate(*label, &rt::UiGraphic::Alpha, &rt::UiGraphic::SetAlpha, 1.f, 0.15f));
    sequence.AppendPause(0.075f);
    sequence.Append(rt::ScaleTo(V->Owner(), 2.5f, DT));
    sequence.Append(rt::ScaleTo(V->Owner(), 1, 0.15f));
}

void Tween_Breathing::Describe(rt::Fields<Tween_Breathing>& saved) {
    saved("max", &Tween_Breathing::max);
    saved("min", &Tween_Breathing::min);
    saved("bigDur", &Tween_Breathing::bigDur);
    saved("littleDur", &Tween_Breathing::littleDur);
}

void Tween_Breathing::Start() {
    scale = Place().LocalScale();
    // Turns the saved bounds from ratios into real scales, using x alone: at scale 2, bounds of 1
    // and 0.95 become 2 and 1.9. It must run only once, or they multiply again.
    max *= scale.x;
    min *= scale.x;
}

void Tween_Breathing::Shrink() {
    // The weak spot of an endless chain is its end: the reference and the active check stop it
    // once the component is gone or switched off.
    rt::ScaleTo(Owner(), min, littleDur).OnComplete([self = rt::Ref<Tween_Breathing>(this)] {
        if (self && self->IsActiveAndEnabled()) self->Grow();
    });
}

void Tween_Breathing::Grow() {
    rt::ScaleTo(Owner(), max, bigDur).OnComplete([self = rt::Ref<Tween_Breathing>(this)] {
        if (self && self->IsActiveAndEnabled()) self->Shrink();
    });
}

void Tween_Breathing::Disabled() {
    rt::Tweens::PauseOf(Owner());
    rt::ScaleTo(Owner(), max, 0.2f);
}

void Tween_Wheeling::Enabled() {
    // Linear easing keeps the speed even where one turn meets the next.
    tween = rt::Turn(Owner(), {0, 0, -360}, speed).SetEase(Ease::Linear).SetLoops(-1);
}

void Tween_Wheeling::Disabled() {
    // Each Enabled starts a new endless tween, so the old one has to end here or they would pile
    // up.
    tween.Kill();
}

void OnFade::Describe(rt::Fields<OnFade>& saved) {
    saved.Method("OnFadeinUI", &OnFade::OnFadeinUI);
    saved.Method("OnFadeoutUI", &OnFade::OnFadeoutUI);
}

void OnFade::TellOnce(rt::Callbacks<>& callbacks) {
    // Clearing after the call is what limits a listener to one fade; for the next it must register
    // again.
    callbacks.RaiseGuarded();
    callbacks.Clear();
}
