/*
 * Draws coins as a slider and a label, and counts from one number to another frame by frame.
 * `Show` sets the stretch that `CountTo` then moves along.
 */
#include "game/events/ladder/UI_LadderBar.h"

#include "runtime/core/Clock.h"
#include "runtime/tween/Ease.h"

void UI_LadderBar::Describe(rt::Fields<UI_LadderBar>& saved) {
    saved("progressText", &UI_LadderBar::progressText);
}

void UI_LadderBar::Show(Ladder::Stretch next, int coins) {
    stretch = next;
    OnProgressChanged(static_cast<float>(coins));
}

rt::Routine UI_LadderBar::CountTo(int coins, float seconds) {
    const auto from = static_cast<float>(shown), to = static_cast<float>(coins);
    for (float time = 0; time < seconds; time += rt::Clock::DeltaTime()) {
        OnProgressChanged(rt::Lerp(from, to, rt::Eased(rt::Ease::OutQuad, time / seconds)));
        co_await rt::NextFrame();
    }
    // The loop stops short of the end, so the exact target is set here.
    OnProgressChanged(to);
}

void UI_LadderBar::OnProgressChanged(float coins) {
    shown = static_cast<int>(coins);
    // At 12.5 coins the slider stands halfway between 12 and 13, while the label still counts 12.
    Get<rt::Slider>()->SetValue(rt::Lerp(stretch.CalcProgress(shown), stretch.CalcProgress(shown + 1),
                                         coins - static_cast<float>(shown)));
    progressText->SetText(stretch.Label(shown));
}
