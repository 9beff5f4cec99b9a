/*
 * Makes the men of a level stronger or weaker by running a chain of passes over one TeamStrength.
 * OnAsked is the way in: it empties the shared record of keeper properties and, while the input
 * sequence has not passed 0, runs ApplyDifficulty. The order of the passes decides the outcome,
 * since a later one overrides an earlier one for the same team. A rewind paid with a video enters
 * by its own method, and a saved flag lets the next ApplyDifficulty take its relief into account
 * again.
 */
#include "game/match/controller/MatchDifficulty.h"

#include <algorithm>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/level/events/ChampionRoad.h"
#include "game/match/controller/DeveloperControls.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/controller/TeamStrength.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

constexpr int ownTeam = 0, otherTeam = 1;

bool IsStarTraining() {
    return GameData::IsTrainingStar(CurrentMode().MatchSceneId);
}

bool UsesDifficultyRange() {
    return ABTest::AutoDifficultyRange() || ABTest::AutoDifficultyShortLevelRange();
}

// The relief is meant for the newest scene of the career. Its size must be at least 1, since 0
// would change nothing and yet be saved as used.
bool MayEaseAfterRewind() {
    return RunningEvents::IsCareerMatch() && RunningEvents::IsFrontier() &&
           ABTest::AutoDifficultyDownRewind() >= 1;
}

// The three flags are independent, so several passes may run in one call. Their order matters: the
// level of the PK flag comes last and has the final word on the opponents.
void RegulateDailyChallenge(TeamStrength& strength) {
    if (ABTest::DailyChallengeDynamicDifficulty())
        strength.ResetPlayerProperty(StoredDifficulty::CalculateDailyChallengeDiff(false, true), otherTeam);
    if (ABTest::DailyChallengeDifficultyRegulate())
        strength.RegulateDCPlayerProperty(StoredDifficulty::Tier());
    if (ABTest::DailyChallengePK())
        strength.MutatePlayerProperty(ABTest::DailyChallengePKDifficulty(), otherTeam, 1, true);
}

void RegulateChampionRoad(TeamStrength& strength) {
    // The first number of the row is a threshold for the saved count, the next two are levels, and
    // the last two are their upper limits. With the row 10, 3, 1, 0.9, 0.8 a count of 12 gives
    // level 1 with limit 0.8, and a count of 9 gives level 3 with limit 0.9. A shorter row leaves
    // the teams as they are.
    const std::vector<float> row = GameData::GetInstanceAutoDiffConfig(ChampionRoad::MainChapterCount());
    if (row.size() < 5) return;
    const bool watchesVideos = static_cast<float>(EasySave::GetInt(saveKey::rvCount, 0)) >= row[0];
    strength.MutatePlayerProperty(rt::ToIntClamped(row[watchesVideos ? 2 : 1]), otherTeam,
                                  row[watchesVideos ? 4 : 3], true);
}

void ResetTeamsOfLevel(TeamStrength& strength) {
    const auto [own, other] = ABTest::LevelDifficultyTeamAI();
    const int level = MatchLevels::CurrentLevelId();
    // Applies to level ids from 11001 to 13348. The settings count from 1 and 0 means unset, so 3
    // and 1 reset the teams with 2 and 0. If one of the two is unset, neither team is touched.
    if (level <= 11000 || level > 13348 || own < 1 || other < 1) return;
    strength.ResetPlayerProperty(own - 1, ownTeam);
    strength.ResetPlayerProperty(other - 1, otherTeam);
}

/// True when it has changed him for want of a network.
bool RaiseKeeper(TeamStrength& strength) {
    // Two reasons can raise the opposing keeper, and the larger level wins. If the offline reason
    // gives 3 and the camera gives 2, he is changed by 3. The camera adds nothing in the first
    // level of a scene.
    const bool isOffline = ABTest::IncreaseDifficultyNoInternet(),
               followsCamera = ABTest::CameraAutoModified();
    if ((!isOffline && !followsCamera) || GameDataEffective::Now().ScoreMode) return false;
    const bool isLast = MatchLevels::LevelIndex() == MatchLevels::LastPlayableLevelIndex();
    const int forOffline = !isOffline ? 0
                           : isLast   ? ABTest::AutoDifficultyGoalieLast()
                                      : ABTest::AutoDifficultyGoalieOther();
    const int forCamera = followsCamera && MatchLevels::LevelIndex() != 0 ? GameData::GKMAct() : 0;
    // The camera's flag lifts the limit to 1 even when the offline reason supplies the level. The
    // configured limit holds when the offline reason stands alone.
    const float most = followsCamera ? 1 : ABTest::AutoDifficultyGoalieLimit();
    // The change comes first in the condition, so it is made even if only the camera asked for it.
    // The result is then false, because it answers for the offline reason alone.
    return strength.MutatePlayerPropertyById(std::max(forOffline, forCamera), otherTeam, 0, most) &&
           isOffline;
}

// Sets the opponents by whether a rewind is within reach, through a loaded ad or a coin. The first
// setting is for a player who can't rewind, the second for the first playable level, the third for
// the levels after it. Penalty saves and star training are left out.
void RegulateByRewindAtHand(TeamStrength& strength) {
    if (!ABTest::AutoDifficultyRewindAvaliable() || !RunningEvents::IsCareerMatch() ||
        GameDataEffective::Now().SavePenalty || IsStarTraining())
        return;
    const bool canRewind = AdsManager::Instance().IsRewardAdLoaded() || RewindCoinData::Count() > 0;
    const bool isFirst = MatchLevels::LevelIndex() == MatchLevels::FirstPlayableLevelIndex();
    const int level = !canRewind ? ABTest::AutoDifficultyRewindAvaliableConfig1()
                      : isFirst  ? ABTest::AutoDifficultyRewindAvaliableConfig2()
                                 : ABTest::AutoDifficultyRewindAvaliableConfig3();
    strength.MutatePlayerProperty(level, otherTeam, 1, true);
}

}   // namespace

MatchDifficulty::MatchDifficulty(Match& match, DeveloperControls& developer)
    : match(match), developer(developer) {}

// The flag about the offline keeper is written at the first decision only, so it keeps its value
// through the rest of the level. A rewind to the start, with a sequence of 0 or less, works
// everything out anew.
void MatchDifficulty::OnAsked() {
    OppoGKProperties.clear();
    if (match.ballDestInput->InputSequenceId() <= 0) IncreasedDifficultyNoInternet = ApplyDifficulty();
}

/// Every pass starts from the level's own values, so a later one replaces an earlier one for the same team.
bool MatchDifficulty::ApplyDifficulty() {
    TeamStrength strength(match, OppoGKProperties);
    strength.ApplyTeamBoost();
    // These branches exclude one another, and the failures come first: when that pass applies, the
    // ones for the daily challenge and the champion road are skipped.
    if (ABTest::AdjustDifficultyByFail() && RunningEvents::IsFrontier() && !IsStarTraining()) {
        const int level = StoredDifficulty::LevelByFailures();
        developer->ShowDifficultyLevel(level);
        strength.MutatePlayerProperty(level, otherTeam, 1, true);
    } else if (CurrentMode().DailyChallenge) {
        RegulateDailyChallenge(strength);
    } else if (CurrentMode().InInstance) {
        RegulateChampionRoad(strength);
    }
    ResetTeamsOfLevel(strength);
    // A saved 1 means that relief was already granted, so it is included again here. Otherwise a
    // restart of the level would take it back.
    RegulateCareer(MayEaseAfterRewind() && EasySave::GetInt(saveKey::diffDownRewind, 0) == 1);
    // The answer is kept in a local because two passes still have to follow, and they must not
    // change what is reported.
    const bool isHarderOffline = RaiseKeeper(strength);
    RegulateByRewindAtHand(strength);
    // The modifier comes last and therefore overrides what RaiseKeeper set. A value of 0 leaves
    // him alone.
    if (const int level = ABTest::GKAbilityModifier())
        strength.MutatePlayerPropertyById(level, otherTeam, 0, 1);
    return isHarderOffline;
}

// With a range in force the relief is worked into it. Otherwise it is applied by itself, so a
// setting of 2 moves the opponents by -2. Two separate passes would not add up, as the second
// would replace the first.
void MatchDifficulty::RegulateCareer(bool diffDownRewind) {
    if (UsesDifficultyRange())
        RegulateAutoDifficultyRange(diffDownRewind);
    else if (diffDownRewind)
        MutatePlayerProperty(-ABTest::AutoDifficultyDownRewind(), otherTeam, 1, true);
}

void MatchDifficulty::LowerDifficultyAfterVideoRewind() {
    // Any flag other than 0 ends the call, so a second rewind doesn't ease the level further. The
    // flag is saved after the change and is what ApplyDifficulty looks for.
    if (!MayEaseAfterRewind() || EasySave::GetInt(saveKey::diffDownRewind, 0) != 0) return;
    RegulateCareer(true);
    EasySave::SetInt(saveKey::diffDownRewind, 1);
}

// Adds the relief for failures and the offset of the player's rank into one wish, each under its
// own flag, and has Shift split it between the two teams. The rank's offset depends on the index
// of the level and on how many the scene has.
void MatchDifficulty::RegulateAutoDifficultyRange(bool diffDownRewind) {
    const PZLevel::LevelData* level = MatchLevels::PlayableLevel();
    if (!level) return;
    int wanted = ABTest::AutoDifficultyShortLevelRange() ? StoredDifficulty::ReliefByFailures() : 0;
    if (ABTest::AutoDifficultyRange())
        wanted += GameData::GetCurrentPlayerRankConfig(false).offsets.At(
            {MatchLevels::LevelIndex(), static_cast<int>(MatchLevels::Entries().size())});
    const auto [own, other] = TeamStrength::Shift(level->Team1DatabaseId(), level->Team2DatabaseId(), wanted);
    MutatePlayerProperty(own, ownTeam, 1, true);
    // The relief is taken from the opponents' share alone. If Shift gives them -1 and the setting
    // is 2, they go down by 3 while the player's own team keeps its share.
    MutatePlayerProperty(other - (diffDownRewind ? ABTest::AutoDifficultyDownRewind() : 0), otherTeam, 1,
                         true);
}

// Builds a TeamStrength for this one call. It shares the record of keeper properties with the
// chain in ApplyDifficulty, so that record must outlive both.
void MatchDifficulty::MutatePlayerProperty(int level, int teamId, float max, bool includeKeeper) {
    TeamStrength(match, OppoGKProperties).MutatePlayerProperty(level, teamId, max, includeKeeper);
}

}   // namespace PZ
