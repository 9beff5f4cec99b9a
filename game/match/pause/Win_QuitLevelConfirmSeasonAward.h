#pragma once

#include "game/match/pause/QuitConfirm.h"

/// Leaving costs the season award's points for a win at the first try, and perhaps buffs.
class Win_QuitLevelConfirmSeasonAward : public QuitConfirm {
public:
    static void Describe(rt::Fields<Win_QuitLevelConfirmSeasonAward>& saved);

private:
    void ShowStakes() override;
    void LoseStakes() override;

    rt::Ref<rt::Object> lostText, buffLostText;
    float buffsRoom = 0;   // by which the sheet grows for them
};
