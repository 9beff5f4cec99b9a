#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "runtime/core/Statics.h"

/// What the duel's lobby and its match tell each other. Their scenes take turns, and the match may not
/// include the lobby.
class PvpLobbyLink {
public:
    static PvpLobbyLink& Now() {
        static rt::Static<PvpLobbyLink> link;
        return *link;
    }

    /// The result window opens once for a duel, whoever hears of the result: false when it has been claimed.
    static bool ClaimOpen(int64_t matchId) { return std::exchange(Now().claimedMatchId, matchId) != matchId; }
    static void ResetClaim() { Now().claimedMatchId.reset(); }

    /// Id of a text that the next lobby shows once; empty: none.
    std::string PendingToast;
    bool HasServerFailed = false;   // in a duel that is void now; the next lobby tells it
    int64_t LeftCutOff = 0;         // the duel that he has left because his link was gone

    // The lobby fills these in at start-up.
    /// True when a lobby lives and has opened the result window itself.
    std::function<bool()> TryOpenPvpDebriefing = [] { return false; };
    /// Ends the cutscene in which the two heroes face each other.
    std::function<void()> UnloadTimeline = [] {};

private:
    std::optional<int64_t> claimedMatchId;
};
