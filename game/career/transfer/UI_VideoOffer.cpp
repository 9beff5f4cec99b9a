/*
 * Puts a price in video or ticket on a button and keeps its look in step with whether it can be
 * paid. `Sell` has to be called once to name the tunnel and the buyer's callback; from then on
 * `RewardWithVideo` reports changes, which `ShowWhetherToPay` keeps in `canPay`. A tap on the dead
 * button reads that flag to decide on the connection message.
 */
#include "game/career/transfer/UI_VideoOffer.h"

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "runtime/tween/Tween.h"

void UI_VideoOffer::Describe(rt::Fields<UI_VideoOffer>& saved) {
    saved("key", &UI_VideoOffer::key);
    saved("amount", &UI_VideoOffer::amount);
}

void UI_VideoOffer::Enabled() {
    Get<RewardWithVideo>()->RefreshAdLoaded();
}

void UI_VideoOffer::Sell(VideoTunnel tunnel, rt::Delegate<bool> paid) {
    RewardWithVideo* video = Get<RewardWithVideo>();
    video->SetTunnel(tunnel);
    video->OnVideoSucceed.Add(rt::Delegate<bool>(this, [video, paid](bool byTicket) {
        video->RefreshAdLoaded();   // some can be bought again at once
        paid(byTicket);
    }));
    // Added before the refresh at the end, so that the first state reported reaches `canPay` and
    // the key as well.
    video->OnInteractableChanged.Add(this, &UI_VideoOffer::ShowWhetherToPay);
    Get<ClickExtension>()->uninteractiveAction = [this] {   // also while the video plays
        // The button is also dead for other reasons while payment is possible; the message would
        // then be wrong.
        if (!canPay) Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection, 0);
    };
    video->RefreshAdLoaded();
}

void UI_VideoOffer::ShowWhetherToPay(bool isPossible) {
    canPay = isPossible;
    ui::Show(key, canPay || PZ::ABTest::NoAdsRemind());
}

void UI_VideoOffer::SetAmount(std::string_view text) {
    ui::SetText(amount, text);
}

void UI_VideoOffer::LogTicketShown() const {
    const int tunnel = static_cast<int>(Owner().Get<RewardWithVideo>()->VideoTunnel());
    // Reported only for a player who holds at least one ticket.
    if (const int tickets = RewindCoinData::Count(); tickets > 0)
        EventLog::LogEvent("video_ticket_show", {{"pos", tunnel}, {"ticket", tickets}});
}

void UI_VideoOffer::DrawAttention() {
    // Ends a punch still running, so that repeated calls do not add up to a wrong size.
    rt::Tweens::CompleteOf(Owner());
    rt::PunchScale(Owner(), {0.08f, 0.08f, 0}, 0.35f, 4);
    Owner().GetOrAdd<LoadClickhint>().SetupTarget(*Get<rt::Button>(), {}, false, false);
}
