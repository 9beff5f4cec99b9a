/*
 * Checks on hair that swings, on fine hair packed into pages, and on textures made from text. Seat
 * puts one man before a camera that is fixed to him, Run moves him frame by frame while the braids
 * are simulated, and Tip and Photo tell where the tail went and whether the mesh followed. The
 * bones come from the shared BraidManager, so only one man with a tail is kept at a time.
 */
#include "game/avatar/hair/BraidManager.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/stadium/stands/Banner.h"
#include "tests/game/avatar/DressingRoom.h"
#include "tools/look/scenes/Likeness.h"

namespace {

/// A man with fine hair, and a camera at his side.
struct Barber : DrawnDressingRoom {
    void Seat(const char* cut, rt::Object* match = nullptr) {
        // At once and not at the end of the frame, or the bones of the old man would still be
        // among those that Tip and Run read.
        if (man) man->DestroyNow();
        man = NewMan();
        man->SetParent(match);
        look.HairMeshName = cut;
        Dress(*man);
        man->Get<PlayerLODMatch>()->setCurrentLevel(3);
        // The finest hair is chosen and the controller then stopped, so that it cannot pick
        // another level by distance.
        man->Get<PlayerLODMatch>()->SetEnabled(false);
        // The camera is a child of the man: it travels with him and goes with him. What changes
        // between two photos is then his hair, not his place.
        camera = rt::Object::Create("Camera", *man).Add<rt::Camera>();
        // Grain would differ between photos and spoil their comparison.
        camera->Owner().Add<PosterCamera>().grain = 0;
        camera->Place().SetPositionAndRotation({0.8f, 1.6f, 0.1f}, rt::Quat::Euler(0, -90, 0));
        camera->target = std::make_shared<rt::RenderTarget>(96, 96);
        camera->layers = 1 << man->Layer();
    }
    rt::Image Photo() {
        camera->Render();
        return *camera->target->Read();
    }
    /// Along -z, where he looks. No tail may enter his head.
    void Run(float speed, int frames, double seconds = 1.0 / 60) {
        for (; frames > 0; --frames) {
            man->Place().Translate({0, 0, -speed * float(seconds)});
            game.Step(1, seconds);
            const rt::Vec3 head = man->Place().Position() + rt::Vec3{0, 1.67f, -0.01f};
            // Looked at in each frame, as a tail might pass through the head and be out again at
            // the end. Bones without length are left out. A failure ends only this run, not the
            // calling test.
            for (const auto& bone : BraidManager::Instance().ReadBones())
                if (bone.length > 0) {
                    ASSERT_GT(Length(bone.tailPosition - head), 0.09f);
                }
        }
    }
    // Measured from the man, so a tail that hangs still gives the same value wherever he stands.
    // There must be at least one bone.
    rt::Vec3 Tip() const {
        return BraidManager::Instance().ReadBones().back().tailPosition - man->Place().Position();
    }

    rt::Ref<rt::Object> man;
    rt::Ref<rt::Camera> camera;
};

TEST_F(Barber, ATailTrailsASprintSettlesAndStaysOutsideTheHead) {
    // The second cut runs at 20 frames a second, as long steps are where a swinging chain becomes
    // unstable.
    for (const auto& [cut, seconds] : {std::pair{"hair_horsetail", 1.0 / 60}, {"hair_braid", 1.0 / 20}}) {
        SCOPED_TRACE(cut);
        Seat(cut);
        Run(0, 120, seconds);
        const rt::Vec3 rest = Tip();
        const rt::Image standing = Photo();
        // At 60 frames a second this is half a second and 4 units towards -z, so the tail must lag
        // towards +z.
        Run(8, 30, seconds);
        EXPECT_GT(Tip().z, rest.z + 0.08f);
        EXPECT_LT(SignalToNoise(standing, Photo()), 35) << "the mesh follows its bones";
        Run(-8, 20, seconds);
        Run(0, 90, seconds);
        EXPECT_LT(Length(Tip() - rest), 0.005f);

        // A jump of 30 in a single frame must carry the tail along. Taken for speed, it would
        // fling the tail far beyond 0.06.
        man->Place().Translate({30, 0, 0});   // the next situation
        Run(0, 1, seconds);
        EXPECT_LT(Length(Tip() - rest), 0.06f);
    }
}

struct BarberByDriver : Barber, testing::WithParamInterface<int> {};

TEST_P(BarberByDriver, ATailLooksTheSameFromNarrowerMatrices) {
    gpu->abilities.drawsFloats32 = false;
    // With 16 the matrices may still be half floats; with 8 neither float format can be drawn to.
    gpu->abilities.drawsFloats16 = GetParam() == 16;
    Seat("hair_horsetail");
    const rt::Image unmoved = Photo();
    // The simulation has to run once for the matrices to be written at all, but the picture should
    // not change yet.
    Run(0, 2, 1e-4);   // too short to swing
    const auto& hair = *man->GetBelow<BraidRenderer>()->Shown();
    ASSERT_TRUE(hair.block.GetTexture("_BoneMatrixTex"));
    EXPECT_GT(SignalToNoise(unmoved, Photo()), 35);
    Run(8, 30);
    EXPECT_LT(SignalToNoise(unmoved, Photo()), 35);
}
INSTANTIATE_TEST_SUITE_P(Bits, BarberByDriver, testing::Values(16, 8));

TEST_F(Barber, ASkinnedTailAndMarkersBecomeABraidWithSixSpheresAtMost) {
    // The shipped hair is turned back into a plain skinned mesh, to see that the manager can build
    // the braid itself. Mesh, materials and bones are copied over before the old renderer goes.
    Seat("hair_horsetail");
    BraidRenderer& shipped = *man->GetBelow<BraidRenderer>();
    rt::Object& piece = shipped.Owner();
    auto& skinned = piece.Add<rt::SkinnedMeshRenderer>();
    skinned.mesh = shipped.Shown()->mesh;
    skinned.materials = shipped.Shown()->materials;
    skinned.rootBone = shipped._rootBone;
    skinned.bones = shipped._bones;
    shipped.Shown()->DestroyNow();
    shipped.DestroyNow();
    piece.SetName("hair");
    // These two bring the spheres to seven, one more than the limit.
    for (const char* name : {"BraidCollider6", "BraidCollider7"})
        rt::Object::Create(name, *man).Place().SetLocalScale({0.1f, 0.1f, 0.1f});

    BraidManager::CreateHair(*piece.Parent());
    BraidManager::GeneratePlayer(*man);
    BraidManager::InitColliders(piece, *man);
    EXPECT_FALSE(piece.Get<rt::SkinnedMeshRenderer>());
    // The complaint comes while the game steps, so it is announced before the run. The tail must
    // go on swinging in spite of it.
    game.ExpectError("count [7] exceeds MAX_COLLIDER_COUNT [6]");
    Run(0, 3);
    const rt::Vec3 rest = Tip();
    Run(8, 30);
    EXPECT_GT(Tip().z, rest.z + 0.05f);
}

TEST_F(Barber, BraidsRestWhileUnseenAndWithoutCompute) {
    Seat("hair_plaits");
    const rt::Image still = Photo();
    Run(0, 2);
    camera->SetEnabled(false);
    game.Step();
    const rt::Vec3 left = Tip();
    man->Place().Translate({0.5f, 0, 0});
    game.Step(3);
    // The unseen bones stay where they were in the world. He moved by 0.5, so measured from him
    // the tip falls back by just that much.
    EXPECT_NEAR(Tip().x, left.x - 0.5f, 1e-5f);

    gpu->abilities.runsCompute = false;
    Seat("hair_plaits");
    game.Step(3);
    EXPECT_GT(game.Log().Count("compute shader is not supported"), 0);
    // Without compute the mesh is drawn in its rest pose, so even after three steps it has to
    // match the photo taken before any.
    EXPECT_EQ(SignalToNoise(still, Photo()), 99);
}

TEST_F(Barber, FineHairLooksTheSameFromAPage) {
    Seat("hair_side");
    const rt::Image loose = Photo();
    // Kept because each case overwrites the abilities, and the next must start from what the
    // driver really has.
    const rt::GpuAbilities whole = gpu->abilities;
    struct Case {
        int copies;
        bool readsEtc2;
        const char* report;
    };
    for (const auto [copies, readsEtc2, report] :
         {Case{whole.copies, true, "2 atlas pages, 0 loose"},
          Case{whole.copies, false, "2 atlas pages, 0 loose"}, Case{0, true, "0 atlas pages, 4 loose"}}) {
        if (!whole.copies) GTEST_SKIP() << "the driver copies no textures";
        gpu->abilities.copies = copies;
        gpu->abilities.readsEtc2 = readsEtc2;
        auto& match = game.Add<PZ::MatchHair>();
        match.Open();
        match.Begin(false);
        // With the first tiles gone, the hair in the photo has to be read from a place of its own
        // in the page. He stands at 9, behind the camera, and so is not in the picture.
        rt::Object& other = NewMan();   // takes the first tiles
        other.SetParent(match.Owner());
        other.Place().SetPosition({9, 0, 0});
        look.HairMeshName = "hair_bun";
        Dress(other);
        // Seated under the match before Complete, or his hair would not be gathered into the
        // pages.
        Seat("hair_side", &match.Owner());
        match.Complete();
        EXPECT_NE(match.DescribeTextures().find(report), std::string::npos) << match.DescribeTextures();
        EXPECT_GT(SignalToNoise(loose, Photo()), 40);
    }
}

TEST_F(DrawnDressingRoom, ATextsTextureJustFitsItAndItsOutline) {
    EXPECT_EQ(RenderTextToTexture::GetTexture("")->Width(), 8);
    EXPECT_EQ(RenderTextToTexture::GetTexture("")->Height(), 8);
    const RenderTextToTexture::Parameter outlined{.EnableOutLine = true, .OutlineDistance = {5, -5}};
    const auto bare = RenderTextToTexture::GetTexture("Tarrow"),
               wide = RenderTextToTexture::GetTexture("Tarrow", &outlined);
    // The outline reaches 5 pixels out on each side, which adds 10 to both measures. The negative
    // y counts by its size.
    EXPECT_EQ(std::pair(wide->Width(), wide->Height()), std::pair(bare->Width() + 10, bare->Height() + 10));
    // Both results keep their proportions and fit into 512 by 180: the square is scaled by 0.45 to
    // the height, the wide one by 0.5 to the width.
    EXPECT_EQ(Banner::DisplaySize(400, 400), (rt::Vec2{180, 180}));
    EXPECT_EQ(Banner::DisplaySize(1024, 256), (rt::Vec2{512, 128}));
}

}   // namespace
