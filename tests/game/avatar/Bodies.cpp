/*
 * Two checks on the modelled bodies. The first merges the enabled meshes of a detail level and
 * measures the result: triangles, symmetry, height, normals and skin weights. The second plays a
 * real match for 40 steps, writes a frame, poses men from its raw floats and compares their bones
 * with joints computed straight from the same match. As both sides read match.Now(), the match
 * must not step between the writing and the comparison.
 */
#include "football/Match.h"
#include "football/link/Frame.h"
#include "football/link/Samples.h"
#include "football/world/World.h"
#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/protocol/frame_generated.h"
#include "tests/game/avatar/DressingRoom.h"

using Bodies = DressingRoom;

// The budgets do not follow the numbers in the names: lod3 is the finest with 6500 triangles, then
// lod0, lod1 and lod2 with 450.
TEST_F(Bodies, AreClosedFormsWithinTheirBudget) {
    const rt::Object& man = NewMan();
    for (const auto& [level, mostTriangles] :
         {std::pair{"lod3", 6500u}, {"lod0", 2800u}, {"lod1", 800u}, {"lod2", 450u}}) {
        SCOPED_TRACE(level);
        rt::MeshData body;
        for (const rt::MeshRenderer* part : man.Find(level)->AllBelow<rt::MeshRenderer>(true))
            if (part->IsEnabled()) body.Append(part->mesh->Data(), {});
        EXPECT_LT(body.indexes.size() / 3, mostTriangles);
        rt::Bounds bounds;
        double sidesDiffer = 0;   // what the left has, the right has too
        for (size_t i = 0; i < body.positions.size(); ++i) {
            bounds.Add(body.positions[i]);
            sidesDiffer += body.positions[i].x;
            ASSERT_NEAR(rt::Length(body.normals[i]), 1, 0.01f);
            // The two weights are parts of 255, so a sum of 254 would already leave a vertex short
            // of its bones.
            ASSERT_EQ(body.bones[i].weights[0] + body.bones[i].weights[1], 255);
            ASSERT_TRUE((rt::Rect{0, 0, 1, 1}.Contains(body.uv[i])));
        }
        EXPECT_NEAR(bounds.most.y, 1.77f, 0.03f);
        EXPECT_NEAR(bounds.least.y, 0, 0.01f);
        // The mean of x, not the sum, so the limit does not depend on how many vertices a level
        // has.
        EXPECT_NEAR(sidesDiffer / static_cast<double>(body.positions.size()), 0, 0.002);
        size_t inwards = 0;   // only a few, where one part of the shirt lies inside another
        for (size_t i = 0; i < body.indexes.size(); i += 3) {
            const auto at = [&](size_t corner) { return body.positions[body.indexes[i + corner]]; };
            // The cross product points out of the face by its winding and is compared with the
            // normal of the first corner. Its length is twice the area, so -1e-5 also lets slivers
            // pass. Fewer than one triangle in twenty may fail.
            inwards += Dot(Cross(at(1) - at(0), at(2) - at(0)), body.normals[body.indexes[i]]) < -1e-5f;
        }
        EXPECT_LT(inwards, body.indexes.size() / 3 / 20);
    }
}

TEST_F(Bodies, BonesStandWhereTheMatchEnginePutThemAndMarksUnderTheFeet) {
    using namespace Common;
    football::Match match;
    football::FrameWriter writer;
    match.Start(football::MakeSample(football::Samples()[0], 3));
    writer.Begin(match.Now(), match.Settings());
    for (int frame = 0; frame < 40; ++frame) match.Step();
    const auto& frame = *flatbuffers::GetRoot<EngineMessages::FrameDetail>(
        writer.Write(match.Now(), match.Settings()).data());

    // Positions lie three floats to a player and rotations four to a bone, all bones of one player
    // together. Player 5 has his position at float 15, and his bone 2 has its turn at (5 *
    // BoneCount + 2) * 4.
    for (const uint32_t player : {5, 14}) {
        auto& man = *NewMan().Get<PlayerBoneHolder>();
        const float* place = frame.PlayerPos()->data() + player * 3;
        man.ApplyPositionOffset({}, Extentions::ToSceneVector({place[0], place[1], place[2]}), 1.5f);
        for (int bone = 0; bone < PlayerBoneHolder::BoneCount; ++bone) {
            const float* turn =
                frame.PlayerRotation()->data() + (player * PlayerBoneHolder::BoneCount + bone) * 4;
            man.ApplyRotationOffset(static_cast<BoneName>(bone),
                                    Extentions::ToSceneQuaternion({turn[0], turn[1], turn[2], turn[3]}));
        }
        const football::Joints joints(PosePlayer(match.Now(), match.Settings(), static_cast<int>(player)),
                                      1.8f);
        const auto joint = [&](BoneName bone) {
            return Extentions::ToSceneVector(joints.at[static_cast<int>(bone)]);
        };
        // Slot 0 is not compared; the others must agree within 0.002.
        for (int slot = 1; slot < PlayerBoneHolder::BoneCount; ++slot) {
            const auto bone = static_cast<BoneName>(slot);
            EXPECT_LT(rt::Length(man.Bone(bone).Place().Position() - joint(bone)), 0.002f) << slot;
        }

        man.heroMark = rt::Object::Create("mark", man.Owner());
        // The mark is moved in a step of the game, so without this one it would still stand where
        // it was created.
        game.Step();
        const rt::Vec3 feet = (joint(BoneName::left_ankle) + joint(BoneName::right_ankle)) / 2;
        EXPECT_LT(rt::Length(man.heroMark->Place().Position() - rt::Vec3{feet.x, 0.01f, feet.z}), 0.002f);
    }
}
