/*
 * Turns the parallel lists of a server message into rows that each hold one player or guild. The
 * factories differ in the lists they count and the fields they fill, while a shared helper cuts
 * the lists to a common length and marks the own row. Placing a player then works on a finished
 * board and moves `own` along with him. It relies on rows that run from best to worst, as nothing
 * here sorts them.
 */
#include "game/online/boards/Board.h"

#include <algorithm>

#include "game/gamedata/GameData.h"
#include "game/protocol/message.pb.h"

namespace {

template <class MakeRow>
Board BoardOfLists(std::initializer_list<int> lengths, int own, MakeRow makeRow) {
    Board board;
    const int count = std::min(lengths);
    for (int row = 0; row < count; ++row) board.rows.push_back(makeRow(row));
    // The own rank is an index from 0. Lists of 50, 50 and 49 entries give 49 rows, so a rank of
    // 49 is not listed, just like a negative one.
    if (own < 0 || own >= count) return board;
    board.own = own;
    if (BoardRow& row = board.rows[own]; !row.flag) {   // the server may know an older name and look
        row.name = PZ::GameData::HeroName();
        row.portrait.reset();
    }
    return board;
}

// A missing reward leaves its row without one instead of shortening the board, which is why the
// callers do not count this list.
std::optional<RewardAmounts> RewardOfRow(const Srv::CommonActivityLeaderboard& board, int row) {
    if (row >= board.rewards_size()) return std::nullopt;
    return RewardAmounts(board.rewards(row));
}

}   // namespace

Board Board::Of(const Srv::Ranking& ranking) {
    return BoardOfLists({ranking.player_ids_size(), ranking.names_size(), ranking.guilds_size(),
                         ranking.profilepics_size(), ranking.scores_size(), ranking.levels_size()},
                        ranking.self_rank(), [&](int row) {
                            return BoardRow{
                                .id = ranking.player_ids(row),
                                .name = ranking.names(row),
                                .guild = ranking.guilds(row),
                                .portrait = std::make_shared<Srv::ProfilePicInfo>(ranking.profilepics(row)),
                                .score = ranking.scores(row),
                                .level = ranking.levels(row)};
                        });
}

Board Board::Of(const Srv::GuildRanking& ranking) {
    return BoardOfLists(
        {ranking.guild_ids_size(), ranking.names_size(), ranking.flags_size(), ranking.scores_size()},
        ranking.self_rank(), [&](int row) {
            return BoardRow{.id = ranking.guild_ids(row),
                            .name = ranking.names(row),
                            .flag = ranking.flags(row),
                            .score = ranking.scores(row)};
        });
}

Board Board::PlayersOf(const Srv::CommonActivityLeaderboard& board, bool isOfGuilds) {
    // On a board of guilds the players' guild names are not read, so their count must not cut the
    // rows; the count of hero names stands in and changes nothing.
    const int guildNames = isOfGuilds ? board.hero_names_size() : board.hero_guilds_size();
    return BoardOfLists({board.hero_names_size(), board.profilepics_size(), board.scores_size(), guildNames},
                        board.self_rank(), [&](int row) {
                            return BoardRow{
                                .name = board.hero_names(row),
                                .guild = isOfGuilds ? "" : board.hero_guilds(row),
                                .portrait = std::make_shared<Srv::ProfilePicInfo>(board.profilepics(row)),
                                .score = board.scores(row),
                                .reward = isOfGuilds ? std::nullopt : RewardOfRow(board, row)};
                        });
}

Board Board::TeamsOf(const Srv::CommonActivityLeaderboard& board) {
    return BoardOfLists({board.teams_size(), board.team_scores_size()}, board.self_team_rank(), [&](int row) {
        return BoardRow{.name = board.teams(row).name(),
                        .flag = board.teams(row).flag(),
                        .score = board.team_scores(row),
                        .reward = RewardOfRow(board, row)};
    });
}

void Board::Place(const BoardRow& player) {
    // Score decides first and level breaks a tie; a row without a level ranks below one with the
    // same score and any level.
    const auto valuesOf = [](const BoardRow& row) { return std::pair(row.score, row.level); };
    const auto isReached = [&](const BoardRow& row) { return valuesOf(row) <= valuesOf(player); };
    if (own && valuesOf(rows[*own]) == valuesOf(player)) {
        rows[*own] = player;
        return;
    }
    if (std::ranges::none_of(rows, isReached)) return;
    // One row leaves before one enters, so the length stays the same. The check above guarantees
    // that there is a row to erase.
    rows.erase(own ? rows.begin() + *own : rows.end() - 1);
    // He goes before the first row he equals or beats. With 50, 40, 30, no own row and equal
    // levels, a player with 40 drops the 30 and gets index 1, ahead of the other 40. If the only
    // row he reached was the erased one, he lands at the end.
    const auto placed = rows.insert(std::ranges::find_if(rows, isReached), player);
    own = static_cast<int>(placed - rows.begin());
}
