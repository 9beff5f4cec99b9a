#pragma once

#include "game/match/controller/GameView.h"

/// Pays a win of the match that is set up, without playing it.
inline void WinMatch(int goals = 0, int stars = 1, int record = 1) {
    PZ::GameView view;
    view.MyScore = goals;
    view.OnGameWin(stars, record);
}
