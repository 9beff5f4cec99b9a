#include "game/match/pause/AttemptPrice.h"

#include "game/match/controller/RetryEnergy.h"

void AttemptPrice::Created() {
    Owner().SetActive(PZ::DoesAttemptCostEnergy());
}
