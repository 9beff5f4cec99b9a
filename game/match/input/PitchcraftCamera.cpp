#include "game/match/input/PitchcraftCamera.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/cameras/Trailing.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {

constexpr float ExtraLookAtY = 4.6f;   // m that the point looked at rises: the ball stays low
constexpr float oldpos2Lootat = 26;    // sic; the distance at a field of view of 40
constexpr float fullDragTurn = -60;    // degrees for a drag across the screen
constexpr float ballInside = 1.5f * BallDestInput::TOUCH_EDGE_GAP;   // pixels from the sides

rt::Static<rt::Ref<PitchcraftCamera>> playCamera;

bool SavesPenalty() {
    return GameDataEffective::Now().SavePenalty;
}

/// In goal at a penalty: the goal fills nine tenths of a sheet of 9:16, and the ball lies just above his
/// head.
rt::Vec3 BehindOwnGoal() {
    constexpr float toSpot = 11, head = 1.85f, above = 0.02f;   // m; the last a slope
    const float width = 2 * std::tan(GameView::CameraFovInMatch() / 2 * Yaw::Radians) * 9 / 16;
    const float back = 2 * Court::goalHalfWidth / 0.9f / width;
    const float height =
        (head * (back + toSpot) + above * back * (back + toSpot) - Court::ballRadius * back) / toSpot;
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
        _vcam->fieldOfView = Lens();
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
    framed.reset();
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
    glide.reset();
    upAndDownSpeed = 0;
    lengthPos2Lookat = defaultPos2Lookat;
    CameraTan = DefaultCameraTan;
    LookAtY = DefaultLookAtY;
}

// --- Who has the camera

void PitchcraftCamera::HijackCamera(bool hijack, bool retrack) {
    _isHijacked = hijack;
    if (hijack || !retrack) return;
    glide.reset();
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
    NoteSpeed(dt);
    if (!IsEnabled() || _isHijacked) return;
    if (!AutoMoving) glide.reset();
    if (glide) return MoveGlide(dt);
    UpdateCamera();
    MoveRamp(dt);
    if (!AutoMoving || LevelStartTan >= 0) return;
    const float share = ShareInFrame(FastLerpSpeed);
    if (!ABTest::CameraAutoTanInMatch()) CameraTan = rt::Lerp(CameraTan, TargetCameraTan, share);
    LookAtY = rt::Lerp(LookAtY, TargetLookAtY, share);
}

rt::Vec3 PitchcraftCamera::FollowedPoint() const {
    const bool followsHero = _match->remoteMatch && _match->remoteMatch->HeroBurstBuff &&
                             _match->heroBoneHolder &&
                             ABTest::ai_skill_hero_camera_follow(BallDestInput::EnableCapabilityUp1()) == 1;
    return (followsHero ? _match->heroBoneHolder->Place().Position() : _match->GetBallPos()) + PlaneOffset;
}

// --- Framing

void PitchcraftCamera::FrameAgain() {
    if (framed) Frame(Framing(*framed), 0.6f);
}

void PitchcraftCamera::Frame(const Framing& framing, float seconds) {
    framed = framing;
    AutoMoving = true;
    upAndDownSpeed = 0;   // it may still rise after the last kick
    TargetDirection = Yaw::Turn(framing.yaw);
    _targetPlaneOffset = framing.planeOffset;
    if (UseCineCameraPos || constantPos) return;
    TakePicture();
    const View from = Seen();
    const float length = rt::Lerp(minLengthPos2LookAt, maxLengthPos2LookAt, framing.height);
    const float lookAtY = LookAtYOf(length);
    const rt::Vec3 middle = framing.ball + framing.planeOffset;
    glide = {.from = from,
             .speed = speed,
             .to = {middle.x, lookAtY, middle.z, from[3] + rt::DeltaAngle(from[3], framing.yaw), length,
                    lookAtY + std::tan(TiltAt(length) * Yaw::Radians) * length},
             .seconds = seconds};
}

/// From the camera of a shot, which may still have it: without a blend, since the glide starts from there.
void PitchcraftCamera::TakePicture() {
    if (CameraBrain->Live() == _vcam && !CameraBrain->IsBlending()) return;
    CameraBrain->SetEnabled(false);   // forgets it
    CameraBrain->SetEnabled(true);
}

PitchcraftCamera::View PitchcraftCamera::Seen() const {
    const rt::Vec3 eye = Place().Position(), ahead = Place().Forward();
    const float flat = std::max(std::hypot(ahead.x, ahead.z), 0.1f);
    const rt::Vec3 middle = eye + ahead * (lengthPos2Lookat / flat);
    return {middle.x, middle.y, middle.z, Yaw::Of(ahead), lengthPos2Lookat, eye.y};
}

/// Of the picture, whoever makes it. A cut has none.
void PitchcraftCamera::NoteSpeed(float dt) {
    constexpr float fastest = 60;   // m/s
    const View now = Seen(), before = std::exchange(lately, now);
    const rt::Vec3 way{now[0] - before[0], now[1] - before[1], now[2] - before[2]};
    speed = {};
    if (dt <= 0 || Length(way) > fastest * dt) return;
    for (size_t part = 0; part < now.size(); ++part) speed[part] = (now[part] - before[part]) / dt;
    speed[3] = rt::DeltaAngle(before[3], now[3]) / dt;
}

/// Leaves with the speed that the picture had and comes to rest. Then it stands until somebody moves it; all
/// that a drag, a pinch or a kick goes on from is kept up to date.
void PitchcraftCamera::MoveGlide(float dt) {
    if (_vcam) _vcam->fieldOfView = Lens();
    glide->passed += dt;
    const float share = glide->passed < glide->seconds ? glide->passed / glide->seconds : 1, rest = 1 - share;
    const float ofStart = rest * rest * (1 + 2 * share), ofSpeed = glide->seconds * share * rest * rest;
    View view;
    for (size_t part = 0; part < view.size(); ++part)
        view[part] =
            ofStart * glide->from[part] + ofSpeed * glide->speed[part] + (1 - ofStart) * glide->to[part];

    Direction = Yaw::Turn(view[3]);
    SetLength(view[4]);
    LookAtY = TargetLookAtY;
    _lastLookat = lookat = shouldlookat = {view[0], view[1], view[2]};
    _lastPos = _lastLookat - Yaw::Forward(Direction) * view[4];
    _lastPos.y = view[5];
    PlaneOffset = _targetPlaneOffset = Common::Extentions::ToXZVector(_lastLookat - _match->GetBallPos());
    PlaceAt(_lastPos, rt::Quat::LookRotation(_lastLookat - _lastPos));
}

/// Levels are framed for 9:16. A narrower picture keeps that width and shows more sky and grass, or the posts
/// would leave it at a close shot.
float PitchcraftCamera::Lens() const {
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const float fov = GameView::CameraFovInMatch(), narrower = 9 * screen.y / (16 * screen.x);
    return narrower > 1 ? 2 * std::atan(std::tan(fov / 2 * Yaw::Radians) * narrower) / Yaw::Radians : fov;
}

/// No swipe begins near the edge, where turning the view or going near would push a ball that lies beside the
/// middle.
rt::Vec3 PitchcraftCamera::WithBallInReach(rt::Vec3 middle) const {
    constexpr float farthestBefore = 0.2f;   // of the distance, that the middle may lie before the ball
    if (!ballDestInput || !ballDestInput->Waitinput || UseCineCameraPos || constantPos) return middle;
    const rt::Vec3 ahead = Yaw::Forward(Direction), right{ahead.z, 0, -ahead.x};
    const rt::Vec3 ball = _match->GetBallPos() - middle;
    const float tilt = TiltAt(lengthPos2Lookat) * Yaw::Radians;
    const float depth = std::cos(tilt) * (lengthPos2Lookat + Dot(ball, ahead)) -
                        std::sin(tilt) * (ball.y - std::tan(tilt) * lengthPos2Lookat);
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const float room =
        std::max(std::tan(Lens() / 2 * Yaw::Radians) * depth * (screen.x - 2 * ballInside) / screen.y, 0.f);
    const float aside = Dot(ball, right);
    const float before = -Dot(ball, ahead) - farthestBefore * lengthPos2Lookat;
    return middle + right * (aside - rt::Clamp(aside, -room, room)) - ahead * std::max(before, 0.f);
}

rt::Vec3 PitchcraftCamera::WantedPosition(rt::Vec3 middle) const {
    if (!UseCineCameraPos) {
        const rt::Vec3 behind = middle - Yaw::Forward(Direction) * lengthPos2Lookat;
        return {behind.x, GetCameraY(lengthPos2Lookat), behind.z};
    }
    if (ABTest::CameraGKPos() != 1) return _match->CineCameraPos;
    return BehindOwnGoal();
}

void PitchcraftCamera::UpdateCamera() {
    if (_vcam) _vcam->fieldOfView = Lens();   // the window may change its shape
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

    if (glides && rt::Length(_lastLookat - lookat) < 5)
        Direction = rt::Slerp(Direction, TargetDirection, ShareInFrame(LerpSpeed()));
}

void PitchcraftCamera::Arrive() {
    if (glide) SetLength(glide->to[4]);
    glide.reset();
    Direction = TargetDirection;
    PlaneOffset = _targetPlaneOffset;
    withLerp = false;
    UpdateCamera();
    withLerp = true;
}

// --- Height

float PitchcraftCamera::HeightOf(float length) const {
    return (length - minLengthPos2LookAt) / (maxLengthPos2LookAt - minLengthPos2LookAt);
}

/// Nearer than the default the camera also flattens.
void PitchcraftCamera::SetLength(float length) {
    lengthPos2Lookat = rt::Clamp(length, minLengthPos2LookAt, FarthestView());
    if (ABTest::CameraAutoTanInMatch()) CameraTan = TiltAt(lengthPos2Lookat);
}

/// Of a decision, or of a player who steps back.
float PitchcraftCamera::FarthestView() const {
    return 1.7f * maxLengthPos2LookAt;
}

float PitchcraftCamera::LookAtYOf(float length) const {
    return TargetLookAtY + HeightOf(length) * ExtraLookAtY;
}

float PitchcraftCamera::TiltAt(float length) const {
    if (!ABTest::CameraAutoTanInMatch()) return DefaultCameraTan;
    const float share = (length - minLengthPos2LookAt) / (defaultPos2Lookat - minLengthPos2LookAt);
    return rt::Lerp(ABTest::CameraAutoTanAngle(), DefaultCameraTan, rt::Clamp01(share));
}

void PitchcraftCamera::SetNormalizeCameraHeight(float norVal) {
    SetLength(norVal == 1 ? maxLengthPos2LookAt : rt::Lerp(minLengthPos2LookAt, maxLengthPos2LookAt, norVal));
}

void PitchcraftCamera::AdjustCameraHeight(float norOffset) {
    glide.reset();
    SetLength(lengthPos2Lookat + (maxLengthPos2LookAt - minLengthPos2LookAt) * norOffset);
    OnZoomInOut().Invoke(norOffset);
}

float PitchcraftCamera::GetCameraY(float cameraLookAtLen) const {
    return LookAtY + HeightOf(cameraLookAtLen) * ExtraLookAtY +
           std::tan(CameraTan * Yaw::Radians) * cameraLookAtLen;
}

void PitchcraftCamera::StartGoUp(float time, float targetNorHeight) {
    if (!ABTest::CameraAutoLen()) return;
    withLerp = lookat != shouldlookat && ballDestInput && ballDestInput->InputSequenceId() < 1;
    targetHeight = std::min(targetNorHeight, 1.f);
    upAndDownSpeed = (targetHeight - GetNormalizedHeight()) / time;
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

void PitchcraftCamera::OnSlideCamera(const float& deltaX) {
    if (std::ranges::any_of(rt::Input::Pointers(), &rt::Touch::isOverUi)) return;
    AutoMoving = false;
    if (deltaX == 0) return;
    const float yaw = Yaw::Of(Direction) + deltaX / ControlCamera->PictureSize().x * fullDragTurn;
    const float middle = ballDestInput->InputAngle, limit = ballDestInput->slideAngle;   // of the sector
    const float aside = rt::DeltaAngle(middle, yaw);
    const bool isBeyond =
        limit < BallDestInput::MaxSlideAngle && (deltaX < 0 ? aside > limit : aside < -limit);
    Direction = Yaw::Turn(isBeyond ? middle + std::copysign(limit, aside) : yaw);
}

void PitchcraftCamera::OnInputBallKick(const bool&, const float& slideSqr, const float&) {
    AutoMoving = true;
    glide.reset();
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
