/*
 * Begin fills the bar, CountFrame takes 10 ms off it at a call, and End resets the time to -1,
 * which makes further calls do nothing. LateUpdate shows the words apart from this.
 */
#include "game/match/hud/LastDitchBar.h"

#include <utility>

#include "game/match/buffs/BuffManager.h"
#include "game/match/hud/Commentary.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

namespace PZ {

void LastDitchBar::Describe(rt::Fields<LastDitchBar>& saved) {
    saved("words", &LastDitchBar::words);
    saved("commentary", &LastDitchBar::commentary);
}

void LastDitchBar::Begin() {
    lastDitchTime = duration = static_cast<float>(
        BuffManager::Instance().BuffedLastDitchTimeMS().value_or(BuffManager::DefaultLastDitchTimeMS));
    words->SetActive(false);
    areWordsDue = true;
    Owner().SetActive(true);
    Get<rt::Slider>()->SetValue(1);
}

void LastDitchBar::CountFrame() {
    if (lastDitchTime < 0) return;
    lastDitchTime -= 10;
    // At exactly 0 the bar still stands empty; the next call ends it, so 1000 ms take 101 calls.
    if (lastDitchTime < 0) return End();
    Get<rt::Slider>()->SetValue(lastDitchTime / duration);
}

void LastDitchBar::LateUpdate() {
    if (commentary->IsSpeaking())
        words->SetActive(false);
    else if (std::exchange(areWordsDue, false))
        words->SetActive(true);
}

void LastDitchBar::End() {
    lastDitchTime = -1;
    Owner().SetActive(false);
}

}   // namespace PZ
