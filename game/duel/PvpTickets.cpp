#include "game/duel/PvpTickets.h"

#include <algorithm>

#include "game/net/link/ServerAddress.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace {

constexpr const char* PendingKey = "pvp_pending_ticket";   // the count before it was taken; 0: none

/// The same, and as a text its duel: for each server, since only the one that has seen the duel can judge it.
std::string StakeKey() {
    const ServerAddress* server = ServerAddress::Current();
    return "pvp_staked_ticket" + (server && server->isNamed ? server->Name() : "");
}

void AddTicketUpTo(int most) {
    if (PvpTickets::Count() < most) PvpTickets::AddForVideo();
}

/// Never beyond the cap, unless he had more before.
void GiveBack(int countBefore) {
    AddTicketUpTo(std::max(PZ::ABTest::PvpPlayLimitMaxCount(), countBefore));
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
    if (IsPending()) GiveBack(EasySave::GetInt(PendingKey, 0));
    ConfirmPendingMatchTicket();
}

void PvpTickets::StakePendingMatchTicket(int64_t matchId) {
    if (!IsPending()) return;
    EasySave::SetInt(StakeKey(), EasySave::GetInt(PendingKey, 0));
    EasySave::SetString(StakeKey(), std::to_string(matchId));
    ConfirmPendingMatchTicket();
}

int64_t PvpTickets::StakedMatch() {
    int64_t matchId = 0;
    return rt::TryParse(EasySave::GetString(StakeKey(), "0"), matchId) ? matchId : 0;
}

void PvpTickets::SettleStakedTicket(int64_t matchId, bool isVoid) {
    if (matchId == 0 || StakedMatch() != matchId) return;
    EasySave::SetString(StakeKey(), "0");
    if (isVoid) GiveBack(EasySave::GetInt(StakeKey(), 0));
}

void PvpTickets::ConfirmPendingMatchTicket() {
    if (IsPending()) EasySave::SetInt(PendingKey, 0);
}
