// How the camera frames a decision.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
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

/// Metres beside the middle of the picture that a man may stand.
float RoomInPicture(rt::Vec2 screen) {
    const float beyond = std::max(GameView::CameraFovInMatch() - ABTest::CameraFovCritical(), 0.f);
    return 8 * std::min(screen.x, screen.y) / std::max(screen.x, screen.y) *
           std::max(1 - beyond * ABTest::CameraAngleModifierRatio(), 0.f);
}

/// Turns a view that looks at `middle` towards `place`, just until that is well inside the picture.
float YawThatShows(rt::Vec3 place, float yaw, rt::Vec3 middle, const PitchcraftCamera& camera) {
    const rt::Vec2 screen = camera.ControlCamera->PictureSize();
    const float halfWidth =
        std::tan(GameView::CameraFovInMatch() / 2 * Yaw::Radians) * std::max(screen.x / screen.y, 9 / 16.f);
    const float seen = std::atan(0.75f * halfWidth);   // beside the view's axis
    const rt::Vec3 way = ToXZVector(place - middle);
    // In the triangle of camera, middle and place, by the law of sines.
    const float sine = std::sin(seen) * camera.DefaultLength() / Length(way);
    if (!(sine < 1)) return yaw;
    const float most = (seen + std::asin(sine)) / Yaw::Radians;
    return rt::DeltaAngle(0, Yaw::Of(way) + rt::Clamp(rt::DeltaAngle(Yaw::Of(way), yaw), -most, most));
}

}   // namespace

rt::Vec3 BallDestInput::CalculateCameraPoseByInput(const EngineMessages::PzInput& request,
                                                   const EngineFrame& frame,
                                                   std::optional<float> goDownTime) {
    PitchcraftCamera& camera = PlayCamera();
    const int target = request.targetid();
    std::optional<rt::Vec3> receiver;
    if (frame) {
        ballPosFrame = PlaceInFrame(*frame->BallPosRotation(), 0);
        if (target >= 0 && target < frame->Playercount()->Get(0))
            receiver = PlaceInFrame(*frame->PlayerPos(), target);
    } else if (const auto* mate = _match->GetPlayerById(target)) {
        receiver = mate->Place().Position();
    }
    const rt::Vec3 ball = ballPosFrame.value_or(_match->GetBallPos());

    const bool hasStartView = camera.LevelStartAngle >= 0 || camera.LevelStartHeight >= 0;
    if (request.sequenceid() == 0 && (hasStartView || camera.LevelStartTan >= 0))
        camera.AutoMoving = false;
    else if (!forceShoot)
        camera.AutoMoving = true;

    if (receiver && !hasStartView) {
        FramePass(request, ball, *receiver);
    } else {
        CalculatedCameraAngle = camera.LevelStartAngle < 0 ? request.angle() : camera.LevelStartAngle;
        if (camera.LevelStartAngle < 0) camera.TargetDirection = Yaw::Turn(request.angle());
        camera.SetTargetPlaneOffset({});
    }
    camera.SetLerpSpeed(PitchcraftCamera::FastLerpSpeed);
    camera.PlaneOffsetLerpSpeed = PitchcraftCamera::FastLerpSpeed;
    // The height is relative, so it changes once for a decision: ahead of it, or now if a slow device has
    // left no time for that.
    const bool wasFramed = std::exchange(isFramed, true);
    if (!camera.AutoMoving || (ABTest::CameraAutoModified() && !frame && wasFramed)) return ball;

    if (ABTest::CameraAutoModified()) {
        if (!wasFramed)
            camera.StartGoHeight(goDownTime.value_or(0.5f),
                                 camera.RisenHeight() + ExtraHeight(request, ball, receiver));
    } else if (goDownTime) {
        camera.StartGoDown(*goDownTime, 0.5f);
    } else {
        camera.StartGoDefaultHeight();
    }

    AIForceShoot = !receiver && request.func() == EngineMessages::SHOT &&
                   (!request.onetouch() || ABTest::BulletTimeTriggerScene() == 0);
    const GameDataEffective& context = GameDataEffective::Now();
    if (goDownTime > 0.f && AIForceShoot && !context.ScoreMode && !context.RealPvP) {
        _match->TimeScale *= ABTest::BulletTimeRatio();
        camera.BulletTime = true;
    }
    return ball;
}

/// Along the pass, looking at a point on its way, and as far towards the goal as keeps both men in the
/// picture. Whoever stands near the goal sees it, even if the mate is then only marked at the edge.
void BallDestInput::FramePass(const EngineMessages::PzInput& request, rt::Vec3 ball, rt::Vec3 receiver) {
    PitchcraftCamera& camera = PlayCamera();
    const bool heroShot = ABTest::VideoShootBuff() < GameProgress::Progress() && _match->heroInfo &&
                          request.playerid() == _match->heroInfo->PlayerId;
    rt::Vec3 from = ball, to = receiver;
    // A short pass backwards is seen from the receiver: the camera need not swing round.
    const bool isBackwards = camera.AutoMoving &&
                             Yaw::Between(Yaw::Forward(camera.Direction), receiver - ball) > 120 &&
                             Length(receiver - ball) < (heroShot ? 5 : 8);
    if (isBackwards) std::swap(from, to);

    constexpr float shootingRange = 21;   // m; as far as the arc
    const rt::Vec3 way = ToXZVector(to - from);
    const float room = RoomInPicture(camera.ControlCamera->PictureSize());
    const float ahead = std::min(Length(way) / 2, room);
    from += Normalized(way) * ahead;
    const float towardsGoal = 0.7f * rt::DeltaAngle(Yaw::Of(way), Yaw::Of(Court::GoalCenter - from));
    const float rest = Length(way) - ahead;
    const float limit = rest > 0 ? std::asin(std::min(room / rest, 0.5f)) / Yaw::Radians : 0;
    CalculatedCameraAngle =
        rest > 0 ? rt::DeltaAngle(0, Yaw::Of(way) + rt::Clamp(towardsGoal, -limit, limit)) : request.angle();
    camera.SetTargetPlaneOffset(heroShot ? rt::Vec3{} : from - ball);
    const rt::Vec3 middle = ball + camera.TargetPlaneOffset();
    if (!isBackwards) {
        CalculatedCameraAngle = YawThatShows(receiver, CalculatedCameraAngle, middle, camera);
        if (request.vec_size() >= 6) {   // where he will meet the ball
            const rt::Vec3 pass =
                Common::Extentions::ToSceneVector({request.vec(3), request.vec(4), request.vec(5)});
            CalculatedCameraAngle = YawThatShows(ball + pass, CalculatedCameraAngle, middle, camera);
        }
    }
    if (Length(ToXZVector(Court::GoalCenter - ball)) < shootingRange)
        for (const float aside :
             {-Court::goalHalfWidth, Court::goalHalfWidth, 0.f})   // all of it where it fits
            CalculatedCameraAngle = YawThatShows(Court::GoalCenter + rt::Vec3{0, 0, aside},
                                                 CalculatedCameraAngle, middle, camera);
    camera.TargetDirection = Yaw::Turn(CalculatedCameraAngle);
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

void BallDestInput::LookAt(rt::Vec3 place) {
    if (_inputStep != INPUT_STATE::WAITING_INPUT && _inputStep != INPUT_STATE::SLIDE_CAMERA) return;
    PitchcraftCamera& camera = PlayCamera();
    const float from = Yaw::Of(camera.Direction), middle = Yaw::Of(camera.TargetDirection);
    const float wanted = rt::DeltaAngle(middle, Yaw::Of(place - ballPos));
    const float turn = rt::DeltaAngle(from, middle + rt::Clamp(wanted, -slideAngle, slideAngle));
    camera.AutoMoving = false;
    swipeMark = true;
    cameraTween.Kill();
    cameraTween = rt::AnimateNumber(&camera, 0, turn, 0.3f, [&camera, from](float turned) {
                      camera.Direction = Yaw::Turn(from + turned);
                  }).SetEase(rt::Ease::OutQuad);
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
