/*
 * Turns one finger's swipe into a kick. `GetInput` gathers the points, `EndSwipe` asks
 * `CheckGesture` for an aim and measures the bend, and `FinishInput` starts the shooter's clip
 * with a timer for the moment of the kick. `ShootImpl` then solves the shot and sets the ball
 * going. `_inputStep` guards the path: after an accepted swipe it stays at `None` until the ball
 * is reset.
 */
#include "game/trainmode/TrainModeGame.h"

#include <algorithm>
#include <array>

#include "game/foundation/Extentions.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/trainmode/ShotSolver.h"
#include "game/trainmode/TrainDummys.h"
#include "game/trainmode/TrainModePlayer.h"
#include "game/ui/Timer.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Camera.h"
#include "runtime/physics/Physics.h"

namespace TrainMode {

namespace {

using Kick = TrainModePlayer::AnimationId;

Kick KickFor(rt::Vec3 shooter, rt::Vec3 aim) {
    if (aim.z <= shooter.z) return Kick::ShootFreeKickStrong;
    const float toGoal = TrainDummys::Instance().GetDummyPos(TrainDummys::DummyType::Goal).x - shooter.x;
    // Compares the distance in x and z with half the way to the goal along x: with the goal 20 m
    // ahead, an aim up to 10 m away gets the light kick.
    if (Length(Common::Extentions::ToXZVector(aim - shooter)) <= toGoal / 2) return Kick::ShootLight;
    return rt::Random::Shared().Float(0, 1) > 0.5f ? Kick::Shoot : Kick::ShootQuick;
}

/// The share of its clip at which the foot meets the ball.
float kickNorTime(Kick kick) {
    return kick == Kick::Shoot || kick == Kick::ShootQuick ? 0.4f : 0.5f;
}

}   // namespace

void TrainModeGame::GetInput() {
    using Phase = rt::Touch::Phase;
    const auto touches = rt::Input::Playing();
    // With no touch or several, the swipe is left as it stands; the next touch that begins alone
    // clears its points.
    if (touches.size() != 1) return;
    const rt::Touch touch = touches[0];
    if (touch.phase == Phase::Began && _inputStep != InputStep::None) {
        gestures.clear();
        // A touch that begins on the interface never becomes a swipe, even if it slides off it
        // later.
        _inputStep = touch.isOverUi ? InputStep::Waiting : InputStep::Swiping;
        _touchTrack->Owner().SetActive(false);
    }
    if (_inputStep != InputStep::Swiping) return;
    if (touch.phase == Phase::Moved) ContinueSwipe(touch.position);
    if (touch.phase == Phase::Ended || touch.phase == Phase::Cancelled) EndSwipe(touch);
}

void TrainModeGame::TestInput() {
    if (rt::Input::WentDown(rt::Key::R)) ResetBallState();
}

void TrainModeGame::ContinueSwipe(rt::Vec2 point) {
    if (!gestures.empty() && gestures.back() == point) return;
    gestures.push_back(point);
    if (gestures.size() == 3) Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_Hint);
    _touchTrack->Owner().SetActive(true);
    _touchTrack->SetPoints(gestures, trainModeCamra->Seen(), true);
}

void TrainModeGame::EndSwipe(const rt::Touch& touch) {
    _inputStep = InputStep::Waiting;
    _touchTrack->Owner().SetActive(false);
    gestures.push_back(touch.position);
    // A cancelled touch gives no aim. The step is already back at `Waiting`, so he can swipe again
    // at once.
    const auto aim = touch.phase == rt::Touch::Phase::Ended ? CheckGesture() : std::nullopt;
    if (!aim) return;
    bool isChip = false;
    const float arc = PZ::BallDestInput::GetArcNormalizedAngle(gestures, false, isChip);
    rt::Log::Info("arc: {0}", arc);
    Vec3 target = Common::Extentions::ToEngineVector(*aim);
    // Lifts a low aim to just above the ball: with the ball at 0.11 m, a target at 0.05 m becomes
    // 0.21 m.
    if (target.z < ball.GetPosition().z) target.z = ball.GetPosition().z + 0.1f;
    // Scales the arc to the bend that `GetShot` expects: an arc of 1 gives about 0.389, one of 0.5
    // about 0.194.
    FinishInput(target, arc * 70 / 180);
}

std::optional<rt::Vec3> TrainModeGame::CheckGesture() const {
    // Four points are needed, counting the one where the finger lifts, so a tap does not shoot.
    if (gestures.size() <= 3) return std::nullopt;
    std::array<rt::RayHit, 10> buffer;
    const auto hits = std::span(buffer).first(
        static_cast<size_t>(rt::Physics::RayCast(trainModeCamra->PixelRay(gestures.back()), 400, buffer)));
    if (hits.empty()) {
        rt::Log::Info("Invalid des point");
        return std::nullopt;
    }
    // Puts the hit with the smallest x first, the one least far along the pitch; that one is the
    // aim.
    std::ranges::sort(hits, {}, [](const rt::RayHit& hit) { return hit.point.x; });
    std::string names;
    for (const rt::RayHit& hit : hits) names += hit.Target().Name();
    rt::Log::Info("lide hit obj:{0}", names);   // sic
    // The aim must lie at least 1 m beyond the shooter in x: from x = 30, a hit at 30.8 drops the
    // swipe, even if others lie farther on.
    if (hits[0].point.x < TrainModePlayer::GetShooter()->Place().Position().x + 1) return std::nullopt;
    return hits[0].point;
}

void TrainModeGame::FinishInput(Vec3 target, float angle) {
    _inputStep = InputStep::None;
    TrainModePlayer& shooter = *TrainModePlayer::GetShooter();
    const Kick kick = KickFor(shooter.Place().Position(), Common::Extentions::ToSceneVector(target));
    const float seconds = shooter.GetAnimationTime(kick);
    shooter.PlayAnimation(kick);
    allTimers.push_back(
        Timer::Register(seconds, {&shooter, [&shooter] { shooter.CrossFade(Kick::Stand, 0.1f); }}));
    // The ball leaves in the middle of the clip: a `Shoot` of 1.5 s kicks after 0.6 s. Both timers
    // are kept in `allTimers` so that a reset can stop a kick that has not come yet.
    allTimers.push_back(
        Timer::Register(seconds * kickNorTime(kick), {&shooter, [=, this] { ShootImpl(target, angle); }}));
}

void TrainModeGame::ShootImpl(Vec3 target, float angle) {
    // The ball's place is read now, at the moment of the kick. The solver leaves the ball already
    // kicked with its last correction, so no further touch follows.
    AlterBallTouch(ball, true, target, GetShot(target, ball.GetPosition(), angle));
    SoundEffect::Instance().Play(SoundID::sfx_shoot);
    // Lets the level controller begin to judge the round.
    HaveShoot = true;
}

}   // namespace TrainMode
