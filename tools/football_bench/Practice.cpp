/*
 * Gathers players per team and joins them into one `Setup`, working on a copy, so that more men
 * can be added after `Done`.
 */
#include "tools/football_bench/Practice.h"

using namespace football;

Practice::Practice(uint32_t seed, bool keeper) {
    setup.seed = seed;
    if (keeper) Add(0, {-50, 0}, 0.6f, 0);
}

int Practice::Add(int team, Vec2 place, float level, int role) {
    PlayerSetup& player = teams[team].emplace_back();
    player.role = role;
    player.start = player.formation = Raise(place, 0);
    player.properties.fill(level);
    player.facing = team == 0 ? -90.0f : 90.0f;
    return static_cast<int>(teams[team].size()) - 1;
}

Setup Practice::Done() const {
    Setup done = setup;
    for (int team = 0; team < 2; ++team) {
        done.playerCount[team] = static_cast<int>(teams[team].size());
        for (const PlayerSetup& player : teams[team]) {
            done.players.push_back(player);
            // The size after adding is the id, so ids start at 1 and run on from team 0 into team
            // 1.
            done.players.back().id = static_cast<int>(done.players.size());
        }
    }
    return done;
}
