#include "game/match/scene/Register.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/match/scene/FollowOnUI.h"
#include "game/match/scene/HeroNamePlate.h"
#include "game/match/scene/Match.h"
#include "game/match/state/Attempt.h"

void RegisterMatchScene() {
    rt::Register<FollowOnUI>("FollowOnUI");
    rt::Register<HeroNamePlate>("HeroNamePlate");
    rt::Register<PZ::Match>("Match");
    PZ::ContextCalls().usedSteps = [] {
        const PZ::Attempt* attempt = PZ::Attempt::Current();
        return attempt ? attempt->UsedSteps : 0;
    };
}
