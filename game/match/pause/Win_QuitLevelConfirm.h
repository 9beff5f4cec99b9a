#pragma once

#include "game/gamedata/GameDataEffective.h"
#include "game/match/pause/QuitConfirm.h"
#include "game/ui/controls/Optional.h"

/// Leaving ends the winning streak, and with it the factor on the jigsaw's coins.
class Win_QuitLevelConfirm : public QuitConfirm {
public:
    static void Describe(rt::Fields<Win_QuitLevelConfirm>& saved) {
        saved.Inherit<QuitConfirm>();
        saved("winningStreakMulitple", &Win_QuitLevelConfirm::winningStreakMulitple);
    }

private:
    void ShowStakes() override {
        const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
        ui::SetText(
            winningStreakMulitple,
            rt::Format("×{0}", match.WinningStreakMulitples.at(match.WinningStreakMulitpleNextIndex())));
    }
    void LoseStakes() override {
        PZ::GameDataEffective::Now().SetWinningStreakCount(0);
        PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(0);
    }

    rt::Ref<rt::UiText> winningStreakMulitple;   // sic
};
