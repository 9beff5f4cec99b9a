/*
 * Places the hero for a shot and plays his kicks. The entity itself stands where the ball asks for
 * it, while the figure created on it carries the animator and may slide within it. ResetToReady
 * sets up both for the next shot; CrossFade later moves only the figure, and the next
 * PlayAnimation brings it back to the middle.
 */
#include "game/trainmode/TrainModePlayer.h"

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/portrait/MenuFigure.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Format.h"
#include "runtime/motion/Animator.h"
#include "runtime/tween/Tween.h"

namespace TrainMode {

namespace {

// ClipOf uses the value of an AnimationId as the index here, so the order must match the enum:
// Stand is 1 and gives "stand". The same names find the clip files.
constexpr const char* animations[] = {"shoot",
                                      "stand",
                                      "shoot_light",
                                      "shoot_45",
                                      "shoot_90",
                                      "shoot_freekick_arc",
                                      "shoot_freekick_strong",
                                      "shoot_quick"};

// In his own axes, as the clips have them: he looks along -z.
constexpr rt::Vec3 ballAhead{-0.14f, 0, -1.98f};
constexpr rt::Vec3 runUp{0, 0, -2};
constexpr float approach = -70;   // degrees; he comes from the left and leaves the view of the ball free

const char* ClipOf(TrainModePlayer::AnimationId id) {
    return animations[static_cast<int>(id)];
}

}   // namespace

// The cast is unchecked: it relies on Created having registered an object of this class as the
// Player.
TrainModePlayer* TrainModePlayer::GetShooter() {
    return static_cast<TrainModePlayer*>(EntityManager::Instance().GetEnity(EntityType::Player));
}

// The clips are in place before he is registered, so whoever finds him through GetShooter can play
// them.
void TrainModePlayer::Created() {
    figure = MenuFigure::Create(Owner());
    HeroAvatarConfig::ApplyToHero(*figure, true, -1, -1, true, false);
    rt::Animator& animator = *figure->Get<rt::Animator>();
    animator.firesEvents = false;
    for (const char* name : animations)
        animator.states.push_back({name, Common::ResourcesManager::Instance().Load<rt::Clip>(
                                             rt::Format("Assets/GameData/TrainMode/Kicks/{0}.clip", name))});
    EntityManager::Instance().Register(EntityType::Player, *this);
}

void TrainModePlayer::ResetToReady(rt::Vec3 ball) {
    const rt::Quat facing = rt::Quat::Euler(0, approach, 0);
    // The offset is turned with him, so the ball lies at the same spot before his feet whatever
    // the approach. Without the turn, a ball at the origin would put him at (0.14, 0, 1.98). The
    // height of the ball is ignored: he stands on the ground.
    Place().SetPositionAndRotation(rt::Vec3{ball.x, 0, ball.z} - facing * ballAhead, facing);
    PlayAnimation(AnimationId::Stand);
}

void TrainModePlayer::PlayAnimation(AnimationId animationId) {
    // A slide begun by CrossFade may still run; it has to end before the figure is set back, or it
    // would carry him off again.
    rt::Tweens::KillOf(*figure);
    figure->Place().SetLocalPosition({});
    figure->Get<rt::Animator>()->Play(ClipOf(animationId));
}

void TrainModePlayer::CrossFade(AnimationId animationId, float norTransitionDuration) {
    rt::Animator& animator = *figure->Get<rt::Animator>();
    // The blend draws his bones back to the start; the figure goes the other way.
    rt::MoveTo(*figure, runUp, animator.StateOf().length * norTransitionDuration).SetEase(rt::Ease::Linear);
    // Comes after the slide is set up, because that takes its time from the clip still playing: a
    // clip of 2 seconds and a duration of 0.25 give a slide of half a second.
    animator.CrossFade(ClipOf(animationId), norTransitionDuration);
}

float TrainModePlayer::GetAnimationTime(AnimationId animationId) const {
    return figure->Get<rt::Animator>()->ClipLength(ClipOf(animationId));
}

}   // namespace TrainMode
