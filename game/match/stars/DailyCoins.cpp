/*
 * Runs a small coin counter: Show switches its object on with a new count, and Update switches it
 * off once a two-second timer runs out, if it was asked to hide. Lost animates a copy of the coin,
 * so the counter keeps its own state.
 */
#include "game/match/stars/DailyCoins.h"

#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"

void DailyCoins::Describe(rt::Fields<DailyCoins>& saved) {
    saved("starCount", &DailyCoins::starCount);
    saved("coin", &DailyCoins::coin);
}

void DailyCoins::Show(bool hides, int count) {
    autoHide = hides;
    timer = 2;
    Owner().SetActive(true);
    starCount->SetText(rt::ToText(count));
    // Ends a punch that still runs, so the next one starts from the coin's own scale.
    rt::Tweens::CompleteOf(*coin);
    rt::PunchScale(*coin, {0.3f, 0.3f, 0.3f}, 0.2f, 2);
}

void DailyCoins::Update() {
    if (autoHide && (timer -= rt::Clock::DeltaTime()) < 0) Owner().SetActive(false);
}

void DailyCoins::Lost() {
    // A sibling of the counter, so it stays visible when the counter hides.
    rt::Object& lost = coin->Copy(Owner().Parent());
    rt::UiBox& box = rt::UiBox::Of(lost);
    const rt::UiBox& counter = rt::UiBox::Of(Owner());
    box.SetAnchors(counter.AnchorMin(), counter.AnchorMax());
    box.SetAnchoredPosition(counter.AnchoredPosition());
    rt::UiGroup& fading = lost.GetOrAdd<rt::UiGroup>();
    // Half a second of rest, then rise and fade together for 0.75 s: the copy is destroyed after
    // 1.25 s.
    rt::Sequence()
        .AppendPause(0.5f)
        .Append(rt::Animate(box, &rt::UiBox::AnchoredPosition, &rt::UiBox::SetAnchoredPosition,
                            counter.AnchoredPosition() + rt::Vec2{0, 150}, 0.75f))
        .Join(rt::AnimateNumber(&fading, 1, 0, 0.75f, [&fading](float alpha) { fading.alpha = alpha; }))
        .SetTarget(lost)
        .OnComplete([&lost] { lost.Destroy(); });
}
