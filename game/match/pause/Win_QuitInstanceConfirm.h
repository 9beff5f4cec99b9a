#pragma once

#include "game/match/pause/Win_QuitLevelConfirm.h"

/// Leaving a match of the champion road that has begun ends the run: its settlement comes first.
class Win_QuitInstanceConfirm : public Win_QuitLevelConfirm {
public:
    static void Describe(rt::Fields<Win_QuitInstanceConfirm>& saved) {
        saved.Inherit<Win_QuitLevelConfirm>();
    }

private:
    void Leave(const rt::Delegate<>& leaveMatch) override;
};
