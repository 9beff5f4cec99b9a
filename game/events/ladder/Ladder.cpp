/*
 * Works out how waiting coins turn into paid steps, for the daily challenge and the jigsaw alike;
 * `isActivity` picks the save keys and the list of steps. `NextCount` only computes, and the coins
 * move when its result reaches `Store`, directly or through a grant, or when a chest is claimed. A
 * caller pays one step by badge, cards or chest and then asks again. Nothing is cached between
 * calls, so an answer taken before a store is out of date after it.
 */
#include "game/events/ladder/Ladder.h"

#include <algorithm>

#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/avatar/collection/JigsawEvent.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/ui/controls/Optional.h"

BonusLadder Ladder::Steps() const {
    const TourChestManager& chests = TourChestManager::Instance();
    return isActivity ? chests.JigsawActivityBonuses() : chests.DailyChallengeBonuses();
}

DailyChallengeBonus Ladder::Collecting() const {
    return TourChestManager::Instance().GetCollectingDailyChallengeBonus(isActivity, false);
}

int Ladder::Collected() const {
    return EasySave::GetInt(TourChestManager::CoinKey(isActivity), 0);
}

int Ladder::Uncollected() const {
    return EasySave::GetInt(TourChestManager::UncollectedCoinKey(isActivity), 0);
}

bool Ladder::IsComplete() const {
    return Collected() >= TourChestManager::Instance().GetLastDailyChallengeBonus(isActivity).Progress;
}

float Ladder::Stretch::CalcProgress(int coins) const {
    // From 10 over a span of 15, 13 coins give 0.2; counts outside the stretch are held to 0 or 1.
    return span > 0 ? rt::Clamp01(static_cast<float>(coins - from) / static_cast<float>(span)) : 1;
}

std::string Ladder::Stretch::Label(int coins) const {
    // The same 13 coins read "3/15". Without a span, a stretch that starts at 40 reads "40/40".
    return span > 0 ? rt::Format("{0}/{1}", std::clamp(coins - from, 0, span), span)
                    : rt::Format("{0}/{0}", from);
}

Ladder::Stretch Ladder::NextStretch() const {
    const int from =
        TourChestManager::Instance().GetLastCollectedDailyChallengeBonus(isActivity, false).Progress;
    return {from, Collecting().Progress - from};
}

Ladder::Count Ladder::NextCount() const {
    Count count{.step = Collecting(), .gained = Uncollected()};
    // The last step is paid once: what lies beyond it only waits.
    count.target = IsComplete() ? Collected() : std::min(Collected() + count.gained, count.step.Progress);
    // With 18 collected, 7 waiting and the step at 20, the target is 20 and 5 go on waiting. On a
    // complete ladder everything that waits stays so.
    count.extra = Collected() + count.gained - count.target;
    // The test for completeness keeps a finished ladder from reaching its last step a second time.
    count.reaches = !IsComplete() && count.target == count.step.Progress;
    return count;
}

void Ladder::Store(const Count& count) const {
    // Both numbers are totals, not additions, so storing the same count again leaves the coins as
    // they are.
    EasySave::SetInt(TourChestManager::CoinKey(isActivity), count.target);
    EasySave::SetInt(TourChestManager::UncollectedCoinKey(isActivity), count.extra);
    if (isActivity)
        EasySave::SetInt(PZ::JigsawEvent::RecordCoinString, count.target);
    else if (count.reaches)
        EventLog::LogEvent("daily_challenge_collected1", "vv", count.step.Progress);
}

void Ladder::GrantBadge(const Count& count) const {
    // The caller must pass a count that reaches its step, as nothing here tests it.
    BadgeList::Grant(count.step.RewardId());
    Store(count);
    EventLog::LogEvent("new_badge_collected", "progress", GameProgress::Progress());
    PZ::UI_LevelTour::RefreshHonourMark();
}

bool Ladder::GrantCards(const Count& count) const {
    if (!count.step.UseIdCard()) return false;
    // Keeps the present numbers, so that a refused grant can put them back and leave the step
    // unpaid. Its `reaches` stays false, so putting them back logs no collected step.
    const Count before{.step = count.step, .target = Collected(), .extra = Uncollected()};
    Store(count);   // first: giving the cards writes the save
    if (ChestSources::Now().grantCards(count.step.IdCard, count.step.Count)) return true;
    Store(before);
    return false;
}

ChestType Ladder::NextChest() const {
    const bool isBasic = Collecting().RewardId() == -1;
    return isActivity ? (isBasic ? ChestType::ActivityBasic : ChestType::Activity)
                      : (isBasic ? ChestType::DailyChallengeBasic : ChestType::DailyChallenge);
}

/// Shows the window again, unless it has ended meanwhile.
static std::function<void()> BackTo(rt::Object& shown, std::function<void()> closed) {
    return [window = rt::Ref<rt::Object>(shown), closed = std::move(closed)] {
        if (!window) return;
        window->SetActive(true);
        closed();
    };
}

bool Ladder::OpenCards(rt::Object& window, std::function<void()> closed) {
    const CareerRewards::Cards& cards = CareerRewards::Now().cards;
    // On a refusal the window stays up and `closed` is not kept, so the caller has to go on by
    // itself.
    if (cards.isPlaying() || !cards.areAssetsReady()) return false;
    window.SetActive(false);
    cards.resume(BackTo(window, std::move(closed)));
    return true;
}

void Ladder::OpenChest(rt::Object& shown, std::function<void()> closed) const {
    // Fixed now and captured by the claim: once the step is paid, `NextChest` would speak of the
    // following one.
    const ChestType type = NextChest();
    const rt::Ref<rt::Object> window = shown;
    UI_OpenTourChest::Prepare({.SceneId = 1,
                               .ChestType = type,
                               .TourChestCallback =
                                   [type](bool isBonus) {
                                       return TourChestManager::Instance().ClaimChallengeReward(1, isBonus,
                                                                                                type);
                                   },
                               .CloseAction = BackTo(shown, std::move(closed))});
    SceneHelper::SwitchToOpenTourChest([window] { ui::Show(window, false); });
}

std::shared_ptr<rt::Sprite> Ladder::BadgeSprite(int id, bool isLocked) {
    // Ten ids share one outline: 31 and 34 both ask for "badge_locked3". Where that sprite is
    // missing, the badge itself is shown.
    if (auto outline = isLocked ? Sprite(rt::Format("badge_locked{0}", id / 10)) : nullptr) return outline;
    return Sprite(rt::Format("badge{0}", id));
}

std::shared_ptr<rt::Sprite> Ladder::CardSprite(const DailyChallengeBonus& step) {
    return !step.IsBadge() && step.UseIdCard() ? ChestSources::Now().cardSprite(step.IdCard) : nullptr;
}

std::shared_ptr<rt::Sprite> Ladder::Sprite(std::string_view name) {
    return Common::ResourcesManager::Instance().GetSprite(PZ::Const::Activity, name);
}
