#pragma once

#include <functional>
#include <map>
#include <optional>
#include <utility>

namespace PZ {

class Match;

/// Passes over the 22 properties of a team's players; each new value goes to the engine as a message of its
/// own.
///
/// A `level` counts tenths. Every pass starts from the level's configuration, which it never changes. Only
/// the opponents' keeper is remembered, so that he can be raised on top of his team. While the player has
/// the boost for his whole team, each pass also takes a tenth from the other opponents.
class TeamStrength {
public:
    TeamStrength(Match& match, std::map<int, float>& keeper) : match(match), keeper(keeper) {}

    /// For a level in which no other pass would bring the boost to the opponents.
    void ApplyTeamBoost();
    void MutatePlayerProperty(int level, int teamId, float max, bool includeKeeper);
    /// `playerId` is his place in the team. True when any value has changed.
    bool MutatePlayerPropertyById(int level, int teamId, int playerId, float keeperMax);
    void ResetPlayerProperty(int level, int teamId);
    /// The fewer failures, the stronger the opponents; what they cannot take is taken from the own team.
    void RegulateDCPlayerProperty(int tier);

    /// Levels for two teams of strengths 0 to 11 that make the opponents `wanted` stronger, as far as it
    /// goes.
    static std::pair<int, int> Shift(int own, int opponent, int wanted);

private:
    /// The new value; none leaves this player out.
    using Rule = std::function<std::optional<float>(int slot, int property, float configured)>;
    void Send(int teamId, const Rule& rule);

    Match& match;
    std::map<int, float>& keeper;
};

}   // namespace PZ
