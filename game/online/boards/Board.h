#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/level/activities/RewardAmounts.h"

namespace Srv {
class CommonActivityLeaderboard;
class GuildRanking;
class ProfilePicInfo;
class Ranking;
}   // namespace Srv

/// A player or a guild on a board.
struct BoardRow {
    int id = -1;
    std::string name;
    std::string guild;                                     // of a player
    std::optional<std::string> flag;                       // only guilds have one
    std::shared_ptr<const Srv::ProfilePicInfo> portrait;   // none: the hero's
    int64_t score = 0;
    std::optional<int64_t> level;
    std::optional<RewardAmounts> reward;
};

/// A board of the server, checked: it has as many rows as the shortest of its lists.
struct Board {
    static Board Of(const Srv::Ranking& ranking);
    static Board Of(const Srv::GuildRanking& ranking);
    /// The rewards of a board of guilds go with the guilds; its players are those of the own guild.
    static Board PlayersOf(const Srv::CommonActivityLeaderboard& board, bool isOfGuilds);
    static Board TeamsOf(const Srv::CommonActivityLeaderboard& board);

    /// Puts the player where his newer values belong, if they reach any row. Without a row of his own he
    /// pushes the last one off. Values that the server has already keep their place: it knows who was first.
    void Place(const BoardRow& player);

    std::vector<BoardRow> rows;
    std::optional<int> own;   // a row; none: not listed
};
