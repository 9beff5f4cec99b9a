/*
 * Unpacks one engine frame into the picture's figures, ball and nets, converting positions and
 * rotations to scene axes on the way. Figures are filled by a running number shared by players and
 * officials, and those left over are hidden. A ball or net list that is missing or too short
 * leaves the earlier state in place.
 */
#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/protocol/frame_generated.h"
#include "game/stadium/MatchPicture.h"

using Numbers = flatbuffers::Vector<float>;

// `place` counts single numbers, not vectors; the caller makes sure that three follow from there,
// or four for a rotation.
static rt::Vec3 VectorAt(const Numbers& numbers, uint32_t place) {
    return Common::Extentions::ToSceneVector({numbers[place], numbers[place + 1], numbers[place + 2]});
}
static rt::Quat RotationAt(const Numbers& numbers, uint32_t place) {
    return Common::Extentions::ToSceneQuaternion(
        {numbers[place], numbers[place + 1], numbers[place + 2], numbers[place + 3]});
}

/// Frames come from our own engine and were checked when they arrived. A list may still be empty or short.
void MatchPicture::Show(std::span<const std::byte> bytes) {
    const auto& frame = *flatbuffers::GetRoot<EngineMessages::FrameDetail>(bytes.data());
    // Three numbers of position, then four of rotation.
    if (const Numbers* at = frame.BallPosRotation(); at && at->size() >= 7) {
        ball = VectorAt(*at, 0);
        ballRotation = RotationAt(*at, 3);
    }
    int man = 0;
    const auto showAll = [&](const Numbers* positions, const Numbers* rotations) {
        if (!positions || !rotations) return;
        constexpr uint32_t turns = BoneCount * 4;
        // Whole men present in both lists. With 66 position numbers and rotations for 20 men, the
        // smaller count of 20 wins.
        const uint32_t count = std::min(positions->size() / 3, rotations->size() / turns);
        // `man` runs on between the two calls: after 22 players the first official becomes figure
        // 22. Men beyond the available figures are dropped.
        for (uint32_t i = 0; i < count && man < men.Count(); ++i, ++man) {
            FigurePose pose{.position = VectorAt(*positions, i * 3)};
            for (uint32_t bone = 0; bone < BoneCount; ++bone)
                pose.bones[bone] = RotationAt(*rotations, i * turns + bone * 4);
            men.SetPose(man, pose);
            men.SetVisible(man, true);
        }
    };
    showAll(frame.PlayerPos(), frame.PlayerRotation());
    showAll(frame.OfficialPos(), frame.OfficialRotation());
    for (; man < men.Count(); ++man) men.SetVisible(man, false);

    const Numbers* net = frame.GoalNetVertices();
    // Two nets of 200 corners with three numbers make 1200. Any other size would break the fixed
    // thread pattern.
    if (!net || net->size() != 2 * Goals::NetCorners * 3) return;
    std::vector<rt::Vec3> corners;
    for (uint32_t i = 0; i < net->size(); i += 3) corners.push_back(VectorAt(*net, i));
    goals.SetNets(corners);
}
