/*
 * Plays levels to their end and checks the result, its cause and the messages told on the way. A
 * Setup comes from a sample or from a Practice with men put by hand; a Game runs it, and PlayOn or
 * Step moves it on while messages gather in game.told. Count, FrameOf and Ops read that list, and
 * Now gives the state of play to hold against it. Two tests reach a rare moment by copying the
 * State, editing it and restoring it, then clear told so that what came before does not count.
 */
#include <map>
#include <set>

#include "football/play/Sense.h"
#include "tests/football/PlayedLevel.h"
#include "tools/common/BodyCheck.h"

namespace football {
namespace {

using testing::AnyOf;
using testing::Contains;
using testing::UnorderedElementsAre;

/// What must have been told before a level ends with that cause.
const std::map<Cause, std::vector<Op>> Signs = {
    {Cause::Tackled, {Op::BallWon}},
    {Cause::Intercepted, {Op::Intercepted}},
    {Cause::KickedAway, {Op::KickedAway}},
    {Cause::Offside, {Op::Offside, Op::OffsideWhistle}},
    {Cause::KeeperHolds, {Op::SoundKeeper, Op::KeeperHolds}},
    {Cause::KeeperParries, {Op::SoundKeeper, Op::KeeperParries}},
};

TEST_F(Football, TellsTheGameHowALevelEnds) {
    std::map<Cause, int> seen;
    int bursts = 0;
    for (const Sample& sample : Samples())
        for (int seed = 1; seed <= 8; ++seed) {
            SCOPED_TRACE(std::string(sample.name) + " " + std::to_string(seed));
            football::Setup setup = MakeSample(sample, seed);
            // Odd seeds play with the last ditch and even ones without, so each sample is tried
            // both ways four times. The chained assignment sets the key and keeps the same value
            // for the check below.
            const bool lastDitch = setup.keys.enable_last_ditch = seed % 2;
            setup.keys.ai_skill_followup_shoot_radius = setup.keys.ai_skill_hero_tackle_radius = 15;
            Game game(setup);
            game.PlayOn();

            const Result& result = game.Now().result;
            // This one must stop the test, because back() on the next line needs a list that is
            // not empty. Together the two lines say that GameOver is told once and that nothing
            // follows it.
            ASSERT_EQ(game.Count(Op::GameOver), 1);
            EXPECT_EQ(game.told.back().op, Op::GameOver);
            // A level that ends in the middle of a last ditch or a burst has to close it first, or
            // the two counts differ.
            EXPECT_EQ(game.Count(Op::LastDitchBegins), game.Count(Op::LastDitchEnds));
            EXPECT_EQ(game.Count(Op::HeroBurstBegins), game.Count(Op::HeroBurstEnds));
            bursts += game.Count(Op::HeroBurstBegins);
            if (!lastDitch) {
                EXPECT_EQ(game.Count(Op::LastDitchBegins), 0);
            }
            EXPECT_EQ(result.offside, game.Count(Op::Offside) > 0);
            // With a taker set, a level is won without a goal of ours: no score changes and no
            // goal sounds. Such a win skips the goal checks and has its cause looked at like a
            // loss.
            const bool keepsGoal = game.Now().taker >= 0;
            // The bool counts as 0 or 1, so a goal must change the score exactly once and any
            // other end not at all.
            EXPECT_EQ(game.Count(Op::ScoreChanged), result.won && !keepsGoal);
            EXPECT_EQ(game.Count(Op::SoundGoal), result.won && !keepsGoal);
            if (result.won && !keepsGoal) {
                EXPECT_THAT(game.Ops(), Contains(AnyOf(Op::Goal, Op::LongGoal, Op::HeaderGoal, Op::OwnGoal)));
                const int celebrated = game.told.back().frame - game.FrameOf(Op::SoundGoal);
                EXPECT_GE(celebrated, 130);
                EXPECT_LE(celebrated, 300);
                continue;
            }
            const Cause cause = static_cast<Cause>(result.reason);
            // Goals have left the loop body by now. Causes without an entry in Signs are counted
            // here too, though no message is demanded for them.
            ++seen[cause];
            const auto signs = Signs.find(cause);
            if (signs == Signs.end()) continue;
            for (const Op op : signs->second) EXPECT_GT(game.Count(op), 0) << static_cast<int>(op);
        }
    // Guards the loop above: if the samples led to fewer than six different causes, its checks by
    // cause would pass while proving little.
    EXPECT_GE(seen.size(), 6u);
    EXPECT_GT(bursts, 5);
}

/// A shot from 8 m at a goal with a tool before it.
football::Setup ShotAtTool(ToolSetup tool) {
    Practice practice(1);
    practice.Add(0, {46.5f, 0}, 1);
    practice.Add(1, {-30, 20}, 0.5f);
    practice.setup.ballPosition = {47, 0, 0.11f};
    // Mass and shape are set here for all callers, which choose just the place, the task and
    // whether the tool may be touched. The ball lies at x 47 and the goal line at x 55, which
    // makes the 8 m.
    tool.mass = 0;
    tool.shapes = {{.kind = ToolShape::Box, .numbers = {0.5f, 8, 2}}};
    practice.setup.tools = {tool};
    return practice.Done();
}

TEST_F(Football, LosesWhenATaskIsNotDone) {
    struct Case {
        const char* what;
        football::Setup setup;
        Cause cause;
        Op sign;
    };
    // Borrows the men and the ball of the shot but drops the tool, so that no task plays a part.
    // One answer is allowed, and the closed goal keeps it from winning.
    football::Setup limited = ShotAtTool({.position = {20, 30, 1}});
    limited.tools.clear();
    limited.answerLimit = 1;
    limited.keys.goal_shootable = false;   // the ball comes back
    // The place of the tool decides the case. At {52, 0, 1} it stands in the way of the shot, 3 m
    // before the line; at {20, 30, 1} the shot does not come near it, so a task to touch it or
    // knock it down stays undone.
    const Case cases[] = {
        {"it may not be touched", ShotAtTool({.position = {52, 0, 1}, .touchable = false}),
         Cause::ForbiddenTool, Op::SoundTool},
        {"not touched", ShotAtTool({.task = ToolSetup::TouchAll, .position = {20, 30, 1}}),
         Cause::NotCollected, Op::GameOver},
        {"not knocked down", ShotAtTool({.task = ToolSetup::KnockDownAll, .position = {20, 30, 1}}),
         Cause::NotKnockedDown, Op::GameOver},
        {"no answers left", limited, Cause::Other, Op::SoundClosedGoal},
    };
    for (const auto& [what, setup, cause, sign] : cases) {
        SCOPED_TRACE(what);
        Game game(setup);
        game.PlayOn();
        EXPECT_FALSE(game.Now().result.won);
        EXPECT_EQ(game.Now().result.reason, int(cause));
        EXPECT_GT(game.Count(sign), 0);
        EXPECT_EQ(game.Count(Op::ScoreChanged), 0);
    }
    // The counterpart to "not touched": the same task with the tool in the way of the shot is done
    // by the shot itself, and the level is won.
    Game done(ShotAtTool({.task = ToolSetup::TouchAll, .position = {52, 0, 1}}));
    done.PlayOn();
    EXPECT_TRUE(done.Now().result.won);
    EXPECT_EQ(done.Count(Op::ScoreChanged), 1);
}

/// The ball rolls over their line beside the post.
TEST_F(Football, TellsTheCrowdOfAShotThatADefenderTurnsJustPast) {
    // The ball starts at x 53 and moves straight along x, so it crosses the line at the y given in
    // across. At 5 m to either side it is told, at 7 m it is too far out, and at 5 m without a
    // turned shot it is not told either.
    constexpr struct {
        bool turned;
        float across;
        bool isTold;
    } cases[] = {{true, 5, true}, {true, -5, true}, {true, 7, false}, {false, 5, false}};
    for (const auto& [turned, across, isTold] : cases) {
        SCOPED_TRACE(testing::Message() << turned << " " << across);
        Practice practice(1);
        practice.Add(0, {30, 0}, 0.6f);
        practice.Add(1, {40, 20}, 0.6f);
        practice.setup.ballPosition = {30.5f, 0, 0.11f};
        Game game(practice.Done());
        game.PlayOn(0);
        const auto state = std::make_unique<State>(game.match->Now());
        // Sets up the moment after the defender's touch: play runs, one answer has been given and
        // nobody owns the ball. End(1) is one past the last man of team 1, so the toucher is that
        // last man.
        state->play.phase = Phase::Playing;
        state->play.answers = 1;
        state->play.owner = -1;
        state->play.lastToucher = static_cast<int8_t>(state->End(1) - 1);
        state->play.shotTurned = turned;
        state->ball.position = {53, across, 0.11f};
        state->ball.velocity = {12, 0, 0};
        // Has to come after the ball is moved by hand and before Restore, so that no path of the
        // old ball goes back in with the new one.
        ForgetPath(*state);
        game.match->Restore(*state);
        game.told.clear();
        while (!game.Now().ballOut && game.Step()) {
        }
        EXPECT_EQ(game.Count(Op::ShotOut), isTold);
        EXPECT_EQ(game.Count(Op::BallOut), 1);
    }
}

TEST_F(Football, GivesOffsideForAPassOnlyAndThenTellsNothingElse) {
    for (const bool shoots : {false, true}) {
        SCOPED_TRACE(shoots);
        Practice practice(1);
        practice.Add(0, {2.6f, 0}, 0.6f);
        const int mate = practice.Add(0, {46, 6}, 0.6f);   // where a long shot comes down
        practice.Add(1, {54, 0}, 1, 0);
        practice.Add(1, {25, 25}, 0.6f);
        practice.setup.ballPosition = {3, 0, 0.11f};
        Game game(practice.Done());
        game.PlayOn(0);
        // The offside field holds one bit for each man, at his index. The shift binds tighter than
        // the &, so this reads the bit of the mate; with index 2 it is the one worth 4.
        ASSERT_TRUE(game.Now().question.offside >> mate & 1);
        // Both answers send the ball towards the mate who stands offside. The kind of the answer
        // should make the difference, not where the ball comes down.
        const Reply shot{.kind = Reply::Shot, .aim = {55, 2, 2}}, pass{.aim = {46, 6, 0}, .target = mate};
        game.match->Answer(shoots ? shot : pass);
        while (game.Count(Op::Offside) == 0 && game.Now().phase == Phase::Playing) game.Step();
        EXPECT_EQ(game.Count(Op::Offside), !shoots);
        if (shoots) continue;
        const auto state = std::make_unique<State>(game.match->Now());
        // Offside has been given by now. The ball is thrown at the keeper from 9 m before the
        // line, which would normally bring a save, a touch or a ball out, and none of these may be
        // told any more.
        state->ball.position = {46, 0, 0.5f};   // it flies on to the keeper
        state->ball.velocity = {15, 0, 2};
        ForgetPath(*state);
        game.match->Restore(*state);
        game.told.clear();
        game.PlayOn();
        for (const Op verdict : {Op::KeeperHolds, Op::KeeperParries, Op::BallOut, Op::LastTouch})
            EXPECT_EQ(game.Count(verdict), 0) << static_cast<int>(verdict);
    }
}

TEST_F(Football, EndsWhenTheirKeeperHasTheBallForGood) {
    for (const bool asked : {false, true}) {
        Practice practice(1);
        // Without a question the ball lies 4 m before their keeper and 50 m from our man, so the
        // keeper gets it first. With one, our man has it at x 30 and passes it straight to the
        // keeper.
        practice.Add(0, {asked ? 29.6f : 0, 0}, 0.6f);
        practice.Add(1, {54, 0}, 1, 0);
        practice.Add(1, {40, 25}, 0.6f);
        practice.setup.ballPosition = {asked ? 30.0f : 50.0f, 0, 0.11f};
        Game game(practice.Done());
        game.PlayOn(0);
        if (asked) game.match->Answer({.aim = {53, 0, 0}});
        game.PlayOn(0);
        EXPECT_EQ(game.Now().phase, Phase::Over);
        EXPECT_EQ(game.match->Now().inHands, game.match->Now().First(1)) << "he has no reason to hurry";
    }
}

TEST_F(Football, ScoresOnlyThroughAnOpenGoal) {
    for (const bool open : {false, true}) {
        Practice practice(1);
        practice.Add(0, {46.5f, 0}, 1);
        practice.Add(1, {-30, 20}, 0.5f);
        practice.setup.ballPosition = {47, 0, 0.11f};
        practice.setup.keys.goal_shootable = open;
        Game game(practice.Done());
        game.PlayOn(0);
        Reply shot;
        shot.kind = Reply::Shot;
        shot.aim = {55, 1, 1};
        game.match->Answer(shot);
        // Waits for whichever comes first, a goal, the sound of the closed goal or the end of
        // play, so neither case waits for a sign that belongs to the other.
        while (game.Now().phase == Phase::Playing && !game.Now().goalFrame &&
               game.Count(Op::SoundClosedGoal) == 0)
            game.Step();
        EXPECT_EQ(game.Count(Op::SoundGoal), open);
        EXPECT_EQ(game.Count(Op::SoundClosedGoal), !open);
    }
}

TEST_F(Football, CheersNotAfterEveryGoalInTheSameWay) {
    std::set<Action> cheers;
    for (int seed = 1; seed <= 60; ++seed) {
        Game game(MakeSample(FindSample("penalty"), seed));
        while (game.Now().phase != Phase::Over && !game.Now().goalFrame) {
            if (game.Now().phase == Phase::Halted) game.match->Answer(BotReply(*game.match));
            game.Step();
        }
        if (game.Now().scorer < 0) continue;   // no goal, or an own one
        // By 100 frames after the goal the scorer has begun to cheer, and the level has not ended
        // yet: the first test allows no end before 130. The set keeps one action for each seed
        // that scores, and a fourth kind would fail as well as a missing one.
        game.StepTo(game.Now().goalFrame + 100);
        cheers.insert(game.match->Now().players[game.Now().scorer].intent.action);
    }
    EXPECT_THAT(cheers, UnorderedElementsAre(Action::CheerRun, Action::CheerStand, Action::CheerWave));
}

TEST_F(Football, CelebratesAsTheGameSays) {
    struct Case {
        const char* what;
        std::vector<float> numbers;
        int end;   // frames after the goal
    };
    const Case cases[] = {
        {"not told", {}, 300},
        {"where he is", {0, 0, 0, 0, 0, 9}, 300},
        {"at the corner flag", {0, 1, 50, 30, 0, 9, 10, 5}, 300},
        {"in a hurry", {0, 3, 50, 10, 0, 9, 10}, 200},
    };
    for (const auto& [what, numbers, end] : cases) {
        SCOPED_TRACE(what);
        Game game(MakeSample(FindSample("penalty"), 1));   // a penalty
        // Looks for a goal, starting a new penalty when the last one is decided. A round that just
        // answers a question uses up a number too, so fewer than 29 penalties may be taken before
        // the search gives up and goal stays 0.
        for (int seed = 2; !game.Now().goalFrame && seed < 30; ++seed) {
            if (game.Now().phase == Phase::Over || game.Now().endFrame)
                game.match->Start(MakeSample(FindSample("penalty"), seed));
            if (game.Now().phase == Phase::Halted) game.match->Answer(BotReply(*game.match));
            while (game.Step() && !game.Now().goalFrame && !game.Now().endFrame) {
            }
        }
        const int goal = game.Now().goalFrame;
        ASSERT_GT(goal, 0);
        BodyCheck bodies;
        // Steps frame by frame instead of jumping, because BodyCheck has to see each pose to
        // notice arms that snap from one frame to the next.
        const auto watchTo = [&](int frame) {
            while (game.match->Now().frame < frame && game.Step())
                bodies.Look(game.match->Now(), game.match->Settings());
        };
        game.match->Celebrate(numbers);
        watchTo(goal + end);
        EXPECT_EQ(game.told.back().op, Op::GameOver);
        EXPECT_EQ(game.told.back().frame, goal + end);
        const Player& scorer = game.match->Now().players[game.Now().scorer];
        EXPECT_FALSE(Length(scorer.velocity.Flat()) < 0.3f && scorer.intent.action == Action::CheerRun)
            << "stands with his arms stretched out";
        watchTo(goal + 700);   // the picture lives on
        EXPECT_LT(bodies.cheers.worst, 40) << "his arms snap " << bodies.cheers.where;
        // Only the last two lists are longer than 6 and name a place away from the scorer, in
        // numbers 2 and 3. Man 9 must end within 2 m of it and man 10 within 4 m.
        if (numbers.size() > 6) {
            const Vec2 place{numbers[2], numbers[3]};
            EXPECT_LT(Distance(game.match->Now().players[9].position.Flat(), place), 2);
            EXPECT_LT(Distance(game.match->Now().players[10].position.Flat(), place), 4);
        }
    }
}

}   // namespace
}   // namespace football
