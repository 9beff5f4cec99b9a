#include "game/match/input/PitchcraftCamera.h"

#include <limits>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/Canvas.h"

namespace PZ {
namespace {

constexpr float oldpos2Lootat = 26;   // sic; the distance at a field of view of 40
constexpr float fullDragTurn = -60;   // degrees for a drag across the screen
constexpr float toSpot = 11;          // m from the goal line, where a penalty lies

// By which the parts of a `View` follow play, and the one of them that is an angle
constexpr std::array<float, 7> followRates{7, 7, 7, 3, 4, 4, 4};
constexpr size_t yawPart = 3;
constexpr float springLag = 2 / followRates[0];   // s: it is given the ball of that moment

rt::Static<rt::Ref<PitchcraftCamera>> playCamera;

bool SavesPenalty() {
    return GameDataEffective::Now().SavePenalty;
}

/// In goal at a penalty: the goal fills nine tenths of the picture's width, and the ball lies between his
/// head and the bar.
rt::Vec3 BehindOwnGoal(float lens, float shape) {
    constexpr float overHead = 2.1f;   // m
    // From nearer he would stand in the net.
    const float width = 2 * std::tan(lens / 2 * Yaw::Radians) * std::min(shape, rt::Screen::WidestShape);
    const float back = 2 * Court::goalHalfWidth / 0.9f / width;
    const float height = (overHead * (back + toSpot) - Court::ballRadius * back) / toSpot;
    return {-Court::pitchHalfW - back, height, 0};
}

/// Fall for each metre ahead. The ground ends at the boards: of a steeper look from behind them the lower
/// edge would show that.
float SteepestLook(rt::Vec3 eye, rt::Vec3 ahead, float lens, float shape) {
    const float half = lens / 2 * Yaw::Radians, corner = std::tan(half) * shape * std::abs(ahead.z);
    const float toGround = (-Court::Boards.x - eye.x) / std::max(ahead.x - corner, 0.1f);
    return toGround > 0 ? std::tan(std::atan(eye.y / toGround) - half) : std::numeric_limits<float>::max();
}

/// From one value of a `View` to another.
float WayOf(size_t part, float from, float to) {
    return part == yawPart ? TurnOf(from, to) : to - from;
}

/// The height at which a level begins.
float StartHeight() {
    return ABTest::CameraAutoModified() ? GameData::CameraStartHMAct() / 2 : 0.5f;
}

}   // namespace

void PitchcraftCamera::Describe(rt::Fields<PitchcraftCamera>& saved) {
    saved("_match", &PitchcraftCamera::_match);
    saved("_vcam", &PitchcraftCamera::_vcam);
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
    glide.reset();   // it has stood still until now
    following.reset();
}

/// It still hears of kicks: a shot switches it off while that very kick is being told.
void PitchcraftCamera::Disabled() {
    slides.Stop();
}

// --- A level

void PitchcraftCamera::RefreshCameraParam() {
    const float fov = MatchLevels::CameraFovInMatch();
    const auto [nearest, farthest] = GameData::GetCameraHeightLimit(fov);
    if (ABTest::CameraAutoModified() && nearest < farthest) {
        minLengthPos2LookAt = nearest;
        maxLengthPos2LookAt = farthest;
    } else {
        const float usual = 25 / std::max(fov - 15, 1.f) * oldpos2Lootat;
        minLengthPos2LookAt = usual * 16 / oldpos2Lootat;
        maxLengthPos2LookAt = usual * 36 / oldpos2Lootat;
    }
    SetNormalizeCameraHeight(StartHeight());
}

void PitchcraftCamera::StartLevel() {
    framed.reset();
    lastKick.reset();
    coming.reset();
    isFraming = false;
    shotYaw.reset();
    LevelStartAngle = _match->KickAngle;
    LevelStartHeight = _match->KickHeight;
    LevelStartTan = _match->KickTan;
    SetNormalizeCameraHeight(LevelStartHeight >= 0 ? LevelStartHeight : StartHeight());
}

std::optional<Framing> PitchcraftCamera::StartView(rt::Vec3 ball, float yaw) const {
    if (std::max({LevelStartAngle, LevelStartHeight, LevelStartTan}) < 0) return {};
    Framing view = BehindBall(ball, ball, Usual());
    if (LevelStartAngle < 0) view.yaw = yaw;
    return view;
}

// --- Who has the camera

void PitchcraftCamera::HijackCamera(bool hijack, bool retrack) {
    _isHijacked = hijack;
    if (!hijack && retrack) FollowPlay();
}

/// While the brain shows another camera, the picture is that one's.
void PitchcraftCamera::PlaceAt(rt::Vec3 position, rt::Quat rotation) {
    if (_vcam) _vcam->Place().SetPositionAndRotation(position, rotation);
    const rt::VirtualCamera* live = CameraBrain && CameraBrain->IsEnabled() ? CameraBrain->Live() : nullptr;
    if (!live || _vcam == live) Place().SetPositionAndRotation(position, rotation);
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
    const auto touches = rt::Input::Playing();
    if (std::ranges::count_if(touches, rt::Screen::IsAwayFromEdges, &rt::Touch::position) < 2) {
        oldDistance.reset();
        return OnZoomInOut().Invoke(0);
    }
    const float distance = rt::Length(touches[0].position - touches[1].position);
    AdjustCameraHeight((oldDistance.value_or(distance) - distance) / (rt::Canvas::ScreenSize().x / 2));
    oldDistance = distance;
}

void PitchcraftCamera::UpdateFromFrame(float dt) {
    const Look seen = Seen();
    const rt::Vec3 ball = _match->GetBallPos();
    ballSpeed = (ball - std::exchange(lastBall, ball)) / std::max(dt, RemoteMatch::FrameDt);
    if (IsEnabled() && !_isHijacked) {
        if (glide && (glide->passed += dt) >= glide->seconds) glide.reset();
        Step(dt);
    }
    lately = seen;
    lastStep = dt;
}

void PitchcraftCamera::Step(float dt) {
    if (isFraming || UseCineCameraPos)
        Show(Wanted());
    else
        GoWithPlay(dt);
}

void PitchcraftCamera::Arrive() {
    Get<PosterCamera>()->Cut();
    glide.reset();
    following.reset();
    lastStep = 0;
    Step(0);
}

// --- Framing a decision

float PitchcraftCamera::Shape() const {
    const rt::Vec2 screen = ControlCamera->PictureSize();
    return screen.x / screen.y;
}

void PitchcraftCamera::Frame(const Framing& framing, float seconds) {
    framed = framing;
    coming.reset();
    if (UseCineCameraPos) return;
    isFraming = true;
    SetLength(std::min(LengthFor(framing), LengthAt(StartHeight())));   // a kick goes on from there
    Motion motion = MotionOfPicture();
    motion.speed[0] -= ballSpeed.x;
    motion.speed[2] -= ballSpeed.z;
    GlideFrom(motion, seconds);
}

void PitchcraftCamera::ReturnToGoal(float seconds) {
    GlideFrom(MotionOfPicture(), seconds);
}

void PitchcraftCamera::ComeFrom(rt::Vec3 ball) {
    constexpr float farther = 1.2f;
    if (!isFraming || !glide) return;
    Framing start = *framed;
    start.ball = {ball.x, 0, ball.z};
    start.distance *= farther;
    Get<PosterCamera>()->Cut();
    GlideFrom({.at = ViewOf(start)}, glide->seconds);
}

float PitchcraftCamera::SecondsToGo() const {
    constexpr float shortest = 0.8f, longest = 1.1f, turnPerSecond = 90;
    if (!coming) return shortest;
    return rt::Clamp(std::abs(TurnOf(Yaw::Of(Place().Forward()), coming->view.yaw)) / turnPerSecond, shortest,
                     longest);
}

float PitchcraftCamera::CalmPace() const {
    constexpr float fastestTurn = 120, slowest = 0.35f, begins = 0.1f;   // degrees/s; s
    if (!glide) return 1;
    const float fastest = 1.5f * std::abs(glide->rest.at[yawPart]) / glide->seconds;   // halfway
    const float calm = rt::Clamp(fastestTurn / std::max(fastest, 1.f), slowest, 1);
    return rt::Lerp(1, calm, rt::Clamp01(glide->passed / begins));
}

Look PitchcraftCamera::Seen() const {
    return {Place().Position(), Place().Forward(), ControlCamera->fieldOfView};
}

PitchcraftCamera::View PitchcraftCamera::ViewOf(const Look& look, float distance) {
    const float flat = std::max(std::hypot(look.ahead.x, look.ahead.z), 0.1f);
    const rt::Vec3 middle = look.eye + look.ahead * (distance / flat);
    return {middle.x, middle.y, middle.z, Yaw::Of(look.ahead), distance, look.eye.y, look.lens};
}

PitchcraftCamera::View PitchcraftCamera::ViewOf(const Framing& framing) const {
    return ViewOf(LookOf(framing), framing.distance);
}

Look PitchcraftCamera::LookOf(const Framing& framing) const {
    const Eye eye = EyeOf(framing, Shape());
    return {eye.at, Yaw::Turn(framing.yaw) * rt::Vec3{1, -std::tan(eye.tilt * Yaw::Radians), 0}, eye.lens};
}

Look PitchcraftCamera::LookOf(const View& view) {
    const rt::Vec3 middle{view[0], view[1], view[2]};
    rt::Vec3 eye = middle - Yaw::Forward(Yaw::Turn(view[3])) * view[4];
    eye.y = view[5];
    return {eye, middle - eye, view[6]};
}

/// Whoever makes it, round the ball, so that this stays in the picture when it turns. A cut has no speed.
PitchcraftCamera::Motion PitchcraftCamera::MotionOfPicture() const {
    constexpr float fastest = 100;                // m/s
    constexpr float nearest = 4, farthest = 40;   // m: the ball may lie behind
    const Look seen = Seen();
    const rt::Vec3 ahead = rt::Normalized(Common::Extentions::ToXZVector(seen.ahead));
    const float toBall = rt::Clamp(Dot(_match->GetBallPos() - seen.eye, ahead), nearest, farthest);
    Motion motion{.at = ViewOf(seen, toBall)};
    if (lastStep <= 0 || Length(seen.eye - lately.eye) > fastest * lastStep) return motion;
    const View before = ViewOf(lately, toBall);
    for (size_t part = 0; part < before.size(); ++part)
        motion.speed[part] = WayOf(part, before[part], motion.at[part]) / lastStep;
    return motion;
}

/// From where it will lie, which the camera goes with. In a rewind it leaps, and rushes.
rt::Vec3 PitchcraftCamera::BallAway() const {
    const bool rewinds = _match->remoteMatch && _match->remoteMatch->GamePhase == GamePhase::Retry;
    return rewinds || !isFraming ? rt::Vec3{} : _match->GetBallPos() - framed->ball;
}

/// The decision's, or in goal at a penalty.
PitchcraftCamera::View PitchcraftCamera::Wanted() const {
    return isFraming ? ViewOf(*framed) : ViewOf(FromGoal(), toSpot);
}

/// To the wanted view. It leaves with that speed, as seen from the ball, and comes to rest.
void PitchcraftCamera::GlideFrom(Motion from, float seconds) {
    const View view = Wanted();
    for (size_t part = 0; part < view.size(); ++part) from.at[part] = WayOf(part, view[part], from.at[part]);
    const rt::Vec3 ball = BallAway();
    from.at[0] -= ball.x;
    from.at[2] -= ball.z;
    glide = {.rest = from, .seconds = seconds};
    Show(view);
}

void PitchcraftCamera::Show(View view) {
    if (glide) {
        const float share = glide->passed / glide->seconds, left = 1 - share;
        const float ofRest = left * left * (1 + 2 * share), ofSpeed = glide->seconds * share * left * left;
        for (size_t part = 0; part < view.size(); ++part)
            view[part] += ofRest * glide->rest.at[part] + ofSpeed * glide->rest.speed[part];
        // It goes with the ball until that is where it will lie.
        const rt::Vec3 ball = BallAway() * (1 - std::pow(share, 4.f));
        view[0] += ball.x;
        view[2] += ball.z;
    }
    Show(LookOf(view));
}

void PitchcraftCamera::Show(const Look& look) {
    if (_vcam) _vcam->fieldOfView = look.lens;
    PlaceAt(look.eye, rt::Quat::LookRotation(look.ahead));
}

// --- Play that runs

Play::Usual PitchcraftCamera::Usual() const {
    return {.distance = lengthPos2Lookat,
            .rise = Rise(),
            .lens = MatchLevels::CameraFovInMatch(),
            .height = MatchLevels::CameraYInMatch(),
            .yaw = LevelStartAngle >= 0 ? std::optional(LevelStartAngle) : std::nullopt,
            .shape = Shape()};
}

/// It is given the ball of the moment to which a spring lags.
Framing PitchcraftCamera::PlayNow() const {
    const RemoteMatch& driver = *_match->remoteMatch;
    if (driver.HeroBurstBuff && _match->heroBoneHolder &&
        ABTest::ai_skill_hero_camera_follow(BallDestInput::EnableCapabilityUp1()) == 1) {
        const rt::Vec3 hero = _match->heroBoneHolder->Place().Position();
        return BehindBall(hero, hero, Usual());
    }
    Play play{.usual = Usual(),
              .ball = driver.BallIn(springLag),
              .soon = driver.BallIn(RemoteMatch::BUFFER_MAX_COUNT * RemoteMatch::FrameDt),
              .passesMen = shotYaw ? !IsReturned() : !driver.miss.words.empty(),
              .shot = shotYaw,
              .kick = lastKick};
    if (coming) {
        play.coming = coming->view;
        play.left = driver.SecondsUntil(coming->frame);
    } else if (following && !Court::IsPointInCourt(play.soon)) {
        play.lost = following->at[yawPart];
    }
    return FramingOf(play);
}

/// Keeper or frame have sent the last shot back.
bool PitchcraftCamera::IsReturned() const {
    const int kick = ballDestInput->InputSequenceId();
    return ballDestInput->SavedInputSequenceId == kick || ballDestInput->WoodworkInputSequenceId == kick;
}

/// One step of critically damped springs.
void PitchcraftCamera::GoWithPlay(float dt) {
    constexpr float calmTurn = 60, calmWay = 12;   // degrees, m: never faster than for so little
    // Who runs up to a ball that lies is seen as when he was asked.
    if (lastKick)
        for (const auto& [metres, seconds] :
             {std::pair(&lastKick->metres, 0.f), {&lastKick->soon, springLag}})
            *metres = std::max(*metres, rt::Length(_match->remoteMatch->BallIn(seconds) - lastKick->from));
    const View wanted = ViewOf(PlayNow());
    if (!following) following = {.at = wanted};
    for (size_t part = 0; part < wanted.size(); ++part) {
        float &at = following->at[part], &speed = following->speed[part];
        const float rate = followRates[part], fall = std::exp(-rate * dt);
        float way = WayOf(part, wanted[part], at);
        const float calm = part == yawPart ? calmTurn : calmWay;
        if (part <= yawPart) way = rt::Clamp(way, -calm, calm);
        const float end = at - way, mixed = (speed + rate * way) * dt;
        speed = (speed - rate * mixed) * fall;
        at = end + (way + mixed) * fall;
    }
    Show(following->at);
}

/// It stands still, and turns to the sides.
Look PitchcraftCamera::FromGoal() const {
    constexpr float spot = toSpot - Court::pitchHalfW;
    constexpr float height = 2.8f;   // m: down at the keeper, not up into the sky
    const float lens = LensIn(MatchLevels::CameraFovInMatch(), Shape());
    const rt::Vec3 eye = ABTest::CameraGKPos() == 1 ? BehindOwnGoal(lens, Shape()) : _match->CineCameraPos;
    const rt::Vec3 toBall = _match->GetBallPos() - eye,
                   ahead = rt::Normalized(rt::Vec3{toBall.x, 0, toBall.z});
    const float down = std::min((eye.y - height) / (spot - eye.x), SteepestLook(eye, ahead, lens, Shape()));
    return {eye, ahead - rt::Vec3{0, down, 0}, lens};
}

void PitchcraftCamera::FollowPlay() {
    isFraming = false;
    glide.reset();
    following = MotionOfPicture();
    Show(following->at);
}

// --- Height

float PitchcraftCamera::HeightOf(float length) const {
    return (length - minLengthPos2LookAt) / (maxLengthPos2LookAt - minLengthPos2LookAt);
}

void PitchcraftCamera::SetLength(float length) {
    lengthPos2Lookat = rt::Clamp(length, minLengthPos2LookAt, FarthestView());
}

/// Of a decision, or of a player who steps back.
float PitchcraftCamera::FarthestView() const {
    return 1.7f * maxLengthPos2LookAt;
}

/// Of the eye above the ball, in degrees. Nearer than a level begins it flattens.
float PitchcraftCamera::Rise() const {
    if (LevelStartTan >= 0) return LevelStartTan * 60 * MatchLevels::CameraFovInMatch() / 40;
    const float usual = MatchLevels::CameraTanInMatch();
    if (!ABTest::CameraAutoTanInMatch()) return usual;
    const float share = GetNormalizedHeight() / std::max(StartHeight(), 0.01f);
    return rt::Lerp(ABTest::CameraAutoTanAngle(), usual, rt::Clamp01(share));
}

float PitchcraftCamera::LengthAt(float height) const {
    return height == 1 ? maxLengthPos2LookAt : rt::Lerp(minLengthPos2LookAt, maxLengthPos2LookAt, height);
}

/// From there play's own lens shows men as large.
float PitchcraftCamera::LengthFor(const Framing& framing) {
    const auto width = [](float lens) { return std::tan(lens / 2 * Yaw::Radians); };
    return framing.distance * width(framing.lens) / width(MatchLevels::CameraFovInMatch());
}

void PitchcraftCamera::SetNormalizeCameraHeight(float norVal) {
    SetLength(LengthAt(norVal));
}

void PitchcraftCamera::AdjustCameraHeight(float norOffset) {
    if (isFraming) {
        constexpr float nearest = 4, catchesUp = 0.15f;   // m, s
        Framing changed = *framed;
        changed.distance *= std::pow(maxLengthPos2LookAt / minLengthPos2LookAt, norOffset);
        changed.distance = rt::Clamp(changed.distance, nearest, FarthestView());
        Frame(changed, std::max(glide ? glide->seconds - glide->passed : 0, catchesUp));
        SetLength(LengthFor(changed));
    } else {
        SetLength(lengthPos2Lookat + (maxLengthPos2LookAt - minLengthPos2LookAt) * norOffset);
    }
    OnZoomInOut().Invoke(norOffset);
}

float PitchcraftCamera::GetCameraDefaultHeight() const {
    return std::tan(MatchLevels::CameraTanInMatch() * Yaw::Radians) *
           (minLengthPos2LookAt + maxLengthPos2LookAt) / 2;
}

// --- The player's doing

void PitchcraftCamera::OnSlideCamera(const float& deltaX) {
    if (std::ranges::any_of(rt::Input::Playing(), &rt::Touch::isOverUi)) return;
    if (!isFraming || deltaX == 0) return;
    const float before = framed->yaw;
    float yaw = before + deltaX / rt::Canvas::ScreenSize().x * fullDragTurn;
    const float middle = ballDestInput->InputAngle, limit = ballDestInput->slideAngle;   // of the sector
    const float aside = rt::DeltaAngle(middle, yaw), asideBefore = rt::DeltaAngle(middle, before);
    if (limit < BallDestInput::MaxSlideAngle && std::abs(aside) > std::max(limit, std::abs(asideBefore)))
        yaw = std::abs(asideBefore) > limit ? before : middle + std::copysign(limit, aside);
    framed->yaw = yaw;
}

void PitchcraftCamera::OnInputBallKick(const bool&, const float& slideSqr, const float&) {
    LevelStartAngle = LevelStartHeight = LevelStartTan = -1;
    shotYaw.reset();
    if (ballDestInput->HasShot()) {
        const rt::Vec3 ball = _match->GetBallPos();
        shotYaw = BehindBall(ball, ball, Usual()).yaw;
    }
    if (framed) lastKick = {*framed, _match->GetBallPos()};
    FollowPlay();
    if (ABTest::CameraAutoLen() && ABTest::CameraAutoModified())
        SetNormalizeCameraHeight(std::min(GetNormalizedHeight() + GameData::GetCameraH2(slideSqr), 1.f));
}

}   // namespace PZ
