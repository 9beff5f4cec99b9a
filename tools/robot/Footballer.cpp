/*
 * Plays the open decision of a match by gestures. Answer either dives or waits for the camera,
 * lets a bot choose from SightOfMatch, and passes the aim to Kick, which brings it into the
 * picture and swipes. Frames pass inside many of these steps and the question can vanish
 * meanwhile, so IsAsked is tested again after them and the match is fetched anew through TheMatch.
 * The bot works in engine vectors and the picture in scene vectors, hence the conversions on the
 * way in and out.
 */
#include "tools/robot/Footballer.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/OperatorTool.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/PointerEvents.h"
#include "tools/robot/measures/Picture.h"

namespace robot {
namespace {

using Common::Extentions::ToEngineVector;
using Common::Extentions::ToSceneVector;
using State = PZ::BallDestInput::INPUT_STATE;

const PZ::Match& TheMatch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    // Throwing spares the callers a null check, but they should test IsAsked first wherever frames
    // have passed.
    if (!match) throw rt::Error("the match has gone in the middle of a decision");
    return *match;
}

rt::Vec2 PixelOf(rt::Vec3 place) {
    const rt::Vec3 seen = Eye().WorldToPixels(place);
    return {seen.x, seen.y};
}

/// As near to its middle and as far away as the picture shows, but not hidden behind a ball in the air.
rt::Vec3 SeenPlaceInSector() {
    const PZ::Match& match = TheMatch();
    const rt::Vec3 ball = Common::Extentions::ToXZVector(match.GetBallPos());
    rt::Vec3 place;
    // Distance is the outer loop: all five directions are tried at 12 m before any at 8 m. If none
    // fits, the last one tried is returned, 3 m away and 30 degrees aside.
    for (const float metres : {12.f, 8.f, 5.f, 3.f})
        for (const float aside : {0.f, 15.f, -15.f, 30.f, -30.f}) {
            place = ball + Yaw::Forward(Yaw::Turn(match.ballDestInput->InputAngle + aside)) * metres;
            // The swipe must be longer than a sixth of the screen's width, the same bound under
            // which Kick calls it short.
            const float swipe = Length(PixelOf(place) - PixelOf(match.GetBallPos()));
            if (IsInPicture(place, 0.02f) && swipe > Hand::Screen().x / 6) return place;
        }
    return place;
}

}   // namespace

bots::Sight Footballer::SightOfMatch() {
    const PZ::Match& match = TheMatch();
    const EngineMessages::PzInput& asked = *match.ballDestInput->CurrentInput;
    bots::Sight sight;
    sight.question.ball = ToEngineVector(match.GetBallPos());
    // The suggestion is the second triple of the vector, so it is taken only when six numbers are
    // there.
    if (asked.vec_size() >= 6) sight.question.suggestion = {asked.vec(3), asked.vec(4), asked.vec(5)};
    sight.question.angle = match.ballDestInput->InputAngle;
    sight.question.shoot = asked.func() == EngineMessages::SHOT;
    sight.question.player = asked.playerid();
    sight.question.target = asked.targetid();
    // One bit for each player: mates 2 and 5 give 4 + 32 = 36.
    for (const int mate : asked.offsideplayers()) sight.question.offside |= 1u << mate;
    // Ends at the first empty slot, so a mate's index in the list equals his slot.
    for (int slot = 0; slot < PZ::Match::teamPlayerCount && match.GetPlayerInfo(0, slot); ++slot)
        sight.mates.push_back(ToEngineVector(match.GetPlayer(0, slot)->Place().Position()).Flat());
    if (match.tools->IsGoalLocked())   // a duel's gate is no must
        for (const OperatorTool* gate : match.Owner().AllBelow<OperatorTool>())
            if (!gate->Operated && gate->RaisesScore() && gate->Id != asked.playerid())
                sight.gates.push_back(ToEngineVector(gate->Place().Position()).Flat());
    for (const rt::Vec3 star : HeroStarManager::Instance().FreeStars())
        sight.stars.push_back(ToEngineVector(star).Flat());
    sight.throwsIn = match.GetBallPos().y > 1.5f && std::abs(match.GetBallPos().z) > 35;
    return sight;
}

bool Footballer::IsAsked() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->ballDestInput->IsActiveAndEnabled()) return false;
    const State state = match->ballDestInput->InputStep();
    // Only one state counts at a time: in a penalty save, WAITING_INPUT is not a question to him.
    return state == (PZ::GameDataEffective::Now().SavePenalty ? State::SAVE_PENALTY : State::WAITING_INPUT);
}

// Two points are compared from one frame to the next, the ball and a place 20 units beyond it in
// the line of sight. The camera stands once both together move less than 30 pixels a second, which
// is half a pixel in a frame of 1/60 s. After 90 rounds he goes on regardless.
void Footballer::WaitForCamera() {
    constexpr float pixelsASecond = 30;
    for (int frame = 0; frame < 90 && IsAsked(); ++frame) {
        const rt::Vec3 ahead = TheMatch().GetBallPos() + Eye().Place().Forward() * 20;
        const rt::Vec2 ball = PixelOf(TheMatch().GetBallPos()), far = PixelOf(ahead);
        // Steps until the clock shows a new frame; two looks at the same frame would show no
        // movement and end the wait too early.
        for (const int64_t seen = rt::Clock::Frame(); rt::Clock::Frame() == seen;) hand.Step();
        if (IsAsked() && Length(PixelOf(TheMatch().GetBallPos()) - ball) + Length(PixelOf(ahead) - far) <
                             pixelsASecond * rt::Clock::UnscaledDeltaTime())
            return;
    }
}

void Footballer::Answer() {
    if (TheMatch().ballDestInput->InputStep() == State::SAVE_PENALTY) return Dive();
    WaitForCamera();
    if (onAiming && IsAsked()) onAiming();
    // Both the wait and onAiming may have let the question pass.
    if (!IsAsked()) return;
    const football::Reply reply = Choose();
    rt::Vec3 aim = ToSceneVector(reply.aim);
    // After a refusal the bot's aim gives way to a place that can be seen within the sector; its
    // curve is kept.
    if (wasRefused) aim = SeenPlaceInSector();
    // A kick that was not drawn and a question still open after the swipe both count as refused,
    // and the next answer depends on it.
    wasRefused = !Kick(aim, reply.curve) || IsAsked();
    ++(wasRefused ? refused : kicks);
}

football::Reply Footballer::Choose() {
    const bots::Habit other =
        misses % 6 == 5 ? bots::Habit::Blind : bots::Habit::Sloppy;   // the man of the hint may stand offside
    // Misses 0, 3 and 6 use his own habit, 1, 2 and 4 the sloppy one, and 5 the blind one; then it
    // repeats.
    return bots::Answer(misses % 3 == 0 ? habit : other, SightOfMatch(), dice);
}

bool Footballer::Kick(rt::Vec3 aim, float curve) {
    if (!BringIntoPicture(aim)) return false;
    const rt::Vec3 ball = TheMatch().GetBallPos();
    // On a screen 1080 wide, anything under 180 pixels is short and starts from the point on the
    // ground below the ball.
    const bool isShort = Length(PixelOf(aim) - PixelOf(ball)) < Hand::Screen().x / 6;
    // A header may hide its aim: then from the ring, as who is told to swipe on
    hand.Swipe(PixelOf(isShort ? Common::Extentions::ToXZVector(ball) : ball), PixelOf(aim), curve);
    return true;
}

/// Drags across the upper half of the picture, where the ball never is; then steps back.
bool Footballer::BringIntoPicture(rt::Vec3 aim) {
    const auto seesBall = [] {
        const rt::Vec2 ball = PixelOf(TheMatch().GetBallPos());
        // Interface over the ball would catch the touch, so nothing may be hit there.
        return rt::Screen::IsAwayFromEdges(ball) && rt::PointerEvents::HitsAt(ball).empty();
    };
    if (!seesBall()) {
        // The curtain may be falling over a match that starts over, or a video's sheet goes.
        for (int second = 0; second < 3 && IsAsked() && !seesBall(); ++second) hand.Wait(1);
        if (IsAsked() && !seesBall()) throw rt::Error("the ball is where no swipe can begin");
        // False even if the ball has come back: no swipe is made with an aim chosen before the
        // wait.
        return false;
    }
    if (IsInPicture(aim, 0.02f)) return true;
    ++turns;
    const rt::Vec2 screen = Hand::Screen(), grip{screen.x / 2, screen.y * 0.68f};
    for (int attempt = 0; attempt < 14 && IsAsked() && !IsInPicture(aim, 0.02f); ++attempt) {
        // The signed angle from the view to the aim; its sign decides which way the drag goes.
        const float aside =
            rt::DeltaAngle(Yaw::Of(Eye().Place().Forward()), Yaw::Of(aim - Eye().Place().Position()));
        // Within 5 degrees further turning gains little, so the fingers close instead, from 0.6 to
        // 0.2 of the width. The eleventh attempt does so at any angle, in case dragging alone has
        // not helped.
        if (attempt == 10 || std::abs(aside) < 5)
            hand.Pinch(grip, screen.x * 0.6f, screen.x * 0.2f);
        else
            hand.Drag(grip, grip - rt::Vec2{std::copysign(screen.x * 0.14f, aside), 0}, 4);
        // The angle must be measured on a camera at rest, or the next drag would answer a movement
        // still under way.
        WaitForCamera();
    }
    return IsAsked() && IsInPicture(aim, 0.02f);
}

/// He knows the taker: the level's set-up tells where the ball will go.
void Footballer::Dive() {
    if (onAiming) onAiming();
    const EngineMessages::MatchConfig& config = TheMatch().GetMatchConfig();
    // With fewer than two parameters the way stays zero and becomes straight up further down.
    rt::Vec2 way =
        config.shootparam_size() >= 2 ? rt::Vec2{config.shootparam(0), config.shootparam(1)} : rt::Vec2{};
    const rt::Object* hint = TheMatch().Owner().FindBelow("TutorialArrow");
    if (hint && hint->IsActive()) {   // any other way is refused
        const auto& arrow = *hint->Get<PZ::TutorialHint>();
        way = PixelOf(arrow.PointAt(1)) - PixelOf(arrow.PointAt(0));
    } else if (habit == bots::Habit::Rash) {
        // The rash one dives away from the ball, but only where no hint shows the way.
        way = -way;
    }
    // Without this the division by the length below would be by zero.
    if (way == rt::Vec2{}) way = {0, 1};
    const rt::Vec2 middle = Hand::Screen() / 2;
    // Only the direction of the way counts. The drag is always 0.6 of half the width, 324 pixels
    // on a screen 1080 wide.
    hand.Drag(middle, middle + way * (middle.x * 0.6f / Length(way)), 5);
    ++dives;
}

}   // namespace robot
