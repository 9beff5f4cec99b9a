/*
 * Checks how the match driver turns a stream of engine messages into play: its pace, its requests
 * for more frames, the camera, the player's decisions, rewinds and restarts. Most tests bring the
 * real game to the start of a level, cut the engine off, and then queue numbered frames and
 * questions by hand. Time moves on only by steps, waits or direct calls of the driver, so the
 * frame that is reached can be reckoned from 110 frames a second. A few tests keep the real
 * engine, where its own answers matter.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "game/engine/VurireMatchAI.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/replay/ReplayManager.h"
#include "game/net/save/ABTestSave.h"
#include "game/protocol/game.pb.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Camera.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

/// A level of open play, in which the test speaks for the engine.
struct SpokenMatch : PlayedMatch {
    explicit SpokenMatch(int scene = 1) : PlayedMatch({.scene = scene, .levels = {11000}}) {
        // A constructor cannot use the fatal assertions of GoogleTest, so a level that does not
        // begin ends the test by an exception. Play has to be reached first, because taking over
        // restarts the driver of a running match.
        if (!ReachPlay()) throw std::runtime_error("the level does not begin");
        TakeOverEngine();
    }
    PZ::BallDestInput& Input() const { return *Match().ballDestInput; }

    static void Ask(int frame, EngineMessages::InputFunction kind = EngineMessages::LONGPASS,
                    int sequence = 0, float angle = 0, OpCode op = OpCode::ScPzWaitInput, int mate = -1) {
        EngineMessages::PzInput question;
        question.set_angle(angle);
        question.set_func(kind);
        question.set_sequenceid(sequence);
        question.set_playerid(1);
        question.set_targetid(mate);
        // The question belongs to this frame, so a test normally tells the frames up to it first
        // and the question behind them.
        question.set_framecount(frame);
        question.set_distancelimit(40);
        Tell(op, question.SerializeAsString());
    }
};

int FramesAskedFor() {
    int frames = 0;
    for (const std::string& body : PlayedMatch::Sent(OpCode::RequestData)) {
        EngineMessages::InputData request;
        request.ParseFromString(body);
        frames += request.need_framecount();
    }
    // Forgets messages of every kind, not only the requests, so that the next call counts just
    // what is new. Look at other messages before calling this.
    PlayedMatch::ForgetSent();
    return frames;
}

}   // namespace

TEST(RemoteMatch, AfterAStallPlayGoesOnWhereItWas) {
    SpokenMatch game;
    int shown = 0;
    game.Match().OnUpdateFrame.AddListener({nullptr, [&](float) { ++shown; }});
    game.TellFrames(1, 40);

    // One picture of two seconds would be worth 220 frames, yet only 8 of the 40 that are waiting
    // are shown, and the listener is called once.
    game.Step(1, 2);
    EXPECT_EQ(game.Match().FrameCount, 8);
    EXPECT_EQ(shown, 1);
    game.Step();
    EXPECT_EQ(game.Match().FrameCount, 10);
    // At a tenth of a metre a frame, 1.063 is frame 10.63: the ball is drawn between frames 10 and
    // 11, while the count names the last whole one.
    EXPECT_NEAR(game.Match().GetBallPos().x, 1.063, 0.001) << "and what is left of the picture's time";

    game.Match().SetFreezeSimulation(true);
    game.Step(5);
    game.Match().SetFreezeSimulation(false);
    game.Match().Pause();
    game.Step(5);
    EXPECT_EQ(game.Match().FrameCount, 10);
}

TEST(RemoteMatch, TimeNeverRunsAheadOfTheFramesAndTheBacklogIsKept) {
    SpokenMatch game;
    game.TellFrames(1, 2);
    // Asks for about 5.5 frames when there are two. The missing 3.5 must not be made up later: the
    // next call goes from 2 to 7.5 and shows 7, where a debt would have led to 11.
    game.Driver().UpdateFrame(0.05f);
    game.TellFrames(3, 70);
    game.ForgetSent();
    game.Driver().UpdateFrame(0.05f);
    EXPECT_EQ(game.Match().FrameCount, 7) << "nothing is left over from the wait";
    EXPECT_EQ(FramesAskedFor(), 0) << "63 are waiting";
    game.Driver().UpdateFrame(0.05f);
    EXPECT_EQ(FramesAskedFor(), 2) << "60 are wanted";

    // While a decision is awaited far fewer frames are held ready, so the same shrinking backlog
    // no longer leads to a request.
    game.Input().Waitinput = true;
    game.Driver().UpdateFrame(0.05f);
    EXPECT_EQ(FramesAskedFor(), 0) << "4 are enough while he aims";
}

TEST(RemoteMatch, PlayAndCameraKeepTheirPaceWhateverAPictureLasts) {
    constexpr int seconds = 3;
    std::map<int, rt::Vec3> views;
    for (const int rate : {60, 30, 20}) {
        SpokenMatch game;
        game.ForgetSent();
        for (int picture = 0, told = 0; picture < seconds * rate; ++picture) {
            // The test answers each request with just as many frames as were asked for. If the
            // driver asked too late or for too few, play would run dry and fall short of the 330
            // frames due in three seconds.
            const int asked = FramesAskedFor();
            game.TellFrames(told + 1, told + asked);
            told += asked;
            game.Step(1, 1.0 / rate);
        }
        EXPECT_GE(game.Match().FrameCount, 0.97 * 110 * seconds) << rate << " pictures a second";
        views[rate] = game.Match().PlayCamera()->Place().Position();
    }
    // It trails a ball that moves 11 m a second.
    EXPECT_LT(rt::Length(views[30] - views[60]), 0.5f);
    // Half a metre is less than the ball travels in one picture at 20 a second, 11 / 20 = 0.55 m,
    // so a camera that lags by a whole picture would fail.
    EXPECT_LT(rt::Length(views[20] - views[60]), 0.5f);
}

TEST(RemoteMatch, PlaySlowsWhileTheCameraTurnsFar) {
    for (const auto& [angle, slows] : {std::pair(0.f, false), {150.f, true}}) {
        SpokenMatch game;
        game.TellFrames(1, 50);
        // The question stands behind frame 50, yet play must slow within two steps, long before
        // that frame is shown. The angle of 0 is the counterpart: without a turn the pace stays as
        // it was.
        game.Ask(50, EngineMessages::LONGPASS, 1, angle);
        game.Step(2);
        EXPECT_EQ(game.Driver().TimeScale() < game.Match().DefaultTimeScale(), slows) << angle;
        game.Wait(2);
        EXPECT_TRUE(game.Input().IsHeroTime());
        EXPECT_EQ(game.Driver().TimeScale(), game.Match().DefaultTimeScale())
            << "the wheel is as quick as ever";
    }
}

TEST(RemoteMatch, TheCameraNearsAForeseenDecisionAndGoesBackWhenItWillNotCome) {
    SpokenMatch game;
    const auto turned = [&] { return std::abs(Yaw::Of(game.Match().PlayCamera()->Place().Forward())); };
    game.TellFrames(1, 400);
    game.TellFrames(300, 300, OpCode::ScPzForeseenFrame);
    game.Ask(300, EngineMessages::LONGPASS, 1, 150, OpCode::ScPzForeseenInput);
    // At 110 frames a second no more than 187 frames have passed, so frame 300 is at least 113
    // frames away and the camera turns on foresight alone.
    game.Wait(1.7);   // still more than a second to go
    EXPECT_GT(turned(), 20);
    // An empty foreseen input takes the forecast back. The frames reach to 400 and at most 374 are
    // used by the end, so the camera returns while play is still running.
    game.Tell(OpCode::ScPzForeseenInput);
    game.Wait(1.7);
    EXPECT_LT(turned(), 5);
}

TEST(RemoteMatch, TheCameraTurnsToWhatTheDecisionHasBecomeOnTheWay) {
    SpokenMatch game;
    const auto turned = [&] { return std::abs(Yaw::Of(game.Match().PlayCamera()->Place().Forward())); };
    game.TellFrames(1, 200);
    game.TellFrames(200, 200, OpCode::ScPzForeseenFrame);
    game.Ask(200, EngineMessages::LONGPASS, 1, 150, OpCode::ScPzForeseenInput, 2);
    game.Wait(1.3);   // it has set off
    // The real question has an angle of 0 where the forecast had 150. It comes after 1.3 seconds,
    // at frame 143 at the latest, so the camera has to give up a turn it has already begun.
    game.Ask(200, EngineMessages::LONGPASS, 1);
    game.Wait(2);
    EXPECT_TRUE(game.Input().IsHeroTime());
    EXPECT_LT(turned(), 10);
}

TEST(RemoteMatch, BehindAShotThatIsTurnedAsideTheCameraLooksBackToTheGoal) {
    for (const float aside : {-12.f, 12.f}) {
        SpokenMatch game;
        game.TellFrames(350, 400);
        game.Ask(400, EngineMessages::SHOT, 1);
        ASSERT_TRUE(game.WaitUntil([&] { return game.Input().IsHeroTime(); }, 5));
        game.Input().LastInput->set_func(EngineMessages::SHOT);
        game.Input().FinishInput(1);
        // The ball leaves the straight line for 12 m to one side. These 80 frames last about 0.73
        // seconds, so the wait of 0.7 ends before they run out.
        game.TellFrames(401, 480, OpCode::FrameDetail, aside);
        game.Wait(0.7);   // the frames last as long
        const float toGoal = Yaw::Of(Court::GoalCenter - game.Match().GetBallPos());
        const float seen = Yaw::Of(game.Match().PlayCamera()->Place().Forward());
        EXPECT_GT(std::abs(toGoal), 30);
        // Multiplying by the sign of the goal's direction lets one check serve both sides: the
        // result is positive only if the camera is turned towards the goal. The check before it
        // makes sure that the goal really lies well off to the side.
        EXPECT_GT(seen * std::copysign(1.f, toGoal), 5) << aside;
    }
}

TEST(RemoteMatch, TheKickerDoesNotHideTheBallUntilItIsGone) {
    SpokenMatch game;
    game.TellFrames(1, 50);
    game.Ask(50);
    game.Wait(2);
    const Ball& ball = *game.Match().BallLook();
    EXPECT_TRUE(ball.IsOverMen());
    game.Input().FinishInput(1);
    // The input is over, but no frame after 50 has come, so the ball has not left and must still
    // be drawn over the men.
    game.Step();
    EXPECT_TRUE(ball.IsOverMen());
    // 200 frames last about 1.8 seconds, so the wait of two seconds takes the ball well away from
    // the kicker.
    game.TellFrames(51, 250);
    game.Wait(2);
    EXPECT_FALSE(ball.IsOverMen());
}

TEST(RemoteMatch, MessagesComeInTheirPlaceBetweenTheFrames) {
    SpokenMatch game;
    game.TellFrames(1, 1);
    game.Tell(OpCode::ScSfxShoot);
    game.TellFrames(2, 2);
    game.Ask(2);
    // Telling only puts a message in the queue. Nothing may be heard before the picture reaches
    // the frame in front of it.
    EXPECT_FALSE(SoundEffect::Instance().IsSoundPlaying(SoundID::sfx_shoot));

    // 0.01 seconds are 1.1 frames: the first call shows frame 1 and the sound behind it, the
    // second comes to 2.2 and so to frame 2 with its question.
    game.Driver().UpdateFrame(0.01f);
    EXPECT_EQ(game.Match().FrameCount, 1);
    EXPECT_TRUE(SoundEffect::Instance().IsSoundPlaying(SoundID::sfx_shoot));
    EXPECT_FALSE(game.Input().Waitinput);

    game.Driver().UpdateFrame(0.01f);
    EXPECT_EQ(game.Match().FrameCount, 2);
    EXPECT_TRUE(game.Input().Waitinput);
}

TEST(RemoteMatch, EachPictureShowsItsOwnMomentAtAnyRateAndSpeed) {
    SpokenMatch game;
    game.TellFrames(1, 500);
    for (const float speed : {1.1f, 0.4f})
        for (const int rate : {60, 75, 120, 144}) {
            game.Driver().pace = speed / game.Match().DefaultTimeScale();
            // One picture at the new rate and speed comes first, so that `before` is not measured
            // from the pace of the round before.
            game.Step(1, 1.0 / rate);
            float before = game.Match().GetBallPos().x;
            for (int picture = 0; picture < 20; ++picture) {
                game.Step(1, 1.0 / rate);
                const float now = game.Match().GetBallPos().x;   // 10 m/s
                // Distance by rate and speed gives back 10 m/s in each round. At speed 0.4 and 144
                // pictures a second a picture is worth only 0.28 of a frame, so a ball moved by
                // whole frames would stand still in most pictures and jump in the others. All
                // rounds together need about 143 of the 500 frames.
                EXPECT_NEAR((now - std::exchange(before, now)) * static_cast<float>(rate) / speed, 10, 0.2f)
                    << speed << " at " << rate << " pictures a second";
            }
        }

    game.Driver().Restart(false, false);
    EXPECT_EQ(game.Match().FrameCount, 0);
}

TEST(RemoteMatch, InBulletTimeAShotIsAimedEarlyButNeverInTheNextLevel) {
    SpokenMatch game;
    ABTestSave::SetString("bullet_time_new", "true");
    game.TellFrames(1, 30);
    game.Ask(30, EngineMessages::SHOT);
    // With the flag set, the question is taken as soon as it is told, though 30 frames are still
    // waiting before it; the swipe itself is not open yet.
    EXPECT_EQ(game.Input().InputStep(), PZ::BallDestInput::INPUT_STATE::WAITING_INPUT_WITH_NO_SLIDE);

    game.Driver().UpdateFrame(0.5f);   // takes the decision, and shows only two frames
    EXPECT_EQ(game.Match().FrameCount, 2);
    game.Driver().Restart(false, false);
    // The new level runs past frame 30, the one the old question named, so a question left over
    // from before the restart would show itself here.
    game.TellFrames(1, 35);
    game.Wait(1);
    EXPECT_FALSE(game.Input().Waitinput);
}

TEST(RemoteMatch, ARewindEndsAlsoBehindAFullBuffer) {
    SpokenMatch game;
    game.TellFrames(1, 200);
    while (game.Match().FrameCount < 200) game.Driver().UpdateFrame(0.2f);
    // These 45 frames lie ahead of the picture while it runs backwards. They must neither hold up
    // the end of the rewind nor be shown in it.
    game.TellFrames(201, 245);
    std::vector<EngineFrame> back = ReplayManager::Instance().GetBuffer();
    std::ranges::reverse(back);
    game.Driver().DoRetryAnimation(back);
    game.ForgetSent();
    EXPECT_FLOAT_EQ(game.Driver().TimeScale(), 2.2f);

    // At 2.2, twice the normal pace, ten pictures of a sixtieth of a second go back by about 36
    // frames, from 200 to 164.
    game.Step(10);
    EXPECT_NEAR(game.Match().FrameCount, 200 - 36, 2);
    ASSERT_TRUE(game.WaitUntil([&] { return game.Driver().GamePhase == PZ::GamePhase::Normal; }, 1));
    // The retry must be sent exactly once. It is read before `FramesAskedFor`, which would wipe it
    // from the record.
    EXPECT_EQ(game.Sent(OpCode::CsPzRetry), std::vector<std::string>{"\x0A\x01\x01"});
    EXPECT_EQ(FramesAskedFor(), 0);
    EXPECT_FLOAT_EQ(game.Driver().TimeScale(), 1.1f);
}

TEST(RemoteMatch, NoFrameOfAnOldLevelReachesTheNewOne) {
    PlayedMatch game({.scene = 1, .levels = {11000}});
    ASSERT_TRUE(game.ReachPlay());
    EngineMessages::InputData more;
    more.set_need_framecount(20);
    std::set<int> matchIds;
    for (int restart = 0; restart < 100; ++restart) {
        // The restart falls on frame 12 to 18 in turn, so that it meets the messages under way at
        // different moments.
        ASSERT_TRUE(game.WaitUntil([&] { return game.Match().FrameCount >= 12 + restart % 7; }, 2));
        Common::VurireMatchAI::DoStep(&more);   // these are still on their way
        game.Match().Restart(false, false);
        ASSERT_TRUE(game.WaitUntil([&] { return game.Match().FrameCount > 0; }, 1));
        // The old level had come to frame 12 at least, so a count below 10 shows that the new
        // level began with its own frames.
        ASSERT_LT(game.Match().FrameCount, 10);
        matchIds.insert(Common::VurireMatchAI::EngineMatchId());
    }
    EXPECT_EQ(matchIds.size(), 100u);
}

TEST(RemoteMatch, EachTryHasItsOwnLuckAndOnlyTheSameChanceBringsItBack) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachPlay());
    const auto seedsOfThreeTries = [&](uint64_t chance) {
        rt::Random::FixSeedForTest(chance);
        game.ForgetSent();
        for (int tries = 0; tries < 3; ++tries) game.Match().Restart(false, false);
        // With 0 in the set from the start, a size of four needs three seeds that differ from each
        // other and from 0.
        std::set<unsigned> seeds{0};   // by which the engine would count
        for (const std::string& body : game.Sent(OpCode::StartMatch)) {
            EngineMessages::MatchConfig config;
            config.ParseFromString(body);
            seeds.insert(config.randomseed());
        }
        return seeds;
    };
    const auto today = seedsOfThreeTries(1);
    EXPECT_EQ(today.size(), 1 + 3u);
    EXPECT_EQ(seedsOfThreeTries(1), today);
    EXPECT_NE(seedsOfThreeTries(2), today);
}

TEST(RemoteMatch, OnlyALevelsFirstDecisionTunesTheShots) {
    using Settings = std::map<std::string, std::string>;
    const auto settingsSent = [] {
        Settings settings;
        for (const std::string& body : PlayedMatch::Sent(OpCode::CsUpdateFootballConfigList)) {
            EngineMessages::StringMapList changes;
            changes.ParseFromString(body);
            // Several lists may have been sent; for a key that comes twice the later value counts.
            for (const auto& change : changes.keyvalues()) settings[change.key()] = change.value();
        }
        PlayedMatch::ForgetSent();
        return settings;
    };
    struct Case {
        int scene;
        const char* flag;
        std::optional<std::string> passWeight;
        bool tunes;
    };
    const Case cases[] = {
        {12, "00.25|-1,-1|-1,-1|-1,-1|-1,-1|-1", "0.25", true},
        {12, "0.25|-1,-1|-1,-1|-1,-1|-1", {}, true},         // four pairs count as none
        {2, "0.25|-1,-1|-1,-1|-1,-1|-1,-1|-1", {}, false},   // a training
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.flag);
        SpokenMatch game(c.scene);
        ABTestSave::SetString("ai_matchconfig", c.flag);
        game.Ask(0);
        game.Step();
        Settings first = settingsSent();
        EXPECT_EQ(first.contains("min_shot_odds") && first.contains("idealShotDistance"), c.tunes);
        // Looking up a missing key gives an empty string, so a weight that was not sent equals the
        // empty default.
        EXPECT_EQ(first["ai_pass_weight"], c.passWeight.value_or(""));

        game.Input().FinishInput(0);
        game.Ask(0, EngineMessages::LONGPASS, 1);
        game.Step();
        // The second decision still sends settings, which shows that the shot odds are left out on
        // purpose and not because nothing was sent.
        const Settings second = settingsSent();
        EXPECT_TRUE(second.contains("enable_new_deflect_direction"));
        EXPECT_FALSE(second.contains("min_shot_odds"));
    }
}

TEST(RemoteMatch, AKeeperWhoWaitsForAPenaltySeesNoSector) {
    PlayedMatch game({.scene = 12, .levels = {31000}});
    ASSERT_TRUE(game.ReachDecision());
    // The engine waits for an input here, and yet this must stay false, unlike in the open play of
    // the tests above.
    EXPECT_FALSE(game.Match().ballDestInput->IsHeroTime());
}

TEST(RemoteMatch, TheCrowdClapsForABallThatIsWonBackButNotForOneOfAnOldAttempt) {
    for (const bool startsOver : {false, true}) {
        SpokenMatch game(12);
        game.Tell(OpCode::ScPzStartLastDitch);
        game.Step();
        if (startsOver) game.Driver().Restart(false, true);
        game.TellFrames(1, 2);
        game.Ask(2);
        game.Step(2);
        // Makes sure that the question has arrived in both rounds. Otherwise the silence after a
        // restart could just mean that nothing had happened yet.
        ASSERT_TRUE(game.Input().Waitinput);
        const auto isHeard = [](SoundID sound) { return SoundEffect::Instance().IsSoundPlaying(sound); };
        EXPECT_EQ(isHeard(SoundID::Play_02_applause_1) || isHeard(SoundID::Play_02_applause_2) ||
                      isHeard(SoundID::Play_02_applause_3),
                  !startsOver);
    }
}
