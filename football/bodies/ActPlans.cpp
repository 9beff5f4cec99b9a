#include "football/bodies/ActKinds.h"
#include "football/bodies/Acts.h"

namespace football {
namespace {

/// Phase of the left foot at which the kicking foot is half-way through the air.
float KickingPhase(bool left, float speed) {
    const float middle = (1 + GroundShare(speed)) / 2;
    return left ? middle : middle - 0.5f;
}

/// The rhythm that brings a foot to the ball in time, and how much it bends the natural one.
struct Rhythm {
    float rate = 0;   // strides a second
    float bend = 0;
};

Rhythm RhythmFor(const Stride& stride, float speed, bool left, float seconds) {
    const float natural = StrideRate(speed), phase = std::max(stride.phase, 0.0f);
    float way = KickingPhase(left, speed) - phase;
    way -= std::floor(way);
    const float expected = natural * seconds;
    way += std::max(0.0f, std::round(expected - way));
    const float rate = std::clamp(way / std::max(seconds, 0.03f), 0.55f * natural, 2.1f * natural);
    return {rate, std::fabs(std::log(std::max(way, 0.01f) / std::max(expected, 0.01f)))};
}

/// For a ball above his hands or his head he jumps, and is highest when he meets it. Whoever is late for that
/// jumps at once and meets it on his way up.
void PlanJump(ActionProgress& act) {
    constexpr float Hardest = 4;   // m/s off the ground
    const int best = static_cast<int>(std::sqrt(2 * act.jump / Gravity) / FrameTime);
    const int flight = std::clamp(act.contact - act.start, 1, std::max(best, 1));
    const float up = static_cast<float>(flight) * FrameTime, slower = Gravity / 2 * up;
    act.jump = std::min(act.jump, (Hardest - slower) * up);
    act.climbs = act.jump / up - slower;
    const float down = (act.climbs + std::sqrt(act.climbs * act.climbs + 2 * Gravity * act.jump)) / Gravity;
    act.leaves = act.contact - flight;
    act.landing = act.contact + static_cast<int>(down / FrameTime);
}

/// Share of his speed that a diving man may keep without sliding into a post.
float RoomToPost(const BallRules& rules, Vec3 hips, Vec2 speed, float falls) {
    constexpr float HeadAhead = 0.95f, Sliding = 9;
    if (rules.goalLine - std::fabs(hips.x) > 2.5f || std::fabs(hips.y) > rules.goalHalfWidth) return 1;
    const float outwards = hips.y * speed.y >= 0 ? std::fabs(speed.y) : 0;
    const float way = outwards * (falls + Length(speed) / (2 * Sliding));
    const float room = rules.goalHalfWidth - HeadAhead - std::fabs(hips.y);
    return way > 0.01f ? std::clamp(room / way, 0.1f, 1.0f) : 1;
}

}   // namespace

float KickingRhythm(const Stride& stride, float speed, bool left, float seconds) {
    return RhythmFor(stride, speed, left, seconds).rate;
}

float TakeOffRhythm(const Stride& stride, float speed, float seconds) {
    const float natural = StrideRate(speed), expected = natural * seconds;
    const float lands =
        0.3f * GroundShare(speed) - stride.phase;   // the left foot; half a stride on the right one
    const float way = lands + std::round(2 * (expected - lands)) / 2;
    return std::clamp(way / seconds, 0.55f * natural, 2.1f * natural);
}

/// The one that needs less bending; at rest the one nearer to the ball.
bool ChooseFoot(const Player& player, Vec3 ball, float seconds) {
    const Vec2 left = LeftOf(FacingDirection(player.facing));
    const float beside = Dot((ball - player.position).Flat(), left);
    const float speed = Length(player.velocity.Flat());
    if (speed < 0.5f) return beside > 0.05f;
    const Stride& stride = player.body.stride;
    const float nearer = std::clamp(beside, -0.3f, 0.3f);
    return RhythmFor(stride, speed, true, seconds).bend - nearer <
           RhythmFor(stride, speed, false, seconds).bend;
}

Vec2 MeetingPlace(const ActionProgress& act, Vec2 expected) {
    const Kind kind = KindOf(act.action);
    const Vec2 best = act.aim * -kind.ahead - LeftOf(FacingAtContact(act)) * (SideOf(act.left) * kind.beside);
    const Vec2 off = expected - act.ball.Flat();
    const float turn = AngleOf(Cross(best, off), Dot(best, off));
    const float distance = std::clamp(Length(off), Length(best), Length(best) + 0.12f);
    return act.ball.Flat() + Turn(Unit(best), std::clamp(turn, -1.2f, 1.2f)) * distance;
}

Vec3 SkullAtContact(const Player& player, float height, float facing) {
    const ActionProgress& act = player.body.act;
    const FootTarget feet[2] = {{{0.1f, 0, 0.09f}}, {{-0.1f, 0, 0.09f}}};
    const Posture posture = ActPosture(player, height, act.contact);
    return Joints(SolvePose(posture, {}, Radians(facing), height, feet), height).Skull();
}

/// Where the middle of the skull meets the ball: between the ways it comes and goes, a little below.
Vec3 SkullPlace(const ActionProgress& act) {
    return act.ball - Unit(Raise(act.aim, 0.35f) - act.incoming) * SkullToBall;
}

void PlanHeader(Player& player, float height) {
    ActionProgress& act = player.body.act;
    const Vec3 skull = SkullAtContact(player, height, FacingAngle(act.aim)), place = SkullPlace(act);
    act.jump = std::clamp(place.z - skull.z, -0.35f, 0.75f);
    act.meet = (place - skull).Flat();
    if (act.action != Action::Header || act.jump < 0.02f) return;
    PlanJump(act);
}

void PlanCatch(ActionProgress& act, float height) {
    const float reach = 1.88f * height / RestHeight;
    if (act.ball.z <= reach) return;
    act.jump = std::min(act.ball.z - reach, 0.7f);
    PlanJump(act);
}

void PlanLeap(ActionProgress& act) {
    act.jump = 0.38f;
    PlanJump(act);
}

bool ChooseRunUpFoot(const Player& player, const ActionProgress& act) {
    return Cross(act.aim, (player.position - act.ball).Flat()) < 0;
}

int FirstFootOfRunUp(const ActionProgress& act) {
    const float seconds = (act.contact - act.start) * FrameTime;
    const int steps = static_cast<int>(std::lround(2 * seconds * StrideRate(RunUpSpeed)));
    return act.left == (steps % 2 == 0) ? 0 : 1;   // the last step is the other foot's
}

Vec2 FacingAtContact(const ActionProgress& act) {
    return act.action == Action::BicycleKick ? -act.aim : act.aim;
}

void PlanDive(ActionProgress& act, const Player& player, float height, const BallRules& rules) {
    const float scale = height / RestHeight;
    const Vec3 hips = player.position + Vec3{0, 0, HipHeight * scale};
    const Vec3 way = act.ball - hips;
    const float reach = std::clamp(0.95f * Length(way), 0.4f, 1.10f * scale);
    Vec3 axis = Unit(way);
    const Vec3 there = act.ball - axis * reach;
    const float seconds = std::max(1, act.contact - act.start) * FrameTime;
    const float push = std::min(0.18f, 0.6f * seconds), flight = seconds - push;
    act.meet = there.Flat();
    act.pushTime = push;
    act.from = hips;
    const Vec2 speed = (there - hips).Flat() / (seconds - push / 2);
    const float up =
        (std::max(there.z, LyingHips) - hips.z + Gravity / 2 * flight * flight) / (seconds - push / 2);
    act.push = Raise(Limit(speed, 9), std::clamp(up, -2.5f, 5.0f));
    act.tilt = std::min(std::atan2(Length(axis.Flat()), std::max(axis.z, -0.2f)), LyingTilt);
    // he comes down when his hips are at lying height
    const float top = hips.z + act.push.z * push / 2;
    const float fall =
        (act.push.z + std::sqrt(std::max(0.0f, act.push.z * act.push.z + 2 * Gravity * (top - LyingHips)))) /
        Gravity;
    act.landing = act.start + std::max(act.contact - act.start, static_cast<int>((push + fall) / FrameTime));
    act.slows =
        RoomToPost(rules, there, act.push.Flat(), static_cast<float>(act.landing - act.contact) * FrameTime);
}

}   // namespace football
