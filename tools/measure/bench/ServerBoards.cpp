// The dearest questions to a server that has run for a year: 100 full guilds, and all 3,000 score every week.

#include <benchmark/benchmark.h>

#include "game/protocol/message.pb.h"
#include "server/topics/boards/Activities.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

struct YearOldServer {
    YearOldServer() {
        server::Store& store = world.store;
        // Starts at 2 and leaves id 1 to the asker, who is a member and so exists before this body
        // runs.
        store.Run(R"(WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < 3000)
                     INSERT INTO accounts (id, device, level) SELECT i, i, i % 200 FROM n)");
        // Each leader is the last member of his guild: guild 3 holds the accounts 61 to 90 and is
        // led by 90.
        store.Run(R"(INSERT INTO guilds (id, name, lower_name, leader)
                     SELECT id, 'Owls', 'owls', id * 30 FROM accounts WHERE id <= 100)");
        // Whole-number division puts 30 in a guild: account 30 gives 59 / 30 = 1, account 31 gives
        // 60 / 30 = 2.
        store.Run("INSERT INTO guild_members (account, guild) SELECT id, (id + 29) / 30 FROM accounts");
        // Both ends count, so there are 53 rounds with 3000 rows for each kind. Scores run from 1
        // to 97: account 5 in round 10 gets 1 + 50 % 97 = 51.
        for (int round = week - 52; round <= week; ++round)
            for (int kind = 0; kind < server::Activities::KindCount; ++kind)
                store.Run(R"(INSERT INTO activity_scores (kind, debug, round, account, score)
                             SELECT ?1, 0, ?2, id, 1 + id * ?2 % 97 FROM accounts)",
                          {kind, round});
        // Copies from the scores, so it has to come after the loop that writes them.
        store.Run(R"(INSERT INTO team_shares (debug, round, guild, account, score, name, flag)
                     SELECT 0, round, (account + 29) / 30, account, score, 'Owls', '' FROM activity_scores
                     WHERE kind = ?)",
                  {server::Activities::Team});
    }

    // The order of these three matters: the asker and the week are both made from the world.
    TestWorld world;
    TestPlayer asker{world, "Ada"};
    const int week = world.world->Get<server::Activities>().Week();
};

void ServerLooksUp(benchmark::State& state, Srv::OpCode op) {
    // Built once, at the first call, outside the timed loop, and shared by all the lookups below.
    static YearOldServer old;
    Srv::CommonActivityIdentity round;
    round.set_id(old.week);
    Srv::SearchGuild search;
    search.set_name("owl");
    for (auto _ : state) {
        op == Srv::SEARCH_GUILD ? old.asker.Send(op, search) : old.asker.Send(op, round);
        if (!old.asker.TakeBody(op)) throw rt::Error("there is no answer");
    }
}

#define LOOK_UP(op) \
    BENCHMARK_CAPTURE(ServerLooksUp, op, Srv::op)->Iterations(20)->Unit(benchmark::kMillisecond)
LOOK_UP(GET_MY_GUILDINFO);
LOOK_UP(SEARCH_GUILD);
LOOK_UP(RANKING_LOAD);
LOOK_UP(GUILD_RANKING_LOAD);
LOOK_UP(STAR_TOURNAMENT_LEADERBOARD);
LOOK_UP(TEAM_TOURNAMENT_LEADERBOARD);

}   // namespace
