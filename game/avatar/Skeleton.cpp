/*
 * Holds the rest pose as a table of parent links and positions, and turns a pose whose rotations
 * are relative to the parent into places in the world. The table is walked from the root outwards,
 * so each bone builds on the finished place of its parent.
 */
#include "game/avatar/Skeleton.h"

// Rows stand in the order of `Bone`, and a parent has a lower index than its children; the single
// pass in PlaceBones depends on both.
const std::array<BoneRest, BoneCount> Skeleton = {{
    {Bone::Player, {0, 0, 0}},
    {Bone::Player, {0, 0.95f, 0}},
    {Bone::Body, {0, 1.10f, 0}},
    {Bone::Middle, {0, 1.50f, 0}},
    {Bone::Middle, {0.19f, 1.44f, 0}},
    {Bone::LeftShoulder, {0.47f, 1.44f, 0}},
    {Bone::LeftElbow, {0.73f, 1.44f, 0}},
    {Bone::Middle, {-0.19f, 1.44f, 0}},
    {Bone::RightShoulder, {-0.47f, 1.44f, 0}},
    {Bone::RightElbow, {-0.73f, 1.44f, 0}},
    {Bone::Body, {0.10f, 0.92f, 0}},
    {Bone::LeftThigh, {0.10f, 0.50f, 0}},
    {Bone::LeftKnee, {0.10f, 0.09f, 0}},
    {Bone::Body, {-0.10f, 0.92f, 0}},
    {Bone::RightThigh, {-0.10f, 0.50f, 0}},
    {Bone::RightKnee, {-0.10f, 0.09f, 0}},
}};

std::array<BonePlace, BoneCount> PlaceBones(const FigurePose& pose, float height) {
    const float scale = height / RestHeight;
    std::array<BonePlace, BoneCount> places;
    places[0] = {pose.bones[0], pose.position};
    // The body's place is given; everything else hangs from it.
    places[1] = {pose.bones[0] * pose.bones[1],
                 pose.position + rt::Vec3{0, Skeleton[1].position.y * scale, 0}};
    for (int i = 2; i < BoneCount; ++i) {
        const auto parent = static_cast<size_t>(Skeleton[i].parent);
        // At a height of 0.9 the scale is 0.5, so the left elbow lies 0.14 from its shoulder
        // instead of 0.28.
        const rt::Vec3 arm = (Skeleton[i].position - Skeleton[parent].position) * scale;
        places[i] = {places[parent].rotation * pose.bones[i],
                     places[parent].position + places[parent].rotation * arm};
    }
    return places;
}
