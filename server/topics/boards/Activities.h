#pragma once

#include <array>
#include <optional>

#include "server/world/World.h"

namespace Srv {
class CommonActivityIdentity;
class CommonActivityLeaderboard;
class CommonActivityLoad;
class CommonActivityProgress;
}   // namespace Srv

namespace server {

constexpr int rowsOfABoard = 100;

/// Carnival, league, star and team tournament. All four always run, from Monday to Monday (UTC); a round's id
/// is the week's number. Nothing happens at a week's end: a round is over when its id has passed.
///
/// Test rounds (`debug` 1) have scores of their own, and anybody may end them early.
///
/// Other topics may join `activity_scores (kind, debug, round, account, score)`.
class Activities : public Topic {
public:
    enum Kind { Carnival, League, Star, Team, KindCount };   // stored

    explicit Activities(World& world);

    int Week() const;
    /// His first, second and third places in ended rounds of the boards of players.
    std::array<int, 3> Medals(AccountId account) const;

private:
    struct Round {
        Kind kind;
        bool debug;
        int id;
    };

    void SendConfig(Kind kind, const Sender& sender, const Srv::CommonActivityLoad& request);
    void TakeScore(Kind kind, const Sender& sender, const Srv::CommonActivityProgress& totals);
    void SendBoard(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void SendUnclaimed(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void Claim(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void ForceSettle(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);

    int RunningId(Kind kind, bool debug) const;
    /// The guild that a board of guilds is about for him.
    std::optional<int> TeamOf(AccountId account, Round round) const;
    /// `team`: 0 for all.
    void ListPlayers(Srv::CommonActivityLeaderboard& board, Round round, int team, AccountId asker) const;
    void ListTeams(Srv::CommonActivityLeaderboard& board, Round round, std::optional<int> own) const;

    World& world;
};

}   // namespace server
