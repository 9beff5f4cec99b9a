/*
 * Fills in the lost buffs when the question opens. It overrides neither LoseStakes nor Leave, so
 * confirming just closes the window and calls the delegate.
 */
#pragma once

#include "game/match/pause/QuitConfirm.h"
#include "game/match/windows/rewind/LostBuffs.h"

/// Leaving costs the buffs of this match.
class Win_QuitLevelConfirmBuff : public QuitConfirm {
public:
    static void Describe(rt::Fields<Win_QuitLevelConfirmBuff>& saved) {
        saved.Inherit<QuitConfirm>();
        saved("buffLostText", &Win_QuitLevelConfirmBuff::buffLostText);
    }

private:
    void ShowStakes() override { ShowLostBuffs(buffLostText); }

    rt::Ref<rt::Object> buffLostText;
};
