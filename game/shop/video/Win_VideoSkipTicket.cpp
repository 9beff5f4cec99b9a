/*
 * Offers one or two tickets for a video and learns from the answer. Opening picks one of two
 * buttons and Offer listens to the `RewardWithVideo` on it; a success adds the tickets, notes it
 * in `succeed` and closes. Closing then moves a saved preference down after a success and up after
 * a refusal.
 */
#include "game/shop/video/Win_VideoSkipTicket.h"

#include <algorithm>

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"

void Win_VideoSkipTicket::Describe(rt::Fields<Win_VideoSkipTicket>& saved) {
    saved("closeBtn", &Win_VideoSkipTicket::closeBtn);
    saved("cancelBtn", &Win_VideoSkipTicket::cancelBtn);
    saved("ticketBtn1", &Win_VideoSkipTicket::ticketBtn1);
    saved("ticketBtn2", &Win_VideoSkipTicket::ticketBtn2);
    saved("title1", &Win_VideoSkipTicket::title1);
    saved("title2", &Win_VideoSkipTicket::title2);
    saved("image", &Win_VideoSkipTicket::image);
    saved("desc", &Win_VideoSkipTicket::desc);
}

void Win_VideoSkipTicket::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    CloseOnClick(cancelBtn);
    // Both must hold: with a single ticket left the offer stays at one, however large the
    // interval. An interval not yet saved counts as 0.
    const bool isDouble =
        EasySave::GetInt(saveKey::videoLevelInterval, 0) >= PZ::ABTest::VideoSkipTicketConfig2() &&
        RewindCoinData::Count() <= 0;
    ui::Show(ticketBtn1, !isDouble);
    ui::Show(title1, !isDouble);
    ui::Show(ticketBtn2, isDouble);
    ui::Show(title2, isDouble);
    isDouble ? Offer(*ticketBtn2, 2) : Offer(*ticketBtn1, 1);
}

void Win_VideoSkipTicket::Offer(rt::Button& button, int tickets) {
    image->SetSprite(Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlas2DTexture(),
                                                                    tickets == 1 ? "ticket1" : "ticket2"));
    image->SetNativeSize();
    desc->SetText(rt::Format("×{0}", tickets));
    EventLog::LogEvent("video_skip_ticket_show", "number", tickets);
    // The listener holds its own copy of `tickets`, so what is granted matches the picture and
    // text set above.
    button.Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this, tickets](bool) {
                                                           RewindCoinData::SetCount(RewindCoinData::Count() +
                                                                                    tickets);
                                                           // Set before Close, since OnClose reads it to tell a
                                                           // success from a refusal.
                                                           succeed = true;
                                                           Close();
                                                       }});
}

void Win_VideoSkipTicket::OnClose() {
    WindowBase::OnClose();
    const float before = PZ::ABTest::VideoSkipTicketPreference();
    // Taken, 1.5 drops straight to 1, and 1 to 0.75. Declined, 1 rises to 1.1 and 1.5 to 1.7. The
    // clamp below holds the ends: 0.5 taken stays 0.5, and 1.9 declined stops at 2.
    const float after = succeed ? (before > 1 ? 1 : before - 0.25f) : before + (before > 1 ? 0.2f : 0.1f);
    EasySave::SetString(saveKey::videoSkipTicketPreference, rt::ToText(std::clamp(after, 0.5f, 2.f)));
}
