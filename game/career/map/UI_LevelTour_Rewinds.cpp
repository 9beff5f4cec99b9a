// Rewinds on the map: tickets, and the free ones that come back each evening.

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/Deadline.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

namespace PZ {

// The old and the new ticket button exclude each other: a free rewind level other than 10000 picks
// the new look. Either shows once the store is open, a ticket is held or the saved flag is 1, so
// spending the last ticket need not hide it.
void UI_LevelTour::SetUpRewinds() {
    constexpr int never = 10000;
    const bool hasStore = GameProgress::Progress() >= ABTest::IAPStoreLevel();
    const bool hasTickets =
        hasStore || RewindCoinData::Count() > 0 || EasySave::GetInt(saveKey::gainedRewindTicket, 0) == 1;
    const bool isNewLook = ABTest::DailyFreeRewindLevel() != never;
    rewindTicketCount->SetText(std::to_string(RewindCoinData::Count()));
    rewindTicketNewCount->SetText(rewindTicketCount->Text());
    ui::Show(rewindTicketAdd, hasStore);
    ui::Show(rewindTicket, hasTickets && !isNewLook);
    ui::Show(rewindTicketNewBtn, hasTickets && isNewLook);
    freeRewindBtn->Show(GameProgress::Progress() > ABTest::DailyFreeRewindLevel());
    if (freeRewindBtn->IsShown()) RefreshFreeRewind();
}

/// Before the store opens there is nothing to buy.
void UI_LevelTour::OnTickets() {
    if (!ui::IsShown(rewindTicketAdd)) return TellOfTickets();
    Pop(Common::WindowID::Win_Store, {.parameter = true});
}

void UI_LevelTour::TellOfTickets() {
    tips->Show("faq_answer403", {});
}

/// Only by the network's clock: the device's is the player's to set.
void UI_LevelTour::RefreshFreeRewind() {
    constexpr int refillHour = 20;
    const bool isOnline = Utils::IsOnlineWithTime();
    constexpr int longestDay = 25 * 3600;   // when summer time ends
    const int refill = Utils::CredibleDeadline(EasySave::GetInt(saveKey::freeRewindRefresh, 0),
                                               Utils::GetUTCTimeStamp(Utils::NetworkNow()), longestDay);
    const bool isDue = Utils::GetNetworkLocalTime() > Utils::GetLocalTime(static_cast<uint32_t>(refill));
    // The refill sets the count and does not add to it, so unused rewinds don't pile up: 1 left
    // and a daily count of 3 give 3. The next refill time is saved in the same step, or the next
    // refresh would find it due again.
    if (isOnline && isDue) {
        SyncIntData::SetInt(Srv::key_count, ABTest::DailyFreeRewindCount());
        EasySave::SetInt(saveKey::freeRewindRefresh, Utils::GetNextHourLocal(refillHour));
        EventLog::LogEvent("daily_rewind_refresh");
    }
    // Read after the refill, so that the label and the type below follow the new count.
    const int left = SyncIntData::GetInt(Srv::key_count);
    // Online, 1 means that some are left and 2 that none are. Offline, 3 means that some are left
    // or a refill is due, though it is granted only online, and 4 means neither.
    freeRewindType = isOnline ? (left > 0 ? 1 : 2) : (left > 0 || isDue ? 3 : 4);
    freeRewindCount->SetText(std::to_string(left));
    ui::Show(freeRewindCount, isOnline);
    ui::Show(freeRewindOffline, !isOnline);
    ui::Show(ui::ParentOf(freeRewindBtn->title), isOnline);
    freeRewindBtn->ShowRemain(ABTest::DailyFreeRewindRemain(), "free");
}

void UI_LevelTour::OnFreeRewind() {
    // In type 2 none are left, so the text gets the daily count instead of 0. The type comes from
    // RefreshFreeRewind, which has to run first.
    const int count =
        freeRewindType == 2 ? ABTest::DailyFreeRewindCount() : SyncIntData::GetInt(Srv::key_count);
    tips->Show("daily_free_rewind" + std::to_string(freeRewindType), {count, freeRewindBtn->title->Text()});
}

}   // namespace PZ
