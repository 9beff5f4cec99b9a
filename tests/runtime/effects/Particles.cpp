/*
 * Steps particle systems and trails by hand and checks how long they live and what triangles they
 * hand out, with no picture drawn. TestGame supplies the time, so the expected values follow from
 * step count times step length.
 */
#include <gtest/gtest.h>

#include "runtime/effects/ParticleSystem.h"
#include "runtime/effects/TrailRenderer.h"
#include "runtime/effects/UiParticles.h"
#include "tests/TestGame.h"

TEST(Particles, IsPlayingFollowsGameTimeWithoutAnyCamera) {
    TestGame game;
    auto& system = game.Add<rt::ParticleSystem>();
    system.life = {0.2f, 0.5f};
    system.rate = 100;
    // 1.4 s, just short of 1 + 0.5; the next step reaches 1.5 s and the system ends with no
    // particle left.
    game.Step(14, 0.1);
    EXPECT_TRUE(system.IsPlaying());   // 1 s of emission and the longest life
    game.Step(1, 0.1);
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_EQ(system.ParticleCount(), 0);

    system.Play();
    game.Step(2, 0.1);
    system.Stop();
    EXPECT_FALSE(system.IsPlaying());
    game.Step(1, 0.1);
    EXPECT_GT(system.ParticleCount(), 0);   // they fly on

    system.loops = true;
    system.playsOnLoad = false;
    system.Play();
    game.Step(50, 0.1);
    EXPECT_TRUE(system.IsPlaying());
    system.Owner().SetActive(false);   // parked
    // With playsOnLoad off, only this call could make the system play once it is active again, and
    // it must not be remembered.
    system.Play();
    EXPECT_FALSE(system.IsPlaying());
    system.Owner().SetActive(true);
    EXPECT_FALSE(system.IsPlaying());
}

TEST(Particles, ACameraAmongThemStillSeesThePlay) {
    TestGame game;
    auto& system = game.Add<rt::ParticleSystem>();
    system.size = {2, 2};
    system.burst = 1;
    game.Step(1, 0.1);
    for (const float away : {3.f, 60.f}) {
        rt::MeshData mesh;
        system.AddTriangles(mesh, {.eye = {0, 0, -away}});
        float width = 0;
        for (const rt::Vec3 corner : mesh.positions) width = std::max(width, 2 * rt::Length(corner));
        // Near the eye the width is held to 0.045 of the distance: 0.135 at 3. At 60 that would be
        // 2.7, above the size of 2, so the full size stays.
        EXPECT_NEAR(width, away < 10 ? 0.045f * away : 2, 0.02f);
    }
}

TEST(Trail, KeepsOnlyTheLastOfItsWayAndNoneOfWhereItWasSwitchedOff) {
    TestGame game;
    auto& trail = game.Add<rt::TrailRenderer>();
    trail.time = 0.45f;
    for (int step = 0; step < 20; ++step) {
        trail.Place().SetPosition({float(step), 0, 0});
        game.Step(1, 0.1);
    }
    // The head is at 19. The point at 15 is 0.4 s old and kept; the one at 14 is 0.5 s old and
    // past 0.45.
    EXPECT_NEAR(trail.WorldBounds().least.x, 15, 0.11);
    trail.SetEnabled(false);
    trail.Place().SetPosition({});
    trail.SetEnabled(true);
    game.Step();
    EXPECT_EQ(trail.PointCount(), 1);
}

TEST(Particles, AWindowPaintsThoseBelowItRoundTheirPlace) {
    TestGame game;
    auto& painter = game.Add<rt::UiParticles>();
    auto& system = rt::Object::Create("sparks", painter.Owner()).Add<rt::ParticleSystem>();
    system.space = rt::ParticleSystem::Space::Screen;
    system.size = {20, 20};
    system.burst = 3;
    system.Place().SetLocalPosition({100, -50, 0});
    game.Step(2, 0.1);
    rt::UiMesh mesh;
    painter.FillMesh(mesh, 1);
    ASSERT_FALSE(mesh.indexes.empty());
    // A size of 20 reaches 10 from the centre; the 0.1 is slack.
    for (const rt::BatchVertex& corner : mesh.vertices)
        EXPECT_LT(rt::Length(corner.position - rt::Vec2{100, -50}), 10.1f);

    game.Step(10, 0.1);
    mesh.Clear();
    painter.FillMesh(mesh, 1);
    EXPECT_TRUE(mesh.vertices.empty());
}
