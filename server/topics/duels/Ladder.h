#pragma once

#include "server/world/World.h"

namespace Srv {
enum PvpEndReason : int;
enum PvpResult : int;
class PvpCheatRequest;
class PvpHistoryRequest;
class PvpMatchResult;
class PvpPlayerBrief;
class PvpPlayerStats;
}   // namespace Srv

namespace server {

/// Where every player stands among the duellists, and his last duels.
///
/// A place is one number of steps: three stars make a division, three divisions a tier; the top tier only
/// counts stars.
class Ladder : public Topic {
public:
    /// How a duel has ended for one of its players. Not a void one: that leaves no trace.
    struct Outcome {
        int64_t match;
        Srv::PvpResult result;
        Srv::PvpEndReason reason;
        const Srv::PvpPlayerBrief& opponent;
        int score = 0, opponentScore = 0;
        int heroGoals = 0, heroAssists = 0;
    };

    explicit Ladder(World& world);

    Srv::PvpPlayerStats StatsOf(AccountId account) const;
    /// Moves him and writes his history; gives what he is told.
    Srv::PvpMatchResult Book(AccountId account, const Outcome& outcome);

private:
    struct Standing;

    Standing StandingOf(AccountId account) const;
    void Keep(AccountId account, const Standing& standing);
    void SendHistory(const Sender& sender, const Srv::PvpHistoryRequest& request);
    void Cheat(const Sender& sender, const Srv::PvpCheatRequest& request);

    World& world;
};

}   // namespace server
