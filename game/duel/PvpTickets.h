#pragma once

#include <cstdint>

/// The tickets that duels cost. The lobby takes one when a search begins. Until the kick-off it is *pending*:
/// whatever comes to nothing gives it back, also at the next start of the game. From there on it is *staked*,
/// until the server tells how the duel has ended: only a void one gives it back.
class PvpTickets {
public:
    static constexpr const char* CountKey = "pvp_count";   // in `EasySave`

    static int Count();
    static bool IsPending();

    static void AddForVideo();        // also beyond the cap
    static void GrantMatchTicket();   // up to the cap
    static void ConsumeMatchTicket();
    static void StakePendingMatchTicket(int64_t matchId);
    static int64_t StakedMatch();   // on the present server; 0: none
    /// The end is known. Does nothing for another duel.
    static void SettleStakedTicket(int64_t matchId, bool isVoid);

    // Both do nothing unless one is pending.
    static void RefundPendingMatchTicket();
    static void ConfirmPendingMatchTicket();
};
