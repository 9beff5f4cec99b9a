/*
 * Plays out what the card collection still owes the player: bonus chests first, then bags, then
 * wildcards. `PickNext` is the hub: a step ends by calling it again, until nothing is left and
 * `Finish` leads back to the map. There `CompleteFlow` brings the hidden pages back, ends the
 * playing state and calls `onDone`, which has been handed through the steps. What must outlast the
 * changes of scene is kept in `cardFlow`.
 */
#include "game/cardcollection/CardCollectionFlow.h"

#include <algorithm>

#include "game/cardcollection/WindowID.h"
#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/cardcollection/windows/WildcardWindows.h"
#include "game/cardcollection/windows/Win_CardCollection.h"
#include "game/cardcollection/windows/Win_CardCollectionBinderComplete.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/Splash.h"
#include "runtime/scene/Scene.h"

namespace WindowID = Common::WindowID;

namespace {

constexpr const char* CardPageWindowIds[] = {WindowID::Win_CardCollection,
                                             WindowID::Win_CardCollectionStarStore};
// The star store is in both lists: it is hidden and shown again like a page, but closed along with
// the overlays. The collection page is missing here because the show for a full album needs it
// after the overlays have gone.
constexpr const char* CardOverlayWindowIds[] = {
    WindowID::Win_CardCollectionStarStore, WindowID::Win_CardCollectionBinderDetail,
    WindowID::Win_CardCollectionCardDetail, WindowID::Win_CardCollectionInfo};

struct CardFlowState {
    bool isPlaying = false;
    std::vector<rt::Ref<Common::WindowBase>> hiddenCardPages;
    // The album's round when the first page was hidden; another round at the end means that the
    // pages are out of date.
    int hiddenRound = 0;
    bool isFromStore = false;
};
rt::Static<CardFlowState> cardFlow;

Common::ViewManager& Windows() {
    return Common::ViewManager::Instance();
}

/// One step's answer. A window that closes while it opens has answered, and yet counts as missing.
class Answer {
public:
    // Functions made from one `Answer` share its flag, so the first call wins and later ones do
    // nothing. A window can thus report a choice and then its closing without the flow going on
    // twice. The flag is shared because the window outlives the local `Answer`.
    template <class... Values>
    std::function<void(Values...)> With(std::function<void(Values...)> call) const {
        return [isGiven = isGiven, call](Values... values) {
            if (!std::exchange(*isGiven, true)) call(values...);
        };
    }
    CardCollectionFlow::Done Then(CardCollectionFlow::Done call) const { return With(std::move(call)); }

    /// `instead` goes on when the window can neither be opened nor has answered.
    void Ask(const char* id, Common::OpenOptions options, const char* missing,
             const CardCollectionFlow::Done& instead) const {
        // A window that opens leaves the flag alone. If it fails to open, the flag is set here, so
        // an answer that comes later cannot start the flow a second time beside `instead`.
        if (Windows().OpenWindow(id, std::move(options)) || std::exchange(*isGiven, true)) return;
        rt::Log::Error(missing);
        instead();
    }

private:
    std::shared_ptr<bool> isGiven = std::make_shared<bool>(false);
};

/// Before its first day the event cannot be over: a clock that was set back must not cost the player his
/// bags.
bool MayShowBags() {
    return CardCollectionManager::IsActiveEvent() && PZ::CardFlags::HasCardCollectionBegun();
}

void EndPending(const char* why) {
    rt::Log::Warning(why);
    CardCollectionManager::PayForWaiting();
    PlayerSetting::Save();
}

/// Those of binders, oldest first; a whole album has a show of its own.
int WaitingBinderBonuses() {
    // Counts up to the first full album: binder, binder, full, binder gives 2. Without a full one
    // it is the whole list.
    const auto all = CardCollectionSave::PendingBonuses();
    return static_cast<int>(std::ranges::find(all, true, &CardCollectionPendingBonus::IsFull) - all.begin());
}

std::vector<Card> ClaimBinderBonuses() {
    const PlayerSetting::Together together;
    std::vector<Card> cards;
    // The number is fixed beforehand, and each round looks at the first bonus anew, so it relies
    // on the claim taking that one off the list. Stopping at the count keeps the full album's
    // bonus for its own show.
    for (int left = WaitingBinderBonuses(); left > 0; --left) {
        const int progress = CardCollectionSave::PeekPendingBonus()->Progress;
        const TourChestConfig paid = CardCollectionManager::ClaimCardCollectionBonus(progress, false);
        for (size_t slot = 0; slot < TourChestConfig::Slots; ++slot)
            if (paid.RewardKind[slot] == TourChestConfig::RewardKindTicket)
                cards.push_back({Card::CardType::Tickets, paid.Amount[slot]});
            else if (const auto& item = paid.RewardCollection[slot])
                cards.push_back(
                    {Card::CardType::Avatar, item->Id,
                     LocalDataBase::GetAvatarJigsawQuantity(item->Id, int(paid.RewardChestType[slot])),
                     item->Quantity});
    }
    return cards;
}

void CloseCardOverlayWindows() {
    for (const char* id : CardOverlayWindowIds)
        if (Windows().IsWindowOpen(id)) Windows().CloseWindow(id, false);
}

rt::Routine DismissReturnLoading() {
    co_await rt::NextFrame();
    // Needs a name of its own, because the list below holds just a pointer into it.
    const std::string ofThisSplash = rt::Format("{0}{1}", WindowID::Win_Loading, Splash::SplashPlan());
    for (const char* id : {WindowID::Win_Loading, ofThisSplash.c_str(), WindowID::Win_LoadingInstance})
        if (Windows().IsWindowOpen(id)) Windows().CloseWindow(id, false);
}

}   // namespace

bool CardCollectionFlow::IsPlaying() {
    return cardFlow->isPlaying;
}
bool CardCollectionFlow::HasPendingBags() {
    return MayShowBags() && CardCollectionSave::HasPendingBags();
}
bool CardCollectionFlow::HasPendingBonus() {
    return CardCollectionManager::IsActiveEvent() && CardCollectionSave::HasPendingBonus();
}
bool CardCollectionFlow::HasPendingWildcards() {
    return MayShowBags() && CardCollectionSave::HasPendingWildcards();
}

// --- Ways in

void CardCollectionFlow::Resume(Done onDone) {
    // Returns without calling `onDone`, unlike a refused `PlayStoreBagOpen`. While the flow plays,
    // a second one would work on the same pending list.
    if (IsPlaying() || !CardCollectionManager::IsCardCollectionAssetReady()) return;
    rt::StartRoutine(DismissReturnLoading());
    PickNext(onDone);
}

void CardCollectionFlow::ContinueAfterVisibleBag(Done onDone) {
    HasPendingWork() ? PickNext(onDone) : Finish(onDone);
}

void CardCollectionFlow::PlayStoreBagOpen(const CardCollectionStorePurchaseResult& result, Done onDone) {
    const bool isClosed = CardCollectionManager::IsCardCollectionClosed();
    // `onDone` is called even when nothing is shown, so the caller can go on.
    if (!result.Success || isClosed || IsPlaying()) {
        if (result.Success)
            rt::Log::Warning(isClosed ? "[CardCollection] store bag open ignored: activity closed"
                                      : "[CardCollection] store bag open ignored: flow already playing");
        if (onDone) onDone();
        return;
    }
    // Set before the scene changes. `isFromStore` lets `RestoreCardPages` open the store again if
    // its pages have become out of date.
    cardFlow->isPlaying = cardFlow->isFromStore = true;
    UI_OpenTourChest::StarBag bag{result.StoreBag};
    for (const auto& [id, count] : result.Rewards) bag.Rewards.push_back({id, count});
    // The chest must not bring back the banner, because more steps may follow; `CompleteFlow` sees
    // to it at the end.
    UI_OpenTourChest::Prepare({.CloseAction = [onDone] { ContinueAfterVisibleBag(onDone); },
                               .RestoreBannerOnClose = false,
                               .StarBagResult = bag});
    SceneHelper::SwitchToOpenTourChest(HideCardPages);
}

void CardCollectionFlow::PickNext(Done onDone) {
    cardFlow->isPlaying = true;
    // The order of the tests carries the rules. Bonuses come before the test for a closed
    // activity, so they are still paid out then. Bags and wildcards are dropped only if
    // `MayShowBags` holds and the activity is disabled; if it does not hold, they stay on the list
    // and the flow just ends.
    if (PZ::ABTest::CardCollectionEventId() < 1)
        EndPending("[CardCollection] event id missing, stop flow");
    else if (HasPendingBonus())   // earned, so also after the event's end
        return PlayBinderComplete(*CardCollectionSave::PeekPendingBonus(), onDone);
    else if (MayShowBags() && !PZ::CardFlags::CardCollectionEnabled())
        EndPending("[CardCollection] activity closed, drop pending bags/wildcards");
    else if (HasPendingBags())
        return Next(onDone);
    else if (HasPendingWildcards())
        return PlayWildcardSelect(onDone);
    // Reached when nothing is left to show, and also after both cases that drop what was pending.
    Finish(onDone);
}

// --- Bags

void CardCollectionFlow::Next(Done onDone) {
    // Needs at least one pending bag; `PickNext` has checked that.
    const int type = CardCollectionSave::PendingBags().front();
    // Taking the bag off the list matters: otherwise the next `PickNext` would find the same one
    // in front and fail on it again. The type is copied, as the list changes meanwhile.
    const auto failed = [type] {
        if (PZ::ABTest::CardCollectionEventId() < 1)
            return EndPending("[CardCollection] event id missing, drop pending bags/wildcards");
        rt::Log::Error("[CardCollection] open pending bag {0} failed, drop it", type);
        CardCollectionSave::RemoveFirstPendingBag();
        PlayerSetting::Save();
    };
    // The bag leaves the list when the screen claims it and not before, so a break until then does
    // not lose it.
    const UI_CardCollectionOpen::Request bag{.BagType = type,
                                             .BagClaimed = CardCollectionSave::RemoveFirstPendingBag,
                                             .BagFailed = failed,
                                             .BagFinished = [onDone] { PickNext(onDone); }};
    // A screen that is already there takes the next bag without a change of scene. For a new one
    // the request must be ready before the switch.
    if (UI_CardCollectionOpen* screen = UI_CardCollectionOpen::Instance()) return screen->ReopenBag(bag);
    UI_CardCollectionOpen::Prepare(bag);
    SceneHelper::SwitchToCardCollectionOpen(HideCardPages);
}

// --- Bonus chests

void CardCollectionFlow::PlayBinderComplete(CardCollectionPendingBonus bonus, Done onDone) {
    // Holds its own copy of the bonus, since the entry on the list does not outlast the claim. No
    // window has announced the chest on this path, so there is none to close.
    const auto toChest = [=] { PlayBinderBonus(bonus, onDone, nullptr); };
    if (bonus.IsFull) return PlayAllBindersComplete(bonus, onDone);
    if (CardCollectionManager::IsBonusRoundStartExhausted(bonus.Progress)) return toChest();
    constexpr const char* id = WindowID::Win_CardCollectionBinderComplete;
    const Answer answer;
    const CardCollectionBinderCompleteParam param{bonus.BinderId,
                                                  answer.Then([=] { PlayBinderBonus(bonus, onDone, id); })};
    answer.Ask(id, {.parameter = param, .onTop = true},
               "[CardCollection] binder complete window missing, open reward pack directly", toChest);
}

void CardCollectionFlow::PlayAllBindersComplete(CardCollectionPendingBonus bonus, Done onDone) {
    constexpr const char* id = WindowID::Win_CardCollection;
    CloseCardOverlayWindows();
    const Answer answer;
    const CardCollectionAllCompleteParam param{bonus.Progress,
                                               answer.Then([=] { PlayBinderBonus(bonus, onDone, id); })};
    // The page may be open but hidden by `HideCardPages`, so it is shown again and started
    // directly. Otherwise it is opened with the same parameter.
    if (auto* page = Windows().GetWindow<Win_CardCollection>(id)) {
        page->Owner().SetActive(true);
        return page->PlayAllBindersComplete(param);
    }
    answer.Ask(id, {.parameter = param},
               "[CardCollection] card collection page missing, open reward pack directly",
               [=] { PlayBinderBonus(bonus, onDone, nullptr); });
}

/// The window that has announced the chest covers the change of scenes.
void CardCollectionFlow::PlayBinderBonus(CardCollectionPendingBonus bonus, Done onDone,
                                         const char* windowToClose) {
    // Nothing is claimed until the chest asks for it, as only then is it known whether a video was
    // watched.
    const auto claim = [bonus](bool isVideo) {
        const TourChestConfig paid = CardCollectionManager::ClaimCardCollectionBonus(bonus.Progress, isVideo);
        return std::make_shared<TourChestConfig>(paid);
    };
    // The number for opening all at once includes this bonus. When a full album is first in line
    // it is 0.
    UI_OpenTourChest::Prepare(
        {.TourChestCallback = claim,
         .CloseAction = [onDone] { PickNext(onDone); },
         .RestoreBannerOnClose = false,
         .BinderBonusProgress = bonus.Progress,
         .BinderBonusIsFull = bonus.IsFull,
         .PreviewVideo =
             [bonus] { return CardCollectionManager::PreviewCardCollectionBonusVideo(bonus.Progress); },
         .All = {WaitingBinderBonuses(), ClaimBinderBonuses}});
    // The bag screen goes away with its scene, and must not show the banner in the middle of the
    // flow.
    if (UI_CardCollectionOpen* screen = UI_CardCollectionOpen::Instance())
        screen->SuppressBannerOnDestroy = true;
    SceneHelper::SwitchToOpenTourChest(
        [windowToClose] {   // a chest that is there already takes the request by itself
            HideCardPages();
            if (windowToClose && Windows().IsWindowOpen(windowToClose))
                Windows().CloseWindow(windowToClose, false);
        });
}

// --- Wildcards

void CardCollectionFlow::PlayWildcardSelect(Done onDone) {
    // Without the config the wildcards stay pending for another time, while an album with nothing
    // left to collect drops them below.
    if (!CardCollectionConfig::Loaded()) {
        rt::Log::Error("[CardCollection] wildcard select skipped: config not loaded");
        return Finish(onDone);
    }
    if (!CardCollectionManager::HasUncollectedCard()) {
        EndPending(
            "[CardCollection] all binders complete, drop pending wildcards");   // no bag is left by now
        return Finish(onDone);
    }
    const Done select = [onDone] { OpenWildcardSelectWindow(onDone); };
    const Answer answer;
    answer.Ask(WindowID::Win_CardCollectionWildCardAppear,
               {.parameter = CardCollectionWildCardAppearParam{answer.Then(select)}, .onTop = true},
               "[CardCollection] wildcard appear window missing, open select directly", select);
}

// Choosing a card and closing the window share one `Answer`, so a window that closes after the
// choice does not also call `PickNext`.
void CardCollectionFlow::OpenWildcardSelectWindow(Done onDone) {
    const Answer answer;
    const CardCollectionWildCardSelectParam param{
        answer.With(
            std::function([onDone](int binderId, int cardId) { PlayWildcardUse(binderId, cardId, onDone); })),
        answer.Then([onDone] { PickNext(onDone); })};
    // Ends the flow if the window is missing. `PickNext` would find the same wildcard still
    // pending and lead straight back here, without end.
    answer.Ask(WindowID::Win_CardCollectionWildCardSelect, {.parameter = param, .onTop = true},
               "[CardCollection] wildcard select window missing, keep pending wildcard",
               [onDone] { Finish(onDone); });
}

void CardCollectionFlow::PlayWildcardUse(int binderId, int cardId, Done onDone) {
    const Done next = [onDone] { PickNext(onDone); };
    const Answer answer;
    // The window is just the show; with or without it the flow goes on to `PickNext`.
    answer.Ask(WindowID::Win_CardCollectionWildCardTransform,
               {.parameter = CardCollectionWildCardTransformParam{binderId, cardId, answer.Then(next)},
                .onTop = true},
               "[CardCollection] wildcard use window missing, continue flow", next);
}

// --- The end

/// It still counts as playing on the way back, so the map does not start it anew for a wildcard that was
/// kept.
void CardCollectionFlow::Finish(Done onDone) {
    const Done complete = [onDone] { CompleteFlow(onDone); };
    // From the bag screen that screen leads back itself, otherwise the scene is switched here.
    // Both get `complete`, so the flow is not over before the way back is done.
    if (UI_CardCollectionOpen* screen = UI_CardCollectionOpen::Instance())
        return screen->CloseToList(complete);
    SceneHelper::SwitchToLevelSelect(complete);
}

void CardCollectionFlow::CompleteFlow(const Done& onDone) {
    // This also empties the list of hidden pages, so `RestoreCardPages` then has nothing to show
    // and merely resets the mark of the store.
    if (UI_CardCollectionOpen::Instance() || UI_OpenTourChest::IsShown())
        CloseCardWindows();   // the way back has led to the reward of a match
    RestoreCardPages();
    // Cleared before `onDone`, so that the caller may start the flow again from there. The banner
    // is decided after the pages are back, because an open card window keeps it away.
    cardFlow->isPlaying = false;
    RestoreBannerIfNoCardWindow("card_flow_done");
    if (onDone) onDone();
}

void CardCollectionFlow::HideCardPages() {
    // A flow can hide pages several times, for a bag and then for a chest. The round of the first
    // time is kept: hidden in round 1 and ended in round 2, the pages count as out of date.
    if (cardFlow->hiddenCardPages.empty()) cardFlow->hiddenRound = CardCollectionSave::Round();
    for (const char* id : CardPageWindowIds) {
        Common::WindowBase* page = Windows().GetWindow(id);
        // A page that is already hidden is not put on the list a second time.
        if (!page || !page->Owner().IsActive()) continue;
        page->Owner().SetActive(false);
        cardFlow->hiddenCardPages.emplace_back(page);
    }
}

void CardCollectionFlow::RestoreCardPages() {
    // Both are emptied even if the function returns early, so nothing is left over for the next
    // flow.
    const bool wasInStore = std::exchange(cardFlow->isFromStore, false);
    const auto pages = std::exchange(cardFlow->hiddenCardPages, {});
    if (pages.empty()) return;
    const bool isOver = CardCollectionManager::IsCardCollectionClosed();
    // In the same round the pages are simply shown again; one that was closed meanwhile is
    // skipped.
    if (!isOver && cardFlow->hiddenRound == CardCollectionSave::Round()) {
        for (const auto& page : pages)
            if (page) page->Owner().SetActive(true);   // each refreshes itself
        return;
    }
    CloseCardWindows();
    // The collection opens before the store, in the order of the list.
    if (wasInStore && !isOver)   // he may have stars left to spend
        for (const char* id : CardPageWindowIds) Windows().OpenWindow(id);
}

void CardCollectionFlow::CloseCardWindows() {
    cardFlow->hiddenCardPages.clear();
    CloseCardOverlayWindows();
    if (Windows().IsWindowOpen(WindowID::Win_CardCollection))
        Windows().CloseWindow(WindowID::Win_CardCollection, false);
}

void CardCollectionFlow::RestoreBannerIfNoCardWindow(const char* reason) {
    const auto isOpen = [](const char* id) { return Windows().IsWindowOpen(id); };
    // The banner belongs to the map, and only while neither the collection page nor one of the
    // overlays is open.
    if (rt::Scenes::Active().Path().find(ScenePath::LevelTour) != std::string::npos &&
        !isOpen(WindowID::Win_CardCollection) && std::ranges::none_of(CardOverlayWindowIds, isOpen))
        Win_HighlightBanner::ShowBanner(reason);
}
