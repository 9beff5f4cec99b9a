// What a video can add to a chest, and the buttons that lead on.

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_CollectionCell.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/tweens/Tween_PromptButton.h"
#include "runtime/core/Text.h"
#include "runtime/ui/Canvas.h"

using PZ::ABTest;

// Chooses what a video may add and shows the buttons that go with it. In a preview, OnPreview
// opens the chest and the player keeps the items through OnBonus or drops them through OnGiveUp;
// both end in OnClaim. Otherwise Offer may show a video button, and an earned video leads to a
// second OnOpen. Either video runs through WatchVideo, where `bonusClaimed` lets just one reward
// through. Offer reads `ticket`, which the opening sets, so it has to come after it.
static void ShowPressable(rt::Button& button, bool isInteractable = true) {
    button.Owner().SetActive(true);
    button.SetInteractable(isInteractable);
}

// --- Whole items, kept for a video or given up

bool UI_OpenTourChest::IsPreview() const {
    return !request.StarBagResult && !ABTest::CollectionAvatarJigsaw() && ABTest::BonusTourChest();
}

rt::Routine UI_OpenTourChest::OnPreview() {
    AddNewbieChestLog("onpreview");
    OnOpen(false);
    AddNewbieChestLog("onpreview_end");
    co_await rt::Seconds(0.4f);
    PlayBag("bag_open");   // it has only now landed
    ShowPressable(*bonusBtn, AdsManager::Instance().IsRewardAdLoaded());
    co_await rt::Seconds(paid.empty() ? 3 : 3.3f);
    ui::Show(bonusContinue, true);
    // The video button was pressable during the wait, so a video may be running by now; the fail
    // callback in WatchVideo opens the link again.
    bonusContinueBtn->SetInteractable(!watchingVideo);
    auto& group = *bonusContinue->Get<rt::UiGroup>();
    // The assignment inside the call makes the group invisible at once, before the first step of
    // the fade.
    rt::AnimateNumber(&group, group.alpha = 0, 1, 0.3f, [&group](float alpha) { group.alpha = alpha; });
}

void UI_OpenTourChest::OnBonus() {
    WatchVideo(*bonusBtn, *bonusContinueBtn, &UI_OpenTourChest::OnPreviewEarned);
}

void UI_OpenTourChest::OnPreviewEarned() {
    // Settles the items before OnClaim leads on; GiveUpPreview has the same place in OnGiveUp.
    TourChestManager::KeepPreview(*claimResult);
    OnClaim();
}

void UI_OpenTourChest::OnGiveUp() {
    TourChestManager::GiveUpPreview(*claimResult);
    OnClaim();
}

// --- A second opening

bool UI_OpenTourChest::MayOfferBonus() const {
    const int plan = ABTest::DailyChallengeBonusVideo();
    const ChestType type = request.ChestType;
    if (bonusClaimed || request.StarBagResult) return false;
    // Plan 1 offers the video on a basic chest unless it paid tickets, plan 2 in both cases. The
    // other daily chest needs plan 2 and paid tickets.
    if (type == ChestType::DailyChallengeBasic) return plan == 2 || (plan == 1 && !ticket);
    if (type == ChestType::DailyChallenge) return plan == 2 && ticket;

    return !IsInstanceChest(type) && !IsActivityChest(type) && type != ChestType::PvP &&
           type != ChestType::PvPSpecial;
}

rt::Routine UI_OpenTourChest::Offer() {
    // `hadBonus` is noted before the waits, to tell later whether a video was earned in the
    // meantime.
    const bool isDelayed = ABTest::CollectionNewPlan(), hadBonus = bonusClaimed;
    const ChestType type = request.ChestType;
    if (!ABTest::CollectionAvatarJigsaw() || !ABTest::BonusTourChest() || type == ChestType::OuterBuild) {
        // A preview gets its buttons from OnPreview, so none is added here.
        if (!IsPreview()) ShowContinue(false);
    } else if (!MayOfferBonus()) {
        if (isDelayed) co_await rt::Seconds(1.5f);
        ShowContinue(false);
    } else {
        // Kept for the second opening, where PayTickets reads it, while LaunchPiece counts
        // `bonusVFXCount` down.
        bBonusTicket = IsChallengeChest(type) && ticket;
        bonusVFXCount = bBonusTicket ? bonusTickets : BonusPiecesOnOffer();
        if (bonusVFXCount > 0) {
            ShowBonusCount();
            bonusJigsawBtn->Get<Tween_PromptButton>()->SetEnabled(isDelayed && !bBonusTicket);
            if (isDelayed && !bBonusTicket) co_await rt::Seconds(1);
            ShowPressable(*bonusJigsawBtn);
            RefreshButtons();
        }
        if (isDelayed) co_await rt::Seconds(2);
        // The video can be earned during the wait above. The second opening is then under way, and
        // a button from this round would appear in the middle of it.
        if (bonusClaimed != hadBonus) co_return;
        // With nothing on offer no video button was shown, so the main button takes the place of
        // the link.
        ShowContinue(bonusVFXCount > 0);
    }
    if (useTicket && !request.StarBagResult)
        EventLog::LogEvent("video_ticket_show",
                           {{"pos", int(Tunnel())}, {"ticket", RewindCoinData::Count()}});
}

int UI_OpenTourChest::BonusPiecesOnOffer() const {
    // Without a ticket or a loaded video there is nothing to offer, and the preview is not asked
    // for.
    if (IsCardBonus()) return useTicket || AdsManager::Instance().IsRewardAdLoaded() ? BonusVideoPieces() : 0;
    if (request.ChestType == ChestType::Minigame) return 0;   // its one item is whole
    TourChestManager& chests = TourChestManager::Instance();
    const auto config = chests.GetConfig(
        request.SceneId, IsChallengeChest(request.ChestType) ? request.ChestType : ChestType::None);
    return config ? chests.BonusPieces(*config, chests.IsChestAvailable(request.SceneId, true, 0, config))
                  : 0;
}

std::string UI_OpenTourChest::BonusCount(int count) {
    const int style = ABTest::CollectionCountText();
    if (style == 0) return rt::ToText(count);
    // A count of 3 becomes "+ 3" in style 1 and "× 3" in styles above it; right to left the blank
    // goes.
    const char* form = LanguageSetting::IsRightToLeft() ? "{0}{1}" : "{0} {1}";   // a blank would part them
    return rt::Format(form, style == 1 ? "+" : "×", count);
}

void UI_OpenTourChest::ShowBonusCount() {
    bonusJigsawCount->SetText(bBonusTicket ? rt::ToText(bonusVFXCount) : BonusCount(bonusVFXCount));
    bonusVFXCountText->SetText(rt::ToText(bonusVFXCount));
    ui::Show(bonusJigsawImage, !bBonusTicket);
    ui::Show(bonusTicketImage, bBonusTicket);
}

/// A link below an offer, else the main button.
void UI_OpenTourChest::ShowContinue(bool asLink) {
    ShowPressable(asLink ? *bonusJigsawContinueBtn : *continueBtn, !watchingVideo);
}

void UI_OpenTourChest::OnJigsawBonus() {
    WatchVideo(*bonusJigsawBtn, *bonusJigsawContinueBtn, &UI_OpenTourChest::OnJigsawBonusEarned);
}

void UI_OpenTourChest::OnJigsawBonusEarned() {
    // The first opening is cleared away before OnOpen, which fills the same cells again.
    HideButtons();
    PlayBag("idle");
    ui::Show(vfx, false);
    ui::Show(cells, false);
    OnOpen(true);
    // `useTicket` still tells how this opening was paid for, because WatchVideo renews it after
    // this method returns.
    if (IsChallengeChest(request.ChestType) && !useTicket)
        EventLog::LogEvent("daily_challenge_bonus_video", "bonus_type", bBonusTicket ? 2 : 1);
}

VideoTunnel UI_OpenTourChest::Tunnel() const {
    return IsCardBonus() ? VideoTunnel::bonus_card_tour_chest : VideoTunnel::bonus_tour_chest;
}

/// A ticket pays inside the call.
void UI_OpenTourChest::WatchVideo(rt::Button& video, rt::Button& decline,
                                  void (UI_OpenTourChest::*earned)()) {
    const auto succeed = [this, earned] {
        watchingVideo = false;
        // The exchange sets the flag and returns its old value, so a second success finds true and
        // stops. After leaving, nothing is granted.
        if (hasLeft || std::exchange(bonusClaimed, true)) return;
        (this->*earned)();
        useTicket = RewindCoinData::Count() > 0;
    };
    // Opens just the way on; whether the video can be tried again is left to RefreshButtons.
    const auto fail = [this, &decline] {
        watchingVideo = false;
        decline.SetInteractable(true);
    };
    watchingVideo = AdsManager::Instance().WatchVideo({this, succeed}, {this, fail}, Tunnel(), useTicket);
    // Both buttons are locked while a video runs; if none was started, both stay pressable.
    video.SetInteractable(!watchingVideo);
    decline.SetInteractable(!watchingVideo);
}

// Serves both video buttons and skips a hidden one. With neither ticket nor loaded video the
// button is locked and shows "loading" and "video"; a ticket unlocks it and swaps "video" for
// "ticket". A part the button lacks is passed over.
void UI_OpenTourChest::RefreshButtons() {
    const bool canPay = useTicket || AdsManager::Instance().IsRewardAdLoaded();
    for (rt::Button* button : {bonusJigsawBtn.Get(), bonusBtn.Get()}) {
        if (!button->Owner().IsActive()) continue;
        button->SetInteractable(canPay);
        const auto show = [button](const char* name, bool isShown) {
            if (rt::Object* part = button->Owner().FindBelow(name)) part->SetActive(isShown);
        };
        show("card", canPay || ABTest::NoAdsRemind());
        show("loading", !canPay);
        show("video", !useTicket);
        show("ticket", useTicket);
    }
}
