/*
 * Draws the stars of the career's matches several times over, then plays the levels to see how
 * often a winning player takes them. DrawStars gathers the distinct stars by level; Taken plays
 * rounds in which GoFor steers the kicks and Taking watches whether the star is reached.
 * PrintStars spreads the levels over the cores, so the map of stars must be complete before that
 * and is only read there. The outcome is true only if no star falls below LeastTaken.
 */
#include <algorithm>
#include <cstdio>
#include <map>
#include <mutex>
#include <vector>

#include "game/engine/LoadLevelData.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/stars/HeroStar.h"
#include "game/match/stars/StarPlan.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

// Who collects stars plays a match again until he has them all: each must hang on the way to a goal.

using namespace football;

namespace {

constexpr double LeastTaken = 20;   // percent of the rounds that are won
constexpr int FewestWins = 16, MostRounds = 200;

struct Star {
    // For a carried star the touch of this man decides, and `position` serves only to compare and
    // describe.
    int carrier = -1;   // his place in the team; -1: it hangs free
    Vec3 position;
    bool operator==(const Star&) const = default;
};
using StarsOfLevels = std::map<int, std::vector<Star>>;

// The plan has its height in the second coordinate, a Setup in the third. Hence the ground's y
// goes to the last place here, and DrawStars swaps the same two for the ball and back again for
// the stars.
std::vector<StarPlan::Mate> MatesAtStart(const Setup& setup) {
    std::vector<StarPlan::Mate> mates;
    for (int slot = 0; slot < setup.playerCount[0]; ++slot) {
        const Vec3 start = setup.players[slot].start;
        mates.push_back({slot, {start.x, 0, start.y}, slot == setup.hero});
    }
    return mates;
}

/// Adds those that a new start of the match draws.
void DrawStars(std::span<const CareerLevel> match, StarsOfLevels& stars) {
    // The plan is drawn from all levels of the match together, so they are loaded before the first
    // star is placed.
    std::vector<LevelView> views;
    for (const CareerLevel& level : match) views.push_back(LoadLevelData::LoadLevel(level.id));
    StarPlan plan = StarPlan::Draw(views, {});
    for (const CareerLevel& level : match) {
        const Vec3 ball = level.setup.ballPosition;
        plan.PlaceDrawn(level.id, {ball.x, ball.z, ball.y}, MatesAtStart(level.setup));
        // Several draws often give the same star. It is kept once, or its rounds would be played
        // and reported twice; two stars over one man at different positions remain two.
        const auto add = [&](int type, int carrier, rt::Vec3 place) {
            if (type == static_cast<int>(StarPlace::Tool)) throw rt::Error("a star on a tool isn't measured");
            const bool isCarried = type == static_cast<int>(StarPlace::Player);
            const Star star{isCarried ? carrier : -1, {place.x, place.z, place.y}};
            std::vector<Star>& known = stars[level.id];
            if (std::ranges::find(known, star) == known.end()) known.push_back(star);
        };
        for (const StarPlan::LevelStar& star : plan.levelStars)
            if (star.levelId == level.id) add(star.type, level.setup.hero, star.spot.position);
        if (plan.extra.levelId == level.id)
            add(plan.extra.type, plan.extra.spots.at(0).anchor, plan.extra.spots.at(0).position);
    }
}

struct Taking : Onlooker {
    explicit Taking(const Star& star) : star(star) {}
    void Stepped(const Match& match) override {
        const State& state = match.Now();
        // Once taken it stays taken, whatever the ball does in later steps. A free star needs the
        // ball's centre nearer than the reach, a carried one only that its man was the last to
        // touch the ball.
        isTaken |= star.carrier >= 0 ? state.play.lastToucher == star.carrier
                                     : Distance(state.ball.position, star.position) < HeroStar::reach;
    }
    bool SeesAftermath() const override { return false; }

    const Star& star;
    bool isTaken = false;
};

/// He plays plainly, but every other kick he sends through the star.
Reply GoFor(const Star& star, const bots::Sight& sight, bots::Dice& dice) {
    Reply reply = bots::Plain(sight);
    // The dice decide for each kick anew, so half of them on average stay as the plain bot wants
    // them.
    if (dice() % 2) return reply;
    const Vec2 ball = sight.question.ball.Flat();
    const Vec2 aim = star.carrier >= 0 ? sight.mates.at(star.carrier) : star.position.Flat();
    if (reply.kind != Reply::Shot) {
        // The carrier can't pass to himself, and an aim outside the sector is left alone: the
        // plain pass stands then.
        if (sight.question.player != star.carrier && sight.InSector(aim)) reply.aim = Raise(aim, 0);
    } else if (star.carrier < 0 && aim.x > ball.x + 1) {
        // Follows the line from the ball through the star on to the depth of the shot's own aim.
        // Ball at (30, 0), star at (40, 2), aim at x 50: 0 + 2 * 20 / 10 = 4, clamped to 3.3. The
        // condition above keeps the divisor over 1.
        const float across = ball.y + (aim.y - ball.y) * (reply.aim.x - ball.x) / (aim.x - ball.x);
        reply.aim.y = std::clamp(across, -3.3f, 3.3f);   // between the posts
    }
    return reply;
}

/// Of the rounds that he wins.
Tally::Share Taken(const CareerLevel& level, const Star& star, int seed) {
    const auto choose = [&](const auto& sight, auto& dice) { return GoFor(star, sight, dice); };
    Tally::Share taken;
    for (int round = 0; round < MostRounds; ++round) {
        // At 16 wins the margin is 3 * sqrt(20 * 80 / 16) = 30 points, so only a share above 50 %
        // ends it that early. A star that is never taken needs about 37 wins.
        if (taken.cases >= FewestWins && taken.IsClearOf(LeastTaken)) break;
        Taking taking(star);
        // Lost rounds use up a try but aren't cases. If no round is won the share is 0 %, and the
        // star is reported as too hard.
        if (!PlayRound(level, seed + round, choose, &taking)) continue;
        ++taken.cases;
        taken.hits += taking.isTaken;
    }
    return taken;
}

}   // namespace

bool PrintStars(int draws) {
    std::map<int, std::vector<CareerLevel>> matches;
    for (const CareerLevel& level : CareerLevels())
        if (!level.isTraining || level.situation.starts_with("star_")) matches[level.match].push_back(level);
    StarsOfLevels stars;
    for (const auto& [id, levels] : matches)
        for (int draw = 0; draw < draws; ++draw) DrawStars(levels, stars);

    std::mutex mutex;
    std::multimap<double, std::string> shares;
    const auto levels = CareerLevels();
    OnAllCores(static_cast<int>(levels.size()), [&](int place) {
        const CareerLevel& level = levels[place];
        const auto found = stars.find(level.id);
        if (found == stars.end()) return;
        for (const Star& star : found->second) {
            // Stars of one level meet the same seeds. MostRounds is below 1000, so the seeds of
            // two levels don't overlap.
            const Tally::Share taken = Taken(level, star, 1000 * level.id);
            const std::string where = star.carrier >= 0
                                          ? rt::Format("over man {0}", star.carrier)
                                          : rt::Format("at {0:F1} {1:F1}, {2:F1} high", star.position.x,
                                                       star.position.y, star.position.z);
            const std::lock_guard lock(mutex);
            // The multimap sorts by percent, so the hardest stars come first in the list below,
            // and equal shares don't displace each other.
            shares.emplace(taken.Percent(),
                           rt::Format("match {0}, level {1}: the star {2} is taken in {3} of {4} wins",
                                      level.match, level.id, where, taken.hits, taken.cases));
        }
    });
    const auto few = std::ranges::count_if(shares, [](const auto& one) { return one.first < LeastTaken; });
    // With 2 stars too hard 6 lines appear, with 9 all 9: none that fails is left out.
    constexpr int Shown = 6;
    for (int shown = 0; const auto& [percent, text] : shares)
        if (++shown <= std::max<int>(few, Shown))
            std::printf("%s %s\n", percent < LeastTaken ? "!" : " ", text.c_str());
    std::printf("%zu matches, %zu stars, %d taken in less than %.0f %% of the wins\n", matches.size(),
                shares.size(), static_cast<int>(few), LeastTaken);
    return few == 0;
}
