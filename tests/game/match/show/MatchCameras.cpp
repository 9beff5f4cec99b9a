/*
 * Runs real matches up to the decision and checks what their cameras show: replays, cinematic
 * levels, celebrations, the picture after a goal or a save, and the rewind after a miss. The tests
 * call the camera groups directly or tell the match an event, then measure where known points lie
 * in the picture or how far the eye has moved. Viewport places run from 0 to 1, and a z above 0
 * lies before the eye. Most tests must reach the decision first, because the cameras, the players
 * and the ball they use belong to the match.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/cameras/Things.h"
#include "game/match/controller/Rewind.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/replay/RetryCameraModule.h"
#include "game/match/replay/RetryEffectManager.h"
#include "game/match/replay/ShotPlan.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/CutWatch.h"
#include "runtime/draw/Renderer.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/scene/Scene.h"
#include "tests/TestGame.h"
#include "tests/game/match/controller/ControlledMatch.h"

TEST(ReplayCameras, AClipWithoutAStrikeIsSeenByAnotherOneEachTimeFarFromTheKick) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    ReplayCameraGroup& group = *game.Match().replayCameraGroup;
    for (const rt::Vec3 kick : {rt::Vec3{38.5f, 0, 20.15f}, {20, 0, 9}, {-55, 0, 0}}) {
        std::string last;
        for (int turn = 0; turn < 30; ++turn) {
            group.ShowFar(kick);
            const std::string name = group.selectCamera->Name();
            // Compares with the name of the turn before and stores the new one in the same step.
            EXPECT_NE(name, std::exchange(last, name));
            EXPECT_GT(BallWatch::Distance(*group.selectCamera, kick), 20);
            // Kicks in the half with x below 0 are seen by cameras whose names start with "Save",
            // the others never.
            EXPECT_EQ(name.starts_with("Save"), kick.x < 0);
            // Each call must take away the camera of the one before, or 30 turns would pile them
            // up.
            EXPECT_EQ(group.Owner().AllBelow<rt::Camera>().size(), 1);
        }
    }
    group.StopRelayCamera();
    EXPECT_FALSE(group.Owner().GetBelow<rt::Camera>());
}

TEST(ReplayCameras, BehindTheResultAGoalLiesInTheBandThatItsWindowsLeaveClear) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    ReplayCameraGroup& group = *game.Match().replayCameraGroup;
    const ReplayPicture picture{.eye = {40, 1, 5}, .yaw = 90, .pitch = -5, .lens = 20};
    const auto heightOf = [&](rt::Vec3 point) { return group.selectCamera->WorldToViewport(point).y; };
    group.Show(picture, false, {});
    const rt::View full = group.selectCamera->Seen();
    // Two points 10 m before the eye, near the upper and the lower edge of the full picture. They
    // stand for all that the picture holds.
    const rt::Vec3 top = full.ToWorld({full.size.x / 2, full.size.y * 0.98f}, 10),
                   foot = full.ToWorld({full.size.x / 2, full.size.y * 0.02f}, 10);
    for (const ReplayCameraGroup::Band band : {ReplayCameraGroup::behindResult, {0.44f, 0.83f}}) {
        group.Show(picture, false, band);
        // The whole height is squeezed into the band: what was at the foot of the picture now lies
        // at the band's bottom, what was at the top at its top. For the second band these are 0.44
        // and 0.83.
        EXPECT_NEAR(heightOf(foot), band.bottom, 0.03f);
        EXPECT_NEAR(heightOf(top), band.top, 0.03f);
    }
    // The second argument turns the picture to the other goal: the eye goes from x 40 to -40, and
    // a view along +x now looks along -x.
    group.Show(picture, true, {});
    EXPECT_NEAR(group.selectCamera->Place().Position().x, -40, 1e-3f);
    EXPECT_LT(group.selectCamera->Place().Forward().x, -0.9f);
}

TEST(MatchCameras, KnowWhatStandsOnTheGrassBesidesMen) {
    PlayedMatch game({.scene = 60, .levels = {11108}});
    ASSERT_TRUE(game.ReachDecision());
    const auto things = PZ::ThingsOnGrass();
    const auto standsAt = [&](rt::Vec3 place) {
        return std::ranges::any_of(things, [&](const rt::Bounds& thing) {
            // Measured on the ground alone, since the centre of a thing lies above the place where
            // it stands.
            const rt::Vec3 away = thing.Center() - place;
            return std::hypot(away.x, away.z) < 0.5f;
        });
    };
    const auto roots = PZ::StadiumSetup::Roots();
    const auto mascot =
        std::ranges::find_if(roots, [](const auto* root) { return root->Name() == "mascot"; });
    ASSERT_NE(mascot, roots.end());
    EXPECT_TRUE(standsAt((*mascot)->Place().Position()));
    // Men and the ball must not be among the things, or cameras would avoid the very ones they are
    // to show.
    EXPECT_FALSE(standsAt(game.Match().heroBoneHolder->Place().Position()));
    EXPECT_FALSE(standsAt(game.Match().GetBallPos()));
}

// Watches the same second at 60, 30 and 20 pictures and compares where the camera looks at its
// end. A turn by a fixed share per picture would lag behind at the lower rates.
TEST(ReplayCameras, TrailTheBallAtTheSamePaceWhateverAPictureLasts) {
    std::map<int, rt::Vec3> looks;
    for (const int rate : {60, 30, 20}) {
        TestGame game;
        auto& camera = game.Add<rt::Camera>("camera");
        BallWatch watch;
        for (int picture = 0; picture <= rate; ++picture) {   // a ball that comes to lie at 20 m
            game.Step(1, 1.0 / rate);
            // The ball leaps from x 0 to 20 near the end: at picture 57 of 60, 29 of 30 and 19 of
            // 20. The camera is still turning after it when the second is over, and that is when a
            // difference in pace would show.
            const bool isOnItsWay = picture < rate - rate / 20;
            watch.Turn(camera, {isOnItsWay ? 0.f : 20.f, 0, 10}, {55, 0, 0});
        }
        looks[rate] = camera.Place().Forward();
    }
    // From the origin the ball at rest lies in a direction with x 0.89, so by now the camera must
    // have done a good part of the turn.
    EXPECT_GT(looks[60].x, 0.7f);
    EXPECT_LT(rt::Length(looks[30] - looks[60]), 0.02f);
    EXPECT_LT(rt::Length(looks[20] - looks[60]), 0.02f);
}

// A level must get the same camera when it is started again, even if another level was shown in
// between and the ball now lies where that camera would not be chosen.
TEST(MatchCameras, ACinematicLevelKeepsItsCamera) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    CineCameraGroup& cine = *game.Match().cineCameraGroup;
    cine.StartCineCamera(-99999);
    const rt::Ref<rt::Camera> first = cine.selectCamera;
    cine.StartCineCamera(-100000);
    EXPECT_TRUE(cine.selectCamera->Name().ends_with("_Own"));
    game.Match().SetBallPos(first->Place().Position());   // too near for a new choice
    cine.StartCineCamera(-99999);
    EXPECT_EQ(cine.selectCamera, first);
    // Going to and fro between levels leaves no second camera behind.
    EXPECT_EQ(cine.Owner().AllBelow<rt::Camera>().size(), 1);
    cine.StopCineCamera();
}

TEST(MatchCameras, AScorerIsLargeAboveHisCardAndInsideTheBoards) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    CelebrationCamera& celebration = *game.Match().celebrationCamera;
    const auto* camera = celebration.Owner().GetBelow<rt::VirtualCamera>();
    rt::Object& scorer = game.Match().heroBoneHolder->Owner();
    // One place well inside the pitch and three near its edges, where the eye has little room to
    // step back.
    for (const rt::Vec3 place : {rt::Vec3{40, 0, 10}, {54, 0, -3}, {54, 0, 35}, {-20, 0, -34}}) {
        SCOPED_TRACE(rt::Format("{0}, {1}", place.x, place.z));
        scorer.Place().SetPosition(place);
        celebration.Active(scorer);
        const rt::Vec3 eye = camera->Place().Position();
        EXPECT_LT(std::abs(eye.x), 60);
        EXPECT_LT(std::abs(eye.z), 41);
        const rt::View seen{.position = eye,
                            .rotation = camera->Place().Rotation(),
                            .fieldOfView = camera->fieldOfView,
                            .size = {9, 16}};
        const rt::Vec3 feet = seen.ToViewport(place), head = seen.ToViewport(place + rt::Vec3{0, 1.8f, 0});
        // He is measured from the feet to 1.8 m above them and must fill more than two fifths of
        // the height.
        EXPECT_GT(head.y - feet.y, 0.4f);
        EXPECT_GT(feet.y, 0.33f);   // the card ends there
        EXPECT_LT(head.y, 0.9f);
    }
}

TEST(MatchCameras, ACelebrationShowsTheScorersFaceAndNobodyBeforeIt) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    CelebrationCamera& celebration = *game.Match().celebrationCamera;
    const auto* camera = celebration.Owner().GetBelow<rt::VirtualCamera>();
    rt::Object& scorer = game.Match().heroBoneHolder->Owner();
    const rt::Vec3 place{40, 0, 10};
    // The cosine between his look and the way to the camera, on the ground. 1 is full face; 0.85
    // is about 32 degrees off, and 0.3 about 73.
    const auto faced = [&] {
        const rt::Vec3 way = camera->Place().Position() - place;
        return Dot(rt::Normalized(rt::Vec3{way.x, 0, way.z}), game.Match().heroBoneHolder->Forward());
    };
    // His mates go to the far end, so that none of them blocks the first picture. Slot 0 is left
    // where it is.
    for (int slot = 1; slot < PZ::Match::teamPlayerCount; ++slot)
        game.Match().GetPlayer(0, slot)->Place().SetPosition({-50, 0, float(slot)});
    scorer.Place().SetPosition(place);
    PlayedMatch::TellFrames(9000, 9000);   // no man is in it: he will look where he looks now
    celebration.Active(scorer);
    EXPECT_GT(faced(), 0.85f);
    const rt::Vec3 eye = camera->Place().Position();
    // A mate now stands right in the way of the first picture. The camera has to move by more than
    // 1 m, and for that it may show the face less squarely.
    game.Match().GetPlayer(0, 5)->Place().SetPosition(rt::Lerp(place, eye, 0.5f));
    celebration.Active(scorer);
    EXPECT_GT(rt::Length(camera->Place().Position() - eye), 1);
    EXPECT_GT(faced(), 0.3f);

    const rt::Object& opponent = game.Match().GetPlayer(1, 0)->Owner();
    // An opponent about 2.8 m away is switched off rather than avoided, and he must come back as
    // soon as the celebration's picture ends.
    opponent.Place().SetPosition(place + rt::Vec3{2, 0, 2});
    celebration.Active(scorer);
    EXPECT_FALSE(opponent.IsActive());
    game.Match().picture.SwitchToPzCamera();
    EXPECT_TRUE(opponent.IsActive());
}

TEST(MatchPicture, WhoStartsOverAfterASavedPenaltySeesTheBallAgain) {
    for (const double seconds : {0.5, 1.5}) {   // the keeper is about to get the picture, and has it
        SCOPED_TRACE(seconds);
        ControlledMatch game({.scene = 12, .levels = {31000}});
        ASSERT_TRUE(game.ReachDecision());
        game.Tell(OpCode::ScCommDeflect);
        game.Wait(seconds);
        // Starting over has to take the picture back from the keeper at either moment, including
        // one still waiting to be given to him.
        game.View().RestartGame(false);
        game.Wait(1);
        ASSERT_TRUE(game.ReachDecision());
        const rt::Vec3 ball = game.Match().PlayCamera()->WorldToViewport(game.Match().GetBallPos());
        EXPECT_GT(ball.z, 0);
        EXPECT_NEAR(ball.x, 0.5f, 0.3f);
        EXPECT_NEAR(ball.y, 0.5f, 0.4f);
    }
}

TEST(MatchPicture, ATouchAfterTheGoalLeavesItToTheScorer) {
    ControlledMatch game({.scene = 12, .levels = {11000, 11001}});
    ASSERT_TRUE(game.ReachDecision());
    game.TellGoal();
    game.Wait(1.2);
    // A touch reported after the goal would usually move the picture. The scorer must still fill
    // more than two fifths of it a moment later.
    game.Tell(OpCode::ScLastTouchPlayer);
    game.Wait(0.2);
    const rt::Vec3 feet = game.Match().heroBoneHolder->Place().Position();
    const auto seen = [&](rt::Vec3 place) { return game.Match().PlayCamera()->WorldToViewport(place); };
    EXPECT_GT(seen(feet + rt::Vec3{0, 1.8f, 0}).y - seen(feet).y, 0.4f);
}

TEST(RewindEffect, GhostsStandInForThePlayersForAsLongAsTheFramesLast) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    // The parts of the hero that can really be seen: enabled, and on an active object. Taken
    // before and after the effect, the two sets must be equal.
    const auto shown = [&] {
        std::set<const rt::Renderer*> parts;
        for (const rt::Renderer* part : game.Match().heroBoneHolder->Owner().AllBelow<rt::Renderer>(true))
            if (part->IsEnabled() && part->Owner().IsActive()) parts.insert(part);
        return parts;
    };
    std::vector<EngineFrame> frames = ReplayManager::Instance().GetBuffer();
    ASSERT_FALSE(frames.empty());
    // Brought to exactly 80 frames, cut or filled up with the last one, so the length of the
    // effect is known. They are then reversed, as a rewind runs backwards.
    frames.resize(80, frames.back());
    std::ranges::reverse(frames);
    const auto worn = shown();

    RetryEffectManager effect;
    // Without frames the effect must not begin, or it would hide the players with nothing to put
    // in their place.
    effect.Start({}, game.Match());
    EXPECT_FALSE(effect.IsRunning());
    effect.Start(frames, game.Match());
    for (const rt::Renderer* part : game.Match().heroBoneHolder->Owner().AllBelow<rt::Renderer>())
        EXPECT_FALSE(part->IsEnabled()) << part->Name();
    const auto ghosts = game.Match().Owner().Find("RetryEffectRoot")->AllBelow<rt::MeshRenderer>();
    ASSERT_FALSE(ghosts.empty());
    EXPECT_NEAR(ghosts[0]->WorldBounds().Size().y, 1.7, 0.35);
    // 80 frames last 0.8 s, a hundredth each: after 0.79 s it still runs, and at 0.81 s it is
    // over.
    effect.Update(0.79f);
    EXPECT_TRUE(effect.IsRunning());
    effect.Update(0.02f);
    EXPECT_FALSE(effect.IsRunning());
    effect.Clear();
    EXPECT_EQ(shown(), worn);   // not every glove and boot that he owns

    game.Driver().DoRetryAnimation(frames);
    EXPECT_FLOAT_EQ(game.Driver().TimeScale(), 1.6f);
}

// After a miss the view is somewhere else entirely. The rewind has to lead from there to the
// decision in steps that CutWatch does not take for a cut.
TEST(RewindEffect, TheViewGoesFromTheMissToTheDecisionWithoutALeap) {
    for (const int level : {11000, 31000}) {   // a kick, and a penalty to save
        SCOPED_TRACE(level);
        ControlledMatch game({.scene = 27, .levels = {level}});
        ASSERT_TRUE(game.ReachDecision());
        game.SwipeTo({55, 1, 2.5f});
        game.Wait(1);
        game.Match().picture.SwitchToFaileCamera(
            {.position = {-20, 3, -20}, .rotation = rt::Quat::Euler(10, 200, 0), .fieldOfView = 20});
        game.Match().SetBallPos({-30, 0.11f, -30});   // where it was lost; by now it is elsewhere
        game.Step();
        rt::CutWatch cuts;
        // The first call only gives the watch a picture to compare with; its answer does not
        // matter.
        cuts.IsCut(game.Match().PlayCamera()->Seen());
        game.View().rewind->RewindGame();
        for (int frame = 0; frame < 60; ++frame) {
            game.Step();
            ASSERT_FALSE(cuts.IsCut(game.Match().PlayCamera()->Seen())) << frame;
        }
    }
}

TEST(RewindEffect, TheCloseUpFliesFromThePresentViewToTheNextKick) {
    const rt::View from{.position = {30, 12, 0}, .rotation = rt::Quat::Euler(30, 90, 0)};
    const RetryCameraModule flight({from, {20, 0.11f, 10}, {35, 0, 18}, 170, 6});
    EXPECT_LT(rt::Length(flight.Sample(0).position - from.position), 0.01f);
    // A hundred steps over the whole flight, none longer than 2.5 m, so it cannot jump at any
    // point on the way.
    for (float time = 0.01f; time <= 1; time += 0.01f)
        EXPECT_LT(rt::Length(flight.Sample(time).position - flight.Sample(time - 0.01f).position), 2.5f)
            << time;
    const auto [lookAt, position] = flight.Sample(1);
    EXPECT_EQ(lookAt, (rt::Vec3{20, 0.11f, 10}));
    EXPECT_NEAR(position.y, 6, 0.01);
    // The direction of the last look, seen from above and measured from +x about the upward axis.
    // It must be the angle given to the flight, as the height above must be its last number.
    EXPECT_NEAR(rt::SignedAngle({1, 0, 0}, {lookAt.x - position.x, 0, lookAt.z - position.z}, {0, 1, 0}), 170,
                0.1);
}
