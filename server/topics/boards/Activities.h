#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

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
/// A point of the team tournament counts for the guild that he is in when it arrives, and stays there.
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
    using MedalsByAccount = std::map<AccountId, std::array<int, 3>>;

    void SendConfig(Kind kind, const Sender& sender, const Srv::CommonActivityLoad& request);
    void TakeScore(Kind kind, const Sender& sender, const Srv::CommonActivityProgress& totals);
    void SendBoard(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void SendUnclaimed(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void Claim(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);
    void ForceSettle(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request);

    int RunningId(Kind kind, bool debug) const;
    void AddToShare(AccountId account, Round round, int guild, int points);
    /// The guild that a board of guilds is about for him.
    std::optional<int> TeamOf(AccountId account, Round round) const;
    std::vector<Store::Row> BestPlayers(Round round, int most) const;   // account and score, like the next
    std::vector<Store::Row> BestOfTeam(Round round, int guild) const;
    void ListPlayers(Srv::CommonActivityLeaderboard& board, const std::vector<Store::Row>& best,
                     AccountId asker) const;
    void ListTeams(Srv::CommonActivityLeaderboard& board, Round round, std::optional<int> own) const;
    MedalsByAccount CountMedals() const;

    World& world;
    mutable MedalsByAccount medals;
    mutable std::optional<int> weekOfMedals;
};

}   // namespace server
