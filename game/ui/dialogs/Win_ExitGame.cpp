/*
 * Wires the two buttons of the question whether to quit. Confirming quits the app directly,
 * without closing the window; staying plays the cancel sound and closes it.
 */
#include "game/ui/dialogs/Win_ExitGame.h"

#include "game/ui/sound/SoundEffect.h"
#include "game/ui/sound/SoundID.h"
#include "runtime/core/Delegate.h"
#include "runtime/device/AppLife.h"

void Win_ExitGame::Describe(rt::Fields<Win_ExitGame>& saved) {
    saved("closeBtn", &Win_ExitGame::closeBtn);
    saved("confirmBtn", &Win_ExitGame::confirmBtn);
}

void Win_ExitGame::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    closeBtn->Clicked.Add(this, &Win_ExitGame::OnStay);
    confirmBtn->Clicked.Add(rt::Delegate<>(this, [] { rt::AppLife::Quit(); }));
}

void Win_ExitGame::OnStay() {
    SoundEffect::Instance().Play(SoundID::cancel);
    Close();
}
