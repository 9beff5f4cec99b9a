/*
 * Plays levels with bots of different habits, or with single replies, and holds the results
 * against ranges that the game's balance should keep. Larger samples go through ForEachRound and
 * PlayRound into a Tally, whose percentages are compared with a floor, a range or another habit's
 * result. Tests that need one exact kick use Asked to reach the first question and PlayOut to
 * answer it and run on. The outcomes are shares of limited samples, so the limits leave room for
 * chance.
 */
#include "tools/measure/football_bench/Career.h"

#include <gtest/gtest.h>

#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>

#include "tools/common/ShippedMotions.h"
#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Critic.h"
#include "tools/measure/football_bench/Measures.h"

// Small samples of the levels that ship. `football_bench` has the figures behind them.

namespace football {
namespace {

using bots::Habit;

// Loads the motions once for the whole suite, before its first test. googletest finds the static
// function by its exact name.
class Career : public testing::Test {
protected:
    static void SetUpTestSuite() { UseShippedMotions(); }
};

/// That level, halted at its first question.
std::unique_ptr<Match> Asked(Setup setup, int seed) {
    // Step returns false once the match waits for an answer, which ends the empty loop. The seed
    // replaces the one in the setup, so the same level can be played in different ways.
    auto match = std::make_unique<Match>();
    setup.seed = seed;
    match->Start(std::move(setup));
    while (match->Step()) {
    }
    return match;
}

/// Until the next question, or until the level is decided.
void PlayOut(Match& match, const Reply& reply) {
    match.Answer(reply);
    // Two ends are possible: endFrame is set, or Step returns false at another question. Callers
    // have to look at the play to know which it was.
    while (!match.Now().play.endFrame && match.Step()) {
    }
}

TEST_F(Career, LooksLikeFootballToACritic) {
    Tally tally;
    Criticise(tally, Habit::Novice, 1);
    for (const auto& [name, least, most] : Critic::Bounds()) {
        const Tally::Share share = tally.Of(name);
        // Stops here when a name has no cases, since luck would divide by 0.
        ASSERT_GT(share.cases, 0) << name;
        const auto luck = [&](double percent) {
            // Allows 2.5 standard errors of a share. A bound of 20 % over 400 cases has an error
            // of 2 points and so gets 5 points of room; bounds of 0 and 100 get none.
            return 2.5 * std::sqrt(percent * (100 - percent) / share.cases);
        };
        const std::string example = share.examples.empty() ? "" : share.examples.front();
        EXPECT_GE(share.Percent(), least - luck(least)) << name;
        EXPECT_LE(share.Percent(), most + luck(most)) << name << ", as in " << example;
    }
}

/// Each of them hangs on one constant or two.
TEST_F(Career, KeepersTacklesAndPassesAreAsGoodAsTheyShouldBe) {
    // With 100 tries a share near one half has a standard error of 5 points, which is why the
    // ranges below are wide. Narrower ones would need more tries.
    constexpr int tries = 100;
    const struct {
        const char* what;
        int percent, least, most;
    } figures[] = {
        {"goals at a fair keeper's chest", GoalsAgainst(0.5f, {0, 1.2f}, tries), 0, 18},
        {"half-way to the post", GoalsAgainst(0.5f, {1.9f, 1.2f}, tries), 25, 50},
        {"in the low corner", GoalsAgainst(0.5f, {3.2f, 0.4f}, tries), 53, 80},
        {"in the low corner of a good one", GoalsAgainst(0.8f, {3.2f, 0.4f}, tries), 28, 55},
        {"penalties saved by the right dive", PenaltiesSaved(0, tries), 85, 100},
        {"by one 30 degrees beside", PenaltiesSaved(30, tries), 45, 75},
        {"by one to the other side", PenaltiesSaved(180, tries), 0, 5},
        {"tackles won among equals", TacklesWon(0.6f, 0.6f, tries), 35, 60},
        {"by the better man", TacklesWon(0.9f, 0.6f, tries), 52, 80},
        {"passes past an opponent in the way", PassesThatArrive(0.5f, tries), 35, 70},
        {"past one 1.6 m beside it", PassesThatArrive(1.6f, tries), 92, 100},
    };
    for (const auto& [what, percent, least, most] : figures) {
        EXPECT_GE(percent, least) << what;
        EXPECT_LE(percent, most) << what;
    }
}

TEST_F(Career, RewardsWhoLooksAndPasses) {
    // The other habits are measured against this result and not against a fixed figure, so a
    // change that makes the whole career easier or harder moves both sides.
    const double plain = CareerWins(Habit::Plain, 1);
    EXPECT_NEAR(plain, 67, 10);
    EXPECT_LT(CareerWins(Habit::Cheap, 1), plain - 5);
    EXPECT_LT(CareerWins(Habit::Blind, 1), plain - 10);
    EXPECT_LT(CareerWins(Habit::Lobbing, 1), plain - 4);
}

/// `football_bench ladder` watches every level, and names those that come nearest to their floor.
TEST_F(Career, HasNoWalls) {
    const auto wins = [](Habit habit, std::span<const CareerLevel> levels, int rounds) {
        Tally tally;
        ForEachRound(levels, rounds, [&](const CareerLevel& level, int seed) {
            tally.Add("won", PlayRound(level, seed, habit));
        });
        return tally.Of("won").Percent();
    };
    std::vector<CareerLevel> hardest;
    // Few levels need many rounds: these six are played 40 times each, while one round is used for
    // the whole career below.
    for (const int id : {11188, 11294, 11333, 11379, 11380, 11384}) hardest.push_back(LevelAsPlayed(id));
    EXPECT_GE(wins(Habit::Sloppy, hardest, 40), 10);
    EXPECT_GE(wins(Habit::Sloppy, CareerLevels(), 1), 38);
    EXPECT_GE(wins(Habit::Novice, CareerLevels().first(8), 25), 62) << "matches 1 to 8";
    EXPECT_GE(wins(Habit::Novice, CareerLevels().subspan(8, 8), 25), 36) << "matches 9 to 12";
    EXPECT_GE(wins(Habit::Sloppy, SideEvents().front().levels, 3), 50) << "daily challenge";
}

TEST_F(Career, IsEasierWithEachBuff) {
    // short rounds in which opponents and hero matter: a few points take many to show
    std::vector<CareerLevel> near;
    // Keeps open play that starts at most 29 m from the goal line at x = 55, without the lessons.
    for (const CareerLevel& level : CareerLevels())
        if (!level.isTraining && level.setup.start == Setup::Start::OpenPlay &&
            level.setup.ballPosition.x >= 26)
            near.push_back(level);
    const auto wins = [&](void (*give)(football::Setup&)) {
        Tally tally;
        // Takes the level by value because give changes its setup. With a reference the buffs
        // would pile up in the list and spoil the later measurements.
        ForEachRound(near, 4, [&](CareerLevel level, int seed) {
            give(level.setup);
            tally.Add("won", PlayRound(level, seed, Habit::Plain));
        });
        return tally.Of("won").Percent();
    };
    const double without = wins([](football::Setup&) {});
    // Each buff is tried alone on the same levels and rounds as the baseline, and must gain more
    // than 2 points.
    for (const Buff& buff : Buffs()) EXPECT_GT(wins(buff.give), without + 2) << buff.name;
}

TEST_F(Career, IsNotWonByOneKickFromTheHalfWayLine) {
    const Reply kicks[] = {
        {.kind = Reply::Shot, .aim = {55, 0, 1.6f}},
        {.kind = Reply::Shot, .aim = {55, 3, 1.9f}, .curve = 1},
        {.kind = Reply::Shot, .aim = {55, -1, 2.1f}, .chip = true},
        {.kind = Reply::Pass, .aim = {57, 2, 0}},
    };
    const football::Setup midfield = ShippedLevel(12148).setup;
    int goals = 0;
    for (const Reply& kick : kicks)
        for (int seed = 1; seed <= 10; ++seed) {
            const auto match = Asked(midfield, seed);
            PlayOut(*match, kick);
            // PlayOut also returns at a second question, and then the level is not won, so only a
            // single kick that decides it counts. At most 2 of the 40 may.
            goals += match->Now().play.won;
        }
    EXPECT_LE(goals, 2);
}

/// A beginner who draws what the hand shows him must be allowed to, and must not lose by it.
TEST_F(Career, BeginsWithHintsThatWork) {
    for (const char* file : {"tutorial", "tutorial_through"}) {
        const auto hints = nlohmann::json::parse(
            std::ifstream(SOURCE_DIR "/assets/tutorials/" + std::string(file) + ".json"));
        for (const auto& hint : hints.at("data")) {
            constexpr int turnsView = 3;   // drawn beside the ball
            if (hint.value("Type", 0) == turnsView) continue;
            SCOPED_TRACE(file + hint.dump());
            const auto& target = hint.at("Target");
            // The file has its height in y and the pitch's width in z, so the two change places: x
            // 50, y 0, z 3 becomes {50, 3, 0}.
            const Vec3 aim{target.at("x"), target.at("z"), target.at("y")};
            const football::Setup level = LevelAsPlayed(hint.at("LevelId")).setup;
            if (IsPenaltySave(level)) continue;   // no kick, but a dive
            int worked = 0;
            for (int seed = 1; seed <= 10; ++seed) {
                const auto match = Asked(level, seed);
                EXPECT_TRUE(bots::SightOf(*match).InSector(aim.Flat()));
                // A target short of the goal line is drawn as a pass, one on or behind it as a
                // shot. The same border chooses the number of successes asked for below.
                PlayOut(*match, {.kind = aim.x < 55 ? Reply::Pass : Reply::Shot, .aim = aim});
                const Play& play = match->Now().play;
                // Reaching another question is a success too, unless lastDitchTime is set by then.
                worked += play.won || (play.phase == Phase::Halted && play.lastDitchTime == 0);
            }
            EXPECT_GE(worked, aim.x < 55 ? 7 : 4);
        }
    }
}

/// Also with a shaky thumb; and no lesson's goal stays shut.
TEST_F(Career, LetsABeginnerWinHisLessons) {
    std::vector<CareerLevel> lessons;
    std::ranges::copy_if(CareerLevels(), std::back_inserter(lessons), &CareerLevel::isTraining);
    Tally tally;
    ForEachRound(lessons, 10, [&](const CareerLevel& level, int seed) {
        const bool won = PlayRound(level, seed, Habit::Sloppy);
        // One round can count twice, for its level and for the group. The loop below therefore
        // checks the group against 40 as well, before the stricter 70.
        tally.Add(std::to_string(level.id), won);
        if (level.match <= 3) tally.Add("the first three", won);
    });
    for (const auto& [name, share] : tally.All()) EXPECT_GE(share.Percent(), 40) << name;
    EXPECT_GE(tally.Of("the first three").Percent(), 70);
}

/// Whoever misses has lost seconds of his duel. `football_bench odds` has each level's figure.
TEST_F(Career, LetsAPlainPlayerScoreInADuel) {
    const auto rules = nlohmann::json::parse(std::ifstream(SOURCE_DIR "/assets/server/rules.json"));
    std::vector<CareerLevel> levels;
    for (const int id : rules.at("levels")) levels.push_back(ShippedLevel(id));
    for (const auto& tier : rules.at("fallbackLevelsOfTier"))
        for (const int id : tier) levels.push_back(ShippedLevel(id));
    Tally tally;
    ForEachRound(levels, 20, [&](const CareerLevel& level, int seed) {
        // Counted by id, so a level named in both lists has one entry. With 20 rounds the floor of
        // 55 % means 11 wins.
        tally.Add(std::to_string(level.id), PlayRound(level, seed, Habit::Plain));
    });
    for (const auto& [id, share] : tally.All()) EXPECT_GE(share.Percent(), 55) << id;
}

/// A corner leads to a header, which is played first time.
TEST_F(Career, CountsFirstTimeQuestionsLikeOthers) {
    const football::Setup corner = ShippedLevel(11004).setup;
    int headers = 0;
    for (int seed = 1; seed <= 8; ++seed) {
        const auto free = Asked(corner, seed);
        PlayOut(*free, BotReply(*free));
        // Counts the seeds whose corner led to a first-time question, as the two runs below prove
        // little without one.
        headers += free->Now().play.question.firstTime;

        football::Setup limited = corner, automatic = corner;
        // One answer is allowed and the corner uses it up, so the match must not halt again, not
        // even for the header.
        limited.answerLimit = 1;
        const auto once = Asked(limited, seed);
        PlayOut(*once, BotReply(*once));
        EXPECT_NE(once->Now().play.phase, Phase::Halted);

        // More answers of its own than the level will need: Step must not return false before the
        // end. The seed is set by hand here because Start is called without Asked.
        automatic.ownAnswers = 100;
        automatic.seed = seed;
        once->Start(automatic);
        while (!once->Now().play.endFrame) ASSERT_TRUE(once->Step()) << "asked";
    }
    EXPECT_GE(headers, 4);
}

}   // namespace
}   // namespace football
