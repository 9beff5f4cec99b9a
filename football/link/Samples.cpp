/*
 * Builds complete setups without a message from the game. MakeSample lines up two teams of eleven,
 * calls Refresh and lets PlaceEverybody find the starting places with the engine's own planning in
 * a temporary State, of which just places and facings are kept. The scatter is drawn from the
 * seed. Practice instead collects men one by one and joins them in Done, which leaves Refresh to
 * the caller.
 */
#include "football/link/Samples.h"

#include "football/play/Keeper.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/world/Random.h"

namespace football {
namespace {

struct Place {
    int role;
    Vec2 formation;   // in a 4-4-2, attacking towards +x
};

// The order matters: Setup::IsKeeper expects the keeper first in his team, FillBox sends man 8 to
// the corner, and MakeSample makes man 9 the hero.
constexpr Place formation[] = {
    {0, {-52, 0}}, {2, {-30, 22}}, {1, {-32, 7}},  {1, {-32, -7}}, {3, {-30, -22}}, {6, {-8, 24}},
    {5, {-12, 7}}, {5, {-12, -7}}, {7, {-8, -24}}, {9, {8, 7}},    {9, {8, -7}},
};

using Start = Setup::Start;

// The first entry is also the one FindSample falls back to. Entries that name no start are open
// play, and those that name no team begin with team 0.
constexpr Sample samples[] = {
    {"edge of the box", {35, 4, 0.11f}},
    {"left wing", {32, 24, 0.11f}},
    {"right half-space", {24, -14, 0.11f}},
    {"thirty metres out", {25, 2, 0.11f}},
    {"midfield", {2, -6, 0.11f}},
    {"right wing, midfield", {6, -26, 0.11f}},
    {"own half", {-14, 8, 0.11f}},
    {"own back line", {-32, -8, 0.11f}},
    {"opponents at the ball", {12, 3, 0.11f}, Start::OpenPlay, 1},
    {"free kick", {33, 6, 0.11f}, Start::FreeKick},
    {"corner", {54.8f, 35.8f, 0.11f}, Start::Corner},
    {"throw-in", {28, -36.1f, 0.11f}, Start::ThrowIn},
    {"penalty", {44, 0, 0.11f}, Start::Penalty},
    {"penalty save", {-44, 0, 0.11f}, Start::Penalty, 1},
};

bool IsSetPiece(const Sample& sample) {
    return sample.start != Start::OpenPlay;
}

/// Before a corner both teams wait in front of the goal.
void FillBox(State& state, uint64_t& random) {
    // All places lie at +x, so this fits a corner for team 0.
    constexpr Vec2 spots[] = {{49.5f, 4.5f}, {45, 0}, {47.5f, -5}, {43, 6}, {42, -7}, {36, 3}};
    int attacker = 5;
    for (Vec2 spot : spots) {
        const Vec2 place = spot + Vec2{Spread(random), Spread(random)} * 0.7f;
        // Spots go to men 5, 6, 7, 9 and 10.
        if (attacker == 8) ++attacker;   // takes it
        state.players[attacker].position = Raise(place, 0);
        const Vec2 goalSide = Unit(Vec2{55, 0} - place);
        // Marker and attacker add up to 22: man 17 takes 5 and man 12 takes 10, so team 1's
        // keeper, 11, keeps his place. The marker stands 1.4 m nearer to the goal.
        state.players[11 + 10 - attacker + 1].position = Raise(place + goalSide * 1.4f, 0);
        if (++attacker > 10) break;
    }
    state.players[8].position = {54, 35, 0};
    state.players[11 + 9].position = {50.5f, 3, 0};
}

void PlaceEverybody(Setup& setup, const Sample& sample) {
    // the teams' own ideas of their places make a believable start
    State state;
    state.playerCount[0] = state.playerCount[1] = 11;
    state.ball.position = sample.ball;
    state.play.side = static_cast<int8_t>(setup.startTeam);
    ForgetPath(state);
    uint64_t random = setup.seed;
    // Keepers are placed before the planning, so that PlanTeam finds them in their goals. The
    // outfield men still stand at their default places then.
    for (int man = 0; man < state.Count(); ++man) {
        if (setup.IsKeeper(man)) state.players[man].position = Raise(KeeperPlace(state, setup, man), 0);
    }
    for (int team = 0; team < 2; ++team) PlanTeam(state, setup, team);
    for (int man = 0; man < state.Count(); ++man) {
        Vec2 place = setup.IsKeeper(man) ? KeeperPlace(state, setup, man) : Home(state, setup, man);
        // Keepers are not scattered, but the limit below, 1 m inside the lines, holds for them
        // too.
        if (!setup.IsKeeper(man)) place += Vec2{Spread(random), Spread(random)} * 1.5f;
        const Keys& keys = setup.keys;
        place = {std::clamp(place.x, 1 - keys.pitchHalfW, keys.pitchHalfW - 1),
                 std::clamp(place.y, 1 - keys.pitchHalfH, keys.pitchHalfH - 1)};
        state.players[man].position = Raise(place, 0);
    }
    if (sample.start == Start::Corner) FillBox(state, random);
    // Must follow FillBox, as the lines depend on where everybody stands.
    FindOffsideLines(state, setup);
    int nearest = -1;
    float least = 1e6f;
    for (int man = state.First(setup.startTeam); man < state.End(setup.startTeam); ++man) {
        Vec3& place = state.players[man].position;
        const float side = Side(setup.startTeam);
        const float line = state.play.teams[setup.startTeam].offsideLine - 0.5f;
        // Multiplying by the side measures both teams in their own direction of attack. With the
        // line at 30, a man of team 1 at x = -35 comes back to -30.
        if (place.x * side > line) place.x = line * side;
        const float way = Distance(place, sample.ball);
        // `nearest` is used as an index below, so the starting team needs at least one outfield
        // man.
        if (!setup.IsKeeper(man) && way < least) least = way, nearest = man;
    }
    const Vec2 goal = GoalOf(setup, setup.startTeam);
    const bool runsUp = IsSetPiece(sample) && sample.start != Start::ThrowIn;
    // For free kicks, corners and penalties he gets 2.7 m for a run-up. For a throw-in and in open
    // play he stands right at the ball.
    const float back = runsUp ? 2.7f : 0.35f;
    const Vec2 behind = sample.ball.Flat() - Unit(goal - sample.ball.Flat()) * back;
    state.players[nearest].position = Raise(behind, 0);
    const float room = IsSetPiece(sample) ? 9.5f : 4;
    for (int man = 0; man < state.Count(); ++man) {   // nobody stands on the ball
        if (man == nearest || setup.IsKeeper(man)) continue;
        Vec3& place = state.players[man].position;
        const Vec2 way = (place - sample.ball).Flat();
        // Whoever is too close is pushed straight away from the ball to the edge of the circle,
        // mates included. The second argument of Unit gives a direction to a man exactly on the
        // ball.
        if (Length(way) < room) place = Raise(sample.ball.Flat() + Unit(way, {0, 1}) * room, 0);
    }
    for (int man = 0; man < state.Count(); ++man)   // nor on each other
        for (int other = 0; other < man; ++other) {
            const Vec2 way = (state.players[man].position - state.players[other].position).Flat();
            // The later man moves by a metre and the earlier one stays: 0.5 m apart becomes 1.5 m.
            // It is a single pass, so a moved man is not compared again with those he has already
            // passed.
            if (Length(way) < 0.9f) state.players[man].position += Raise(Unit(way, {0, 1}), 0);
        }
    for (int man = 0; man < state.Count(); ++man) {
        setup.players[man].start = state.players[man].position;
        setup.players[man].facing = FacingAngle((sample.ball - state.players[man].position).Flat());
    }
}

}   // namespace

std::span<const Sample> Samples() {
    return samples;
}

const Sample& FindSample(std::string_view name) {
    // The name is compared by content, and an unknown one gives the first sample.
    for (const Sample& sample : samples)
        if (sample.name == name) return sample;
    return samples[0];
}

Setup MakeSample(const Sample& sample, uint32_t seed, float level, float opponents) {
    Setup setup;
    setup.seed = seed;
    setup.start = sample.start;
    setup.startTeam = sample.startTeam;
    setup.ballPosition = sample.ball;
    setup.playerCount[0] = setup.playerCount[1] = 11;
    setup.hero = 9;
    setup.shot = {2.5f, -0.5f, 0, 0.5f};
    for (int team = 0; team < 2; ++team)
        for (const Place& place : formation) {
            PlayerSetup& player = setup.players.emplace_back();
            // The size is read after adding the man, so ids run from 1 to 22, one more than the
            // index.
            player.id = static_cast<int>(setup.players.size());
            player.role = place.role;
            player.formation = Raise(place.formation * Side(team), 0);
            player.properties.fill(team == 0 ? level : opponents);
        }
    // Must come before PlaceEverybody: until then each man's keys, levels and place in the block
    // are just defaults.
    setup.Refresh();
    PlaceEverybody(setup, sample);
    return setup;
}

Practice::Practice(uint32_t seed, bool keeper) {
    setup.seed = seed;
    // Added in the constructor, so he comes first in his team, as Setup::IsKeeper needs. Team 1
    // gets no keeper by itself.
    if (keeper) Add(0, {-50, 0}, 0.6f, 0);
}

// The index returned counts within the team. In the finished setup a man of team 1 stands further
// back by the size of team 0: with three men in team 0, his man 1 is player 4 with id 5.
int Practice::Add(int team, Vec2 place, float level, int role) {
    PlayerSetup& player = teams[team].emplace_back();
    player.role = role;
    player.start = player.formation = Raise(place, 0);
    player.properties.fill(level);
    player.facing = team == 0 ? -90.0f : 90.0f;
    return static_cast<int>(teams[team].size()) - 1;
}

Setup Practice::Done() const {
    // Works on a copy, so more men can be added and Done called again. Men put straight into
    // `setup.players` would come first and no longer match the counts.
    Setup done = setup;
    for (int team = 0; team < 2; ++team) {
        done.playerCount[team] = static_cast<int>(teams[team].size());
        for (const PlayerSetup& player : teams[team]) {
            done.players.push_back(player);
            done.players.back().id = static_cast<int>(done.players.size());
        }
    }
    return done;
}

}   // namespace football
