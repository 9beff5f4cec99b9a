#pragma once

#include "football/bodies/Motions.h"
#include "football/world/State.h"

/// What the files about actions share: how each action is done, and who plans what. See `Acts.h`.
namespace football {

constexpr float Gravity = 9.81f;
constexpr float FootToBall = 0.15f;   // from the line ankle - toe tip to the ball's centre
constexpr float SkullToBall = 0.20f;
constexpr float RunUpSpeed = 3.8f;   // m/s that set the rhythm of a run-up from its first step
constexpr float LyingHips = 0.17f;   // height of the hips of a man who lies on his side
constexpr float LyingTilt = 1.37f;   // of the trunk then: he lies on his shoulder, not through it

enum class Part : uint8_t { None, Foot, Head, Hands };

/// How an action is done. Frames count from the contact.
struct Kind {
    const char* clip = nullptr;
    const char* rise = nullptr;   // how he gets up afterwards
    Part part = Part::None;
    int steers = 0;                // so long before the contact the root goes to the right place
    float ahead = 0, beside = 0;   // ball from the root at the contact, in m; beside towards the acting foot
    bool falls = false;   // he is not on his feet from the first frame of the clip until he has risen
    float room = 0.35f;   // m from his root to his elbow
};

Kind KindOf(Action action);
const Clip* ClipOf(const ActionProgress& act);

/// 1 for left, the side on which x grows in his own axes.
constexpr float SideOf(bool left) {
    return left ? 1.0f : -1.0f;
}

// ---- plans, made as an action begins or while he runs up (`ActPlans.cpp`)

/// Strides a second that bring the kicking foot to the ball in `seconds`.
float KickingRhythm(const Stride& stride, float speed, bool left, float seconds);

/// Strides a second that have one foot or the other on the ground in `seconds`, so that he can jump off it.
float TakeOffRhythm(const Stride& stride, float speed, float seconds);

/// True for the left foot.
bool ChooseFoot(const Player& player, Vec3 ball, float seconds);

/// Where he stands best to play the ball to the aim. He need not run all the way round it: from up to 70
/// degrees beside that place the leg still comes at it well.
Vec2 MeetingPlace(const ActionProgress& act, Vec2 expected);

/// He jumps for a ball that he does not reach, and is highest when he meets it.
void PlanHeader(Player& player, float height);
void PlanCatch(ActionProgress& act, float height);
void PlanLeap(ActionProgress& act);

/// From standing: the foot that kicks, by the side he comes from; and the one that takes the first step.
bool ChooseRunUpFoot(const Player& player, const ActionProgress& act);
int FirstFootOfRunUp(const ActionProgress& act);

/// Where he looks as he plays the ball.
Vec2 FacingAtContact(const ActionProgress& act);

/// Hips of a diving keeper: a push, free flight past the ball, a slide.
void PlanDive(ActionProgress& act, const Player& player, float height, const BallRules& rules);

/// The skull's middle in the pose of the contact, relative to the root; and where it should be.
Vec3 SkullAtContact(const Player& player, float height, float facing);
Vec3 SkullPlace(const ActionProgress& act);

// ---- postures (`ActPosture.cpp`)

/// Without what is left of the motion before.
Posture ActPosture(const Player& player, float height, int frame);

}   // namespace football
