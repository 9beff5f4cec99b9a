/*
 * Hands `leaveMatch` to the settlement window instead of calling it here.
 */
#include "game/match/pause/Win_QuitInstanceConfirm.h"

#include "game/match/road/Win_InstanceSettlement.h"

void Win_QuitInstanceConfirm::Leave(const rt::Delegate<>& leaveMatch) {
    Win_InstanceSettlement::Open(false, leaveMatch);
}
