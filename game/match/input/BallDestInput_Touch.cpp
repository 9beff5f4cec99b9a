// What a finger does in each state.

#include <algorithm>
#include <array>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/Connection.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/SlideArea.h"
#include "game/match/input/marks/TouchTrail.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Screen.h"
#include "runtime/physics/Physics.h"
#include "runtime/ui/Canvas.h"

namespace PZ {

using State = BallDestInput::INPUT_STATE;
using Phase = rt::Touch::Phase;

/// What lies under a finger.
struct BallDestInput::Aim {
    int hitCount = 0;
    std::optional<rt::Vec3> point;
    rt::Vec3 ground;   // zero when the ray has met none
    bool isGoal = false;
    bool isMate = false;
    bool isGround = false;   // nothing stands in its way
    rt::Vec3 matePlace;      // where he stands
};

namespace {

constexpr double QuickDecisionDoubleTapInterval = 0.3;   // s
constexpr float longestRay = 400;                        // m
using RayHits = std::array<rt::RayHit, 5>;

rt::Rect Picture() {
    return PitchcraftCamera::Instance()->ControlCamera->Picture();
}

/// Whole pixels.
float ShareOfScreen(int parts) {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    return static_cast<float>(static_cast<int>(screen.x + screen.y) / parts);
}
float StartRadius() {
    return ShareOfScreen(20);
}
float ShortSwipeRadius() {
    return ShareOfScreen(25);
}
/// No hand lifts a finger or a button quite where it came down.
bool IsStill(rt::Vec2 down, rt::Vec2 up) {
    return Length(up - down) < ShareOfScreen(150);
}

std::span<rt::RayHit> CastThrough(rt::Vec2 pixel, RayHits& hits) {
    const rt::Ray ray = PitchcraftCamera::Instance()->ControlCamera->PixelRay(pixel);
    return std::span(hits).first(static_cast<size_t>(rt::Physics::RayCast(ray, longestRay, hits)));
}

bool NameHas(const rt::Object* object, std::string_view part) {
    return object && object->Name().find(part) != std::string::npos;
}

bool IsLifted(const rt::Touch& touch) {
    return touch.phase == Phase::Ended || touch.phase == Phase::Cancelled;
}

bool BeginsOnButton(const rt::Touch& touch) {
    return touch.phase == Phase::Began && touch.isOverUi;
}

/// Who aims at boards or stands beside the goal means a shot that misses by so much, no long ball to the
/// grass that a ray would meet behind them.
std::optional<rt::Vec3> BesideGoal(rt::Vec3 eye, rt::Vec3 ground) {
    constexpr float beside = 6;   // m from a post
    if (ground.x <= Court::GoalCenter.x || eye.x >= Court::GoalCenter.x) return {};
    const rt::Vec3 point = rt::Lerp(eye, ground, (Court::GoalCenter.x - eye.x) / (ground.x - eye.x));
    if (std::abs(point.z) > Court::goalHalfWidth + beside) return {};
    return point;
}

}   // namespace

void BallDestInput::DetectQuickDecisionDoubleTap() {
    const auto touches = rt::Input::Playing();
    if (Waitinput || touches.size() != 1 || touches[0].phase != Phase::Began || touches[0].isOverUi) return;
    if (!ABTest::ai_interrupt_enabled()) return;
    const double now = rt::Clock::RealTime();
    const auto first = std::exchange(_lastQuickDecisionTapTime, now);
    if (!first || now - *first > QuickDecisionDoubleTapInterval) return;
    _lastQuickDecisionTapTime.reset();
    Common::Connection::Instance().WriteMessage(OpCode::CsPzQuickDecision);
}

void BallDestInput::UpdateInput() {
    KickEffects::UpdateBallTrail(*_match, Waitinput);
    FrameForNewWindow();
    const auto touches = rt::Input::Playing();
    if (IsSwipeBroken(touches)) {
        CancelSwipe();
        const bool wasLetGoOutside = touches.size() == 1 && touches[0].phase == Phase::Ended;
        if (wasLetGoOutside) Refuse("Aim_Sky");
    }
    if (touches.empty()) {
        waitsForLift = isDiving = false;
        if (_inputStep == State::SLIDE_CAMERA) EndSlide();   // two fingers have left together
        return;
    }
    if (touches.size() == 1 && touches[0].phase == Phase::Began) waitsForLift = false;
    waitsForLift |= std::ranges::any_of(touches, BeginsOnButton);
    if (waitsForLift) return;

    // A swipe may run there, and a mate who is seen there may be picked.
    const bool countsAtEdges = _inputStep == State::KICK_BALL || _inputStep == State::SAVE_PENALTY ||
                               _inputStep == State::WAITING_TARGET_MATE;
    const rt::Touch* followed = nullptr;
    int validCount = 0;
    for (const rt::Touch& touch : touches) {
        if (!countsAtEdges && !rt::Screen::IsAwayFromEdges(touch.position)) continue;
        ++validCount;
        if (!followed || Length(touch.position - _lastTouch) < Length(followed->position - _lastTouch))
            followed = &touch;
    }
    if (!followed) {
        if (_inputStep != State::SLIDE_CAMERA) return;
        _inputStep = State::WAITING_INPUT;
        KickEffects::ResetBallTrail(*_match);
        _touchTrack->SetActive(false);
        return;
    }
    _lastTouch = followed->position;

    switch (_inputStep) {
        case State::INPUT_NONE:
            return;
        case State::WAITING_INPUT:
        case State::WAITING_INPUT_WITH_NO_SLIDE:
            return TouchWhileWaiting(*followed);
        case State::WAITING_TARGET_MATE:
            return TouchForMate(*followed);
        case State::SLIDE_CAMERA:
            return validCount == 1 ? TouchToSlide(*followed) : void();
        case State::KICK_BALL:
            return TouchToKick(*followed);
        case State::SAVE_PENALTY:
            return TouchToSave(*followed);
    }
}

/// Another finger, a lost focus, a finger lifted outside the window or another size of it: none of them
/// means a kick. Out there for a moment it goes on, since a mouse runs on.
bool BallDestInput::IsSwipeBroken(std::span<const rt::Touch> touches) const {
    if (_inputStep != State::KICK_BALL && !(_inputStep == State::SAVE_PENALTY && isDiving)) return false;
    const bool isSameFinger = touches.size() == 1 && touches[0].phase != Phase::Began;
    if (!isSameFinger || touches[0].phase == Phase::Cancelled || Picture() != swipePicture) return true;
    return IsLifted(touches[0]) && !rt::Screen::Current().IsInWindow(touches[0].position) &&
           _inputStep == State::KICK_BALL;   // a dive is only a direction
}

void BallDestInput::CancelSwipe() {
    if (_inputStep == State::KICK_BALL) EndSwipe();
    gestures.clear();
    _touchTrack->Get<TouchTrail>()->Clear();
    isDiving = false;
    waitsForLift = true;
}

void BallDestInput::EndSwipe() {
    _inputStep = preInput          ? State::WAITING_INPUT_WITH_NO_SLIDE
                 : IsPickingMate() ? State::WAITING_TARGET_MATE
                                   : State::WAITING_INPUT;
    KickEffects::ResetBallTrail(*_match);
}

/// Says why, and shows where he may aim; from the second time on also what he could do.
void BallDestInput::Refuse(std::string_view reason) {
    OnAdvice.Invoke(reason);
    StartBlink();
    const bool hasHand = _delayTutorialRuning || (_tutorialArrow->IsActive() && _tutorialHint->ShowHand());
    if (++refusals > 1 && !hasHand && !IsPickingMate()) ShowSuggestion();
}

void BallDestInput::TouchWhileWaiting(const rt::Touch& touch) {
    if (GameDataEffective::Now().SavePenalty) return;   // the keeper is asked too, but the ball is not his
    const bool maySlide = _inputStep != State::WAITING_INPUT_WITH_NO_SLIDE;
    // A ball in the air is also taken by its ring on the grass.
    const auto wayFrom = [&](rt::Vec2 start) { return Length(touch.position - start); };
    const rt::Vec2 start =
        std::ranges::min(std::array{ToScreen(ballPos), ToScreen({ballPos.x, 0, ballPos.z})}, {}, wayFrom);
    const bool isNear = wayFrom(start) <= StartRadius() * (maySlide ? 1 : 2);
    if (touch.phase != Phase::Began && (isNear || touch.phase != Phase::Moved)) return;
    gestures.clear();
    if (!isNear) {
        if (maySlide) _inputStep = State::SLIDE_CAMERA;
        touchBeganPos = touch.position;
    } else {
        _inputStep = State::KICK_BALL;
        gestures.push_back(touch.position);
        swipeStart = start;
        swipePicture = Picture();
        goesNowhere = false;
        _touchTrack->SetActive(true);
    }
}

/// Who swipes from the ball or turns the view all the same may do so: there may be nobody to pick.
void BallDestInput::TouchForMate(const rt::Touch& touch) {
    if (touch.phase != Phase::Began) return;
    PlayerInfo* mate = MateUnder(touch.position);
    mate ? PickMate(*mate) : TouchWhileWaiting(touch);
}

/// By his body, or by the ring round his feet.
PlayerInfo* BallDestInput::MateUnder(rt::Vec2 pixel) const {
    constexpr float ring = 0.8f;   // m
    RayHits hits;
    for (const rt::RayHit& hit : CastThrough(pixel, hits)) {
        const bool isGround = hit.Target().Name() == "ground";
        rt::Object* man = isGround ? _match->GetNearestPlayerToPosition(0, hit.point) : &hit.Target();
        if (!man || !NameHas(man, "playerSkin")) continue;
        PlayerInfo* player = man->Get<PlayerInfo>();
        const bool isMate = player && player->TeamId == 0 && player->PlayerId != CurrentInput->playerid();
        if (!isMate || (isGround && Length(man->Place().Position() - hit.point) > ring)) return nullptr;
        return player;
    }
    return nullptr;
}

void BallDestInput::TouchToSlide(const rt::Touch& touch) {
    if (hintType == TutorialHint::SlideCamera && !IsStill(touchBeganPos, touch.position)) {
        hintType = TutorialHint::None;   // he has seen that it turns
        EasySave::SetInt(TurnedView, 1);
        if (_tutorialArrow->IsActive()) {
            HideTutorial();
            OnAdvice.Invoke({});
        }
    }
    if (IsLifted(touch)) EndSlide();
    OnSlideCamera.Invoke(touch.movement.x);
    swipeMark = true;
}

void BallDestInput::EndSlide() {
    _inputStep = IsPickingMate() ? State::WAITING_TARGET_MATE : State::WAITING_INPUT;
    if (ABTest::SlideRangeOnTouch() > 0) ShowGuides(false);
}

/// The goal before a mate, a mate before a tool, a tool before the grass. Who stands at the ball hides what
/// lies behind him, but nobody passes to him.
BallDestInput::Aim BallDestInput::AimAt(rt::Vec2 pixel) const {
    constexpr float atBall = 0.5f;   // m
    const rt::Vec3 ball = _match->GetBallPos();
    const auto isMate = [&](const rt::Object& object) {
        return NameHas(&object, "playerSkin") && NameHas(object.Parent(), "home") &&
               Length(Common::Extentions::ToXZVector(object.Place().Position() - ball)) > atBall;
    };
    RayHits hits;
    Aim aim;
    std::optional<rt::Vec3> goal, mate, tool, ground;
    for (const rt::RayHit& hit : CastThrough(pixel, hits)) {
        ++aim.hitCount;
        const rt::Object& object = hit.Target();
        if (object.Name() == "ground")
            ground = hit.point;
        else if (goal)
            continue;
        else if (object.Name() == "myGoal")
            goal = hit.point;
        else if (!mate && isMate(object))
            mate = hit.point, aim.matePlace = object.Place().Position();
        else if (!tool && object.Layer() == Common::Layers::Number("Tool"))
            tool = hit.point;
    }
    // He stands out of reach, but the grass that is seen behind him lies inside the lines.
    if (mate && ground && !MayPassTo(aim.matePlace) && !AngleTest(*ground)) mate.reset();
    if (ground && !goal && !mate && !tool) goal = BesideGoal(PlayCamera().Place().Position(), *ground);
    aim.point = goal ? goal : mate ? mate : tool ? tool : ground;
    aim.ground = ground.value_or(rt::Vec3{});
    aim.isGoal = goal.has_value();
    aim.isMate = mate && !goal;
    aim.isGround = ground && !goal && !mate && !tool;
    return aim;
}

/// Grass just before the goal counts as a shot, unless a mate stands much nearer to it than the ball.
bool BallDestInput::IsGroundShot(rt::Vec3 point) const {
    if (point.x < 51.5f || point.x > 56 || std::abs(point.z) >= 4.8f) return false;
    const rt::Object* mate = _match->GetNearestPlayerToPosition(0, point);
    if (!mate || mate == _match->GetNearestPlayerToBall(0)) return true;
    return Length(_match->GetBallPos() - point) < 4 * Length(mate->Place().Position() - point);
}

/// The hint's man will meet the ball there. Where another is seen before that place, or the goal, one swipes
/// at him.
rt::Vec3 BallDestInput::ReadAsMeant(rt::Vec3 place) const {
    const auto* mate = _match->GetPlayerById(CurrentInput->targetid());
    if (!mate) return place;
    const Aim aim = AimAt(ToScreen(place));
    const rt::Vec3 feet = mate->Place().Position();
    const bool isRead = aim.isMate ? aim.matePlace == feet : !aim.isGoal && !IsGroundShot(aim.ground);
    return isRead ? place : feet;
}

/// Who is seen on the sector's edge may be passed to, also from a little beside it.
rt::Vec3 BallDestInput::WithinEdge(rt::Vec3 mate) const {
    constexpr float inside = 0.1f;   // degrees
    const rt::Vec3 ball = _match->GetBallPos(), way = Common::Extentions::ToXZVector(mate - ball);
    const float aside = rt::DeltaAngle(InputAngle, Yaw::Of(way));
    if (std::abs(aside) > slideAngle + besideEdge) return mate;
    const float edge = slideAngle - inside;
    return ball + Yaw::Forward(Yaw::Turn(InputAngle + rt::Clamp(aside, -edge, edge))) * Length(way);
}

/// The place by which the sector judges it. Beside the goal its net hangs before grass of the sector: who
/// aims there means the edge.
rt::Vec3 BallDestInput::GroundOf(const Aim& aim) const {
    if (aim.isMate) return WithinEdge(aim.matePlace);
    return aim.isGoal && !AngleTest(*aim.point) ? rt::Vec3{} : aim.ground;
}

void BallDestInput::TouchToKick(const rt::Touch& touch) {
    const bool hasEnded = IsLifted(touch);
    if (!hasEnded && touch.phase != Phase::Moved) return;
    const Aim aim = AimAt(touch.position);
    const float length = Length(swipeStart - touch.position);
    if (gestures.empty() || gestures.back() != touch.position) gestures.push_back(touch.position);
    rt::Vec3 offset;
    const bool isOut = !aim.point || AngleTest(*aim.point, GroundOf(aim), offset);
    goesNowhere = isOut && length > StartRadius() && ABTest::BallDestLimit();
    if (!hasEnded) {
        if (ABTest::SlideRangeOnTouch() >= 1) ShowGuides(goesNowhere);
        return;
    }
    rt::Log::Info("{0}", aim.hitCount);
    EndSwipe();
    // A ball before the goal may hang close to where it should go.
    const float shortest = ShortSwipeRadius() * (aim.isGoal ? 0.4f : 1);
    const bool isShort = length < shortest || IsStill(gestures.front(), touch.position);
    if ((!aim.point || isShort) && ABTest::BallDestLimit()) {
        rt::Log::Info("Input refused, len: {0}, balloffset: {1}", aim.hitCount, length);
        Refuse(isShort && aim.hitCount > 0 ? "Aim_Short" : "Aim_Sky");
    } else if (aim.point) {
        HitTest(aim.isGoal || (aim.isGround && IsGroundShot(aim.ground)), *aim.point, GroundOf(aim));
    }
}

void BallDestInput::TouchToSave(const rt::Touch& touch) {
    if (touch.phase == Phase::Began) {
        touchBeganPos = touch.position;
        touchBeganTime = rt::Clock::RealTime();
        swipePicture = Picture();
        isDiving = true;
    }
    if (!isDiving) return;   // it came down before the whistle, or on a button
    if (!IsLifted(touch) && rt::Clock::RealTime() - touchBeganTime <= 0.5) return;
    const bool isTap = IsLifted(touch) && IsStill(touchBeganPos, touch.position);
    if (isTap || touch.position == touchBeganPos) {   // from the keeper to the finger
        const bool repeatsReady =
            readyTap && touchBeganTime - readyTime < 0.4 && Length(touch.position - *readyTap) < 100;
        if (repeatsReady) return CancelSwipe();   // a double tap on the button
        _touchTrack->Get<TouchTrail>()->Clear();
        touchBeganPos = ToScreen(_match->GetPlayer(0, 0)->Place().Position());
    } else {
        const rt::Vec2 swipe = touch.position - touchBeganPos;
        const rt::Vec2 hinted = ToScreen(_tutorialHint->PointAt(1)) - ToScreen(_tutorialHint->PointAt(0));
        const bool isOffHint = _tutorialArrow->IsActive() && Yaw::Between(hinted, swipe) > 30;
        if (Length(swipe) < Picture().height / 20) return;
        if (isOffHint) return OnAdvice.Invoke("Aim_Dive");
    }
    const rt::Vec2 way = touch.position - touchBeganPos;
    SaveTest({way.x, way.y, 0});
}

}   // namespace PZ
