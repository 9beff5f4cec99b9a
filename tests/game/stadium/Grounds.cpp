/*
 * Builds whole grounds and checks their light, weather, grass, colours, stands, boards and nets.
 * Status, grass index, climate and custom colours are set through static calls and show in the
 * picture after a switch, so the order of changing, switching and drawing matters. Tests that
 * compare pictures ask for a GPU and skip without one. The others read materials, meshes or the
 * match engine's state and need none.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "football/link/ReadSetup.h"
#include "football/world/State.h"
#include "game/avatar/light/CastPlaneShadow.h"
#include "game/foundation/Colors.h"
#include "game/level/SceneSetting.h"
#include "game/level/effects/Effects.h"
#include "game/match/scene/StadiumSetup.h"
#include "game/protocol/game.pb.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Camera.h"
#include "runtime/effects/ParticleSystem.h"
#include "tests/game/stadium/GroundGame.h"

TEST(Grounds, ARainyNightSwitchesGrassRootsWeatherAndShadows) {
    GroundGame game;
    const Stage stage({.ground = "s3", .climate = 6});

    // The climate number alone decides both: 6 is rain by night, which brings the night status and
    // grass 4.
    EXPECT_EQ(StadiumStatus::TargetStatus(), StadiumStatus::Night);
    EXPECT_EQ(StadiumStatus::GrassIndex(), 4);
    const rt::ShaderValues& grass = RendererOf(stage, "field").materials.front()->values;
    EXPECT_EQ(grass.GetColor("_Color"), Common::Util::HexToColor(0xA6A6A6FF));
    EXPECT_EQ(grass.GetColor("_LightColor"), Common::Util::HexToColor(0x32A558FF));
    EXPECT_EQ(grass.GetColor("_Fresnel_Color"), Common::Util::HexToColor(0x219254FF));
    EXPECT_EQ(grass.Vector("_DetailTiling").x, 30);
    // The root "rain" and "climate/rain" are different parts. On a rainy night the first stays
    // hidden, as "night" is shown in its stead, while the falling rain below "climate" is on.
    for (const auto& [part, isShown] : {std::pair{"day", false},
                                        {"night", true},
                                        {"rain", false},
                                        {"climate/rain", true},
                                        {"climate/snow", false}})
        EXPECT_EQ(PartOf(stage, std::string("stadium/") + part).IsActiveInScene(), isShown) << part;
    ASSERT_EQ(CastPlaneShadow::shareMaterials().size(), 3u);
    EXPECT_EQ(CastPlaneShadow::shareMaterials()[0]->values.GetColor("_ShadowColor").a, 0.375f);
    EXPECT_EQ(RendererOf(stage, "goals/goal north").materials.size(), 4u);
}

TEST(Grounds, RainIsDarkerThanTheBallsTrailAndNoGoalIsAsDarkAsTheNight) {
    GroundGame game;
    for (const char* ground : {"s3", "beach_ingame"})
        for (const int climate : {4, 6}) {   // rain by day and by night
            const Stage stage({.ground = ground, .climate = climate});
            const auto* rain = PartOf(stage, "stadium/climate/rain").Get<rt::ParticleSystem>();
            EXPECT_LT(inks::Luminance(rain->startColor), 0.25f) << ground;
            const rt::Color frame =
                RendererOf(stage, "goals/goal north").materials.front()->values.GetColor("_Color");
            // The frame's brightness counts only for climate 6. By day the first half of the
            // condition already passes.
            EXPECT_TRUE(climate == 4 || inks::Luminance(frame) > 0.3f) << ground;
        }
}

TEST(Grounds, ABallSplashesOnWetGrass) {
    const struct {
        float height;
        bool bounces;
        const char* effect;
    } cases[] = {{0.1f, true, "fx_water_small"}, {0.1f, false, "fx_water_big"}, {0.25f, true, nullptr}};
    GroundGame game;
    const Stage stage({.ground = "s3", .climate = 6});
    for (const auto& [height, bounces, effect] : cases) {
        // A new parent for each case, so that the child count tells what this one call attached.
        rt::Object& match = rt::Object::Create("match");
        Effects::Instance().TryAttachBallImpactVFX(match, {3, height, 4}, bounces);
        // At a height of 0.1 a bounce gives the small splash and a ball that does not bounce the
        // big one. At 0.25 there is none, even for a bounce.
        ASSERT_EQ(match.ChildCount(), effect ? 1 : 0);
        if (!effect) continue;
        EXPECT_TRUE(match.Child(0).Name().starts_with(effect)) << match.Child(0).Name();
        // The splash takes x and z from the ball but lies at a height of 0.01, just above the
        // grass, whatever the ball's own height.
        EXPECT_EQ(match.Child(0).Place().Position(), (rt::Vec3{3, 0.01f, 4}));
    }
}

TEST(Grounds, AGroundThatGoesTakesItsOwnLightAlongButNotThatOfTheNext) {
    GroundGame game;
    const Stage first({.ground = "s2", .climate = 2});
    rt::Object& old = PartOf(first, "stadium");

    // Nobody has chosen a light since this ground set its own, so its going must clear the status
    // along with the instance.
    old.SetActive(false);
    EXPECT_EQ(StadiumStatus::Instance(), nullptr);
    EXPECT_EQ(StadiumStatus::TargetStatus(), StadiumStatus::None);

    old.SetActive(true);
    // This choice is made while the old ground still stands. It no longer counts as that ground's
    // own light and must outlive it.
    StadiumStatus::SetTargetStatus(StadiumStatus::Night);
    old.SetActive(false);
    EXPECT_EQ(StadiumStatus::TargetStatus(), StadiumStatus::Night) << "chosen before it went";

    old.SetActive(true);
    // Both grounds are active for a moment, and the later one has become the instance. The old
    // one's going may then clear neither the instance nor the light, which the second ground set
    // to night through climate 3.
    const Stage second({.ground = "s3", .climate = 3});
    old.SetActive(false);
    EXPECT_EQ(StadiumStatus::Instance(), PartOf(second, "stadium").Get<StadiumStatus>());
    EXPECT_EQ(StadiumStatus::TargetStatus(), StadiumStatus::Night) << "shown before it went";
}

TEST(Grounds, StateGrassClimateAndColoursEachChangeThePicture) {
    const struct {
        const char* what;
        void (*change)();
        int leastPixels;   // of 57,600
    } cases[] = {
        {"night", [] { StadiumStatus::SetTargetStatus(StadiumStatus::Night); }, 40000},
        {"cloud", [] { StadiumStatus::SetTargetStatus(StadiumStatus::Cloudy); }, 15000},
        {"its own grass", [] { StadiumStatus::SetGrassIndex(0); }, 8000},
        {"checks", [] { StadiumStatus::SetGrassIndex(1); }, 8000},
        {"another tint", [] { StadiumStatus::SetGrassIndex(3); }, 20000},
        {"wet grass", [] { StadiumStatus::SetGrassIndex(4); }, 25000},
        {"snow on the grass, and beyond the table", [] { StadiumStatus::SetGrassIndex(9); }, 25000},
        {"rain", [] { ClimateController::SetClimate(ClimateController::Climate::Rain); }, 60},
        {"snow", [] { ClimateController::SetClimate(ClimateController::Climate::Snow); }, 20},
        {"walls",
         [] {
             SceneSetting::CustomStadiumColors()[0] = {0, 0, 1};
         },
         4000},
        {"stands",
         [] {
             SceneSetting::CustomStadiumColors()[1] = {0, 0, 1};
         },
         300},
        {"stairs",
         [] {
             SceneSetting::CustomStadiumColors()[2] = {0, 0, 1};
         },
         100},
        {"chairs",
         [] {
             SceneSetting::CustomStadiumColors()[3] = {0, 0, 1};
         },
         1000},
    };
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    Stage stage({});
    // A copy, since the cases write into the very list that the call returns and it has to be put
    // back after each.
    const std::vector<rt::Color> colors = SceneSetting::CustomStadiumColors();
    const auto switched = [&] {
        // Setting a status or a grass index is not enough for the picture, so every change is
        // followed by a switch. The particles are advanced by a fixed 0.3 seconds, because the
        // pictures are later compared pixel for pixel.
        StadiumStatus::Instance()->Switch();
        for (auto* particles : PartOf(stage, "stadium").AllBelow<rt::ParticleSystem>())
            particles->Simulate(0.3f);
        return *stage.Take(AtTheGoal())->Read();
    };
    const rt::Image plain = switched();
    for (const auto& [what, change, leastPixels] : cases) {
        change();
        EXPECT_GT(DifferentPixels(plain, switched()), leastPixels) << what;

        // Day, grass 2, no climate and the saved colours are the state of the plain picture. All
        // four are put back after each case, whichever was changed, so that the next starts from
        // the same ground.
        StadiumStatus::SetTargetStatus(StadiumStatus::Day);
        StadiumStatus::SetGrassIndex(2);
        ClimateController::SetClimate(ClimateController::Climate::None);
        SceneSetting::CustomStadiumColors() = colors;
        // This also proves the way back: a switch that leaves something behind, such as a tint or
        // a particle, shows here under the name of the case that caused it.
        EXPECT_EQ(DifferentPixels(plain, switched()), 0) << "after " << what;
    }
}

TEST(Grounds, HaveNoHoleFromAnySideAndStayWithinTheirDrawCalls) {
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    for (const char* ground : {"city_training", "s2", "s3", "s1_new", "beach", "beach_ingame"}) {
        Stage stage({.ground = ground});
        // Magenta stands for nothing drawn. A pixel that still has it after drawing is a hole in
        // the ground or the sky, so no ground may use exactly this colour itself.
        stage.Lens().background = {1, 0, 1};
        // Steps of 0.785 are an eighth of a turn: eight directions from 0 to 5.495, as the ninth
        // would be 6.28. With two reaches that makes 16 views of each ground.
        for (float turn = 0; turn < 6.2f; turn += 0.785f)
            for (const rt::Vec3 reach : {rt::Vec3{30, 1.5f, 20}, {84, 24, 62}}) {
                // The reach stretches the circle to an ellipse, low and near at (30, 1.5, 20),
                // then high and far at (84, 24, 62). Each view looks to the centre spot.
                const rt::Vec3 at = rt::Vec3{std::cos(turn), 1, std::sin(turn)} * reach;
                rt::Image picture(96, 96);
                stage.Take(Towards(at, {}, 70, {96, 96}))->ReadUnchanged(picture);
                int holes = 0;
                for (int pixel = 0; pixel < 96 * 96; ++pixel) {
                    const rt::Color8 ink = picture.Pixel(pixel % 96, pixel / 96);
                    holes += ink == rt::Color8(255, 0, 255) || ink.a < 255;   // a window would shine through
                }
                EXPECT_EQ(holes, 0) << ground << " from " << at.x << " " << at.y << " " << at.z;
            }
        stage.Take(AtTheGoal());
        // Counts the calls of the last picture taken, so the view at the goal has to be drawn just
        // before.
        EXPECT_LT(stage.Lens().Drawn().calls, 60) << ground << ": 25 men need the other 200";
    }
}

/// A face is seen from one side only. With all of the pitch on that side, it hides none of it from any
/// camera.
TEST(Grounds, NoStandGetsBetweenACameraAndThePitch) {
    GroundGame game;
    for (const char* ground : {"city_training", "s2", "s3", "s1_new", "beach"}) {
        const Stage stage({.ground = ground});
        for (const char* part : {"stands", "chairs", "props/hoarding"}) {
            const rt::MeshData& mesh = RendererOf(stage, part).mesh->Data();
            for (size_t i = 0; i < mesh.indexes.size(); i += 3) {
                // The order of the three corners gives the side from which the face is seen, so a
                // mesh with reversed triangles fails here.
                const rt::Vec3 a = mesh.positions[mesh.indexes[i]],
                               normal = Cross(mesh.positions[mesh.indexes[i + 1]] - a,
                                              mesh.positions[mesh.indexes[i + 2]] - a);
                // Four corners are enough: if all lie on one side of a plane, so does the flat
                // rectangle between them. Zero is allowed for a face whose plane runs through a
                // corner.
                for (const rt::Vec3 corner : {rt::Vec3{55, 0, 36}, {55, 0, -36}, {-55, 0, 36}, {-55, 0, -36}})
                    ASSERT_GE(Dot(corner - a, normal), 0)
                        << ground << " " << part << " " << a.x << " " << a.z;
            }
        }
    }
}

TEST(Grounds, TheBallBouncesOffTheBoardsThatAreSeen) {
    const struct {
        const char* what;
        football::Ball ball;
        bool bounces;
    } cases[] = {{"wide of the goal", {.position = {57, 9, 0.11f}, .velocity = {25, 0, 0}}, true},
                 {"into touch", {.position = {0, -38, 0.5f}, .velocity = {3, -15, 0}}, true},
                 {"just over them", {.position = {60, 9, 1.4f}, .velocity = {4, 0, 0}}, false}};
    GroundGame game;
    for (const char* ground : {"s2", "s3", "s1_new"}) {
        const Stage stage({.ground = ground});
        // The largest x and z of the drawn boards. They are compared with the engine's ball, so
        // mesh and engine setup cannot drift apart unnoticed.
        const rt::Vec3 boards = RendererOf(stage, "props/hoarding").mesh->Extent().most;
        EngineMessages::MatchConfig config;
        PZ::StadiumSetup::Describe(config);
        const football::Setup setup = football::ReadSetup(config);
        for (const auto& [what, ball, bounces] : cases) {
            football::State state;
            state.ball = ball;
            float beyond = -10;
            for (int frame = 0; frame < 100; ++frame) {
                football::MoveBall(state, setup);
                const football::Vec3 at = state.ball.position;
                // The furthest the ball ever got past the boards, at the end or at the side. The
                // engine's y is the ground's z, and the ball into touch flies towards negative y,
                // hence the sign.
                beyond = std::max({beyond, at.x - boards.x, -at.y - boards.z});
            }
            // A bounce must come within 0.4 of the boards without crossing them, so one that turns
            // too early fails as well. The ball over them has to get more than 1 beyond.
            EXPECT_TRUE(bounces ? beyond > -0.4f && beyond < 0 : beyond > 1)
                << ground << ", " << what << ": " << beyond;
        }
    }
}

TEST(Grounds, ABallInTheNetIsSeen) {
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    Stage stage({});
    const rt::View beside = Towards({56, 1.3f, 9}, {57, 1.3f, 0}, 40, {160, 160});
    const rt::Image hanging = *stage.Take(beside)->Read();
    // Every net among the roots is simulated with the same ball, so it does not matter which of
    // them the camera faces.
    for (rt::Object* root : stage.Ground().Roots())
        if (auto* net = root->Get<GoalNet>()) net->Simulate({0, 1.25f, 3.2f}, {}, 0.2f, true, true);
    // More than 300 of the view's 25,600 pixels have to change.
    EXPECT_GT(DifferentPixels(hanging, *stage.Take(beside)->Read()), 300);
}
