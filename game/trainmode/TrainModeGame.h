#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/trainmode/PracticeBall.h"
#include "runtime/physics/Collider.h"

class GoalNet;
class SwipeStroke;
class Timer;
namespace rt {
class Camera;
struct Touch;
}   // namespace rt

namespace TrainMode {

/// Turns a swipe into a shot and moves the ball. The ball follows its model until it meets something on the
/// layer "barrier"; from then on, until the next shot, it is a body of the physics.
class TrainModeGame : public Common::Singleton<TrainModeGame> {
public:
    /// Finds the marks and the camera beside `scene`, and makes ball and nets below it.
    void Init(rt::Object& scene);
    void Start();
    /// Drops all that belonged to the scene.
    void Leave();

    /// Once a frame, whatever steps it has: a frame without any must not lose a touch.
    void GetInput();
    void DoUpdate();   // one fixed step
    /// The ball is on its spot, and a kick that was under way does not come.
    void ResetBallState();
    /// For a developer to call each frame: the key R does that.
    void TestInput();

    /// The shooter runs up, and kicks towards `target` with that bend when his foot is there.
    void FinishInput(Vec3 target, float angle);

    bool IsWaitingForSwipe() const { return _inputStep == InputStep::Waiting; }
    bool IsBallInGoal() const { return ballControlByPhysis ? ballInGoal : ball.BallIsInGoal(); }
    bool BallControlByPhysics() const { return ballControlByPhysis; }
    rt::Object& GetBallModel() const { return *ballModel; }
    const Ball& GetBall() const { return ball; }

    bool HaveShoot = false;   // since the last reset
    rt::Callbacks<> Goal;     // of a ball that the physics moves

private:
    enum class InputStep { None, Waiting, Swiping };

    void MakeBall();
    void PhysicsListener_TriggerEnter(const rt::Contact& contact);
    void HearHit(const rt::Contact& contact);
    void HandOver(bool toPhysics);
    bool CheckPhysisCollideWithNet();
    void UpdateGoalNet(bool touchesNet);
    void CancelKick();

    void ContinueSwipe(rt::Vec2 point);
    void EndSwipe(const rt::Touch& touch);
    std::optional<rt::Vec3> CheckGesture() const;   // the aim of a swipe that counts
    void ShootImpl(Vec3 target, float angle);

    Ball ball;
    rt::Ref<rt::Object> root, ballModel;
    rt::Ref<rt::Camera> trainModeCamra;   // sic
    rt::Ref<GoalNet> goalNet;
    rt::Ref<rt::Collider> ballCollider;
    bool ballControlByPhysis = false;   // sic
    bool ballInGoal = false;            // while the physics moves it
    bool isInNet = false;
    Vec3 lastPos, posBeforeStep;

    InputStep _inputStep = InputStep::None;
    std::vector<rt::Vec2> gestures;
    rt::Ref<SwipeStroke> _touchTrack;
    std::vector<std::shared_ptr<Timer>> allTimers;   // of the kick under way
};

}   // namespace TrainMode
