#pragma once

#include "game/match/pause/QuitConfirm.h"
#include "game/match/road/Win_InstanceSettlement.h"

/// Leaving a match of the champion road that has begun ends the run: its settlement comes first.
class Win_QuitInstanceConfirm : public QuitConfirm {
public:
    static void Describe(rt::Fields<Win_QuitInstanceConfirm>& saved) { saved.Inherit<QuitConfirm>(); }

private:
    void ShowStakes() override {}
    void Leave(const rt::Delegate<>& leaveMatch) override { Win_InstanceSettlement::Open(false, leaveMatch); }
};
