#include "game/duel/PvpTickets.h"

#include <algorithm>
#include <optional>

#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace {

/// The count before it was taken.
rt::Static<std::optional<int>> pendingMatchTicket;

void AddTicketUpTo(int most) {
    if (PvpTickets::Count() < most) PvpTickets::AddForVideo();
}

}   // namespace

int PvpTickets::Count() {
    return EasySave::GetInt(CountKey, PZ::ABTest::PvpPlayLimitDefaultCount());
}

bool PvpTickets::IsPending() {
    return pendingMatchTicket->has_value();
}

void PvpTickets::AddForVideo() {
    EasySave::SetInt(CountKey, Count() + 1);
}

void PvpTickets::GrantMatchTicket() {
    AddTicketUpTo(PZ::ABTest::PvpPlayLimitMaxCount());
}

void PvpTickets::ConsumeMatchTicket() {
    *pendingMatchTicket = Count();
    EasySave::SetInt(CountKey, Count() - 1);
}

void PvpTickets::RefundPendingMatchTicket() {
    if (IsPending()) AddTicketUpTo(std::max(PZ::ABTest::PvpPlayLimitMaxCount(), **pendingMatchTicket));
    pendingMatchTicket->reset();
}

void PvpTickets::ConfirmPendingMatchTicket() {
    pendingMatchTicket->reset();
}
