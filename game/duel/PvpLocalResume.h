#pragma once

#include <cstdint>
#include <optional>

/// Notices that the game was ended in the middle of a duel: a marker stands in the settings from the kick-off
/// until the result, and the next start finds it. The server settles such a duel by itself.
class PvpLocalResume {
public:
    static constexpr const char* KeyStarted = "pvpstart";
    static constexpr const char* KeyPendingLossMatch = "pvpstart_loss_match";
    static constexpr const char* KeyPendingLossTime = "pvpstart_loss_time";

    struct Loss {
        int64_t matchId = 0;
        int64_t foundAtMs = 0;   // UTC
    };

    static void MarkStarted(int64_t matchId);
    static void MarkFinished();
    /// Turns the marker of an earlier run into a pending loss. Only the first call of a run does anything.
    static void CheckOnLaunch();
    /// Tells it once.
    static std::optional<Loss> ConsumePendingLoss();
    static int64_t NowMs();
};
