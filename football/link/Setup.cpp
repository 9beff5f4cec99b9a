/*
 * Keeps what is derived from a Setup in step with what was asked for. SetKey changes the common
 * keys or stores an unknown key as text. Refresh then works out each player's keys and levels, his
 * place in the block, the ball's rules and the pass table. Until Refresh has run, a changed key
 * has not reached any of these. WriteKeys joins known and unknown keys into one sorted text.
 */
#include "football/link/Setup.h"

#include <map>

namespace football {
namespace {

constexpr std::size_t UnknownKeysLimit = 16 * 1024;

/// Where the outfield men of a team stand to each other, whatever the size of the block.
void FindPlacesInBlock(Setup& setup, int team) {
    const int first = team == 0 ? 0 : setup.playerCount[0], end = first + setup.playerCount[team];
    const float side = team == 0 ? 1.0f : -1.0f;
    // Starts inside out, so the first man sets both ends. The keeper is left out of the measure
    // but still gets a place, which may lie below 0.
    Vec2 low{1e6f, 1e6f}, high{-1e6f, -1e6f};
    const auto place = [&](int man) { return setup.players[man].formation.Flat() * side; };
    for (int man = first; man < end; ++man) {
        if (setup.IsKeeper(man)) continue;
        low = {std::min(low.x, place(man).x), std::min(low.y, place(man).y)};
        high = {std::max(high.x, place(man).x), std::max(high.y, place(man).y)};
    }
    const Vec2 size = high - low;
    // With men from x = -32 to 8 a man at -12 gets 0.5. A block no more than 1 m long or wide, or
    // a team without outfield men, gives the middle instead of a division by almost nothing.
    for (int man = first; man < end; ++man)
        setup.players[man].inBlock = {size.x > 1 ? (place(man).x - low.x) / size.x : 0.5f,
                                      size.y > 1 ? (place(man).y - low.y) / size.y - 0.5f : 0.0f};
}

// Just what the pass table is rebuilt for. A new goal size or goal line leaves the table as it is.
bool SameFlight(const BallRules& a, const BallRules& b) {
    return a.radius == b.radius && a.gravity == b.gravity && a.groundFriction == b.groundFriction;
}

}   // namespace

void Setup::SetKey(std::string_view key, std::string_view value) {
    // Reserved once at full size, so later keys do not allocate while the game runs.
    if (unknownKeys.capacity() < UnknownKeysLimit) unknownKeys.reserve(UnknownKeysLimit);
    // Quotes, space and line end take six characters, and 8 covers them. When the store is full,
    // further unknown keys are dropped silently.
    if (!keys.Set(key, value) && unknownKeys.size() + key.size() + value.size() + 8 < UnknownKeysLimit)
        unknownKeys.append("\"").append(key).append("\" \"").append(value).append("\"\n");
}

std::string Setup::WriteKeys() const {
    std::string lines = unknownKeys;
    keys.Write(lines);
    // The map holds views, so `lines` must stay unchanged until the text is finished. A later line
    // replaces an earlier one with the same key.
    std::map<std::string_view, std::string_view> sorted;
    ReadKeyLines(lines, [&](std::string_view key, std::string_view value) { sorted[key] = value; });
    std::string text;
    for (auto [key, value] : sorted)
        text.append("\"").append(key).append("\" \"").append(value).append("\"\n");
    return text;
}

void Setup::Refresh() {
    for (int i = 0; i < static_cast<int>(players.size()); ++i) {
        PlayerSetup& player = players[i];
        // Starts again from the common keys each time, so a value set for everybody arrives
        // wherever his own lines do not replace it.
        player.keys = keys;
        ReadKeyLines(player.keyLines, [&](auto key, auto value) { player.keys.Set(key, value); });
        // Team 1 gains from difficulty: 0.5 lifts 0.6 to 0.7. Levels are computed from the raw
        // properties, so calling Refresh again does not add the bonus twice.
        float bonus = i >= playerCount[0] ? 0.2f * keys.match_difficulty : 0;
        if (i == hero && heroStrengthened) bonus += 0.3f;
        for (std::size_t property = 0; property < player.levels.size(); ++property)
            player.levels[property] = Clamp01(player.properties[property] + bonus);
    }

    for (int team = 0; team < 2; ++team) FindPlacesInBlock(*this, team);

    const BallRules before = ballRules;
    ballRules.radius = std::clamp(keys.ballRadius, 0.05f, 0.3f);
    ballRules.gravity = std::clamp(keys.gravity, -30.0f, -1.0f);
    ballRules.groundFriction = std::clamp(keys.groundFriction, 0.1f, 20.0f);
    ballRules.goalLine = keys.pitchHalfW;
    ballRules.goalHalfWidth = keys.goalHalfWidth;
    ballRules.goalHeight = keys.goalHeight;
    // A new table is made instead of changing the old one, so whoever still shares the old one
    // keeps it intact.
    if (!passes || !SameFlight(before, ballRules)) passes = std::make_shared<PassTable>(ballRules);
}

}   // namespace football
