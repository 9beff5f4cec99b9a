#include <algorithm>
#include <cstdio>
#include <map>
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

// Who collects stars plays a match again until he has them all: each must be taken by some kick of a level
// that is won.

using namespace football;

namespace {

constexpr int TriesForAStar = 60;

struct Star {
    int carrier = -1;   // his place in the team; -1: it hangs free
    Vec3 position;
};
using StarsOfLevels = std::map<int, std::vector<Star>>;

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
    std::vector<LevelView> views;
    for (const CareerLevel& level : match) views.push_back(LoadLevelData::LoadLevel(level.id));
    StarPlan plan = StarPlan::Draw(views, {});
    for (const CareerLevel& level : match) {
        const Vec3 ball = level.setup.ballPosition;
        plan.PlaceDrawn(level.id, {ball.x, ball.z, ball.y}, MatesAtStart(level.setup));
        const auto add = [&](int type, int carrier, rt::Vec3 place) {
            if (type == static_cast<int>(StarPlace::Tool)) throw rt::Error("a star on a tool isn't measured");
            const bool isCarried = type == static_cast<int>(StarPlace::Player);
            stars[level.id].push_back({isCarried ? carrier : -1, {place.x, place.z, place.y}});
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
    if (dice() % 2) return reply;
    const Vec2 ball = sight.question.ball.Flat();
    const Vec2 aim = star.carrier >= 0 ? sight.mates.at(star.carrier) : star.position.Flat();
    if (reply.kind != Reply::Shot) {
        if (sight.question.player != star.carrier && sight.InSector(aim)) reply.aim = Raise(aim, 0);
    } else if (star.carrier < 0 && aim.x > ball.x + 1) {
        const float across = ball.y + (aim.y - ball.y) * (reply.aim.x - ball.x) / (aim.x - ball.x);
        reply.aim.y = std::clamp(across, -3.3f, 3.3f);   // between the posts
    }
    return reply;
}

bool CanBeTaken(const CareerLevel& level, const Star& star, int seed) {
    const auto choose = [&](const auto& sight, auto& dice) { return GoFor(star, sight, dice); };
    for (int tries = 0; tries < TriesForAStar; ++tries)
        if (Taking taking(star); PlayRound(level, seed + tries, choose, &taking) && taking.isTaken)
            return true;
    return false;
}

}   // namespace

bool PrintStars(int draws) {
    std::map<int, std::vector<CareerLevel>> matches;
    for (const CareerLevel& level : CareerLevels())
        if (!level.isTraining || level.situation.starts_with("star_")) matches[level.match].push_back(level);
    StarsOfLevels stars;
    for (const auto& [id, levels] : matches)
        for (int draw = 0; draw < draws; ++draw) DrawStars(levels, stars);

    Tally tally;
    ForEachRound(CareerLevels(), 1, [&](const CareerLevel& level, int seed) {
        const auto found = stars.find(level.id);
        if (found == stars.end()) return;
        for (const Star& star : found->second) {
            const bool isLost = !CanBeTaken(level, star, seed);
            tally.Add("all", isLost);
            if (isLost)
                tally.Add(rt::Format(
                              "match {0}, level {1}: no kick takes the star {2}", level.match, level.id,
                              star.carrier >= 0 ? rt::Format("over man {0}", star.carrier)
                                                : rt::Format("at {0:F1} {1:F1}, {2:F1} high", star.position.x,
                                                             star.position.y, star.position.z)),
                          true);
        }
    });
    const Tally::Share all = tally.Of("all");
    for (const auto& [what, share] : tally.All())
        if (what != "all") std::printf("! %s (%ld of %d draws)\n", what.c_str(), share.hits, draws);
    std::printf("%zu matches, %ld stars, %ld that no kick takes\n", matches.size(), all.cases, all.hits);
    return all.hits == 0;
}
