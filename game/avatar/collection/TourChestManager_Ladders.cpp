// Where the player stands on the ladders of the events.

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/avatar/collection/JigsawEvent.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"

namespace {

// Finds the step of a prize ladder that the player stands on, and moves the saved position once a
// prize is taken. The coin ladders are cut down to the current event and measured against two
// saved amounts, the banked coins and those not collected yet. StepOfClaim picks the step for a
// kind of chest and NoteStepTaken records it; the first must be asked before the second, which
// changes the very keys it reads. This blank step answers where a ladder has nothing to offer.
constexpr DailyChallengeBonus blankStep{.Id = 1};

BonusLadder StepsOfEvent(const BonusLadder& ladder, int eventId) {
    BonusLadder steps;
    for (const DailyChallengeBonus& step : ladder)
        if (step.EventId == eventId) steps.push_back(step);
    return steps;
}

std::optional<DailyChallengeBonus> StepAtLevel(const BonusLadder& ladder, int level) {
    const auto found = std::ranges::find(ladder, level, &DailyChallengeBonus::Level);
    return found == ladder.end() ? std::nullopt : std::optional(*found);
}

/// Whose chest is due. An earlier version had another prize in the last one: that chest stays due until the
/// player has what it holds now.
int NextDuelTier(const BonusLadder& prizes) {
    // The save holds the tier to give next, not the last one given, so a new player starts at 1.
    const int next = EasySave::GetInt(saveKey::pvpBonusRank, 1);
    // The test for an empty ladder comes first because back() needs an element.
    const bool hasAll =
        prizes.empty() || AvatarManager::Instance().IsItemUnLocked(std::abs(prizes.back().RewardId()), false);
    // If the last prize has Level 5 and the save says 6, a player without that item gets 5 again,
    // and one who has it stays at 6.
    return hasAll ? next : std::min(next, prizes.back().Level);
}

// Banked coins alone tell which steps have been claimed. With `total` the coins still to be
// collected count too, which tells how far the player could claim.
int LadderCoins(bool isActivity, bool total) {
    return EasySave::GetInt(TourChestManager::CoinKey(isActivity), 0) +
           (total ? EasySave::GetInt(TourChestManager::UncollectedCoinKey(isActivity), 0) : 0);
}

// The place of the first step that costs more than the coins is also the number of steps reached,
// provided Progress ascends. With 10, 30, 60 and 30 coins it is 2, as a step met exactly counts.
// When all are reached it equals the size, so callers must not index with it unchecked.
size_t StepsReached(const BonusLadder& ladder, int coins) {
    return std::ranges::find_if(ladder, [=](const auto& step) { return step.Progress > coins; }) -
           ladder.begin();
}

}   // namespace

const char* TourChestManager::CoinKey(bool isActivity) {
    return isActivity ? PZ::JigsawEvent::JigsawActivityCoinString : saveKey::dailyChallengeCoins;
}

const char* TourChestManager::UncollectedCoinKey(bool isActivity) {
    return isActivity ? PZ::JigsawEvent::JigsawActivityUncollectCoinString
                      : saveKey::dailyChallengeUncollectCoins;
}

// An event without steps of its own gets the whole table. The jigsaw ladder has no such fallback
// and can be empty.
BonusLadder TourChestManager::DailyChallengeBonuses() const {
    const BonusLadder steps = StepsOfEvent(dailyChallengeBonuses, PZ::ABTest::DailyChallengeEventId());
    return steps.empty() ? dailyChallengeBonuses : steps;
}

BonusLadder TourChestManager::JigsawActivityBonuses() const {
    return StepsOfEvent(jigsawActivityBonuses, PZ::JigsawEvent::JigsawCurrentId());
}

BonusLadder TourChestManager::LadderOf(bool isActivity) const {
    return isActivity ? JigsawActivityBonuses() : DailyChallengeBonuses();
}

DailyChallengeBonus TourChestManager::GetCollectingDailyChallengeBonus(bool isActivity, bool total) const {
    const BonusLadder ladder = LadderOf(isActivity);
    if (ladder.empty()) return blankStep;
    // The step being worked towards. On 10, 30, 60 with 10 coins it is the one at 30; with 75
    // coins the index would be 3, so it is held at the last step.
    return ladder[std::min(StepsReached(ladder, LadderCoins(isActivity, total)), ladder.size() - 1)];
}

DailyChallengeBonus TourChestManager::GetLastCollectedDailyChallengeBonus(bool isActivity, bool total) const {
    const BonusLadder ladder = LadderOf(isActivity);
    const size_t reached = StepsReached(ladder, LadderCoins(isActivity, total));
    // Covers the empty ladder as well, since no step can be reached there.
    return reached == 0 ? blankStep : ladder[reached - 1];
}

DailyChallengeBonus TourChestManager::GetLastDailyChallengeBonus(bool isActivity) const {
    const BonusLadder ladder = LadderOf(isActivity);
    return ladder.empty() ? blankStep : ladder.back();
}

int TourChestManager::GetLastBonusIdForLog(bool isActivity, bool total) const {
    return std::abs(GetLastCollectedDailyChallengeBonus(isActivity, total).RewardId());
}

// Can be run again and again: a badge already in the list is not added. Only banked coins count,
// so a step that is reached but not claimed gives no badge here.
void TourChestManager::SupplementChallengeBonus(bool isActivity) const {
    const std::vector<Badge> badges = BadgeList::Read();
    const int coins = LadderCoins(isActivity, false);
    for (const DailyChallengeBonus& step : LadderOf(isActivity))
        if (step.Progress <= coins && step.IsBadge() &&
            std::ranges::count(badges, step.RewardId(), &Badge::Id) == 0)
            BadgeList::Append(step.RewardId());
}

void TourChestManager::StepCoinsBack(bool isActivity) {
    const BonusLadder ladder = LadderOf(isActivity);
    const int coins = LadderCoins(isActivity, false);
    // Only a last step with Level 0 repeats, and only once its coins are there.
    if (ladder.empty() || ladder.back().Level != 0 || coins < ladder.back().Progress) return;
    // Takes off the distance between the last two steps. On 10, 30, 60 with 70 coins, 60 - 30 is
    // taken and 40 stay, so the last step is ahead again. A ladder of one step takes off its whole
    // Progress.
    const int before = ladder.size() > 1 ? ladder[ladder.size() - 2].Progress : 0;
    EasySave::SetInt(CoinKey(isActivity), coins - (ladder.back().Progress - before));
}

DailyChallengeBonus TourChestManager::GetPvpBonus(int level) const {
    // A level the table lacks gets the last step, so players beyond the end of the ladder still
    // see a prize.
    return StepAtLevel(PvpBonuses, level).value_or(PvpBonuses.empty() ? blankStep : PvpBonuses.back());
}

std::optional<DailyChallengeBonus> TourChestManager::GetNextPvpBonus(int level) const {
    // Takes the first match in table order, so the rows must be sorted by Level for this to be the
    // nearest one.
    for (const DailyChallengeBonus& step : PvpBonuses)
        if (step.Level > level && step.Id > 0) return step;
    return std::nullopt;
}

bool TourChestManager::HasPvpRankBonus() const {
    // A tier's chest is due only when the player has gone beyond it: with 3 next, tier 3 gives
    // nothing and tier 4 does.
    return NextDuelTier(PvPSpecialBonuses) < ChestSources::Now().duelTier();
}

std::optional<DailyChallengeBonus> TourChestManager::StepOfClaim(int sceneId, bool isBonus,
                                                                 ChestType type) const {
    switch (type) {
        case ChestType::Instance:
            return StepAtLevel(InstanceBonuses, sceneId);
        case ChestType::InstanceRotation:
            return StepAtLevel(InstanceRotationBonuses, sceneId);
        case ChestType::PvP:
            // Duel chests follow the saved level and ignore `sceneId`, which is the level to look
            // up for the instance, minigame and building chests.
            return GetNextPvpBonus(EasySave::GetInt(saveKey::pvpBonusLevel, 0));
        case ChestType::PvPSpecial:
            return StepAtLevel(PvPSpecialBonuses, NextDuelTier(PvPSpecialBonuses));
        case ChestType::Minigame:
            return StepAtLevel(MinigameBonuses, sceneId);
        case ChestType::OuterBuild:
            return StepAtLevel(ChestSources::Now().outerBuildBonuses(), sceneId);
        default:
            break;
    }
    const bool isActivity = IsActivityChest(type);
    // Without this check GetCollectingDailyChallengeBonus would answer with the blank step, and a
    // chest would be claimed that no ladder has.
    if (LadderOf(isActivity).empty()) return std::nullopt;
    // The first claim has moved the coins on, unless the step is the one that repeats.
    const DailyChallengeBonus next = GetCollectingDailyChallengeBonus(isActivity, false);
    // On steps 10, 30, 60, claiming the one at 30 sets the banked coins to 30. The collecting step
    // is then the one at 60, so the bonus claim looks back to find 30 again.
    return isBonus && next.Level != 0 ? GetLastCollectedDailyChallengeBonus(isActivity, false) : next;
}

void TourChestManager::NoteStepTaken(const DailyChallengeBonus& step, ChestType type) const {
    if (IsInstanceChest(type))
        ChestSources::Now().setChapterCollected(step.Level, type == ChestType::InstanceRotation);
    if (type == ChestType::PvP) EasySave::SetInt(saveKey::pvpBonusLevel, step.Level);
    // Stores the next tier, while the line above stores the level just taken. NextDuelTier and
    // GetNextPvpBonus read them in just that way.
    if (type == ChestType::PvPSpecial) EasySave::SetInt(saveKey::pvpBonusRank, step.Level + 1);
    if (!IsChallengeChest(type) && !IsActivityChest(type)) return;

    const bool isActivity = IsActivityChest(type);
    // Has to be summed before either key is written, as both amounts go into it.
    const int total = LadderCoins(isActivity, true);
    // Banks no more than the step costs and leaves the rest for later steps. With 10 banked, 35
    // uncollected and a step at 30, 30 are banked and 15 stay uncollected.
    const int kept = std::min(total, step.Progress);
    // The last jigsaw step has nothing after it to spend on, so the surplus is dropped.
    const bool endsJigsaw = isActivity && step.Progress == GetLastDailyChallengeBonus(true).Progress;
    EasySave::SetInt(CoinKey(isActivity), kept);
    EasySave::SetInt(UncollectedCoinKey(isActivity), endsJigsaw ? 0 : total - kept);
    if (isActivity) {
        EasySave::SetInt(PZ::JigsawEvent::RecordCoinString, kept);
        EventLog::LogEvent("jigsaw_reward_obtained1", "reward_id", step.Level);
    } else {
        EventLog::LogEvent("daily_challenge_collected1", "vv", step.Progress);
    }
}
