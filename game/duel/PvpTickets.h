#pragma once

/// The tickets that duels cost. The lobby takes one when a search begins; from then on it is *pending* until
/// the duel is played, which spends it, or comes to nothing, which gives it back, also at the next start of
/// the game.
class PvpTickets {
public:
    static constexpr const char* CountKey = "pvp_count";   // in `EasySave`

    static int Count();
    static bool IsPending();

    static void AddForVideo();        // also beyond the cap
    static void GrantMatchTicket();   // up to the cap
    static void ConsumeMatchTicket();
    // Both do nothing unless one is pending.
    /// Never beyond the cap, unless the player had more before.
    static void RefundPendingMatchTicket();
    static void ConfirmPendingMatchTicket();
};
