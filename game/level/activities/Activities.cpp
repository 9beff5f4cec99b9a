/*
 * Decides when three of the activities are open, and ties all four to start-up, to server messages
 * and to the saved config. Register provides a start step for each slot; the step hands the stored
 * round to its activity and then asks the server for the current one. The answer arrives in
 * OnReceiveMsg, goes through SetConfig and replaces the stored copy. The table of slots and All
 * are matched by index alone, so a change of order in one needs the same change in the other.
 */
#include "game/level/activities/Activities.h"

#include "game/foundation/MonoHelper.h"
#include "game/foundation/start/StartSteps.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/net/activities/ActivityRequests.h"
#include "game/net/activities/ActivitySave.h"
#include "game/net/link/GameConnection.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/GuildSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/scene/Registry.h"

using PZ::ABTest;

bool LegendaryMatchManager::Available() const {
    // Strictly greater: with a MaxSceneId of 300, a progress of 300 keeps it shut and 301 opens
    // it.
    return Activity::Available() && GameProgress::RawProgress() > ABTest::MaxSceneId();
}

bool LegendaryMatchManager::CheckPrompt() const {
    // The base check calls the virtual Available, so the rule on progress above applies here too.
    return Activity::CheckPrompt() && PZ::CurrentMode().IsLegendaryMatch;
}

bool StarTournamentManager::Available() const {
    return Activity::Available() && ABTest::StarTournament() && ReachesLevelLimit();
}

bool TeamTournamentManager::Available() const {
    const Srv::GuildAllInfo* guild = GuildSave::GetGuildAllInfo();
    // The pointer is tested before the id is read, and an id of -1 counts as having no guild.
    return Activity::Available() && ABTest::TeamTournament() && guild && guild->guildid() != -1 &&
           ReachesLevelLimit();
}

namespace Activities {

namespace {

/// In the order of `All`.
constexpr struct {
    const char* startStep;
    const char* logName;
    Srv::CommonActivityConfig* (Srv::ServerConfig::*stored)();
} slots[] = {
    {"CarnivalManager::Init", "carnival", &Srv::ServerConfig::mutable_carnival},
    {"LegendaryMatchManager::Init", "champion league", &Srv::ServerConfig::mutable_championleague},
    {"StarTournamentManager::Init", "star tournament", &Srv::ServerConfig::mutable_startournament},
    {"TeamTournamentManager::Init", "team tournament", &Srv::ServerConfig::mutable_teamtournament},
};

Srv::CommonActivityConfig& StoredConfig(size_t slot) {
    // A protobuf mutable accessor creates a message that is absent, so there is an object to refer
    // to even before anything was stored.
    return *(PlayerSetting::setting().mutable_serverconfig()->*slots[slot].stored)();
}

/// With the stored round, so that it goes on without a server until its end.
void Start(size_t slot) {
    Activity& activity = *All()[slot];
    activity.SetConfig(&StoredConfig(slot));
    ActivityRequests::LoadActivity(activity.Config);
}

// Takes the slot by value, because the routine goes on after the message handler that started it
// has returned.
rt::Routine DelayLoadActivity(size_t slot) {
    co_await rt::Seconds(2);
    ActivityRequests::LoadActivity(All()[slot]->Config);
}

void OnReceiveMsg(const Common::GameMessage& message) {
    // Membership of a guild decides whether the team tournament is open, so news of the guild asks
    // for its round again. The loop below still sees the same message.
    if (message.OpCode == Srv::GET_MY_GUILDINFO && !ABTest::SimpleStyle())
        ActivityRequests::LoadActivity(TeamTournamentManager::Instance().Config);
    for (size_t slot = 0; slot < std::size(slots); ++slot) {
        Activity& activity = *All()[slot];
        if (message.OpCode == activity.Config.CodeLoad) {
            const auto config = message.Parse<Srv::CommonActivityConfig>();
            rt::Log::Info("load {0} :{1}", slots[slot].logName, config.id());
            // SetConfig copies what it needs before it returns, so the address of this local is
            // enough.
            activity.SetConfig(&config);
            // Stored even when SetConfig found no usable round in it, so an empty answer also
            // replaces the older round.
            StoredConfig(slot) = config;   // reaches the disk with the next change
        } else if (message.OpCode == activity.Config.CodeUnclaimed) {
            const auto unclaimed = message.Parse<Srv::UnclaimedCommonActivities>();
            rt::Log::Info("acquired unclaimed {0}s {1}", slots[slot].logName, unclaimed.ids_size());
            // Replaces the whole list, so a repeated answer adds no duplicates.
            activity.UnclaimedRankingRewards.assign(unclaimed.ids().begin(), unclaimed.ids().end());
        } else if (message.OpCode == activity.Config.CodeForceSettle) {
            Common::MonoHelper::StartCoroutine(DelayLoadActivity(slot));
        }
    }
}

}   // namespace

std::array<Activity*, 4> All() {
    return {&CarnivalManager::Instance(), &LegendaryMatchManager::Instance(),
            &StarTournamentManager::Instance(), &TeamTournamentManager::Instance()};
}

std::array<Activity*, 2> Tournaments() {
    return {&StarTournamentManager::Instance(), &TeamTournamentManager::Instance()};
}

void Register() {
    rt::Register<CarnivalMask>("CarnivalMask");
    for (size_t slot = 0; slot < std::size(slots); ++slot)
        Common::StartSteps::Provide(slots[slot].startStep, [slot] { Start(slot); });
    GameConnection::AddListener(&OnReceiveMsg);
    PZ::ContextCalls().legendaryTotalScore = [] { return LegendaryMatchManager::Instance().GetTotalScore(); };
}

void SwitchActivityDebug(bool debug) {
    // Switched before the loop, so that the requests there are made in the new mode.
    ActivityConfig::DebugMode() = debug;
    PlayerSetting::setting().mutable_serverconfig()->Clear();
    for (Activity* activity : All()) {
        ActivitySave::Forget(activity->Config.Tag, debug);
        // With -1 HasConfig is false, so the old round counts as over until SetConfig takes an
        // answer.
        activity->Config.id = -1;
        ActivityRequests::LoadActivity(activity->Config);
    }
    rt::Settings::SetInt("activity_debug_mode", debug);
    PlayerSetting::Save();
}

}   // namespace Activities
