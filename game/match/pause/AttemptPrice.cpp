#include "game/match/pause/AttemptPrice.h"

#include "game/match/controller/RetryEnergy.h"
#include "game/shop/ShopData.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

void AttemptPrice::Describe(rt::Fields<AttemptPrice>& saved) {
    saved("isForLeaving", &AttemptPrice::isForLeaving);
}

void AttemptPrice::Created() {
    Owner().SetActive(PZ::DoesAttemptCostEnergy() && !(isForLeaving && ShopData::Instance().Energy() == 0));
    Owner().GetAbove<rt::Button>()->costs = true;   // if no energy, then the attempt and what hangs on it
}
