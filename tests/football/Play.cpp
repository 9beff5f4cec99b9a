/*
 * Checks how the match plays: passes, shots, feints, keepers, scripts, penalties, and going back
 * to earlier answers. A test takes a sample or puts men with a Practice, and PlayOn(0) brings the
 * Game to its first question; then it gives an Answer and steps until an open flight, a message or
 * a new phase shows what came of it. Now refers to the living state, so a test that compares two
 * moments copies the State first. Where chance has a part, many seeds are played and the counts
 * are held against wide bounds.
 */
#include <cstring>

#include "football/play/ball/OnBall.h"
#include "tests/football/PlayedLevel.h"
#include "tools/common/Limbs.h"
#include "tools/measure/football_bench/Levels.h"

namespace football {
namespace {

TEST_F(Football, IsSoundWhenTheBotPlays) {
    LevelCounts counts;
    for (int sample = 0; sample < OpenPlaySamples; ++sample)
        for (int seed = 1; seed <= 5; ++seed) counts.Add(PlayLevel(MakeSample(Samples()[sample], seed)));

    EXPECT_THAT(counts.firstQuestion, testing::Each(testing::Le(1000)));
    // The number depends on OpenPlaySamples and on the five seeds, so it has to change when either
    // does.
    EXPECT_EQ(counts.firstQuestion.size(), 40u);
    EXPECT_EQ(counts.tooLong, 0);
    EXPECT_LE(counts.fastestMan, 0.11f);
    EXPECT_GE(counts.nearestMen, 0.45f);
    EXPECT_LE(counts.ballJump, 0.03f);
    EXPECT_GT(counts.arrived, 0.8 * counts.passes);
    EXPECT_GT(counts.onside, 0.9 * counts.menAtQuestions);
    // The bot has to win between 9 and 35 levels: fewer would mean that they are too hard to win,
    // more that they hardly resist.
    EXPECT_GT(counts.won, 8);
    EXPECT_LT(counts.won, 36);
}

TEST_F(Football, AsksTheManWhoTheGameKnowsHasTheBall) {
    for (const Sample& sample : Samples()) {
        Game game(MakeSample(sample, 3));
        // The man known lives outside the loop because told is cleared for each question, while he
        // may keep the ball from one to the next without a new LastTouch.
        int known = -1, questions = 0;
        while (questions < 4 && game.Now().phase != Phase::Over) {
            game.told.clear();
            game.PlayOn(0);
            for (const Told& each : game.told) {
                if (each.op == Op::LastTouch) known = each.values[0];
                if (each.op != Op::Question) continue;
                const Question& question = game.Now().question;
                // Compares addresses, so the question has to be the last message itself. Its
                // sequence counts from 0 and therefore equals the number of questions answered
                // before.
                EXPECT_EQ(&each, &game.told.back()) << "nothing follows a question";
                EXPECT_EQ(question.sequence, questions);
                EXPECT_EQ(question.frame, game.match->Now().frame);
                if (game.Now().taker < 0) {
                    EXPECT_EQ(known, question.player) << sample.name;
                }
            }
            if (game.Now().phase != Phase::Halted) break;
            ++questions;
            game.match->Answer(BotReply(*game.match));
            game.Step();
        }
        EXPECT_GT(questions, 0) << sample.name;
    }
}

TEST_F(Football, GoesBackToAnAnswer) {
    Game game(MakeSample(FindSample("midfield"), 1));
    game.PlayOn(2);   // two answers, halted at the third question
    for (int seed = 2; game.Now().phase != Phase::Halted && seed < 20; ++seed) {
        game.match->Start(MakeSample(FindSample("midfield"), seed));
        game.PlayOn(2);
    }
    ASSERT_EQ(game.Now().phase, Phase::Halted);
    // A copy, because the match moves on below. It is the moment of the third question, and the
    // replay and the retry are both measured against it.
    const auto second = std::make_unique<State>(game.match->Now());
    const Reply reply = BotReply(*game.match);
    const auto after = [&](int frames) {
        game.StepTo(second->frame + frames);
        return std::make_unique<State>(game.match->Now());
    };
    game.match->Answer(reply);
    const auto once = after(150);

    // Goes back to the last answer and plays on with it, so telling starts at the frame after the
    // question. Listen fetches the messages without a step, which would add its own.
    game.match->Replay();
    game.told.clear();
    game.Listen();
    ASSERT_EQ(game.told.size(), 1u);
    EXPECT_EQ(game.told[0].op, Op::Replayed);
    EXPECT_EQ(game.told[0].values[0], second->frame + 1);
    const auto again = after(150);
    EXPECT_EQ(std::memcmp(&once->ball, &again->ball, sizeof(Ball)), 0)
        << "a replay ends the same, bit for bit";

    // Changed before the retry on purpose: the retry brings back the ball and the question but
    // must leave this value alone.
    game.match->SetProperty(3, int(Property::Velocity), 0.9f);
    game.match->Retry(1);
    game.told.clear();
    game.Listen();
    ASSERT_EQ(game.told.size(), 2u);
    EXPECT_EQ(game.told[0].op, Op::Retried);
    EXPECT_EQ(game.told[0].values[1], second->frame);
    EXPECT_EQ(game.told[1].op, Op::Question);
    EXPECT_EQ(game.Now().question.sequence, 2);
    EXPECT_LT(Distance(game.match->Now().ball.position, second->ball.position), 0.001f);
    EXPECT_FLOAT_EQ(game.match->Settings().Level(3, Property::Velocity), 0.9f) << "settings are not rewound";

    // The retry before this one took back the third answer, which left two. Taking back both of
    // them leads to the first question, whose sequence is 0.
    game.match->Retry(2);
    EXPECT_EQ(game.Now().question.sequence, 0) << "answers that have been taken back do not count";
}

TEST_F(Football, WinsTheBallBeforeTheFirstQuestion) {
    for (int seed = 1; seed <= 10; ++seed) {
        Game game(MakeSample(FindSample("opponents at the ball"), seed));
        game.PlayOn(0);
        EXPECT_EQ(game.Now().phase, Phase::Halted) << "nobody loses before he has been asked";
        EXPECT_LE(game.match->Now().frame, 900);
    }
}

TEST_F(Football, StartsAgainBeforeAnyAnswer) {
    Game game(MakeSample(FindSample("midfield"), 2));
    game.StepTo(5);
    // With no answer to go back to, the level starts over: the message names frame 1, and the next
    // step gives frame 2 instead of 6.
    game.match->Retry(1);
    game.Listen();
    EXPECT_EQ(game.told.back().op, Op::Retried);
    EXPECT_EQ(game.told.back().values[1], 1);
    game.Step();
    EXPECT_EQ(game.match->Now().frame, 2);
}

/// A man on the ball 25 m from the goal, a mate before him, an opponent beside the way.
Game AtTheBall() {
    Practice practice(3);
    practice.Add(0, {29.6f, 0}, 0.9f);
    practice.Add(0, {41, 9}, 0.6f);
    practice.Add(1, {54, 0}, 0.3f, 0);
    practice.Add(1, {34, -6}, 0.6f);
    practice.setup.ballPosition = {30, 0, 0.11f};
    Game game(practice.Done());
    // Callers get the match halted at its first question and can answer at once. They count on the
    // indices as well: the man on the ball is 1 and his mate is 2.
    game.PlayOn(0);
    EXPECT_EQ(game.Now().question.player, 1);
    return game;
}

TEST_F(Football, KicksWhereverThePlayerAims) {
    for (int angle = -180; angle < 180; angle += 45) {
        SCOPED_TRACE(angle);
        Game game = AtTheBall();
        const Vec2 from = game.match->Now().ball.position.Flat();
        const Vec2 way = Turn({1, 0}, Radians(static_cast<float>(angle)));
        Reply pass;
        // Eight directions, 45 degrees apart, with an aim 15 m away in each. The kick may take up
        // to 36 frames, as he has to get round the ball first when it goes backwards, and it may
        // be off by about 18 degrees, the angle whose cosine is 0.95.
        pass.aim = Raise(from + way * 15, 0);
        pass.toCamera = {-0.7f, 0, 0.7f};
        game.match->Answer(pass);
        const int answered = game.match->Now().frame;
        while (!game.Now().flight.open && game.Step()) {
        }
        EXPECT_LE(game.match->Now().frame - answered, 36);
        EXPECT_GT(Dot(Unit(game.match->Now().ball.velocity.Flat()), way), 0.95f);
    }
}

TEST_F(Football, APassOntoARunningManMeetsHimInHisRun) {
    Practice practice(3);
    practice.Add(0, {9.6f, 0}, 0.9f);
    const int runner = practice.Add(0, {12, 10}, 0.6f);
    practice.Add(1, {54, 0}, 0.3f, 0);
    practice.Add(1, {50, -20}, 0.3f);
    practice.setup.ballPosition = {10, 0, 0.11f};
    football::Setup setup = practice.Done();
    setup.players[runner].scripts = {
        {.kind = Script::RunTo, .area = {-55, 55, -36, 36}, .point = {45, 10, 0}}};
    Game game(setup);
    game.PlayOn(0);
    // Taken before the answer and by value, so it stays where the runner was when he was picked.
    // The pass is aimed at that point, yet he must receive it at least 3 m further on, still
    // running.
    const Vec3 seen = game.match->Now().players[runner].position;
    game.match->Answer({.aim = seen});
    while (game.Count(Op::PassArrived) == 0 && game.Step()) {
    }
    const Player& man = game.match->Now().players[runner];
    EXPECT_EQ(game.match->Now().play.lastToucher, runner);
    EXPECT_GT(man.position.x, seen.x + 3);
    EXPECT_GT(man.velocity.x, 3);
}

TEST_F(Football, APickedMateGetsTheBallMoreOftenThanByASwipe) {
    int reached[2] = {}, passes = 0;
    for (int round = 0; round < 20 * OpenPlaySamples; ++round) {
        // The rounds go through the samples first and then through seeds 1 to 20. With 8 samples,
        // round 17 would be sample 1 with seed 3.
        Game game(MakeSample(Samples()[round % OpenPlaySamples], round / OpenPlaySamples + 1));
        game.PlayOn(0);
        if (game.Now().phase != Phase::Halted) continue;
        const auto asked = std::make_unique<State>(game.match->Now());
        const bots::Sight sight = bots::SightOf(*game.match);
        // Searches from the last man down and passes over the one asked, the one hinted at and
        // those outside the sector. Ending at 0 means that nobody is left, and the round is not
        // counted.
        int mate = static_cast<int>(sight.mates.size()) - 1;   // not the one of the hint
        while (mate > 0 && (mate == sight.question.player || mate == sight.question.target ||
                            !sight.InSector(sight.mates[mate])))
            --mate;
        if (mate == 0) continue;
        ++passes;
        for (const bool picked : {false, true}) {
            // Both answers start from the same copied moment with the same aim and differ only in
            // the target, so a difference in the counts comes from picking the man.
            game.match->Restore(*asked);
            game.match->Answer({.aim = Raise(sight.mates[mate], 0), .target = picked ? mate : -1});
            for (int frame = 0; frame < 1000 && game.Now().phase != Phase::Halted; ++frame) game.Step();
            reached[picked] += game.Now().phase == Phase::Halted && game.Now().question.player == mate;
        }
    }
    EXPECT_GT(reached[1], reached[0] + passes / 5) << passes;
}

TEST_F(Football, PassesPastAMateWhoStandsAtTheBall) {
    // The Game ends with this line, so the State has to be a copy.
    const auto state = std::make_unique<State>(AtTheBall().match->Now());
    const Vec3 ball = state->ball.position, aim = ball + Vec3{8, 0, 0};
    // The camera looks from low behind the ball, so a man on the line to the aim hides it. At 0.3
    // m he merely stands at the ball and is not meant; at 4 m he is, and his index 2 comes back.
    for (const auto& [ahead, meant] : {std::pair(0.3f, -1), {4.f, 2}}) {   // both hide the aim
        state->players[2].position = Raise((ball + Vec3{ahead, 0, 0}).Flat(), 0);
        EXPECT_EQ(MateUnder(*state, {.aim = aim, .toCamera = Unit(Vec3{-1, 0, 0.15f})}, 1), meant) << ahead;
    }
}

TEST_F(Football, AFeintBeatsTheManInHisWayAndIsNotOfferedAgain) {
    constexpr Vec2 next{37, 0};   // where another one stands in his way afterwards
    // The man goes from x 29.6 towards the goal. A rival 3.5 m before the ball can be beaten; one
    // 4 m to the side or 3 m behind it is not in the way, and no feint is offered.
    for (const auto& [rival, isOffered] :
         {std::pair(Vec2{33.5f, 0.5f}, true), {{30, 4}, false}, {{27, 0}, false}}) {
        SCOPED_TRACE(testing::Message() << rival.x << ", " << rival.y);
        Practice practice(1);
        practice.Add(0, {29.6f, 0}, 0.9f);
        practice.Add(0, {45, 0}, 0.6f);
        practice.Add(1, {54, 0}, 0.3f, 0);
        practice.Add(1, rival, 0.6f);
        practice.Add(1, next, 0.6f);
        practice.setup.ballPosition = {30, 0, 0.11f};
        football::Setup setup = practice.Done();
        // Holds the second opponent at his place. After the feint he is less than 5 m away, so a
        // missing second offer is not for want of a man to beat.
        setup.players.back().scripts = {
            {.kind = Script::RunTo, .area = {-55, 55, -36, 36}, .point = Raise(next, 0)}};
        Game game(setup);
        game.PlayOn(0);
        const int man = game.match->Now().First(1) + 1;
        EXPECT_EQ(game.Now().question.toBeat, isOffered ? man : -1);
        if (!isOffered) continue;
        game.match->Answer({.aim = {55, 0, 0}, .feint = true});
        game.PlayOn(0);
        ASSERT_EQ(game.Now().phase, Phase::Halted);
        EXPECT_EQ(game.Now().question.player, 1);
        const auto& men = game.match->Now().players;
        EXPECT_GT(men[1].position.x, men[man].position.x + 2) << "his man lies behind him";
        EXPECT_LT(Distance(men[1].position, men[man + 1].position), 5);
        EXPECT_EQ(game.Now().question.toBeat, -1);
    }
}

TEST_F(Football, CarriesOutSpecialAnswers) {
    Game chips = AtTheBall();
    Reply chip;
    chip.chip = true;
    chip.target = 2;
    chips.match->Answer(chip);
    float height = 0;
    while (chips.Count(Op::PassToChosenDone) == 0 && chips.Step()) {
        const float gone = Distance(chips.match->Now().ball.position.Flat(), chips.Now().flight.start.Flat());
        // Keeps the first height measured beyond 3 m from the kick; the test for 0 stops later
        // frames from replacing it.
        if (chips.Now().flight.open && gone > 3 && height == 0) height = chips.match->Now().ball.position.z;
    }
    EXPECT_GT(height, 1.9f) << "over a man three metres away";

    float seconds[2];
    for (const bool forced : {false, true}) {
        Game game = AtTheBall();
        Reply shot;
        // The forced one is sent as a pass with its aim 12 m to the side, far outside the goal. It
        // must still fly as a shot, with its aim drawn to within 5 m of the middle, and reach x 50
        // in less than nine tenths of the time of the plain one.
        shot.kind = forced ? Reply::Pass : Reply::Shot;   // the flag makes a shot of any aim
        shot.forceShot = forced;
        shot.aim = {55, forced ? 12.0f : 3.0f, 1};
        game.match->Answer(shot);
        while (!game.Now().flight.open && game.Step()) {
        }
        EXPECT_TRUE(game.Now().flight.shot);
        EXPECT_LT(std::fabs(game.Now().flight.aim.y), 5);
        const int kick = game.match->Now().frame;
        while (game.match->Now().ball.position.x < 50 && game.Step()) {
        }
        seconds[forced] = (game.match->Now().frame - kick) * FrameTime;
    }
    EXPECT_LT(seconds[1], 0.9f * seconds[0]);
}

TEST_F(Football, BendsAndLoftsKicksToTheirAim) {
    struct Case {
        const char* what;
        Reply reply;
        float aside;    // m at least, to the left of the straight way; below 0 to the right
        float height;   // m at least
    };
    const Case cases[] = {
        {"ground pass", {.aim = {30, 22, 0}, .curve = 1}, 0.3f, 0},
        {"the other way round", {.aim = {30, 22, 0}, .curve = -1}, -0.3f, 0},
        {"long ball", {.aim = {-8, 0, 0}, .curve = 1}, 1.5f, 3},
        {"chipped shot", {.kind = Reply::Shot, .aim = {50, -14, 1}, .chip = true}, 0, 4.5f},
    };
    for (const auto& [what, reply, aside, height] : cases) {
        SCOPED_TRACE(what);
        Game game = AtTheBall();
        game.match->Answer(reply);
        while (!game.Now().flight.open) game.Step();
        const Flight flight = game.Now().flight;
        const Vec2 way = Unit((flight.aim - flight.start).Flat());
        Ball ball = game.match->Now().ball;
        float widest = 0, highest = 0, nearest = 99;
        // Flies a copy of the ball by the rules of the match but without the men, so nobody can
        // stop it before the aim. The 20 frames past the expected arrival leave room to find the
        // nearest point.
        for (int frame = flight.frame; frame < flight.arrives + 20; ++frame) {
            FlyBall(ball, game.match->Settings().ballRules);
            // Cross is positive to the left of the straight way. For a bend to the right the sign
            // is turned round, so widest grows on the wanted side in both cases.
            widest =
                std::max(widest, Cross(way, (ball.position - flight.start).Flat()) * (aside < 0 ? -1 : 1));
            highest = std::max(highest, ball.position.z);
            nearest = std::min(nearest, Distance(ball.position, flight.aim));
        }
        EXPECT_GE(widest, std::fabs(aside));
        EXPECT_GE(highest, height);
        EXPECT_LT(nearest, 0.4f);
    }
}

/// The game allows it with every kick, and takes that back up to 40 frames after the receiver's first touch.
TEST_F(Football, GoesPastAManOnlyIfTheGameStillAllowsIt) {
    for (const bool takenBack : {false, true}) {
        Practice practice(1);
        practice.Add(0, {-0.4f, 0}, 0.6f);
        const int receiver = practice.Add(0, {12, 0}, 0.6f);
        practice.Add(1, {54, 0}, 0.6f, 0);
        practice.Add(1, {14.5f, 1}, 0.4f);
        practice.setup.training = true;   // he waits for the pass
        practice.setup.keys.oppoHuntingPlayerNum = 0;
        practice.setup.keys.enable_auto_dribble_past = true;
        Game game(practice.Done());
        game.PlayOn(0);
        game.match->Answer({.aim = {12, 0, 0}});
        while (game.Now().owner != receiver) ASSERT_TRUE(game.Step());
        game.StepTo(game.match->Now().frame + 40);
        if (takenBack) game.match->SetKey("enable_auto_dribble_past", "false");
        // Runs until the match stops by itself, at the next question. In between the ball must
        // stay within 2 m of him, whether he goes past the man or not.
        while (game.Step()) {
            const State& state = game.match->Now();
            ASSERT_LT(Distance(state.ball.position, state.players[receiver].position), 2) << "it looks lost";
        }
        EXPECT_EQ(game.Count(Op::DribblePast), !takenBack);
        EXPECT_EQ(game.Now().question.player, receiver);
    }
}

/// Both are as quick: only one of them reads the shooter.
TEST_F(Football, HasShotsBlockedByGoodDefendersRatherThanPoorOnes) {
    const auto blocked = [](float positioning) {
        int shots = 0;
        for (int seed = 1; seed <= 40; ++seed) {
            Practice practice(seed);
            practice.Add(0, {37.6f, 0}, 0.6f);
            practice.Add(1, {54, 0}, 0.6f, 0);
            practice.Add(1, {41, 0}, 0.6f);
            practice.setup.ballPosition = {38, 0, 0.11f};
            football::Setup setup = practice.Done();
            const int defender = static_cast<int>(setup.players.size()) - 1;
            setup.players[defender].properties[int(Property::DefensivePositioning)] = positioning;
            Game game(std::move(setup));
            game.PlayOn(0);
            // The aims spread over the goal from y -2.85 with seed 1 to y 3 with seed 40. After 65
            // frames a shot counts as blocked if the defender was the last to touch it.
            game.match->Answer({.kind = Reply::Shot, .aim = {55, 0.15f * (seed - 20), 0.5f}});
            game.StepTo(game.match->Now().frame + 65);
            shots += game.Now().lastToucher == defender;
        }
        return shots;
    };
    const int byPoor = blocked(0.3f);
    EXPECT_GT(blocked(0.9f), byPoor + 20);
}

TEST_F(Football, BeatsAKeeperBesideHisBodyAndNotThroughIt) {
    constexpr Vec2 from[] = {{35, 0}, {43, 0}, {47, 8}};
    int goals = 0, through = 0, atHim = 0;
    for (int seed = 1; seed <= 200; ++seed) {
        const Vec2 ball = from[seed % std::size(from)], way = Unit(Vec2{55, 0} - ball);
        Practice practice(seed);
        // The shooter stands 0.35 m behind the ball on the line to the middle of the goal, and the
        // keeper 1 m before that middle. An aim with a small across therefore comes straight at
        // him.
        practice.Add(0, ball - way * 0.35f, 1);
        practice.Add(1, Vec2{55, 0} - way, 0.1f, 0);
        practice.setup.ballPosition = Raise(ball, 0.11f);
        Game game(practice.Done());
        game.PlayOn(0);
        // Runs from -1.5 to 1.5 m in steps of 0.1: seed 1 gives -1.4 and seed 15 gives 0. The
        // three starting places change in another rhythm, so places and aims mix.
        const float across = 0.1f * static_cast<float>(seed % 31 - 15);
        game.match->Answer({.kind = Reply::Shot, .aim = {55, across, 0.009f * seed}});   // not over his head
        const State& state = game.match->Now();
        bool isThrough = false;
        for (Vec3 before = state.ball.position; !state.play.endFrame && game.Step();) {
            const int keeper = state.First(1);
            const Pose pose = PosePlayer(state, game.match->Settings(), keeper);
            const Limbs body = LimbsOf(pose, game.match->Settings().players[keeper].height);
            // Tests the whole way of the ball since the last frame, as a fast one could be before
            // him in one frame and behind him in the next. A ball he holds is left out, since it
            // lies against his body anyway.
            isThrough |= state.inHands != keeper && GoesThrough(body, before, state.ball.position);
            before = state.ball.position;
        }
        goals += state.play.won;
        through += state.play.won && isThrough;
        atHim += state.play.won && std::fabs(across) < 0.4f;
    }
    EXPECT_GT(goals, 30);
    EXPECT_LE(atHim, 2) << "even a poor keeper stops what comes straight at him";
    EXPECT_LE(through, 1);
}

/// However eager the player is: no ball drops past a man from his head to his foot while he kicks it.
TEST_F(Football, AsksForAKickWhenTheBallIsDown) {
    for (const float height : {1.2f, 2.0f, 3.0f}) {
        Practice practice(1);
        practice.Add(0, {45, 4}, 0.6f);
        practice.Add(1, {54, 0}, 0.6f, 0);
        practice.setup.ballPosition = {45.3f, 4, height};
        Game game(practice.Done());
        while (game.Now().phase == Phase::Playing) {
            // Repeated before each step, like a player who taps all the time, so the match could
            // ask at the first frame it allows.
            game.match->AskSoon();
            game.Step();
        }
        EXPECT_LT(game.Now().question.ball.z, 0.5f) << "dropped from " << height;
    }
}

/// He comes at full speed to a ball that bounces before the open goal, and could only stop beside it.
TEST_F(Football, AsksBeforeAManHasRunPastTheGoal) {
    for (const float height : {4.1f, 4.4f}) {
        Practice practice(1);
        practice.Add(0, {42, 1}, 0.6f);
        practice.Add(1, {54.5f, -3}, 0.1f, 0);
        practice.setup.ballPosition = {51.7f, 2.5f, height};
        Game game(practice.Done());
        game.PlayOn(0);
        EXPECT_EQ(game.Now().phase, Phase::Halted);
        EXPECT_LT(game.Now().question.ball.y, 3) << "dropped from " << height;
    }
}

TEST_F(Football, LetsAKeeperHoldTheBallBeforeHisLineAndNoneThatGoesIn) {
    constexpr Vec2 from[] = {{50, 9}, {47, -8}, {43, 3}};
    int held = 0, heldBehind = 0, goals = 0, seemHeld = 0;
    for (int seed = 1; seed <= 600; ++seed) {
        const Vec2 ball = from[seed % std::size(from)], way = Unit(Vec2{55, 0} - ball);
        Practice practice(seed);
        practice.Add(0, ball - way * 0.35f, 0.3f);
        practice.Add(1, Vec2{55, 0} - way, seed % 2 ? 0.1f : 0.9f, 0);
        practice.setup.ballPosition = Raise(ball, 0.11f);
        Game game(practice.Done());
        game.PlayOn(0);
        // The aims go from y -2.99 to 3 over the 600 seeds and from the ground to 1.99 m in
        // height. Odd seeds face a poor keeper and even ones a good one, which gives both goals
        // and held balls to check.
        game.match->Answer({.kind = Reply::Shot, .aim = {55, 0.01f * seed - 3, 0.01f * (seed % 200)}});
        const State& state = game.match->Now();
        const int keeper = state.First(1);
        bool isBehind = false, seemsHeld = false;
        for (int atHand = 0; state.play.phase == Phase::Playing && game.Step();) {
            const bool holds = state.inHands == keeper;
            isBehind |= holds && state.ball.position.x > 55.2f;
            const Pose pose = PosePlayer(state, game.match->Settings(), keeper);
            const Limbs limbs = LimbsOf(pose, game.match->Settings().players[keeper].height);
            // Counts frames in a row in which the ball is at his hands though he does not hold it;
            // one frame away starts again at 0. From the eighth on it looks held, and no such ball
            // may end as a goal.
            atHand = !holds && IsAtHand(limbs, state.ball.position) ? atHand + 1 : 0;
            seemsHeld |= atHand > 7;
        }
        held += state.inHands == keeper;
        heldBehind += isBehind;
        goals += state.play.won;
        seemHeld += state.play.won && seemsHeld;
    }
    EXPECT_GT(held, 50);
    EXPECT_LE(heldBehind, 0);
    EXPECT_GT(goals, 100);
    EXPECT_LE(seemHeld, 0);
}

TEST_F(Football, StaysSoundWhereverTheBallIsPut) {
    Game game = AtTheBall();
    // A place a million metres away has to end up within 10,000. How the match brings it back is
    // left open.
    game.match->PlaceBall({0, 1e6f, 0});
    EXPECT_LT(Length(game.match->Now().ball.position), 1e4f);
}

TEST_F(Football, IsNotHurriedByATapWhileItWaits) {
    int frames[2];
    for (const bool taps : {false, true}) {
        Game game = AtTheBall();
        // The tap comes while the match is halted and must not be kept for later: the next
        // question has to come at the very same frame as without it.
        if (taps) game.match->AskSoon();
        game.match->Answer({.aim = {41, 9, 0}});
        game.PlayOn(0);
        frames[taps] = game.match->Now().frame;
    }
    EXPECT_EQ(frames[0], frames[1]);
}

TEST_F(Football, ObeysScripts) {
    Practice practice(2);
    const int passer = practice.Add(0, {-0.4f, 0}, 0.6f), receiver = practice.Add(0, {15, 5}, 0.6f);
    const int runner = practice.Add(0, {5, -20}, 0.6f);
    practice.Add(1, {54, 0}, 0.6f, 0);
    practice.Add(1, {40, 20}, 0.6f);
    practice.setup.ballPosition = {0, 0, 0.11f};
    football::Setup setup = practice.Done();
    // Nowhere is an area without size, outside the pitch, so the runner cannot start because of
    // where he is. What is left is the pass from passer to receiver. Around covers the centre,
    // where the ball lies, so the passer plays it without being asked.
    const Area nowhere{99, 99, 99, 99}, around{-5, 5, -5, 5};
    setup.players[passer].scripts = {{.kind = Script::PassTo, .area = around, .target = receiver}};
    setup.players[runner].scripts = {
        {.kind = Script::RunTo, .area = nowhere, .from = passer, .to = receiver, .point = {25, -20, 0}}};
    Game game(setup);
    game.StepTo(20);
    EXPECT_LT(game.match->Now().players[runner].position.x, 5.1f) << "not before the pass";
    game.PlayOn(0);
    EXPECT_EQ(game.Now().question.player, receiver) << "the passer is not asked";
    float nearest = 99;
    while (game.match->Now().frame < 600 && game.Now().phase != Phase::Over) {
        if (game.Now().phase == Phase::Halted) game.match->Answer(BotReply(*game.match));
        game.Step();
        nearest = std::min(nearest, Distance(game.match->Now().players[runner].position, {25, -20, 0}));
    }
    EXPECT_LT(nearest, 1);
}

TEST_F(Football, WaitsForTheDiveAtAPenalty) {
    struct Case {
        const char* what;
        Vec2 shot;    // to the camera's right, and up
        Vec2 swipe;   // the same on the screen
        bool early, saves;
    };
    const Case cases[] = {
        {"before the kick", {2.5f, -0.5f}, {2.5f, -0.5f}, true, true},
        {"in the hold", {2.5f, -0.5f}, {2.5f, -0.5f}, false, true},
        {"to the wrong side", {2.5f, -0.5f}, {-2.5f, 0.5f}, false, false},
        {"a tap on the keeper, down the middle", {0, 0}, {8, 90}, false, true},
        {"a tap on a low ball's corner", {2, -2}, {2, 0.25f}, false, true},
        {"aside, down the middle", {0, 0}, {90, 8}, false, false},
    };
    for (auto [what, shot, swipe, early, saves] : cases) {
        SCOPED_TRACE(what);
        int saved = 0;
        for (int seed = 1; seed <= 10; ++seed) {
            Game game(MakeSample(FindSample("penalty save"), seed));
            game.match->SetShot(std::array{shot.x, shot.y, 0.0f, 0.5f});
            Reply dive, kick;
            dive.isDive = true;
            // The right of the camera is towards negative y, so a swipe of {2.5, -0.5} becomes the
            // aim {0, -2.5, -0.5}.
            dive.aim = {0, -swipe.x, swipe.y};   // as the game sends it
            game.PlayOn(0);
            game.match->Answer(kick);   // a kick changes nothing
            EXPECT_EQ(game.Now().phase, Phase::Halted);
            if (early) {
                game.match->Answer(dive);
            } else {
                game.match->StartTaker();
                // Once the taker has started, the match runs until 12 frames after the shot and
                // then holds. Step returns false there, and again on the next try, until the dive
                // is given.
                while (game.Step()) {
                }
                EXPECT_EQ(game.match->Now().frame, game.Now().shotFrame + 12);
                EXPECT_FALSE(game.Step());
                game.match->Answer(dive);
            }
            while (game.Now().phase != Phase::Over) ASSERT_TRUE(game.Step());
            EXPECT_EQ(game.Count(Op::Question), 1);
            EXPECT_EQ(game.Count(Op::ScoreChanged), 0);
            saved += game.Now().result.won;
        }
        // Chance keeps a part in it, so a right dive has to save at least 7 of the 10 shots and a
        // wrong one at most 1.
        EXPECT_TRUE(saves ? saved >= 7 : saved <= 1) << saved;
    }
}

/// Recordings name a motion by its place in the list, and new ones come last there.
TEST_F(Football, ShowsEveryRecordedMotion) {
    for (const char* clip : {"header", "cheer_run", "cheer_wave", "keeper_sets"}) {
        football::Setup setup = MakeSample(FindSample("midfield"), 1);
        setup.mode = football::Setup::Mode::Cutscene;
        setup.cutsceneFrames = 100;
        const Vec3 place = setup.players[5].start;
        // The number is looked up by name at run time, so the test does not depend on the order of
        // the list.
        const auto number = static_cast<float>(CurrentMotions().Find(clip));
        setup.players[5].cutscene = {{number, 5, place.x, place.y, 0, 0}};
        Game game(setup);
        game.StepTo(10);
        // Get may give no clip, so the pointer is tested before the name is read.
        const Clip* shown = CurrentMotions().Get(game.match->Now().players[5].body.act.clip);
        EXPECT_TRUE(shown && shown->name == clip) << clip;
    }
}

}   // namespace
}   // namespace football
