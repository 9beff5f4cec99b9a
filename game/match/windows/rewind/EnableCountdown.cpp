/*
 * Asks a remote flag once, at Start, and either switches on the countdown on the same object or
 * hides the parts of the fill and shows the close button in their place.
 */
#include "game/match/windows/rewind/EnableCountdown.h"

#include "game/match/windows/rewind/RestartCountdown.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

void EnableCountdown::Describe(rt::Fields<EnableCountdown>& saved) {
    saved("RewindFill", &EnableCountdown::RewindFill);
    saved("CloseButton", &EnableCountdown::CloseButton);
    saved.Method("OnCloseWindow", &EnableCountdown::OnCloseWindow);
}

void EnableCountdown::Start() {
    if (PZ::ABTest::RetryCountDown()) {
        if (auto* countdown = Get<RestartCountdown>()) countdown->SetEnabled(true);
        return;
    }
    ui::Show(RewindFill, false);
    ui::Show(CloseButton, true);
}
