/*
 * Holds one shared status: readers get InMatch until the first SetCurrentState, and any value may
 * follow any other.
 */
#include "game/foundation/GameStatus.h"

#include "runtime/core/Statics.h"

namespace {
struct CurrentStatus {
    GameStatus::Status value = GameStatus::Status::InMatch;
};
rt::Static<CurrentStatus> currentStatus;
}   // namespace

GameStatus::Status GameStatus::CurrentState() {
    return currentStatus->value;
}

void GameStatus::SetCurrentState(Status value) {
    currentStatus->value = value;
}
