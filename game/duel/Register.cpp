/*
 * Connects the duel's code to the rest of the game. Windows and components are registered by name,
 * and functions of this folder are handed over as pointers, so that their callers need no header
 * of the duel.
 */
#include "game/duel/Register.h"

#include "game/avatar/collection/ChestSources.h"
#include "game/duel/OpponentAway.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpFallbackLevels.h"
#include "game/duel/PvpLocalResume.h"
#include "game/duel/PvpNetManager.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_QuitPvPConfirm.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/start/StartSteps.h"
#include "game/gamedata/GameDataEffective.h"
#include "runtime/scene/Registry.h"

void RegisterDuelLink() {
    rt::Register<OpponentAway>("OpponentAway");
    rt::Register<PvpNetManager>("PvpNetManager");
    rt::Register<Win_CheckConnection>("Win_CheckConnection");
    rt::Register<Win_QuitPvPConfirm>("Win_QuitPvPConfirm");
    rt::Register<Win_WeakConnection>("Win_WeakConnection");

    // Passed on by name and not called here.
    Common::StartSteps::Provide("PvpLocalResume::CheckOnLaunch", PvpLocalResume::CheckOnLaunch);
    // These slots are plain assignments, so a later one to the same slot would replace the duel's
    // function.
    PZ::ContextCalls().toLocalProfile = PvpProtoUtil::TryToLocalProfile;
    PZ::ContextCalls().forgetDuelLevels = PvpFallbackLevels::ResetForMatch;
    ChestSources::Now().duelTier = PvPTierInfo::CurrentTierId;
}
