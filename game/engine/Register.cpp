/*
 * Connects the engine to the rest of the game by handing over functions under names and filling in
 * callbacks. The start steps are found by their text, so a changed name has to change where it is
 * asked for too.
 */
#include "game/engine/Register.h"

#include "game/engine/Connection.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/LoadStadiumData.h"
#include "game/engine/LoadTutorial.h"
#include "game/engine/MatchData.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/start/StartError.h"
#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/Cinematics.h"

using Common::StartSteps;
using Common::VurireMatchAI;

// A plain function and not a lambda, because its address is what RemoveListener and AddListener
// are given below.
static void TellStartFailed(const std::string& why) {
    Common::ShowStartError(Common::StartTrouble::NoFiles, why);
}

void RegisterEngine() {
    StartSteps::Provide("Common::MatchData::Load", Common::MatchData::Load);
    // The order counts: the cinematics get the level ids out of the buffer that the first call
    // sets up.
    StartSteps::Provide("LoadLevelData::InitFlatBuffCache", [] {
        LoadLevelData::InitFlatBuffCache();
        PZ::GameData::InitRandomCinematics(LoadLevelData::GetLevelIDInBuff());
    });
    StartSteps::Provide("Common::Connection::AddListener", [] {
        Common::Connection::Instance().AddListener(
            {&Common::ViewManager::Instance(), &Common::ViewManager::ReceiveMessage});
    });
    StartSteps::Provide("Common::VurireMatchAI::ShutDownEngine", VurireMatchAI::ShutDownEngine);

    VurireMatchAI::OnStartFailed.RemoveListener(&TellStartFailed);   // of a game before this one
    VurireMatchAI::OnStartFailed.AddListener(&TellStartFailed);

    // A reference, so the assignments below reach the shared calls and not a copy.
    PZ::MatchContextCalls& calls = PZ::ContextCalls();
    calls.loadStadium = LoadStadiumData::Load;
    calls.hasTutorialHint = [](int levelId) { return LoadTutorial::GetTutorialHint(levelId) != nullptr; };
}
