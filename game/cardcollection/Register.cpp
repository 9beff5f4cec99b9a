/*
 * Links the card event to the rest of the game through tables of functions that career rewards,
 * the map and the avatar chests hold. RegisterCardCollection first registers the components by
 * name, then fills those tables with function pointers and small lambdas that convert between the
 * owners' types and the card types. Last it books the activation with the start steps and the flag
 * parser. Filling a table calls none of the card functions; they run when its owner calls them.
 */
#include "game/cardcollection/Register.h"

#include "game/avatar/collection/ChestSources.h"
#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/cardcollection/views/CardFaceView.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/cardcollection/views/CollectionCardView.h"
#include "game/cardcollection/views/UI_CardCollectionBinderItem.h"
#include "game/cardcollection/windows/DetailWindows.h"
#include "game/cardcollection/windows/WildcardWindows.h"
#include "game/cardcollection/windows/Win_CardCollection.h"
#include "game/cardcollection/windows/Win_CardCollectionBinderComplete.h"
#include "game/cardcollection/windows/Win_CardCollectionStarStore.h"
#include "game/cardcollection/windows/Win_NewCardCollection.h"
#include "game/career/entries/MapFeatures.h"
#include "game/foundation/start/StartSteps.h"
#include "game/gamedata/GameData.h"
#include "game/level/CareerRewards.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Registry.h"

namespace {

void ProvideBagsOfTheRoad() {
    using Bag = CareerRewards::Bag;
    // A reference, so the assignments below land in the shared table; a copy would be lost at the
    // end of the function.
    CareerRewards::Cards& cards = CareerRewards::Now().cards;
    cards.ensureRound = CardCollectionManager::EnsureActiveRoundStarted;
    cards.isEnabled = PZ::CardFlags::CardCollectionEnabled;
    cards.areAssetsReady = CardCollectionManager::IsCardCollectionAssetReady;
    cards.hasPendingBonus = CardCollectionFlow::HasPendingBonus;
    cards.hasPendingWork = CardCollectionFlow::HasPendingWork;
    cards.isPlaying = CardCollectionFlow::IsPlaying;
    cards.resume = CardCollectionFlow::Resume;
    // Rebuilds the manager's list as Bag values, scene first and type second, and keeps its order.
    // With nothing pending the result is an empty vector.
    cards.pendingBags = [] {
        std::vector<Bag> bags;
        for (const auto& [scene, type] : CardCollectionManager::CollectPendingBags())
            bags.push_back({scene, type});
        return bags;
    };
    cards.hasDropTable = [](int type) { return !CardCollectionConfig::GetBagDrop(type).empty(); };
    // Passes on just the count of new cards, the stars and whether the round was completed, so the
    // caller needs no card types.
    cards.open = [](Bag bag) -> CareerRewards::Cards::Opened {
        const auto result = CardCollectionManager::OpenPendingBagAndAdvance({bag.scene, bag.type});
        return {result.NewCount, result.StarsGained, result.RoundCompleted};
    };
    // The type comes first here and the scene second, the reverse of Bag. Both are plain numbers,
    // so a swap would be easy to miss.
    cards.prepareScene = [](Bag bag) { UI_CardCollectionOpen::Prepare({bag.type, bag.scene}); };
    cards.bagAt = [](int scene) {
        // A scene without a chest point gives an empty optional; the point is tested before its
        // BagType is read.
        const auto point = CardCollectionConfig::GetTourChestPoint(scene);
        return point ? std::optional(Bag{scene, point->BagType}) : std::nullopt;
    };
    cards.nextBagScene = CardCollectionConfig::GetNextTourChestScene;
    cards.lastClaimedScene = CardCollectionSave::LastClaimedScene;
    cards.markClaimed = [](int scene) {
        // Before the save is initialized the claim is not recorded, and the caller is not told.
        if (CardCollectionSave::IsInitialized()) CardCollectionSave::MarkSceneClaimed(scene);
    };
}

void ProvideCardsForMapAndLocker() {
    MapFeatures::Cards& map = MapFeatures::Now().cards;
    map.remain = PZ::CardFlags::CardCollectionRemain;
    map.round = [](int eventId) {
        // A save that belongs to another event counts as round 0, so its progress is not shown
        // under this event.
        return CardCollectionSave::IsForEvent(eventId) ? CardCollectionSave::Round() : 0;
    };
    map.isWonOut = CardCollectionManager::IsCardCollectionClosed;
    map.hasNews = CardCollectionSave::HasNewBinder;
    map.closeWindows = CardCollectionFlow::CloseCardWindows;
    map.logEntryClick = CardCollectionAnalytics::LogCardEntryClick;

    ChestSources& chests = ChestSources::Now();
    chests.areCardsRunning = [] {
        // Both must hold: the flag may be on while no event is active.
        return PZ::CardFlags::CardCollectionEnabled() && CardCollectionManager::IsActiveEvent();
    };
    chests.grantCards = CardCollectionManager::TryGrantCardReward;
    chests.cardSprite = CardCollectionManager::GetCardRewardSprite;
    chests.unlockWholeCardItem = CardCollectionManager::TryUnlockCompletedCardAvatar;
    chests.cardItem = CardCollectionConfig::FindCardPoolCollection;
}

/// At the start, and from then on whenever the flags change.
void ActivateCardsInTime() {
    // Both lambdas outlive this function, so they share the flag on the heap; a captured local
    // reference would dangle.
    const auto hasStarted = std::make_shared<bool>(false);
    Common::StartSteps::Provide("CardCollectionManager::Activate", [hasStarted] {
        *hasStarted = true;
        CardCollectionManager::Activate();
    });
    PZ::ABTest::OnParse("CardCollectionManager::Activate", [hasStarted] {
        // Flags parsed before the start step are passed over, since that step activates anyway.
        // With the order parse, start, parse, Activate runs twice: at the start and at the second
        // parse.
        if (*hasStarted) CardCollectionManager::Activate();
    });
    // Hangs on the parsing of the levels and does not wait for hasStarted.
    PZ::GameData::LevelsParsed().Add(&CardCollectionConfig::RebuildTourChestPoints);
}

}   // namespace

void RegisterCardCollection() {
    // The text beside each type repeats its class name. It does not follow a rename of the class
    // by itself, so both need changing together.
    rt::Register<CardCountdown>("CardCountdown");
    rt::Register<CardFaceView>("CardFaceView");
    rt::Register<CollectionCardFaces>("CollectionCardFaces");
    rt::Register<CollectionCardView>("CollectionCardView");
    rt::Register<UI_CardCollectionBinderItem>("UI_CardCollectionBinderItem");
    rt::Register<UI_CardCollectionOpen>("UI_CardCollectionOpen");
    rt::Register<UI_StarStoreSlot>("UI_StarStoreSlot");
    rt::Register<TapCatcher>("TapCatcher");
    rt::Register<Win_NewCardCollection>("Win_NewCardCollection");
    rt::Register<Win_CardCollection>("Win_CardCollection");
    rt::Register<Win_CardCollectionBinderDetail>("Win_CardCollectionBinderDetail");
    rt::Register<Win_CardCollectionCardDetail>("Win_CardCollectionCardDetail");
    rt::Register<Win_CardCollectionInfo>("Win_CardCollectionInfo");
    rt::Register<Win_CardCollectionStarStore>("Win_CardCollectionStarStore");
    rt::Register<Win_CardCollectionBinderComplete>("Win_CardCollectionBinderComplete");
    rt::Register<Win_CardCollectionWildCardAppear>("Win_CardCollectionWildCardAppear");
    rt::Register<Win_CardCollectionWildCardSelect>("Win_CardCollectionWildCardSelect");
    rt::Register<Win_CardCollectionWildCardTransform>("Win_CardCollectionWildCardTransform");

    ProvideBagsOfTheRoad();
    ProvideCardsForMapAndLocker();
    ActivateCardsInTime();
}
