#include <gtest/gtest.h>

#include "game/remoteconfig/ABTest.h"
#include "game/stadium/props/RuntimeStaticBatching.h"
#include "game/stadium/props/SimpleBounds.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/scene/Template.h"
#include "tests/game/stadium/GroundGame.h"

namespace {

/// A match of one man and the stage's camera.
class OneManMatch : public PZ::RunningMatch {
public:
    // Makes itself the current match, through which the props find camera and ball, and turns on
    // the stage's camera, as a disabled play camera hides nothing.
    explicit OneManMatch(rt::Camera& camera) : camera(camera) {
        current = this;
        camera.SetEnabled(true);
    }

    rt::Object& Root() const override { return man; }
    // Ball, nearest man and root are one object at the origin, in line with the position that
    // GetBallPos gives.
    rt::Object* GetBall() const override { return &man; }
    rt::Vec3 GetBallPos() const override { return {}; }
    Common::PlayerBoneHolder* GetPlayer(int, int) const override { return nullptr; }
    Common::PlayerBoneHolder* GetSubstitute(int) const override { return nullptr; }
    Common::PlayerBoneHolder* GetOfficial(int) const override { return nullptr; }
    Common::PlayerBoneHolder* GetPlayerById(int) const override { return nullptr; }
    PZ::PlayerInfo* GetPlayerInfoByDatabaseId(int, int) const override { return nullptr; }
    rt::Object* GetNearestPlayerToBall(int) const override { return &man; }
    PZ::PlayerInfo* LastScorePlayerInfo() const override { return nullptr; }
    PZ::PlayerInfo* LastAssistPlayerInfo() const override { return nullptr; }
    PZ::PlayerInfo* HatterPlayerInfo() const override { return nullptr; }
    void ResetPlayersRotation() override {}
    rt::Camera* PlayCamera() const override { return &camera; }
    bool IsPlayCameraFollowing() const override { return true; }
    float PlayCameraHeight() const override { return 0; }
    rt::Camera* CineCamera() const override { return nullptr; }
    bool IsHeroAiming() const override { return false; }

private:
    rt::Camera& camera;
    rt::Object& man = rt::Object::Create("man");   // on the centre spot
};

}   // namespace

TEST(Props, MakeRoomForThePlayCameraAndComeBack) {
    const struct {
        const char *ground, *prop;
        rt::Vec3 camera;
    } cases[] = {
        {"s2", "hiding/mast_1", {106.5f, 18, 79.5f}},   // far away, on the line to the ball
        {"s2", "hiding/mast_1", {62, 14, 46}},          // near, behind the camera
        {"s3", "hiding/roof_south", {-84, 12, 0}},    {"s2", "flags/flag_home_1", {25, 8, 20}},
        {"s2", "smokes/smoke_home_1", {25, 8, 20}},   {"city_training", "fence_net/wire_north", {57, 3, 0}},
    };
    GroundGame game;
    for (const auto& [ground, prop, camera] : cases) {
        Stage stage({.ground = ground});
        const OneManMatch match(stage.Lens());
        // The second round repeats the first, so a prop that made room must stay hidden while the
        // camera stays. The third moves the camera away and expects the prop back.
        for (const bool isAway : {false, false, true}) {
            stage.Look({.position = isAway ? rt::Vec3{-10, 10, 0} : camera});
            game.Step();   // a cut
            EXPECT_EQ(PartOf(stage, prop).IsActive(), isAway) << prop;
        }
    }
}

TEST(Props, ARoofThatMadeRoomIsBackInTheReplay) {
    GroundGame game;
    Stage stage({.ground = "s3"});
    const OneManMatch match(stage.Lens());
    stage.Look({.position = {-84, 12, 0}});
    game.Step();
    ASSERT_FALSE(PartOf(stage, "hiding/roof_south").IsActive());
    // Only the play camera makes a roof give way. Turning it off, without moving it, has to bring
    // the roof back in the next step.
    stage.Lens().SetEnabled(false);
    game.Step();
    EXPECT_TRUE(PartOf(stage, "hiding/roof_south").IsActive());
}

TEST(Props, AMenuThatBorrowsAGroundLeavesItAsItWas) {
    GroundGame game;
    // Set before the menu is created, so that its components find the value when they start.
    PZ::ABTest::SetRemoteValue("select_role_shadow", "1");
    const Stage stage({.ground = "city_training"});
    // The material itself is kept, not its values, so the check at the end asks for the very same
    // one and not for a copy that looks alike.
    const auto grass = RendererOf(stage, "field").materials.front();
    const auto shadows = rt::Quality::OwnShadows();

    rt::Object& menu = rt::Template::Read(R"({"name": "Menu",
        "components": [{"type": "CustomizeShadowSetting", "targetQuality": "None"},
                       {"type": "ChangeTrainingStadiumShader", "_materialWithShadow": "Assets/Models/stadium/prop.mat"}],
        "children": [{"name": "Sails", "components": [{"type": "EnableObjByStadium", "stadium": "s3"}]}]})",
                                          "menu")
                           ->Copy();
    game.Step();
    EXPECT_NE(RendererOf(stage, "field").materials.front(), grass);
    EXPECT_NE(rt::Quality::OwnShadows(), shadows);
    // The child wants the ground "s3" and the present one is "city_training", so it is switched
    // off.
    EXPECT_FALSE(menu.Child(0).IsActive());

    // No step follows, so material and shadows must be put back by the destruction itself.
    menu.DestroyNow();
    EXPECT_EQ(RendererOf(stage, "field").materials.front(), grass);
    EXPECT_EQ(rt::Quality::OwnShadows(), shadows);
}

TEST(Props, ARayMeetsBoxesNearestFirst) {
    TestGame game;
    for (const float x : {12.f, 4.f, 20.f, 28.f, -8.f, 36.f, 44.f, 52.f}) {
        auto& box = game.Add<SimpleBounds>();
        // Half a unit scaled by 2 gives a half size of 1. With its centre at x + 1 each box has
        // its near face at x, and it reaches from -0.1 to 1.9 in height, so the ray along y = 0
        // meets it. The box at -8 ends at -6, behind the ray.
        box.extents = {0.5f, 0.5f, 0.5f};
        box.Place().SetLocalPosition({x + 1, 0.9f, 0});
        box.Place().SetLocalScale({2, 2, 2});
    }
    const rt::Ray ray{{}, {1, 0, 0}};
    std::vector<SimpleRaycastHit> hits(10);
    // The boxes are added out of order, yet the hits must run from 4 to 52. The seven ahead fill
    // slots 0 to 6 and the eighth stays without bounds. The number returned is not that of the
    // filled slots.
    EXPECT_EQ(SimpleBounds::Raycast(ray, hits), 5);
    EXPECT_EQ(hits[0].point, (rt::Vec3{4, 0, 0}));
    EXPECT_EQ(hits[6].distance, 52);
    EXPECT_EQ(hits[7].bounds.Get(), nullptr);
    // With room for two hits the call reports two and has to stay within the span.
    EXPECT_EQ(SimpleBounds::Raycast(ray, std::span(hits).first(2)), 2);
}

TEST(Props, JoinedOnesLookTheSameInFewerCalls) {
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    Stage stage({.ground = "city_training"});
    const rt::Image joined = *stage.Take(AtTheGoal())->Read();
    const int calls = stage.Lens().Drawn().calls;

    rt::Object& props = PartOf(stage, "props");
    // Undoes the joining: the joined mesh goes, and the renderers it replaced are turned on again.
    // The same view must then look the same but take at least four calls more.
    props.Find("Batch")->DestroyNow();
    for (auto* renderer : props.AllBelow<rt::MeshRenderer>()) renderer->SetEnabled(true);
    EXPECT_EQ(DifferentPixels(joined, *stage.Take(AtTheGoal())->Read()), 0);
    EXPECT_GT(stage.Lens().Drawn().calls, calls + 3);

    auto& batching = *props.Get<RuntimeStaticBatching>();
    // With a material of its own the first child shares with nobody and cannot be joined. The
    // others form one group, whose root is the second child.
    props.Child(0).Get<rt::MeshRenderer>()->OwnMaterial();   // alone with it
    batching.GroupChildren();
    ASSERT_EQ(batching.staticBatchingDatas.size(), 1u);
    EXPECT_EQ(batching.staticBatchingDatas[0].staticBatchRoot.Get(), &props.Child(1));
    EXPECT_EQ(std::ssize(batching.staticBatchingDatas[0].gos), props.ChildCount() - 1);
}

TEST(Props, TheMascotsShadowDancesAndThePhotographersShareOneMesh) {
    GroundGame game;
    Stage stage({.ground = "s1_new"});
    const rt::MeshRenderer& shadow = RendererOf(stage, "mascot/shadow");
    // Only the number is kept, since the shadow's mesh changes in place as the mascot moves.
    const float top = shadow.mesh->Extent().most.y;
    stage.Wait(0.35f);
    EXPECT_GT(shadow.mesh->Extent().most.y, top + 0.1f);
    EXPECT_EQ(shadow.materials.at(0)->GetShader()->Name(), "Pz/PlaneShadow");

    // Compares the meshes themselves, not their contents: equal copies would fail.
    EXPECT_EQ(RendererOf(stage, "photographers/photographer_1").mesh,
              RendererOf(stage, "photographers/photographer_2").mesh);
    EXPECT_FALSE(PartOf(stage, "photographers/photographer_2/source").IsActive());
}
