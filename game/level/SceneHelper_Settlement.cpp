// The way back to the career map pays what the career has earned since the last visit.

#include <algorithm>

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/level/ProgressJumpMarker.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/platform/consent/UmpManager.h"
#include "game/platform/help/Win_Review.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

CareerRewards& CareerRewards::Now() {
    static rt::Static<CareerRewards> rewards;
    return *rewards;
}

std::optional<CareerRewards::Bag> CareerRewards::Cards::UnclaimedAt(int scene) const {
    const std::optional<Bag> bag = bagAt(scene);
    return bag && bag->scene > lastClaimedScene() ? bag : std::nullopt;
}

static constexpr const char *unseenItems = "unseen_items", *unseenCards = "unseen_cards",
                            *unseenStars = "unseen_stars", *unseenTickets = "unseen_tickets";

CareerRewards::Unseen CareerRewards::Unseen::Stored() {
    Unseen won{.newCards = EasySave::GetInt(unseenCards, 0),
               .stars = EasySave::GetInt(unseenStars, 0),
               .tickets = EasySave::GetInt(unseenTickets, 0)};
    for (const std::string& part : rt::Split(EasySave::GetString(unseenItems, ""), ','))
        if (int item = 0; rt::TryParse(part, item)) won.items.push_back(item);
    return won;
}

void CareerRewards::Unseen::Store() const {
    std::string list;
    for (const int item : items) list += (list.empty() ? "" : ",") + rt::ToText(item);
    EasySave::SetString(unseenItems, list);
    EasySave::SetInt(unseenCards, newCards);
    EasySave::SetInt(unseenStars, stars);
    EasySave::SetInt(unseenTickets, tickets);
}

namespace {

/// The map lists what was paid unseen before anything else is opened.
bool IsListDue() {
    return CareerRewards::Unseen::Stored().IsAny();
}

void RaiseChestProgress(int scene) {
    if (LocalDataBase::TourChestProgress() < scene) LocalDataBase::SetTourChestProgress(scene);
}

/// Reward and mark change in the same frame, so a save holds both or neither.
std::vector<int> ClaimChest(int scene, bool withBonus) {
    std::vector<int> items = CareerRewards::Now().chests.claim(scene, withBonus);
    RaiseChestProgress(scene);
    return items;
}

void ClaimUnseen(int scene) {
    CareerRewards::Unseen won = CareerRewards::Unseen::Stored();
    for (const int item : ClaimChest(scene, false))
        if (std::ranges::count(won.items, item) == 0) won.items.push_back(item);
    won.Store();
}

/// True when it has completed a round.
bool OpenUnseen(const CareerRewards::Bag& bag) {
    const auto [newCards, stars, endsRound] = CareerRewards::Now().cards.open(bag);
    CareerRewards::Unseen won = CareerRewards::Unseen::Stored();   // with what the album's end has paid
    won.newCards += newCards;
    won.stars += stars;
    won.Store();
    return endsRound;
}

/// Up to this scene.
void ClaimChestsBehind(int mark, int last) {
    for (int scene = mark + 1; scene <= last; ++scene)
        if (CareerRewards::Now().chests.at(scene) != CareerRewards::ChestType::None) ClaimUnseen(scene);
    RaiseChestProgress(last);
}

/// Those of the matches before the first bag of cards: the other style leaves them to the map. An earlier
/// version lost them on the way. It marked them as dealt with, so their claims have to tell.
void ClaimChestsBeforeCards() {
    constexpr const char* areLostOnesBack = "lost_chests_are_back";
    int mark = LocalDataBase::TourChestProgress();
    if (!EasySave::HasInt(areLostOnesBack)) mark = std::min(mark, CareerRewards::Now().chests.lastOpened());
    EasySave::SetInt(areLostOnesBack, 1);
    ClaimChestsBehind(mark, PZ::ABTest::CardCollectionLevel() - 1);
}

/// Something else waits for the player's attention on the map.
bool IsMapBusy() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    const int scene = context.LastPlayedScene > 0 ? context.LastPlayedScene : GameProgress::Progress();
    const bool isFirstArrival = scene >= GameProgress::RawProgress() &&
                                rt::Settings::GetInt("popped_match_info") < scene &&
                                !rt::Settings::Has("flag_back_from_locker");
    return SceneHelper::NeedGoToTransfer() || (isFirstArrival && Win_Review::CheckPopReview(true)) ||
           LocalDataBase::NeedPickNumber() != 0 || context.DailyChallengeJustFinished ||
           Common::ViewManager::Instance().WindowCount() > 0 || GameProgress::NeedEnterName();
}

bool IsSupplementaryInterstitialDue() {
    return SceneHelper::AllowSupplementaryInterstitial() &&
           GameProgress::Progress() >= PZ::ABTest::SimpleInterstitialEnterGameLevel() &&
           PZ::ABTest::SimpleInterstitialEnterGamePlan() == 0 &&
           !AdsManager::Instance().InterstitialFirstTimeDisplayed && !IsMapBusy() &&
           !(GameProgress::Progress() >= PZ::ABTest::AdmobUMPLevel() && UmpManager::Required());
}

/// True when the last bag is to be opened before the player's eyes. One that completes a round is the last
/// for now: the others belong to the next, which begins when the player has got his bonus.
bool SettleCardBags() {
    const PlayerSetting::Together together;
    const CareerRewards::Cards& cards = CareerRewards::Now().cards;
    const int finished = GameProgress::RawProgress() - 1;
    RaiseChestProgress(finished);
    const std::vector<CareerRewards::Bag> bags = cards.pendingBags();
    if (!cards.isEnabled()) return false;
    for (const CareerRewards::Bag& bag : bags) {
        if (!cards.hasDropTable(bag.type)) {   // its scene would pay nothing, and come again for ever
            rt::Log::Error("the bag of scene {0} has type {1}, which holds nothing", bag.scene, bag.type);
            cards.markClaimed(bag.scene);
        } else if (bag.scene == finished) {
            if (IsListDue() || !cards.areAssetsReady()) return false;
            cards.prepareScene(bag);
            return true;
        } else if (OpenUnseen(bag)) {
            return false;
        } else if (!cards.isEnabled()) {
            cards.markClaimed(finished);
            PlayerSetting::Save();
            return false;
        }
    }
    return false;
}

/// True when the chest of the match just won is to be opened before the player's eyes.
bool SettleChests() {
    const CareerRewards& rewards = CareerRewards::Now();
    const int finished = GameProgress::RawProgress() - 1;
    ProgressJumpMarker::Clear();
    for (int scene = LocalDataBase::TourChestProgress() + 1; scene <= finished; ++scene) {
        const CareerRewards::ChestType type = rewards.chests.at(scene);
        if (type == CareerRewards::ChestType::None) continue;
        if (scene < finished) {
            ClaimUnseen(scene);
            continue;
        }
        if (IsListDue()) return false;
        rewards.chests.prepareScene(scene, type, [scene](bool withBonus) {
            if (!withBonus && LocalDataBase::TourChestProgress() >= scene) return;
            ClaimChest(scene, withBonus);
            CareerRewards::Now().cards.markClaimed(scene);
        });
        return true;
    }
    RaiseChestProgress(finished);
    rewards.cards.markClaimed(finished);
    return false;
}

void CollectJumpBackfillChests() {
    const PlayerSetting::Together together;
    const std::optional<int> target = ProgressJumpMarker::TryGet();
    if (!target) return;
    const CareerRewards& rewards = CareerRewards::Now();
    const int hi = std::min(*target, GameProgress::Progress()) - 1;
    const int lo = std::max(LocalDataBase::TourChestProgress(), rewards.cards.lastClaimedScene());
    rt::Log::Info("[JumpBackfill] target {0}, hi {1}, lo {2}", *target, hi, lo);
    if (lo < hi) {
        ClaimChestsBehind(lo, hi);
        rewards.cards.markClaimed(hi);
    }
    ProgressJumpMarker::Clear();
    PlayerSetting::Save();
}

}   // namespace

/// The scenes of chest and bag come back here when they close, until nothing is due.
void SceneHelper::SwitchToLevelSelect(Done switchCallback, bool start) {
    if (!PZ::ABTest::SimpleStyle()) return SwitchToMainMenu(std::move(switchCallback));
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    if (context.DailyLevels() || context.JigsawActivity)
        (void)PZ::GameDataEffective::SetupForSeason(GameProgress::Progress());   // the map opens all the same
    const Done done = [switchCallback, hasAdvert = !start && IsSupplementaryInterstitialDue()] {
        if (hasAdvert)
            AdsManager::Instance().InterstitialFirstTimeDisplayed = AdsManager::Instance().ShowInterstitialAd(
                "enter_game_supplementary", PZ::ABTest::SimpleInterstitialFrequency());
        if (switchCallback) switchCallback();
    };

    const CareerRewards::Cards& cards = CareerRewards::Now().cards;
    cards.ensureRound();
    if (!cards.hasPendingBonus()) {
        if (cards.isEnabled()) {
            ClaimChestsBeforeCards();
            CollectJumpBackfillChests();
            if (SettleCardBags()) return SwitchToCardCollectionOpen(done);
        } else if (SettleChests()) {
            return SwitchToOpenTourChest(done);
        }
    }
    LoadScenes({ScenePath::LevelTour}, {ScenePath::Stadiums, ScenePath::LockRomm, ScenePath::CollectionRoom},
               [done, &cards] {
                   if (cards.hasPendingWork() && !cards.isPlaying() && cards.areAssetsReady() && !IsListDue())
                       cards.resume(done);
                   else
                       done();
               });
}
