#include "football/bodies/ActKinds.h"
#include "football/bodies/Acts.h"

// The last touches to a pose: hands at the ball, knees and arms above the grass.

namespace football {
namespace {

void LiftKnee(Pose& pose, const Joints& joints, Bone thigh) {
    constexpr float Lowest = 0.06f;
    const Vec3 hip = joints.at[thigh], knee = joints.at[thigh + 1], ankle = joints.at[thigh + 2];
    if (knee.z >= Lowest) return;
    const Vec3 axis = Unit(ankle - hip), middle = hip + axis * Dot(knee - hip, axis), off = knee - middle;
    const Vec3 up = Vec3{0, 0, 1} - axis * axis.z;
    const float reach = Length(off) * Length(up);
    const float share = Smooth((reach - 0.05f) / 0.08f);   // a straight leg has no knee to lift
    if (share <= 0) return;
    // The knee swings round the line from hip to ankle, so that both stay where they are.
    const float now = std::atan2(Dot(Cross(up, off), axis), Dot(up, off)), fromBelow = Pi - std::fabs(now);
    const float most = std::acos(std::clamp((Lowest - middle.z) / reach, -1.0f, 1.0f));
    // straight down, left and right are equally near: there it stays
    const float way = ((now < 0 ? -most : most) - now) * Smooth(fromBelow / 0.5f);
    const Quat turn = Rotation(axis * (share * way));
    const Quat parent = joints.turned[Hips], foot = joints.turned[thigh + 2];
    pose.bones[thigh] = parent.Inverse() * turn * joints.turned[thigh];
    pose.bones[thigh + 2] = (turn * joints.turned[thigh + 1]).Inverse() * foot;
}

void LiftArm(Pose& pose, float height, Bone bone) {
    constexpr float Lowest = 0.05f;
    const Joints joints(pose, height);
    const Vec3 from = joints.at[bone], to = joints.at[bone + 1];
    if (to.z >= Lowest) return;
    const float length = Distance(from, to), up = std::clamp(Lowest - from.z, -length, length);
    const Vec2 flat = Unit((to - from).Flat()) * std::sqrt(length * length - up * up);
    const Quat parent = joints.turned[BoneParent[bone]];
    const Quat turn = RotationBetween(Unit(to - from), Unit(Raise(flat, up)));
    pose.bones[bone] = parent.Inverse() * turn * parent * pose.bones[bone];
}

bool Throws(const ActionProgress& act) {
    return act.action == Action::ThrowIn || act.action == Action::KeeperThrow;
}

/// How much each hand has to do with the ball now.
std::array<float, 2> HandShares(const ActionProgress& act, int frame, bool holds) {
    if (KindOf(act.action).part != Part::Hands) return {holds ? 1.0f : 0.0f, holds ? 1.0f : 0.0f};
    const float at = static_cast<float>(frame - act.contact);
    const bool throws = Throws(act);
    float share = 1;
    if (!holds && at > 0) share = 1 - Smooth(at / (throws ? 8 : 16));
    if (!holds && at <= 0)
        share = throws ? 0 : Smooth(1 + at / static_cast<float>(std::clamp(act.contact - act.start, 6, 16)));
    if (act.inVain) share *= 0.45f;   // stretched out, not folded at the end of their way
    std::array<float, 2> shares{share, share};
    if (act.action == Action::KeeperThrow)
        shares[act.left ? 1 : 0] *= 1 - Smooth((at + 26) / 14);   // one arm throws
    return shares;
}

/// A hand that had to go through the shoulder stays in front of it.
Vec3 InFront(Vec3 hand) {
    constexpr float Nearest = 0.24f;
    const float beside = std::hypot(hand.x, hand.z);
    const float front = std::sqrt(std::max(Nearest * Nearest - beside * beside, 0.0f));
    hand.y = std::min(hand.y, 4 * std::max(beside - 0.16f, 0.0f) - front);   // further out it may be behind
    return hand;
}

}   // namespace

void KeepAboveGround(Pose& pose, float height) {
    const Joints joints(pose, height);
    for (const Bone thigh : {LeftThigh, RightThigh}) LiftKnee(pose, joints, thigh);
    for (const Bone arm : {LeftArm, LeftForearm, RightArm, RightForearm}) LiftArm(pose, height, arm);
}

Vec3 BallInHands(const Player& player, float height, int frame) {
    const Posture posture = ShownPosture(player, height, frame);
    FootTarget feet[2];
    ShownFeet(player, posture, height, frame, feet);
    const Joints joints(SolvePose(posture, player.position, Radians(player.facing), height, feet), height);
    const auto before = [&](Bone elbow) {
        const Vec3 hand = joints.at[elbow + 1];
        return hand + Unit(hand - joints.at[elbow]) * 0.12f;
    };
    const ActionProgress& act = player.body.act;
    const Vec3 left = before(LeftForearm), right = before(RightForearm);
    if (act.action != Action::KeeperThrow) return (left + right) * 0.5f;
    const float one = Smooth(static_cast<float>(frame - act.contact + 26) / 14) / 2;
    return Mix(left, right, act.left ? 0.5f - one : 0.5f + one);
}

void PlaceHands(Pose& pose, const Player& player, float height, int frame, const Vec3* held) {
    const ActionProgress& act = player.body.act;
    const std::array<float, 2> shares = HandShares(act, frame, held);
    if (shares[0] <= 0 && shares[1] <= 0) return;
    const Vec3 ball =
        held ? *held : act.ball + Raise(frame > act.contact ? player.position.Flat() - act.root : Vec2{}, 0);
    const Joints joints(pose, height);
    const Vec3 shoulders = joints.at[LeftArm] - joints.at[RightArm];
    const Vec3 back = Unit((joints.at[LeftArm] + joints.at[RightArm]) * 0.5f - ball);
    const Vec3 across =
        Unit(shoulders - back * Dot(shoulders, back));   // to his left, square to the way to the ball
    const Quat chest = joints.turned[Chest];
    for (int arm = 0; arm < 2; ++arm) {
        const Vec3 shoulder = joints.at[arm == 0 ? LeftArm : RightArm];
        Vec3 hand = ball + back * 0.12f + across * (SideOf(arm == 0) * 0.135f);
        if (!Throws(act)) hand = shoulder + chest * InFront(chest.Inverse() * (hand - shoulder));
        ReachWithArm(pose, height, arm, hand, shares[arm]);
    }
}

}   // namespace football
