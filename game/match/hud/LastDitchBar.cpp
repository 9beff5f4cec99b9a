#include "game/match/hud/LastDitchBar.h"

#include "game/match/buffs/BuffManager.h"
#include "runtime/ui/Controls.h"

namespace PZ {
void LastDitchBar::Begin() {
    lastDitchTime = duration = static_cast<float>(
        BuffManager::Instance().BuffedLastDitchTimeMS().value_or(BuffManager::DefaultLastDitchTimeMS));
    Owner().SetActive(true);
    Get<rt::Slider>()->SetValue(1);
}

void LastDitchBar::CountFrame() {
    if (lastDitchTime < 0) return;
    lastDitchTime -= 10;
    if (lastDitchTime < 0) return End();
    Get<rt::Slider>()->SetValue(lastDitchTime / duration);
}

void LastDitchBar::End() {
    lastDitchTime = -1;
    Owner().SetActive(false);
}

}   // namespace PZ
