/*
 * Answers what the current match can cost the player, and carries out the loss. The small
 * questions about mode, progress and events are combined by AtStake into what is named to him, and
 * GiveUpStreaks ends the rows of wins under the same career and streak conditions. CountCombo
 * keeps a separate tally of wins and defeats in the local save.
 */
#include "game/match/controller/RunningEvents.h"

#include "game/avatar/collection/JigsawEvent.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/controller/Rewind.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace PZ::RunningEvents {

bool IsCareerMatch() {
    return !CurrentMode().DailyLevels();
}

bool IsFrontier() {
    // With progress at 7, scenes 7 and up are frontier and scene 6 is a replay.
    return GameProgress::Progress() <= CurrentMode().MatchSceneId;
}

bool CountsForStreaks() {
    return IsFrontier() || GameProgress::RawProgress() > ABTest::MaxSceneId();
}

bool JigsawWantsCoins() {
    if (!ABTest::SimpleStyle()) return false;   // there it has no place
    return JigsawEvent::JigsawActivity() && !JigsawEvent::IsComplete() &&
           RemoteAssetLoaderCommon::IsAssetsLoaded("activity");
}

bool IsBuilding() {
    return IsCareerMatch() && EventFlags::OuterBuildEnabled() &&
           !OuterBuildManager::Instance().HasSceneBuildCompleted() && Common::Util::IsAssetsReady("activity");
}

Stakes AtStake() {
    // Daily levels and replays before the career's end leave both streaks alone, so neither event
    // is at stake there.
    const bool canEndStreaks = IsCareerMatch() && CountsForStreaks();
    OuterBuildManager& building = OuterBuildManager::Instance();
    // If the multiplier for one win is 1, a next multiplier of 1 loses nothing, while 2 is at
    // stake.
    return {.building = canEndStreaks && IsBuilding() && EventFlags::OuterBuildMultiplierEnabled() &&
                        building.NextMultiplier() > building.GetMultiplier(1),   // a first win has that again
            .jigsaw = canEndStreaks && JigsawWantsCoins() &&
                      GameDataEffective::Now().WinningStreakMulitpleNextIndex() >= 1,
            .firstTry = SeasonAwardManager::ShouldPromptFirstClearLoss(),
            .boosts = Rewind::ShowBuffLost()};
}

void GiveUpStreaks() {
    // The season's attempt sits behind this condition too, so a replay does not invalidate it.
    if (!IsCareerMatch() || !CountsForStreaks()) return;
    GameDataEffective::Now().SetWinningStreakCount(0);
    GameDataEffective::Now().SetSeasonWinningStreakCount(0);
    OuterBuildManager::Instance().ResetWinningStreak();
    SeasonAwardManager::InvalidateAttempt();
}

void CountCombo(bool won) {
    if (GameProgress::RawProgress() <= ABTest::MaxSceneId() && !CurrentMode().IsLegendaryMatch) return;
    Srv::LocalSave& save = LocalDataBase::Data();
    // Each result raises one count and clears the other: after three wins, a defeat leaves 0 and
    // 1.
    save.set_win_combo(won ? save.win_combo() + 1 : 0);
    save.set_lose_combo(won ? 0 : save.lose_combo() + 1);
    // The counts were written straight into the save object, so the change has to be reported
    // separately.
    PlayerSetting::MarkLocalDirtyFlag();
}

}   // namespace PZ::RunningEvents
