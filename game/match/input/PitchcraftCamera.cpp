#include "game/match/input/PitchcraftCamera.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {

constexpr float ExtraLookAtY = 2.5f;   // m that the point looked at rises over all heights
constexpr float oldpos2Lootat = 26;    // sic; the distance at a field of view of 40
constexpr float fullDragTurn = -60;    // degrees for a drag across the screen

rt::Static<rt::Ref<PitchcraftCamera>> playCamera;

bool SavesPenalty() {
    return GameDataEffective::Now().SavePenalty;
}

/// Of a way of which each 60th of a second covers `speed`: the share that this frame covers.
float ShareInFrame(float speed) {
    constexpr float longest = 0.08f;   // s; after a stall the view goes on where it was, like play
    return 1 - std::pow(1 - rt::Clamp01(speed), 60 * std::min(rt::Clock::UnscaledDeltaTime(), longest));
}

/// Levels are framed for 9:16. A narrower picture keeps that width and shows more sky and grass, or the posts
/// would leave it at a close shot.
float LensFor(const rt::Camera& camera) {
    const rt::Vec2 screen = camera.PictureSize();
    const float fov = GameView::CameraFovInMatch(), narrower = 9 * screen.y / (16 * screen.x);
    return narrower > 1 ? 2 * std::atan(std::tan(fov / 2 * Yaw::Radians) * narrower) / Yaw::Radians : fov;
}

/// In goal at a penalty. The goal fills nine tenths of the width, but for wide windows, and the ball lies just
/// above his head.
rt::Vec3 BehindOwnGoal(const rt::Camera& camera) {
    constexpr float toSpot = 11, head = 1.85f, above = 0.02f;   // m; the last a slope
    const rt::Vec2 screen = camera.PictureSize();
    const float width = 2 * std::tan(LensFor(camera) / 2 * Yaw::Radians) * std::min(screen.x / screen.y, 0.9f);
    const float back = 2 * Court::goalHalfWidth / 0.9f / width;
    const float height = (head * (back + toSpot) + above * back * (back + toSpot) - Court::ballRadius * back) / toSpot;
    return {-Court::pitchHalfW - back, height, 0};
}

}   // namespace

void PitchcraftCamera::Describe(rt::Fields<PitchcraftCamera>& saved) {
    saved("_match", &PitchcraftCamera::_match);
    saved("_vcam", &PitchcraftCamera::_vcam);
    saved("constantPos", &PitchcraftCamera::constantPos);
}

PitchcraftCamera* PitchcraftCamera::Instance() {
    return playCamera->Get();
}

Common::Event<float>& PitchcraftCamera::OnZoomInOut() {
    static rt::Static<Common::Event<float>> event;
    return *event;
}

void PitchcraftCamera::Created() {
    *playCamera = *this;
    ControlCamera = Get<rt::Camera>();
    CameraBrain = Get<rt::CameraBrain>();
    RefreshCameraParam();
}

void PitchcraftCamera::Enabled() {
    ballDestInput = _match ? _match->Get<BallDestInput>() : nullptr;
    kicks.Stop();
    if (ballDestInput) {
        slides = {ballDestInput->OnSlideCamera, this, &PitchcraftCamera::OnSlideCamera};
        kicks = {ballDestInput->OnInputBallKick, this, &PitchcraftCamera::OnInputBallKick};
    }
    AutoMoving = true;
    _lerpSpeed_ = FastLerpSpeed;
}

/// It still hears of kicks: a shot switches it off while that very kick is being told.
void PitchcraftCamera::Disabled() {
    slides.Stop();
}

// --- A level

void PitchcraftCamera::RefreshCameraParam() {
    const float fov = GameView::CameraFovInMatch();
    if (_vcam) {
        _vcam->fieldOfView = LensFor(*ControlCamera);
        defaultPos2Lookat = 25 / std::max(fov - 15, 1.f) * oldpos2Lootat;
        DefaultCameraTan = TargetCameraTan = GameView::CameraTanInMatch();
        DefaultLookAtY = TargetLookAtY = GameView::CameraYInMatch();
    }
    const auto [nearest, farthest] = GameData::GetCameraHeightLimit(fov);
    if (ABTest::CameraAutoModified() && nearest < farthest) {
        minLengthPos2LookAt = nearest;
        maxLengthPos2LookAt = farthest;
        defaultPos2Lookat = (nearest + farthest) / 2;
    } else {
        minLengthPos2LookAt = defaultPos2Lookat * 16 / oldpos2Lootat;
        maxLengthPos2LookAt = defaultPos2Lookat * 36 / oldpos2Lootat;
    }
    lengthPos2Lookat = defaultPos2Lookat;
}

void PitchcraftCamera::StartLevel() {
    ResetDefaultValue();
    LevelStartAngle = _match->KickAngle;
    LevelStartHeight = _match->KickHeight;
    LevelStartTan = _match->KickTan;
    const rt::Vec3 toKeeper = _match->GetPlayer(1, 0)->Place().Position() - _match->GetBallPos();
    TargetDirection = Direction =
        Yaw::Turn(LevelStartAngle >= 0 ? LevelStartAngle : rt::Clamp(Yaw::Of(toKeeper), -90, 90));
    PlaneOffset = {};
    TakeStartHeight();
}

void PitchcraftCamera::TakeStartHeight() {
    if (LevelStartHeight >= 0)
        SetNormalizeCameraHeight(LevelStartHeight);
    else if (ABTest::CameraAutoModified())
        SetNormalizeCameraHeight(GameData::CameraStartHMAct() / 2);
    if (LevelStartTan >= 0) CameraTan = LevelStartTan * 60 * GameView::CameraFovInMatch() / 40;
}

void PitchcraftCamera::ResetLookat() {
    lookat = PlaneOffset = _targetPlaneOffset = {};
    eulerX.reset();
}

void PitchcraftCamera::ResetDefaultValue() {
    upAndDownSpeed = 0;
    lengthPos2Lookat = defaultPos2Lookat;
    CameraTan = DefaultCameraTan;
    LookAtY = DefaultLookAtY;
}

// --- Who has the camera

void PitchcraftCamera::EnableSelf(bool needCut) {
    const LevelView data = GameView::CurrentLevelData();
    SetEnabled(!data.Level() || !data.Level()->CameraConstant());
    ControlCamera->SetEnabled(true);
    CameraBrain->SetEnabled(true);
    _match->mainVCam->SetEnabled(true);
    CameraBrain->blend = needCut ? rt::CameraBrain::Blend::Cut : rt::CameraBrain::Blend::Smooth;
}

void PitchcraftCamera::DisableSelf() {
    SetEnabled(false);
    ControlCamera->SetEnabled(false);
    CameraBrain->SetEnabled(false);
    _match->mainVCam->SetEnabled(false);
}

void PitchcraftCamera::HijackCamera(bool hijack, bool retrack) {
    _isHijacked = hijack;
    if (hijack || !retrack) return;
    const rt::Ray ray{Place().Position(), Place().Forward()};
    _lastPos = ray.origin;
    if (ray.direction.y * ray.origin.y < 0) _lastLookat = ray.At(-ray.origin.y / ray.direction.y);
    Direction = TargetDirection = Yaw::Turn(Yaw::Of(ray.direction));
    lengthPos2Lookat = defaultPos2Lookat;
}

/// While the brain shows another camera, or blends from one, the picture is the brain's.
void PitchcraftCamera::PlaceAt(rt::Vec3 position, rt::Quat rotation) {
    if (_vcam) _vcam->Place().SetPositionAndRotation(position, rotation);
    const rt::VirtualCamera* live = CameraBrain && CameraBrain->IsEnabled() ? CameraBrain->Live() : nullptr;
    if (!live || (_vcam == live && !CameraBrain->IsBlending()))
        Place().SetPositionAndRotation(position, rotation);
}

// --- The frame

void PitchcraftCamera::OnUpdate() {
    if (!IsEnabled() || SavesPenalty()) return;
    if (rt::Profile::Current().isMobile) return ReadPinch();
    constexpr float heightPerNotch = 0.1f;
    if (const float wheel = rt::Input::Wheel() * heightPerNotch; std::abs(wheel) >= 0.01f)
        AdjustCameraHeight(wheel);
}

void PitchcraftCamera::ReadPinch() {
    const auto touches = rt::Input::Touches();
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const auto counts = [&](const rt::Touch& touch) {
        return touch.isFromWheel || BallDestInput::IsAwayFromEdges(touch.position, screen);
    };
    if (std::ranges::count_if(touches, counts) < 2) {
        oldDistance.reset();
        return OnZoomInOut().Invoke(0);
    }
    const float distance = rt::Length(touches[0].position - touches[1].position);
    if (touches[1].phase == rt::Touch::Phase::Began) oldDistance.reset();   // the wheel sets its fingers anew
    AdjustCameraHeight((oldDistance.value_or(distance) - distance) / (screen.x / 2));
    oldDistance = distance;
}

void PitchcraftCamera::UpdateFromFrame(float dt) {
    if (!IsEnabled() || _isHijacked) return;
    UpdateCamera(dt);
    MoveRamp(dt);
    if (!AutoMoving || LevelStartTan >= 0) return;
    const float share = ShareInFrame(FastLerpSpeed);
    CameraTan = rt::Lerp(CameraTan, TargetCameraTan, share);
    LookAtY = rt::Lerp(LookAtY, TargetLookAtY, share);
}

rt::Vec3 PitchcraftCamera::FollowedPoint() const {
    // From near, the whole offset would push the ball out of the picture, where no swipe can begin.
    const rt::Vec3 offset = PlaneOffset * std::min(lengthPos2Lookat / defaultPos2Lookat, 1.f);
    const bool followsHero = _match->remoteMatch && _match->remoteMatch->HeroBurstBuff &&
                             _match->heroBoneHolder &&
                             ABTest::ai_skill_hero_camera_follow(BallDestInput::EnableCapabilityUp1()) == 1;
    return (followsHero ? _match->heroBoneHolder->Place().Position() : _match->GetBallPos()) + offset;
}

/// No swipe begins near the edge, where turning the view or going near would push a ball that lies beside the
/// middle.
rt::Vec3 PitchcraftCamera::WithBallInReach(rt::Vec3 middle) const {
    if (!ballDestInput || !ballDestInput->Waitinput || UseCineCameraPos || constantPos) return middle;
    const rt::Vec3 ahead = Yaw::Forward(Direction), right{ahead.z, 0, -ahead.x};
    const rt::Vec3 ball = _match->GetBallPos() - middle;
    const float eye = GetCameraY(lengthPos2Lookat) - middle.y;   // above the middle
    const float depth = (lengthPos2Lookat * (lengthPos2Lookat + Dot(ball, ahead)) + eye * (eye - ball.y)) /
                        std::hypot(lengthPos2Lookat, eye);
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const float room = (screen.x - 3 * BallDestInput::TOUCH_EDGE_GAP) / screen.y *
                       std::tan(LensFor(*ControlCamera) / 2 * Yaw::Radians) * depth;
    const float aside = Dot(ball, right);
    return middle + right * (aside - rt::Clamp(aside, -room, room));
}

rt::Vec3 PitchcraftCamera::WantedPosition(rt::Vec3 middle) const {
    if (!UseCineCameraPos) {
        const rt::Vec3 behind = middle - Yaw::Forward(Direction) * lengthPos2Lookat;
        return {behind.x, GetCameraY(lengthPos2Lookat), behind.z};
    }
    if (ABTest::CameraGKPos() != 1) return _match->CineCameraPos;
    return BehindOwnGoal(*ControlCamera);
}

void PitchcraftCamera::UpdateCamera(float dt) {
    if (_vcam) _vcam->fieldOfView = LensFor(*ControlCamera);   // the window may change its shape
    shouldlookat = FollowedPoint();
    if (lookat == rt::Vec3{} || AutoMoving || (_match->gameView && _match->gameView->UsedSteps >= 1))
        lookat = shouldlookat;
    lookat.y = shouldlookat.y = LookAtY + GetNormalizedHeight() * ExtraLookAtY + (SavesPenalty() ? 0.5f : 0);

    const bool glides = _match->FrameCount > 1 && AutoMoving;
    const float share = glides && withLerp ? ShareInFrame(LerpSpeed()) : 1;
    const rt::Vec3 middle = WithBallInReach(lookat);
    _lastPos = rt::Lerp(_lastPos, WantedPosition(middle), share);
    _lastLookat = rt::Lerp(_lastLookat, middle, share);
    PlaneOffset = rt::Lerp(PlaneOffset, _targetPlaneOffset, ShareInFrame(PlaneOffsetLerpSpeed));

    const rt::Vec3 position = constantPos ? Place().Position() : _lastPos;
    rt::Vec3 angles = rt::Quat::LookRotation(_lastLookat - position).EulerAngles();
    if (SavesPenalty() && eulerX) angles.x = *eulerX;
    eulerX = angles.x;
    PlaceAt(position, rt::Quat::Euler(angles));

    if (glides && rt::Length(_lastLookat - lookat) < 5) TurnTowardsTarget(dt);
}

void PitchcraftCamera::Arrive() {
    Direction = TargetDirection;
    PlaneOffset = _targetPlaneOffset;
    withLerp = false;
    UpdateCamera(0);
    withLerp = true;
}

void PitchcraftCamera::TurnTowardsTarget(float dt) {
    if (!linerAngle) {
        Direction = rt::Slerp(Direction, TargetDirection, ShareInFrame(LerpSpeed()));
        return;
    }
    rt::Log::Info("deltaTime is:{0} plus angle:{1}", dt, angleSpeed * dt);
    Direction = Direction * Yaw::Turn(angleSpeed * dt);
    if (rt::DeltaAngle(Yaw::Of(Direction), Yaw::Of(TargetDirection)) * angleSpeed < 0)
        Direction = TargetDirection;
}

// --- Height

float PitchcraftCamera::GetNormalizedHeight() const {
    return (lengthPos2Lookat - minLengthPos2LookAt) / (maxLengthPos2LookAt - minLengthPos2LookAt);
}

/// Nearer than the default the camera also flattens.
void PitchcraftCamera::SetLength(float length) {
    lengthPos2Lookat = rt::Clamp(length, minLengthPos2LookAt, maxLengthPos2LookAt);
    if (!ABTest::CameraAutoTanInMatch()) return;
    const float share = (lengthPos2Lookat - minLengthPos2LookAt) / (defaultPos2Lookat - minLengthPos2LookAt);
    CameraTan = rt::Lerp(ABTest::CameraAutoTanAngle(), DefaultCameraTan, rt::Clamp01(share));
}

void PitchcraftCamera::SetNormalizeCameraHeight(float norVal) {
    SetLength(norVal >= 1 ? maxLengthPos2LookAt : rt::Lerp(minLengthPos2LookAt, maxLengthPos2LookAt, norVal));
}

void PitchcraftCamera::AdjustCameraHeight(float norOffset) {
    SetLength(lengthPos2Lookat + (maxLengthPos2LookAt - minLengthPos2LookAt) * norOffset);
    OnZoomInOut().Invoke(norOffset);
}

float PitchcraftCamera::GetCameraY(float cameraLookAtLen) const {
    const float height =
        (cameraLookAtLen - minLengthPos2LookAt) / (maxLengthPos2LookAt - minLengthPos2LookAt);
    return LookAtY + height * ExtraLookAtY + std::tan(CameraTan * Yaw::Radians) * cameraLookAtLen;
}

void PitchcraftCamera::StartRamp(float time, float target) {
    upAndDownSpeed = 0;
    if (time <= 0) return SetNormalizeCameraHeight(target);
    upAndDownSpeed = (target - GetNormalizedHeight()) / time;
    targetHeight = target;
}

void PitchcraftCamera::StartGoUp(float time, float targetNorHeight) {
    if (!ABTest::CameraAutoLen()) return;
    withLerp = lookat != shouldlookat && ballDestInput && ballDestInput->InputSequenceId() < 1;
    StartRamp(time, std::min(targetNorHeight, 1.f));
}

void PitchcraftCamera::StartGoDown(float time, float targetNorHeight) {
    if (!ABTest::CameraAutoLen()) return;
    withLerp = true;
    StartRamp(time, std::max(targetNorHeight, 0.f));
}

void PitchcraftCamera::StartGoHeight(float time, float targetNorHeight) {
    if (targetNorHeight < GetNormalizedHeight())
        StartGoDown(time, targetNorHeight);
    else if (targetNorHeight > GetNormalizedHeight())
        StartGoUp(time, targetNorHeight);
}

void PitchcraftCamera::StartGoDefaultHeight() {
    if (lengthPos2Lookat > defaultPos2Lookat)
        StartGoDown(0.5f, 0.5f);
    else if (lengthPos2Lookat < defaultPos2Lookat)
        StartGoUp(0.5f, 1);
}

void PitchcraftCamera::MoveRamp(float dt) {
    float height = GetNormalizedHeight() + upAndDownSpeed * dt;
    const float end = ABTest::CameraAutoModified() ? targetHeight : upAndDownSpeed > 0 ? 1 : 0.5f;
    if ((upAndDownSpeed > 0 && height >= end) || (upAndDownSpeed < 0 && height <= end)) {
        upAndDownSpeed = 0;
        height = end;
    }
    SetNormalizeCameraHeight(height);
}

// --- Following

float PitchcraftCamera::LerpSpeed() const {
    return _lerpSpeed_ * (BulletTime ? ABTest::BulletTimeCameraTimeRatio() : 1);
}

void PitchcraftCamera::SetTargetPlaneOffset(rt::Vec3 offset) {
    _targetPlaneOffset = offset * (defaultPos2Lookat / oldpos2Lootat);
}

void PitchcraftCamera::LerpToTargetDirByTime(float time) {
    const float angle = rt::Angle(Direction, TargetDirection);
    angleSpeed = angle > 0 ? rt::Clamp(angle / time, -200, 200) : 0;
    linerAngle = true;
    rt::Log::Info("angleDiff:{0} time:{1} speed:{2}", angle, time, angleSpeed);
}

void PitchcraftCamera::OnSlideCamera(const float& deltaX) {
    if (std::ranges::any_of(rt::Input::Pointers(), &rt::Touch::isOverUi)) return;
    AutoMoving = false;
    if (deltaX == 0) return;
    const float yaw = Yaw::Of(Direction) + deltaX / ControlCamera->PictureSize().x * fullDragTurn;
    const float middle = Yaw::Of(TargetDirection), limit = ballDestInput->slideAngle;
    const float aside = rt::DeltaAngle(middle, yaw);
    const bool isBeyond =
        limit < BallDestInput::MaxSlideAngle && (deltaX < 0 ? aside > limit : aside < -limit);
    Direction = Yaw::Turn(isBeyond ? middle + std::copysign(limit, aside) : yaw);
}

void PitchcraftCamera::OnInputBallKick(const bool&, const float& slideSqr, const float&) {
    AutoMoving = true;
    LevelStartAngle = LevelStartHeight = LevelStartTan = -1;
    TargetDirection = Direction;
    _targetPlaneOffset = {};
    PlaneOffsetLerpSpeed = SlowLerpSpeed;
    TargetLookAtY = DefaultLookAtY;
    TargetCameraTan = DefaultCameraTan;
    LastInputHeight = GetNormalizedHeight();
    _match->TimeScale = _match->DefaultTimeScale();
    BulletTime = false;
    StartGoUp(0.5f, ABTest::CameraAutoModified() ? LastInputHeight + GameData::GetCameraH2(slideSqr) : 1);
}

}   // namespace PZ
