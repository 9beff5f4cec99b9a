#include "game/gamedata/Register.h"

#include "game/foundation/StartSteps.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/GameProgress.h"

void RegisterGameData() {
    Common::StartSteps::Provide("PZ::GameData::Init", [] { PZ::GameData::Init(); });
    Common::StartSteps::Provide("PZ::GameDataEffective::SetupForSeason", [] {
        (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());
    });
}
