/*
 * Runs the practice's ball from its spot to the end of a shot. `Init` binds the scene, `Start`
 * builds net and ball, and each `DoUpdate` then moves the ball by its own model or, after a
 * contact with the barrier layer, follows the physics body. The contact callbacks make that switch
 * through `HandOver`, and `ResetBallState` turns it back. Both ways share `lastPos`, the net
 * simulation and the question whether the ball is in the goal.
 */
#include "game/trainmode/TrainModeGame.h"

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/effects/Ball.h"
#include "game/match/input/marks/SwipeStroke.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/trainmode/PhysicsEventListener.h"
#include "game/trainmode/TrainDummys.h"
#include "game/trainmode/TrainModePlayer.h"
#include "game/ui/Timer.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Template.h"

namespace TrainMode {

using Common::Extentions::ToEngineVector;
using Common::Extentions::ToSceneVector;
using Mark = TrainDummys::DummyType;

void TrainModeGame::Init(rt::Object& scene) {
    root = scene;
    TrainDummys::Instance().initByRootTransform(*scene.Find("Dummys"));
    TrainDummys::Instance().ClearCache();
}

// Needs `Init` first, for the root and the marks. The reset comes after the touch track is found
// and the ball is made, because it uses both.
void TrainModeGame::Start() {
    trainModeCamra = root->Find("TrainModeCamera")->Get<rt::Camera>();
    _touchTrack = root->Find("TouchTrack")->Get<SwipeStroke>();
    const auto net = Common::ResourcesManager::Instance().LoadPrefab(GoalNet::TemplatePath);
    goalNet = net->Copy(TrainDummys::Instance().GetDummyTransform(Mark::GoalNet1)).Get<GoalNet>();
    MakeBall();
    ResetBallState();
    SoundEffect::Instance().StopBgMusic();
    SoundEffect::Instance().Play(SoundID::Play_01_crowd, {.loop = true});
}

void TrainModeGame::MakeBall() {
    ballModel = HeroAvatarConfig::GetCompetitionBall()->Copy(*root);
    ballModel->SetName("ball");
    ballModel->SetLayer(Common::Layers::Number(Common::Layers::Ball));
    if (auto* look = ballModel->Get<::Ball>()) {
        look->Init();
        look->EnableTrail(true, false);
    }
    ballModel->Get<rt::RigidBody>()->drag = 0.6f;   // the share that a rate of 0.9 takes in a second
    auto& sphere = *ballModel->Get<rt::SphereCollider>();
    sphere.radius = 0.1f;
    ballCollider = sphere;
    auto& contacts = ballModel->Add<PhysicsEventListener>();
    // While the model moves the ball, its collider is a trigger and hits arrive as trigger events;
    // once the physics has it, they can arrive as collisions. The sound listens to both, the
    // hand-over to triggers alone.
    contacts.TriggerEnterEvent.Add(this, &TrainModeGame::HearHit);
    contacts.CollisionEnterEvent.Add(this, &TrainModeGame::HearHit);
    contacts.TriggerEnterEvent.Add(this, &TrainModeGame::PhysicsListener_TriggerEnter);
}

// With the step at `None`, `GetInput` starts no swipe until the next reset.
void TrainModeGame::Leave() {
    CancelKick();
    _inputStep = InputStep::None;
}

void TrainModeGame::CancelKick() {
    // The list is emptied before the loop, so `allTimers` holds nothing of the old kick while its
    // timers are cancelled.
    for (const auto& timer : std::exchange(allTimers, {})) timer->Cancel();
}

void TrainModeGame::ResetBallState() {
    CancelKick();
    const rt::Vec3 spot = TrainDummys::Instance().GetDummyPos(Mark::Ball1);
    ball.SetPosition(ToEngineVector(spot));
    // A kick without speed or spin, at bias 1, clears the old spin and foresees the ball at rest
    // on its new spot. It must come before `HandOver`, which copies the ball's momentum to the
    // body.
    ball.Touch({}, 0, 0, 0, 1);
    lastPos = posBeforeStep = ball.GetPosition();
    ballModel->Place().SetPosition(spot);
    if (auto* look = ballModel->Get<::Ball>()) look->ClearTrail();
    HandOver(false);
    TrainModePlayer::GetShooter()->ResetToReady(spot);
    ballInGoal = HaveShoot = false;
    _inputStep = InputStep::Waiting;
    _touchTrack->Owner().SetActive(false);
}

void TrainModeGame::DoUpdate() {
    constexpr float wholeGoal = 39, nearer = 31;   // degrees; beside the screen there is room for the goal
    trainModeCamra->fieldOfView = rt::Screen::Current().Beside() > 0 ? nearer : wholeGoal;
    // Keeps the place the ball had before this step, for a contact that is reported after the
    // move.
    posBeforeStep = lastPos;
    if (ballControlByPhysis) {
        // Tests the whole way since the last step, so a fast ball cannot skip the goal line
        // between two steps. The flag stays set until the reset, which keeps `Goal` from being
        // raised twice for one shot.
        if (!ballInGoal && Ball::CheckForGoal(lastPos, ToEngineVector(ballModel->Place().Position()))) {
            ballInGoal = true;
            Goal.RaiseGuarded();
        }
        UpdateGoalNet(CheckPhysisCollideWithNet());
    } else {
        // Goes on by 10 ms whatever the clock says, so the ball keeps true time when a fixed step
        // lasts 10 ms.
        ball.Process();
        if (ball.GetSpatialInfo().woodwork) SoundEffect::Instance().Play(SoundID::sfx_hit_goalpost);
        ballModel->Place().SetPositionAndRotation(ToSceneVector(ball.GetPosition()),
                                                  Common::Extentions::ToSceneQuaternion(ball.GetRotation()));
        UpdateGoalNet(ball.BallTouchNet());
    }
    // Read from the model, which both branches leave at the ball's present place.
    lastPos = ToEngineVector(ballModel->Place().Position());
}

void TrainModeGame::UpdateGoalNet(bool touchesNet) {
    // Sounds on the step where contact begins, not for as long as the ball lies in the net.
    if (touchesNet && !isInNet) SoundEffect::Instance().Play(SoundID::sfx_net);
    isInNet = touchesNet;
    goalNet->Simulate(goalNet->Place().InverseTransformPoint(ballModel->Place().Position()), {}, 0.2f,
                      touchesNet, IsBallInGoal());
}

bool TrainModeGame::CheckPhysisCollideWithNet() {
    rt::RigidBody& body = *ballModel->Get<rt::RigidBody>();
    Vec3 velocity = ToEngineVector(body.Velocity());
    // The share is taken anew in every step with contact: leaving the push aside, 10 m/s becomes
    // 9.6, then about 9.2.
    if (!Ball::PushByNet(ToEngineVector(ballModel->Place().Position()), velocity, ballInGoal, 0.96f))
        return false;
    body.SetVelocity(ToSceneVector(velocity));
    return true;
}

void TrainModeGame::HearHit(const rt::Contact& contact) {
    constexpr float softest = 2;   // m/s
    // The speed comes from whichever side moves the ball at the moment.
    const float speed = ballControlByPhysis ? Length(ballModel->Get<rt::RigidBody>()->Velocity())
                                            : Length(ball.GetSpatialInfo().momentum);
    if (speed > softest && contact.other->Owner().Layer() == Common::Layers::Number(Common::Layers::Barrier))
        SoundEffect::Instance().Play(SoundID::sfx_block_ball, {.apart = 0.1f});
}

void TrainModeGame::PhysicsListener_TriggerEnter(const rt::Contact& contact) {
    if (ballControlByPhysis ||
        contact.other->Owner().Layer() != Common::Layers::Number(Common::Layers::Barrier))
        return;
    // A ball already in the net stays with the model, which brakes it there itself.
    if (ball.BallTouchNet()) return rt::Log::Info("drive by logic for net simulation");
    // It may be a third of a metre inside already, and would be pushed out on any side.
    lastPos = posBeforeStep;
    ballModel->Place().SetPosition(ToSceneVector(lastPos));
    // From here on `IsBallInGoal` reads this flag, so a goal made under the model has to be
    // carried over. It also stops `DoUpdate` from raising `Goal` for it later.
    ballInGoal = ball.BallIsInGoal();
    HandOver(true);
    rt::Log::Info("ball collide with {0} so control by physics", contact.other->Name());
}

// Collider and body change together: a kinematic trigger under the model, a solid moving body
// under the physics. The body takes over the model's speed, but its spin starts at zero.
void TrainModeGame::HandOver(bool toPhysics) {
    ballControlByPhysis = toPhysics;
    rt::RigidBody& body = *ballModel->Get<rt::RigidBody>();
    ballCollider->isTrigger = !toPhysics;
    ballCollider->Changed();
    body.SetKinematic(!toPhysics);
    body.SetVelocity(ToSceneVector(ball.GetSpatialInfo().momentum));
    body.SetAngularVelocity({});
}

}   // namespace TrainMode
