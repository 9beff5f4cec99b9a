/*
 * Runs the screen on which a card pack is torn, its cards are dealt and the player claims them or
 * asks for one more bag. A Request reaches it through Prepare and is taken up by Start, or by
 * Update once the screen has left for the map. From there `state` leads the way: entering, waiting
 * for the tap, opening, decision, claiming, finished. Taps and callbacks check it before they act,
 * so late or doubled ones fall through. The ways on are another Begin, the caller's BagFinished,
 * the card flow or the way back to the list.
 */
#include "game/cardcollection/opening/UI_CardCollectionOpen.h"

#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CollectionCardView.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Statics.h"
#include "runtime/motion/Animator.h"
#include "runtime/ui/WindowShape.h"

namespace {

// Shared outside the component, so that Prepare can leave a request before a screen exists. It
// holds one request: a second Prepare replaces the first.
struct PackScreen {
    std::optional<UI_CardCollectionOpen::Request> waiting;
    rt::Ref<UI_CardCollectionOpen> instance;
};
rt::Static<PackScreen> packScreen;

/// A bag that a ticket or a video has paid for waits in the save until it is torn.
void OweBagFirst(int bagType) {
    // The bag must stand first, because the callbacks set in PlayBonusAd remove the first pending
    // bag. With 2 and 3 waiting and type 5 owed, the list becomes 5, 2, 3. The others are copied
    // before the clear, and the save is written once the list is whole again.
    const std::vector<int> others = CardCollectionSave::PendingBags();
    CardCollectionSave::ClearPendingBags();
    CardCollectionSave::AddPendingBags({bagType});
    CardCollectionSave::AddPendingBags(others);
    PlayerSetting::Save();
}

}   // namespace

// Ties the keys of the saved data to the members. A member can be renamed freely as long as its
// key stays the same.
void UI_CardCollectionOpen::Describe(rt::Fields<UI_CardCollectionOpen>& saved) {
    using Self = UI_CardCollectionOpen;
    saved("bgButton", &Self::bgButton);
    saved("bonusButton", &Self::bonusButton);
    saved("bonusContinueButton", &Self::bonusContinueButton);
    saved("continueButton", &Self::continueButton);
    saved("allButton", &Self::allButton);
    saved("bottomButtons", &Self::bottomButtons);
    saved("tipText", &Self::tipText);
    saved("kind", &Self::kind);
    saved("starCountText", &Self::starCountText);
    saved("bonusCountText", &Self::bonusCountText);
    saved("pack", &Self::pack);
    saved("cardSpawnPoint", &Self::cardSpawnPoint);
    saved("cardLayoutRoot", &Self::cardLayoutRoot);
    saved("packTrailEffectAnchor", &Self::packTrailEffectAnchor);
    saved("packOpenEffectAnchor", &Self::packOpenEffectAnchor);
    saved("rays", &Self::rays);
    saved("director", &Self::director);
    saved("timelineSpeed", &Self::timelineSpeed);
    saved("packBody", &Self::packBody);
    saved("packStrip", &Self::packStrip);
    saved("fan", &Self::fan);
    saved("cardTemplate", &Self::cardTemplate);
    saved("packTrail", &Self::packTrail);
    saved("packOpen", &Self::packOpen);
    saved("packSkip", &Self::packSkip);
    saved("newCardGlow", &Self::newCardGlow);
    saved("newCardReveal", &Self::newCardReveal);
    saved("cardCollectionNode", &Self::cardCollectionNode);
    saved("starsNode", &Self::starsNode);
    saved("starFxRoot", &Self::starFxRoot);
    saved("starTemplate", &Self::starTemplate);
    saved("cardReward", &Self::cardReward);
    saved("starReward", &Self::starReward);
    saved("starFly", &Self::starFly);
    saved("newCardTrail", &Self::newCardTrail);
}

void UI_CardCollectionOpen::Prepare(Request request) {
    packScreen->waiting = std::move(request);
}

UI_CardCollectionOpen* UI_CardCollectionOpen::Instance() {
    UI_CardCollectionOpen* screen = packScreen->instance.Get();
    // A screen that exists but is switched off counts as none, so callers must expect null.
    return screen && screen->IsActiveAndEnabled() ? screen : nullptr;
}

void UI_CardCollectionOpen::Created() {
    packScreen->instance = this;
    bgButton->Clicked.Add(this, &UI_CardCollectionOpen::OnOpenClicked);
    allButton->Button().Clicked.Add(this, &UI_CardCollectionOpen::OnAllClicked);
    bonusButton->Clicked.Add(this, &UI_CardCollectionOpen::OnBonusClicked);
    bonusContinueButton->Clicked.Add(this, &UI_CardCollectionOpen::OnContinueClicked);
    continueButton->Clicked.Add(this, &UI_CardCollectionOpen::OnContinueClicked);
    rt::WindowShape::Changed().Add(this, &UI_CardCollectionOpen::FitWindow);
}

void UI_CardCollectionOpen::Start() {
    AdsManager::Instance().Init();   // after a start the pack may come before the map
    Win_HighlightBanner::HideBanner();
    CaptureClaimUi();
    // Empties the slot while reading it, so one request starts one pack. Without a request a
    // default one is used, whose type Begin raises to at least 1.
    Begin(std::exchange(packScreen->waiting, {}).value_or(Request{}), true);
}

void UI_CardCollectionOpen::Update() {
    // Until hasLeft is set a new request just waits, so it cannot break into a pack that is still
    // being shown.
    if (hasLeft && packScreen->waiting)
        Begin(*std::exchange(packScreen->waiting, {}), true);   // the way back has led to one more
}

void UI_CardCollectionOpen::Destroyed() {
    // The banner was hidden in Start. It comes back here only after a finished pack, and not if
    // SuppressBannerOnDestroy is set.
    if (state == OpenState::Finished && !SuppressBannerOnDestroy)
        CardCollectionFlow::RestoreBannerIfNoCardWindow("after_card_collection");
}

// Starts a pack from the top and is used for the first one as well as for those that follow on the
// same screen. With allowBonus false the bonus counts as used, so ShowResults offers none.
void UI_CardCollectionOpen::Begin(Request next, bool allowBonus) {
    request = std::move(next);
    request.BagType = std::max(request.BagType, 1);
    bonusUsed = !allowBonus;
    hasLeft = false;
    ResetClaimUi();
    PreparePack();
    state = OpenState::PackEntering;
    StartCoroutine(PlayPackEnter());
}

// --- The tap

void UI_CardCollectionOpen::OnOpenClicked() {
    // One button serves the whole opening: the first tap tears the pack, a tap during the deal
    // skips ahead, and one during the claim cuts that short. In the other states it does nothing.
    switch (state) {
        case OpenState::WaitTapToOpen:
            return BeginOpen();
        case OpenState::PackOpening:
        case OpenState::PackOpened:
        case OpenState::CardsFlying:
            StartCoroutine(PlaySkipEntranceRoutine());
            return;
        case OpenState::Claiming:
            return SkipClaim();
        default:
            return;
    }
}

/// The bag on the screen is one of them. A video then brings one more of the best.
void UI_CardCollectionOpen::OnAllClicked() {
    if (state != OpenState::WaitTapToOpen) return;
    currentResult = CardCollectionManager::OpenWaitingBags();
    // The type of the result replaces the requested one, since the bonus count and a bonus bag are
    // taken from request.BagType.
    request.BagType = std::max(currentResult.BagType, 1);
    ShowOpening();
}

void UI_CardCollectionOpen::BeginOpen() {
    // Taken out of the request, so neither callback can run again from it. The claimed one goes
    // along only with a bag that has no scene; the failed one runs when no cards came out.
    const Done claimed = std::exchange(request.BagClaimed, {}), failed = std::exchange(request.BagFailed, {});
    currentResult = request.PointSceneId < 1
                        ? CardCollectionManager::OpenBag(request.BagType, claimed)
                        : CardCollectionManager::OpenBagAtScene(request.BagType, request.PointSceneId);
    if (currentResult.Cards.empty() && failed) failed();
    ShowOpening();
}

// Both ways of opening meet here with currentResult already filled. Without cards there is nothing
// to deal, so the pack is hidden and the decision comes at once.
void UI_CardCollectionOpen::ShowOpening() {
    state = OpenState::PackOpening;
    SoundEffect::Instance().Play(SoundID::ui_card_open_2_open);
    ui::Show(tipText, false);
    allButton->Hide();
    if (!currentResult.Cards.empty()) {
        openRoutine = StartCoroutine(PlayOpenPack());
        return;
    }
    ui::Show(pack, false);
    ShowResults();
}

// --- The decision

void UI_CardCollectionOpen::ShowResults() {
    state = OpenState::WaitDecision;
    // Off while the player decides, so that a tap beside the buttons is not taken; BeginClaim
    // turns it on again for skipping.
    bgButton->SetInteractable(false);
    // A bonus needs a successful opening, an unused offer, a round that is still open, and a
    // ticket or a loaded video. Otherwise the plain continue button stands alone.
    const bool isOffered = currentResult.Success && !bonusUsed && !currentResult.RoundCompleted &&
                           (RewindCoinData::Count() > 0 || AdsManager::Instance().IsRewardAdLoaded());
    ui::Show(bottomButtons, true);
    ui::Show(bonusButton, isOffered);
    ui::Show(bonusContinueButton, isOffered);
    ui::Show(continueButton, !isOffered);
    if (isOffered) RefreshBonusButton();
    FitWindow();   // whose shape may have changed since the deal
}

void UI_CardCollectionOpen::RefreshBonusButton() {
    // A ticket goes before a video: with one ticket left the button shows the ticket, even if a
    // video is loaded.
    const bool hasTicket = RewindCoinData::Count() > 0;
    bonusButton->Owner().FindBelow("ticket")->SetActive(hasTicket);
    bonusButton->Owner().FindBelow("video")->SetActive(!hasTicket);
    bonusCountText->SetText(
        UI_OpenTourChest::BonusCount(int(CardCollectionConfig::GetBagDrop(request.BagType).size())));
}

void UI_CardCollectionOpen::OnContinueClicked() {
    BeginClaim(&UI_CardCollectionOpen::FinishBagFlow);
}
void UI_CardCollectionOpen::OnBonusClicked() {
    BeginClaim(&UI_CardCollectionOpen::PlayBonusAd);
}

// Both buttons go through the same claim and differ only in the step that PlayClaim is given for
// afterwards. The state check lets just the first tap in, so one result is not claimed twice.
void UI_CardCollectionOpen::BeginClaim(void (UI_CardCollectionOpen::*onClaimed)()) {
    if (state != OpenState::WaitDecision) return;
    state = OpenState::Claiming;
    ui::Show(bottomButtons, false);
    bgButton->SetInteractable(true);
    claimRoutine = StartCoroutine(PlayClaim(onClaimed));
}

/// The same bag once more. The first answer counts: either leaves the state `Claiming`.
void UI_CardCollectionOpen::PlayBonusAd() {
    // Noted before the video call, so that onSuccess logs by what was used and not by the count at
    // that later time.
    const bool usesTicket = RewindCoinData::Count() > 0;
    const auto onSuccess = [this, usesTicket] {
        // The answer may come late, when the screen has moved on or is switched off; then it is
        // dropped.
        if (state != OpenState::Claiming || !IsActiveAndEnabled()) return;
        if (!usesTicket) CardCollectionAnalytics::LogBagVideoSuccess(request.BagType);
        OweBagFirst(request.BagType);
        // The owed bag leaves the save whether the opening succeeds or fails, so both callbacks
        // remove it. BagFinished is carried over, so the first caller still hears of the end, and
        // false rules out a bonus on the bonus.
        StartCoroutine(OpenAgainRoutine({.BagType = request.BagType,
                                         .BagClaimed = CardCollectionSave::RemoveFirstPendingBag,
                                         .BagFailed = CardCollectionSave::RemoveFirstPendingBag,
                                         .BagFinished = request.BagFinished},
                                        false));
    };
    const auto onFail = [this] {
        if (state == OpenState::Claiming && IsActiveAndEnabled()) FinishBagFlow();
    };
    // If the call is refused, onFail is run by hand. Should it be called a second time, the state
    // is Finished by then and nothing happens.
    if (!AdsManager::Instance().WatchVideo({this, onSuccess}, {this, onFail},
                                           VideoTunnel::card_collection_bag, usesTicket))
        onFail();
}

// --- What comes after

void UI_CardCollectionOpen::FinishBagFlow() {
    state = OpenState::Finished;
    bgButton->SetInteractable(false);
    // The caller's own callback goes first, then pending work in the save, and only then the list.
    // It runs from a copy, so it stays whole even if the request is replaced meanwhile.
    if (const Done finished = request.BagFinished)
        finished();
    else if (CardCollectionFlow::HasPendingWork())
        CardCollectionFlow::ContinueAfterVisibleBag({});
    else
        CloseToList({});
}

// Clears the table for the next pack or for leaving. The state is set first, so taps during the
// wait do nothing.
rt::Routine UI_CardCollectionOpen::PutAway() {
    state = OpenState::Finished;
    ResetClaimUi();
    for (const auto& view : cardViews) view->PlayDisappear();
    // Leaves the cards time to disappear before their views are removed.
    co_await rt::Seconds(0.2f);
    DestroyPackEffects();
    ClearCardViews();
}

rt::Routine UI_CardCollectionOpen::CloseRoutine(Done onDone) {
    co_await PutAway();
    // Set before the switch, so that a request prepared on the way is picked up by Update.
    hasLeft = true;
    SceneHelper::SwitchToLevelSelect(onDone);
}

rt::Routine UI_CardCollectionOpen::OpenAgainRoutine(Request next, bool allowBonus) {
    // The old cards must be gone before Begin sets up the next pack on the same screen.
    co_await PutAway();
    Begin(next, allowBonus);
}
