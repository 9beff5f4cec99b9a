/*
 * Works out two standing boards anew from the tables at each request. Players come from all
 * accounts, joined with this week's league scores, and guilds from the summed levels of their
 * members. Both lists are cut at `rowsOfABoard`, and the asker gets a rank only if he is among
 * those rows.
 */
#include "server/topics/boards/Boards.h"

#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "server/topics/Accounts.h"
#include "server/topics/boards/Activities.h"
#include "server/topics/guilds/Guilds.h"

namespace server {

Boards::Boards(World& world) : world(world) {
    // The code is handed on because the answer goes out under the one that was asked.
    for (const Srv::OpCode op : {Srv::RANKING_LOAD, Srv::RANKING_LOCAL_LOAD})
        world.OnBody(op, [this, op](const Sender& sender, std::string_view) { SendPlayers(sender, op); });
    for (const Srv::OpCode op : {Srv::GUILD_RANKING_LOAD, Srv::GUILD_RANKING_LOCAL_LOAD})
        world.OnBody(op, [this, op](const Sender& sender, std::string_view) { SendGuilds(sender, op); });
}

void Boards::SendPlayers(const Sender& sender, Srv::OpCode op) {
    // The LEFT JOIN keeps players without a score at 0 points, where level and then id order them.
    // On equal points the higher level wins, and only after that the earlier `turn`.
    constexpr const char* best = R"(
        SELECT id, name, level, IFNULL(score, 0) AS points FROM accounts
        LEFT JOIN activity_scores ON account = id AND kind = ? AND debug = 0 AND round = ?
        ORDER BY points DESC, level DESC, turn, id LIMIT ?)";
    const Guilds& guilds = world.Get<Guilds>();
    Srv::Ranking board;
    board.set_self_rank(-1);
    for (const Store::Row& row :
         world.store.All(best, {Activities::League, world.Get<Activities>().Week(), rowsOfABoard})) {
        const AccountId player{row.Int(0)};
        if (player == sender.account) board.set_self_rank(board.player_ids_size());
        board.add_player_ids(row.Int(0));
        board.add_names(row.Text(1));
        board.add_levels(row.Int(2));
        board.add_scores(row.Int(3));
        board.add_guilds(guilds.BaseInfo(guilds.GuildOf(player).value_or(-1)).name());
        *board.add_profilepics() = world.Get<Accounts>().Card(player);
    }
    world.Send(sender.connection, op, board);
}

void Boards::SendGuilds(const Sender& sender, Srv::OpCode op) {
    // Each member counts for at least `LeastLevel`: if that were 10, levels 4 and 25 would make
    // 35. A guild without members drops out through the joins.
    constexpr const char* best = R"(
        SELECT guilds.id, guilds.name, flag, SUM(MAX(level, ?)) AS levels FROM guilds
        JOIN guild_members ON guild = guilds.id JOIN accounts ON accounts.id = account
        GROUP BY guilds.id ORDER BY levels DESC, guilds.id LIMIT ?)";
    const std::optional<int> own = world.Get<Guilds>().GuildOf(sender.account);
    Srv::GuildRanking board;
    board.set_self_rank(-1);
    for (const Store::Row& row : world.store.All(best, {GuildLimits::LeastLevel, rowsOfABoard})) {
        if (row.Int(0) == own) {
            board.set_self_rank(board.guild_ids_size());
            board.set_self_score(row.Int(3));
        }
        board.add_guild_ids(row.Int(0));
        board.add_names(row.Text(1));
        board.add_flags(row.Text(2));
        board.add_scores(row.Int(3));
    }
    world.Send(sender.connection, op, board);
}

}   // namespace server
