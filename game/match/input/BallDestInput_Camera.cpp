// How the camera frames a decision.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace PZ {

namespace {

using Common::Extentions::ToXZVector;

rt::Vec3 PlaceInFrame(const flatbuffers::Vector<float>& numbers, int index) {
    const auto first = static_cast<flatbuffers::uoffset_t>(3 * index);
    return Common::Extentions::ToSceneVector({numbers[first], numbers[first + 1], numbers[first + 2]});
}

}   // namespace

rt::Vec3 BallDestInput::CalculateCameraPoseByInput(const EngineMessages::PzInput& request,
                                                   const EngineFrame& frame, float seconds) {
    constexpr float shortestGlide = 0.35f;   // s, or it would be a jerk
    PitchcraftCamera& camera = PlayCamera();
    const int target = request.targetid(), decision = static_cast<int>(request.sequenceid());
    std::optional<rt::Vec3> receiver;
    if (frame) {
        ballPosFrame = PlaceInFrame(*frame->BallPosRotation(), 0);
        if (target >= 0 && target < frame->Playercount()->Get(0))
            receiver = PlaceInFrame(*frame->PlayerPos(), target);
    } else if (const auto* mate = _match->GetPlayerById(target)) {
        receiver = mate->Place().Position();
    }
    const rt::Vec3 ball = ballPosFrame.value_or(_match->GetBallPos());
    if (std::exchange(framedDecision, decision) == decision && !frame) return ball;

    const bool hasStartView =
        camera.LevelStartAngle >= 0 || camera.LevelStartHeight >= 0 || camera.LevelStartTan >= 0;
    camera.SetLerpSpeed(PitchcraftCamera::FastLerpSpeed);
    camera.PlaneOffsetLerpSpeed = PitchcraftCamera::FastLerpSpeed;
    if (hasStartView) {   // until the first kick
        camera.AutoMoving = request.sequenceid() > 0;
        CalculatedCameraAngle = camera.LevelStartAngle < 0 ? request.angle() : camera.LevelStartAngle;
        if (camera.LevelStartAngle < 0) camera.TargetDirection = Yaw::Turn(request.angle());
        camera.SetTargetPlaneOffset({});
    } else if (!forceShoot) {
        cameraTween.Kill();
        FrameDecision(request, ball, receiver, std::max(seconds, shortestGlide));
    }
    AIForceShoot = camera.AutoMoving && !receiver && request.func() == EngineMessages::SHOT &&
                   (!request.onetouch() || ABTest::BulletTimeTriggerScene() == 0);
    return ball;
}

void BallDestInput::SlowDownForShot() {
    const GameDataEffective& context = GameDataEffective::Now();
    if (!AIForceShoot || context.ScoreMode || context.RealPvP) return;
    _match->TimeScale *= ABTest::BulletTimeRatio();
    PlayCamera().BulletTime = true;
}

/// Down the middle of the sector, and so far back that the picture holds the goal, if a shot makes sense, and
/// the hint's man. If that is too much, the goal comes first.
void BallDestInput::FrameDecision(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                  std::optional<rt::Vec3> receiver, float seconds) {
    const Sector sector = SectorOf(request, ball);
    std::vector<rt::Vec3> places;
    if (_hintTarget && request.sequenceid() == 0 && _tutorialHint->ShowHand())
        places.push_back(_tutorialHint->Target);
    if (sector.holdsGoal) places.insert(places.end(), Court::GoalPosts.begin(), Court::GoalPosts.end());
    if (receiver) places.push_back(*receiver);
    if (receiver && request.vec_size() >= 6)   // where he will meet the ball
        places.push_back(ball +
                         Common::Extentions::ToSceneVector({request.vec(3), request.vec(4), request.vec(5)}));
    const float from = sector.holdsGoal               ? 0   // a small goal is hard to aim at
                       : ABTest::CameraAutoModified() ? 1 + ExtraHeight(request, ball, receiver)
                                                      : 0.5f;
    PitchcraftCamera& camera = PlayCamera();
    auto framing = camera.FramingOf(ball, places, sector.middle, from);
    for (; !framing; framing = camera.FramingOf(ball, places, sector.middle, from)) places.pop_back();
    constexpr float farthest = 45;   // m
    if (!sector.holdsGoal && Length(Court::GoalCenter - ball) < farthest) {
        constexpr float mostTurn = 24, mostHeight = 0.3f;   // it tells which way he attacks, and costs little
        places.insert(places.end(), Court::GoalPosts.begin(), Court::GoalPosts.end());
        const auto wider = camera.FramingOf(ball, places, sector.middle, from, mostTurn);
        if (wider && wider->height <= framing->height + mostHeight) framing = wider;
    }
    CalculatedCameraAngle = framing->yaw;
    camera.Frame(*framing, seconds);
}

/// Higher for a long pass, and for mates who stand wide.
float BallDestInput::ExtraHeight(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                 std::optional<rt::Vec3> receiver) const {
    if (!receiver) return request.func() == EngineMessages::SHOT ? GameData::CameraHsAct() : 0;
    constexpr float widest = 40, farthest = 27;   // degrees, metres
    float spread = 0;
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        if (slot == request.playerid() || !_match->GetPlayerInfo(0, slot)) continue;
        const rt::Vec3 way = _match->GetPlayer(0, slot)->Place().Position() - ball;
        const float aside = std::abs(rt::DeltaAngle(Yaw::Of(way), request.angle()));
        if (aside <= widest && Length(way) <= farthest) spread = std::max(spread, aside);
    }
    return std::max(GameData::GetCameraH1L(Dot(*receiver - ball, *receiver - ball)),
                    GameData::GetCameraH1A(spread / widest));
}

void BallDestInput::LookAt(std::span<const rt::Vec3> places) {
    if (_inputStep != INPUT_STATE::WAITING_INPUT && _inputStep != INPUT_STATE::SLIDE_CAMERA) return;
    swipeMark = true;
    Show(places);
}

void BallDestInput::Show(std::span<const rt::Vec3> places) {
    constexpr float allRound = 180, seconds = 0.4f;
    PitchcraftCamera& camera = PlayCamera();
    if (const auto framing =
            camera.FramingOf(ballPos, places, InputAngle, camera.GetNormalizedHeight(), allRound))
        camera.Frame(*framing, seconds);
}

/// Low behind the ball, with the sector on the goal.
void BallDestInput::TweenCameraToGoal() {
    PitchcraftCamera& camera = PlayCamera();
    const CameraPose from{camera.Direction, camera.CameraTan, camera.GetNormalizedHeight(),
                          camera.TargetLookAtY, camera.TargetPlaneOffset()};
    const rt::Quat direction = Yaw::Turn(InputAngle);
    constexpr float lowered = 0.7f;   // else so flat a view leaves the ball where no swipe begins
    cameraTween.Kill();
    cameraTween = rt::AnimateNumber(&camera, 0, 1, 0.5f, [&camera, from, direction](float share) {
                      camera.Direction = camera.TargetDirection = rt::Slerp(from.direction, direction, share);
                      camera.SetNormalizeCameraHeight(rt::Lerp(from.height, 0, share));
                      camera.CameraTan = rt::Lerp(from.tan, 6, share);
                      camera.RestoreTargetPlaneOffset(from.planeOffset * (1 - share));
                      camera.LookAtY = camera.TargetLookAtY =
                          rt::Lerp(from.lookAtY, camera.DefaultLookAtY * lowered, share);
                  }).SetEase(rt::Ease::OutExpo);
    camera.AutoMoving = false;
}

void BallDestInput::TweenCameraAfterShot() {
    PitchcraftCamera& camera = PlayCamera();
    const float tan = camera.CameraTan, height = camera.GetNormalizedHeight();
    cameraTween.Kill();
    cameraTween = rt::AnimateNumber(&camera, 0, 1, 1, [&camera, tan, height](float share) {
        camera.CameraTan = rt::Lerp(tan, camera.TargetCameraTan, share);
        camera.SetNormalizeCameraHeight(rt::Lerp(height, 0.5f, share));
    });
}

}   // namespace PZ
