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

rt::Static<rt::Ref<PitchcraftCamera>> playCamera;

bool SavesPenalty() {
    return GameDataEffective::Now().SavePenalty;
}

/// In goal at a penalty: the goal fills nine tenths of a sheet of 9:16, and the ball lies between his
/// head and the bar.
rt::Vec3 BehindOwnGoal() {
    constexpr float toSpot = 11, head = 1.85f;   // m
    const float width = 2 * std::tan(GameView::CameraFovInMatch() / 2 * Yaw::Radians) * 9 / 16;
    const float back = 2 * Court::goalHalfWidth / 0.9f / width;
    const float height = (head * (back + toSpot) - Court::ballRadius * back) / toSpot;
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
    glide.reset();   // it has stood still until now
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
        _vcam->fieldOfView = LensIn(fov, Shape());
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
    isFraming = false;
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
    isFraming = false;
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
    const bool isMobile = rt::Profile::Current().isMobile;
    if (isMobile) ReadPinch();
    const float heightPerNotch = isMobile ? -0.1f : 0.1f;   // as a pinch that opens, the wheel goes nearer
    if (const float wheel = rt::Input::Wheel() * heightPerNotch; std::abs(wheel) >= 0.01f)
        AdjustCameraHeight(wheel);
}

void PitchcraftCamera::ReadPinch() {
    const auto touches = rt::Input::Touches();
    const rt::Vec2 screen = ControlCamera->PictureSize();
    const auto counts = [&](const rt::Touch& touch) {
        return BallDestInput::IsAwayFromEdges(touch.position, screen);
    };
    if (std::ranges::count_if(touches, counts) < 2) {
        oldDistance.reset();
        return OnZoomInOut().Invoke(0);
    }
    const float distance = rt::Length(touches[0].position - touches[1].position);
    AdjustCameraHeight((oldDistance.value_or(distance) - distance) / (screen.x / 2));
    oldDistance = distance;
}

void PitchcraftCamera::UpdateFromFrame(float dt) {
    lately = Seen();
    lastStep = dt;
    if (!IsEnabled() || _isHijacked) return;
    if (glide && (glide->passed += dt) >= glide->seconds) glide.reset();
    if (isFraming) return Show(ViewOf(*framed));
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

// --- Framing a decision

float PitchcraftCamera::Shape() const {
    const rt::Vec2 screen = ControlCamera->PictureSize();
    return screen.x / screen.y;
}

void PitchcraftCamera::FrameAgain() {
    if (framed) Frame(Framing(*framed), 0.6f);
}

void PitchcraftCamera::Frame(const Framing& framing, float seconds) {
    framed = framing;
    AutoMoving = true;
    upAndDownSpeed = 0;   // it may still rise after the last kick
    TargetDirection = Yaw::Turn(framing.yaw);
    if (UseCineCameraPos || constantPos) return;
    isFraming = true;
    Direction = TargetDirection;
    SetLength(framing.distance);   // a kick goes on from there
    TakePicture();
    GlideTo(ViewOf(framing), seconds);
}

/// From the camera of a shot, which may still have it: without a blend, since the glide starts from there.
void PitchcraftCamera::TakePicture() {
    if (CameraBrain->Live() == _vcam && !CameraBrain->IsBlending()) return;
    CameraBrain->SetEnabled(false);   // forgets it
    CameraBrain->SetEnabled(true);
}

PitchcraftCamera::Look PitchcraftCamera::Seen() const {
    return {Place().Position(), Place().Forward(), ControlCamera->fieldOfView};
}

PitchcraftCamera::View PitchcraftCamera::ViewOf(const Look& look, float distance) {
    const float flat = std::max(std::hypot(look.ahead.x, look.ahead.z), 0.1f);
    const rt::Vec3 middle = look.eye + look.ahead * (distance / flat);
    return {middle.x, middle.y, middle.z, Yaw::Of(look.ahead), distance, look.eye.y, look.lens};
}

PitchcraftCamera::View PitchcraftCamera::ViewOf(const Framing& framing) const {
    const Eye eye = EyeOf(framing, Shape());
    return ViewOf(
        {eye.at, Yaw::Turn(framing.yaw) * rt::Vec3{1, -std::tan(eye.tilt * Yaw::Radians), 0}, eye.lens},
        framing.distance);
}

/// Leaves with the speed that the picture has, whoever makes it, and comes to rest. A cut has none.
void PitchcraftCamera::GlideTo(const View& view, float seconds) {
    constexpr float fastest = 60;   // m/s
    const Look seen = Seen();
    const View from = ViewOf(seen, view[4]), before = ViewOf(lately, view[4]);
    const bool isMoving = lastStep > 0 && Length(seen.eye - lately.eye) < fastest * lastStep;
    glide = {.seconds = seconds};
    for (size_t part = 0; part < view.size(); ++part) {
        const auto way = [part](float start, float end) {
            return part == 3 ? rt::DeltaAngle(start, end) : end - start;
        };
        glide->rest[part] = way(view[part], from[part]);
        if (isMoving) glide->speed[part] = way(before[part], from[part]) / lastStep;
    }
}

void PitchcraftCamera::Show(View view) {
    if (glide) {
        const float share = glide->passed / glide->seconds, left = 1 - share;
        const float ofRest = left * left * (1 + 2 * share), ofSpeed = glide->seconds * share * left * left;
        for (size_t part = 0; part < view.size(); ++part)
            view[part] += ofRest * glide->rest[part] + ofSpeed * glide->speed[part];
    }
    const rt::Vec3 middle{view[0], view[1], view[2]};
    rt::Vec3 eye = middle - Yaw::Forward(Yaw::Turn(view[3])) * view[4];
    eye.y = view[5];
    if (_vcam) _vcam->fieldOfView = view[6];
    PlaceAt(eye, rt::Quat::LookRotation(middle - eye));
}

// --- Following

rt::Vec3 PitchcraftCamera::WantedPosition(rt::Vec3 middle) const {
    if (!UseCineCameraPos) {
        const rt::Vec3 behind = middle - Yaw::Forward(Direction) * lengthPos2Lookat;
        return {behind.x, GetCameraY(lengthPos2Lookat), behind.z};
    }
    if (ABTest::CameraGKPos() != 1) return _match->CineCameraPos;
    return BehindOwnGoal();
}

void PitchcraftCamera::UpdateCamera() {
    Show(ViewOf(Follow(), lengthPos2Lookat));
}

/// One step behind the ball.
PitchcraftCamera::Look PitchcraftCamera::Follow() {
    shouldlookat = FollowedPoint();
    if (lookat == rt::Vec3{} || AutoMoving || (_match->gameView && _match->gameView->UsedSteps >= 1))
        lookat = shouldlookat;
    constexpr float beforePenalty = 2.8f;   // m: down at the keeper, not up into the sky
    lookat.y = shouldlookat.y =
        SavesPenalty() ? beforePenalty : LookAtY + GetNormalizedHeight() * ExtraLookAtY;

    const bool glides = _match->FrameCount > 1 && AutoMoving;
    const float share = glides && withLerp ? ShareInFrame(LerpSpeed()) : 1;
    _lastPos = rt::Lerp(_lastPos, WantedPosition(lookat), share);
    _lastLookat = rt::Lerp(_lastLookat, lookat, share);
    PlaneOffset = rt::Lerp(PlaneOffset, _targetPlaneOffset, ShareInFrame(PlaneOffsetLerpSpeed));

    const rt::Vec3 position = constantPos ? Place().Position() : _lastPos;
    rt::Vec3 angles = rt::Quat::LookRotation(_lastLookat - position).EulerAngles();
    if (SavesPenalty() && eulerX) angles.x = *eulerX;
    eulerX = angles.x;
    if (glides && rt::Length(_lastLookat - lookat) < 5)
        Direction = rt::Slerp(Direction, TargetDirection, ShareInFrame(LerpSpeed()));
    return {position, rt::Quat::Euler(angles) * rt::Vec3{0, 0, 1},
            LensIn(GameView::CameraFovInMatch(), Shape())};
}

void PitchcraftCamera::Arrive() {
    glide.reset();
    if (isFraming) return Show(ViewOf(*framed));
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

float PitchcraftCamera::TiltAt(float length) const {
    if (!ABTest::CameraAutoTanInMatch()) return DefaultCameraTan;
    const float share = (length - minLengthPos2LookAt) / (defaultPos2Lookat - minLengthPos2LookAt);
    return rt::Lerp(ABTest::CameraAutoTanAngle(), DefaultCameraTan, rt::Clamp01(share));
}

void PitchcraftCamera::SetNormalizeCameraHeight(float norVal) {
    SetLength(norVal == 1 ? maxLengthPos2LookAt : rt::Lerp(minLengthPos2LookAt, maxLengthPos2LookAt, norVal));
}

void PitchcraftCamera::AdjustCameraHeight(float norOffset) {
    if (isFraming) {
        constexpr float nearest = 4, catchesUp = 0.15f;   // m, s
        Framing changed = *framed;
        changed.distance *= std::pow(maxLengthPos2LookAt / minLengthPos2LookAt, norOffset);
        changed.distance = rt::Clamp(changed.distance, nearest, FarthestView());
        Frame(changed, std::max(glide ? glide->seconds - glide->passed : 0, catchesUp));
    } else {
        SetLength(lengthPos2Lookat + (maxLengthPos2LookAt - minLengthPos2LookAt) * norOffset);
    }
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
    AutoMoving = isFraming;
    if (deltaX == 0) return;
    const float before = Yaw::Of(Direction);
    float yaw = before + deltaX / ControlCamera->PictureSize().x * fullDragTurn;
    const float middle = ballDestInput->InputAngle, limit = ballDestInput->slideAngle;   // of the sector
    const float aside = rt::DeltaAngle(middle, yaw), asideBefore = rt::DeltaAngle(middle, before);
    if (limit < BallDestInput::MaxSlideAngle && std::abs(aside) > std::max(limit, std::abs(asideBefore)))
        yaw = std::abs(asideBefore) > limit ? before : middle + std::copysign(limit, aside);
    Direction = Yaw::Turn(yaw);
    if (isFraming) framed->yaw = yaw;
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
    if (std::exchange(isFraming, false)) BackToPlay();
}

/// The camera of play stands behind the ball already, and the picture follows it there.
void PitchcraftCamera::BackToPlay() {
    constexpr float seconds = 0.8f;
    LookAtY = TargetLookAtY;
    withLerp = false;
    const View play = ViewOf(Follow(), lengthPos2Lookat);
    withLerp = true;
    GlideTo(play, seconds);
}

}   // namespace PZ
