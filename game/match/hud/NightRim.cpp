/*
 * Sets its plate by the stadium's target status on enabling; later changes wait for the next time.
 */
#include "game/match/hud/NightRim.h"

#include "game/stadium/ground/StadiumStatus.h"
#include "runtime/ui/UiPlate.h"

namespace PZ {

void NightRim::Enabled() {
    Get<rt::UiPlate>()->SetEnabled(StadiumStatus::TargetStatus() == StadiumStatus::Night);
}

}   // namespace PZ
