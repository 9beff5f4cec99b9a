/*
 * Runs the card event on top of the tables and the save. Activate loads the tables, turns the save
 * to the current event and tries to start a round; a round counts as started once its exhausted
 * mark is in the save, and that mark also answers later questions about it. Granted bags and
 * wildcards wait in the save, and what still waits when the event changes or closes is paid out in
 * tickets.
 */
#include "game/cardcollection/rules/CardCollectionManager.h"

#include "game/avatar/collection/TourChestManager.h"
#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

void CardCollectionManager::Activate() {
    const int eventId = PZ::ABTest::CardCollectionEventId();
    if (eventId < 1) return;
    CardCollectionConfig::Load();
    if (CardCollectionConfig::BinderCount() == 0) return;   // an event of a later version: the album waits
    // Has to come before EnsureForEvent, since the waiting bags and wildcards are read from the
    // save while it is still the old one.
    if (!CardCollectionSave::IsForEvent(eventId)) PayForWaiting();   // of the event before
    CardCollectionSave::EnsureForEvent(eventId, GameProgress::RawProgress() - 1);
    PZ::CardFlags::UpdateCardCollectionJoinProgress();
    EnsureActiveRoundStarted();
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    // With the feature off the save has still been set up, but neither is a round started nor a
    // pack asked for.
    if (!loader || !PZ::CardFlags::CardCollectionEnabled()) return;
    for (const char* pack : {EventBundleName, CommonBundleName})
        loader->Load(pack, Common::RemotePackType::on_demand);
}

bool CardCollectionManager::EnsureSaveReady() {
    if (!IsActiveEvent()) Activate();
    return IsActiveEvent();
}

bool CardCollectionManager::IsActiveEvent() {
    return CardCollectionSave::IsForEvent(PZ::ABTest::CardCollectionEventId());
}

bool CardCollectionManager::IsCardCollectionClosed() {
    return CardCollectionSave::IsClosedForEvent(PZ::ABTest::CardCollectionEventId());
}

bool CardCollectionManager::IsCardCollectionAssetReady() {
    const bool hasEvent =
        RemoteAssetLoaderCommon::IsAssetsLoaded(EventBundleName);   // asking fetches: ask both
    return RemoteAssetLoaderCommon::IsAssetsLoaded(CommonBundleName) && hasEvent;
}

// --- Rounds

bool CardCollectionManager::IsRoundDue() {
    // Due means that no start is noted yet for the present round. BeginPendingRound writes that
    // note, so calling it twice starts a round once.
    return IsActiveEvent() && PZ::CardFlags::CardCollectionEnabled() && CardCollectionConfig::Loaded() &&
           !CardCollectionSave::HasPendingBonus() &&
           !CardCollectionSave::TryGetBonusExhaustRound(CardCollectionSave::Round()).has_value();
}

void CardCollectionManager::EnsureActiveRoundStarted() {
    if (!IsRoundDue()) return;
    SettleCompletedCardAvatars();
    BeginPendingRound();
}

void CardCollectionManager::BeginPendingRound() {
    if (!IsRoundDue()) return;
    const int round = CardCollectionSave::Round();
    const bool exhausted = AreCardPoolsExhausted();
    // With the pools exhausted, round 2 still starts as usual, while round 3 is paid off and
    // closed.
    const bool isOver = exhausted && round > 2;   // the first two still end with a badge
    if (isOver) PayForWaiting();                  // while the road's bags still count
    CardCollectionSave::SetBonusExhaustRound(round, exhausted);
    CardCollectionAnalytics::OnRoundStarted(round);
    if (isOver) CardCollectionSave::SetClosed(round);
}

void CardCollectionManager::PayForWaiting() {
    using Save = CardCollectionSave;
    const std::vector<CardCollectionTourChestPoint> ofTheRoad = CollectPendingBags();
    // One ticket each, counted before the lists are cleared: 2 bags of the road, 1 other bag and 3
    // wildcards make 6.
    const int count =
        static_cast<int>(ofTheRoad.size() + Save::PendingBags().size()) + Save::PendingWildcardCount();
    if (count == 0) return;
    if (!ofTheRoad.empty()) Save::MarkSceneClaimed(ofTheRoad.back().SceneId);
    Save::ClearPendingBags();
    Save::ClearPendingWildcards();
    TourChestManager::PayTickets(count);
    CareerRewards::Unseen won = CareerRewards::Unseen::Stored();
    won.tickets += count;
    won.Store();
    rt::Log::Info("[CardCollection] the event is over: {0} tickets for what still waited", count);
}

bool CardCollectionManager::IsCurrentRoundStartExhausted() {
    if (!IsActiveEvent()) return false;
    const auto noted = CardCollectionSave::TryGetBonusExhaustRound(CardCollectionSave::Round());
    // The mark made at the start is preferred, as the pools may run out during the round.
    return noted ? *noted : AreCardPoolsExhausted();
}

bool CardCollectionManager::IsBonusRoundStartExhausted(int progress) {
    return CardCollectionSave::TryGetBonusExhaustRound(GetRewardRound(progress)).value_or(false);
}

// --- Rewards of other events

bool CardCollectionManager::TryGrantCardReward(int id, int count) {
    if (!IsCardRewardId(id)) return false;
    if (count < 1) {
        rt::Log::Error("[CardCollection] card reward {0} has invalid count {1}", id, count);
        // True although nothing is granted: false is kept for ids that are no card reward and for
        // a save of another event.
        return true;
    }
    if (!IsActiveEvent()) {
        rt::Log::Warning("[CardCollection] card reward {0} ignored: save not for current event {1}", id,
                         PZ::ABTest::CardCollectionEventId());
        return false;
    }
    // The parentheses matter: 2 of bag 3 make the list 3, 3, where braces would make a list of the
    // numbers 2 and 3.
    id == CardRewardIdWildcard ? CardCollectionSave::AddPendingWildcards(count)
                               : CardCollectionSave::AddPendingBags(std::vector<int>(count, id));
    PlayerSetting::Save();
    rt::Log::Info("[CardCollection] card reward granted: id={0} count={1}", id, count);
    return true;
}

std::shared_ptr<rt::Sprite> CardCollectionManager::GetCardRewardSprite(int id) {
    // The id is tested first, so a foreign id does not set off a fetch of the packs. For a card
    // id, null means that the art is not loaded yet, and the same call can succeed later.
    if (!IsCardRewardId(id) || !IsCardCollectionAssetReady()) return nullptr;
    return Common::ResourcesManager::Instance().GetSprite(
        PZ::Const::SpriteAtlasCardCollectionCommon,
        IsCardBagRewardId(id) ? "card_bag_" + rt::ToText(id) : "wild_card");
}
