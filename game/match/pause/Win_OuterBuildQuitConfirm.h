/*
 * Fills in the building's question and takes its stakes. The base class calls ShowStakes on
 * opening and LoseStakes on confirmation, before the match is left.
 */
#pragma once

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/pause/QuitConfirm.h"
#include "game/ui/controls/Optional.h"

/// Leaving costs the wins in a row that multiply the building's points.
class Win_OuterBuildQuitConfirm : public QuitConfirm {
public:
    static void Describe(rt::Fields<Win_OuterBuildQuitConfirm>& saved) {
        saved.Inherit<QuitConfirm>();
        saved("factor", &Win_OuterBuildQuitConfirm::factor);
    }

private:
    void ShowStakes() override {
        // A next multiplier of 3 reads ×3.
        ui::SetText(factor, rt::Format("×{0}", OuterBuildManager::Instance().NextMultiplier()));
    }
    void LoseStakes() override {
        // The building's streak, the season's count and the current attempt are separate records,
        // so each has to be ended here.
        OuterBuildManager::Instance().ResetWinningStreak();
        PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(0);
        PZ::SeasonAwardManager::InvalidateAttempt();
    }

    rt::Ref<rt::UiText> factor;
};
