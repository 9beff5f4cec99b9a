/*
 * Covers how a CameraBrain picks the VirtualCamera to show and moves its own object and Camera
 * there. The virtual cameras settle their place first, then the brain takes over the live one's
 * view, blended or at once.
 */
#include <gtest/gtest.h>

#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"
#include "tests/TestGame.h"

using rt::CameraBrain;
using rt::VirtualCamera;

TEST(VirtualCamera, TheHighestPriorityIsLive) {
    TestGame game;
    auto& brain = game.Add<CameraBrain>("camera");
    auto& camera = brain.Owner().Add<rt::Camera>();
    auto& play = game.Add<VirtualCamera>("play");
    auto& shot = game.Add<VirtualCamera>("shot");
    play.priority = 10;
    shot.priority = 1;
    shot.fieldOfView = 20;
    shot.Place().SetPosition({10, 0, 0});
    game.Step(1, 0.5);
    EXPECT_EQ(brain.Live(), &play);
    EXPECT_FALSE(brain.IsBlending());   // the first one is there at once

    shot.priority = 11;
    game.Step(1, 1);
    EXPECT_TRUE(brain.IsBlending());
    // Halfway through a 2 s blend: x is 5 between 0 and 10, and the field of view is 30 on its way
    // to 20.
    EXPECT_NEAR(brain.Place().Position().x, 5, 1e-4);
    EXPECT_NEAR(camera.fieldOfView, 30, 1e-4);
    game.Step(1, 1);
    EXPECT_FALSE(brain.IsBlending());

    // With no blend time the switch back to play is a cut.
    brain.blendTime = 0;
    shot.Owner().Destroy();
    game.Step(2, 0.1);
    EXPECT_EQ(brain.Live(), &play);
    EXPECT_EQ(brain.Place().Position().x, 0);
}

TEST(VirtualCamera, FollowsAndLooks) {
    TestGame game;
    auto& brain = game.Add<CameraBrain>("camera");
    brain.Owner().Add<rt::Camera>();
    rt::Object& ball = rt::Object::Create("ball");
    auto& camera = game.Add<VirtualCamera>("play");
    camera.follow = camera.lookAt = ball;
    camera.offset = {0, 10, -10};
    camera.followTime = 0.5f;
    // Puts the camera at its offset at once, so the lag checked below starts from x = 0.
    camera.UpdateNow();
    ball.Place().SetPosition({4, 0, 0});
    game.Step(1, 0.1);
    EXPECT_GT(brain.Place().Position().x, 0);
    EXPECT_LT(brain.Place().Position().x, 4);
    // The camera goes first, as the brain reads its place.
    camera.UpdateNow();
    brain.UpdateNow();
    EXPECT_LT(Length(brain.Place().Position() - rt::Vec3{4, 10, -10}), 1e-4);
    EXPECT_LT(Length(brain.Place().Forward() - Normalized(rt::Vec3{0, -1, 1})), 1e-4);
}
