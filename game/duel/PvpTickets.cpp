#include "game/duel/PvpTickets.h"

#include <algorithm>

#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"

namespace {

constexpr const char* PendingKey = "pvp_pending_ticket";   // the count before it was taken; 0: none

void AddTicketUpTo(int most) {
    if (PvpTickets::Count() < most) PvpTickets::AddForVideo();
}

}   // namespace

int PvpTickets::Count() {
    return EasySave::GetInt(CountKey, PZ::ABTest::PvpPlayLimitDefaultCount());
}

bool PvpTickets::IsPending() {
    return EasySave::GetInt(PendingKey, 0) != 0;
}

void PvpTickets::AddForVideo() {
    EasySave::SetInt(CountKey, Count() + 1);
}

void PvpTickets::GrantMatchTicket() {
    AddTicketUpTo(PZ::ABTest::PvpPlayLimitMaxCount());
}

void PvpTickets::ConsumeMatchTicket() {
    EasySave::SetInt(PendingKey, Count());
    EasySave::SetInt(CountKey, Count() - 1);
}

void PvpTickets::RefundPendingMatchTicket() {
    if (IsPending())
        AddTicketUpTo(std::max(PZ::ABTest::PvpPlayLimitMaxCount(), EasySave::GetInt(PendingKey, 0)));
    ConfirmPendingMatchTicket();
}

void PvpTickets::ConfirmPendingMatchTicket() {
    if (IsPending()) EasySave::SetInt(PendingKey, 0);
}
