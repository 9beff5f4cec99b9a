#include "game/career/transfer/UI_VideoOffer.h"

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"
#include "runtime/tween/Tween.h"

static bool HoldsTicket() {
    return RewindCoinData::Count() > 0;
}

void UI_VideoOffer::Describe(rt::Fields<UI_VideoOffer>& saved) {
    saved("video", &UI_VideoOffer::video);
    saved("ticket", &UI_VideoOffer::ticket);
    saved("key", &UI_VideoOffer::key);
    saved("loading", &UI_VideoOffer::loading);
    saved("amount", &UI_VideoOffer::amount);
}

void UI_VideoOffer::Sell(VideoTunnel through, rt::Delegate<bool> onPaid) {
    tunnel = through;
    paid = std::move(onPaid);
    Get<rt::Button>()->Clicked.Add(this, &UI_VideoOffer::Buy);
    Get<ClickExtension>()->uninteractiveAction = [this] {
        if (!watchingVideo) Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection, 0);
    };
}

void UI_VideoOffer::SetAmount(std::string_view text) {
    ui::SetText(amount, text);
}

void UI_VideoOffer::LogTicketShown() const {
    if (HoldsTicket())
        EventLog::LogEvent("video_ticket_show",
                           {{"pos", static_cast<int>(tunnel)}, {"ticket", RewindCoinData::Count()}});
}

void UI_VideoOffer::DrawAttention() {
    rt::Tweens::CompleteOf(Owner());
    rt::PunchScale(Owner(), {0.08f, 0.08f, 0}, 0.35f, 4);
}

void UI_VideoOffer::Update() {
    secondsToRefresh -= rt::Clock::UnscaledDeltaTime();
    if (secondsToRefresh <= 0) RefreshState();
}

void UI_VideoOffer::RefreshState() {
    secondsToRefresh = 0.5f;
    const bool useTicket = HoldsTicket();
    const bool canPay = useTicket || AdsManager::Instance().IsRewardAdLoaded();
    Get<rt::Button>()->SetInteractable(canPay && !watchingVideo);
    ui::Show(ticket, useTicket);
    ui::Show(video, !useTicket);
    ui::Show(key, canPay || PZ::ABTest::NoAdsRemind());
    ui::Show(loading, !canPay);
}

void UI_VideoOffer::Buy() {
    const bool useTicket = HoldsTicket();
    const rt::Delegate<> earned(this, [this, useTicket] {
        watchingVideo = false;
        paid(useTicket);
    });
    const rt::Delegate<> failed(this, [this] { watchingVideo = false; });
    watchingVideo = true;   // before the call: either answer may come inside it
    if (!AdsManager::Instance().WatchVideo(earned, failed, tunnel, useTicket)) watchingVideo = false;
    RefreshState();
}
