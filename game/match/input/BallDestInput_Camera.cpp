// How the camera frames a decision.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/engine/FrameBall.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace PZ {

namespace {

using Common::Extentions::ToXZVector;

// Places lie one after another as three floats each: index 4 reads numbers 12, 13 and 14. The
// array must reach that far.
rt::Vec3 PlaceInFrame(const flatbuffers::Vector<float>& numbers, int index) {
    const auto first = static_cast<flatbuffers::uoffset_t>(3 * index);
    return Common::Extentions::ToSceneVector({numbers[first], numbers[first + 1], numbers[first + 2]});
}

}   // namespace

// Returns the ball's place, not the camera's. A decision already framed is framed again if a frame
// comes with it; else view and AIForceShoot stay as they are.
rt::Vec3 BallDestInput::CalculateCameraPoseByInput(const EngineMessages::PzInput& request,
                                                   const EngineFrame& frame, float seconds) {
    constexpr float shortestGlide = 0.35f;             // s, or it would be a jerk
    constexpr float calmTurn = 100, quickTurn = 160;   // degrees/s
    PitchcraftCamera& camera = PlayCamera();
    const int decision = static_cast<int>(request.sequenceid());
    // The place from the last frame is kept, and later calls without a frame use it before asking
    // the match.
    if (frame) ballPosFrame = BallIn(frame);
    const rt::Vec3 ball = ballPosFrame.value_or(_match->GetBallPos());
    const bool wasFramed = std::exchange(framedDecision, decision) == decision;
    if (wasFramed && !frame) return ball;
    // The noted views were composed for the old shape of the picture and don't fit the new one.
    if (std::exchange(framedShape, camera.Shape()) != camera.Shape()) kickedViews.clear();

    const auto startView = camera.StartView(ball, request.angle());
    const auto kicked = kickedViews.find(decision);   // only after a rewind
    // A view noted at the kick comes first, so that a rewind shows the same picture, then the
    // start view, and last what ViewOf composes.
    const Framing view = kicked != kickedViews.end() ? kicked->second.view
                         : startView                 ? *startView
                                                     : ViewOf(request, ball, MenOf(frame));
    // Rather late than in a whirl, above all when it has changed on the way there.
    const float turn = std::abs(rt::DeltaAngle(Yaw::Of(camera.Place().Forward()), view.yaw));
    // A turn of 80 degrees takes 80 / 160 = 0.5 s at a new decision and 80 / 100 = 0.8 s on a
    // correction. The longest of the three times wins, so a caller can ask for a slower glide but
    // not for a faster one.
    seconds = std::max({seconds, shortestGlide, turn / (wasFramed ? calmTurn : quickTurn)});
    camera.Frame(view, seconds);
    AIForceShoot = !startView && request.targetid() < 0 && request.func() == EngineMessages::SHOT &&
                   (!request.onetouch() || ABTest::BulletTimeTriggerScene() == 0);
    return ball;
}

/// What came after this decision in an earlier try is forgotten.
void BallDestInput::NoteView() {
    const int decision = InputSequenceId();
    // The erased range starts at this decision itself; otherwise emplace would find the key and
    // keep the old view.
    kickedViews.erase(kickedViews.lower_bound(decision), kickedViews.end());
    auto& print = *PlayCamera().Get<PosterCamera>();
    if (const auto& view = PlayCamera().Framed())
        kickedViews.emplace(decision, KickedView{*view, print.Sun()});
    print.HoldSun({});
}

// One step back is the view noted last; with three noted, 5 steps are clamped to the first. An
// empty map must be ruled out before, as clamp needs an upper bound of at least 1.
void BallDestInput::FrameAgain(int steps) {
    const float seconds = 0.6f * _match->remoteMatch->pace;
    if (PlayCamera().UseCineCameraPos) return PlayCamera().ReturnToGoal(seconds);
    if (kickedViews.empty()) return;
    const int back = std::clamp(steps, 1, static_cast<int>(kickedViews.size()));
    const auto& [view, sun] = std::prev(kickedViews.end(), back)->second;
    PlayCamera().Frame(view, seconds);
    PlayCamera().Get<PosterCamera>()->HoldSun(sun);
}

void BallDestInput::FrameForNewWindow() {
    if (!isHeroTime || framedShape == PlayCamera().Shape()) return;
    // Differs from the current decision, so the call below doesn't take it for framed and return
    // early.
    framedDecision = -1;
    CalculateCameraPoseByInput(*CurrentInput);
}

// Composes the coming view ahead and hands it to Expect with the frame count. framedDecision isn't
// touched, so CalculateCameraPoseByInput still treats that decision as new.
void BallDestInput::Foresee(const EngineMessages::PzInput& request, const EngineFrame& frame) {
    const rt::Vec3 ball = BallIn(frame);
    if (PlayCamera().StartView(ball, request.angle())) return;   // the level's own shows play, too
    if (_match->tools->WillOpenGoal(ball)) return;               // then it will be another decision
    PlayCamera().Expect(ViewOf(request, ball, MenOf(frame)), static_cast<int>(request.framecount()));
}

float BallDestInput::PaceBeforeShot(float seconds) const {
    constexpr float slow = 0.25f, begins = 0.1f;   // s
    // Up to 0.25 s the pace is BulletTimeRatio(), from 0.35 s on it is 1, and 0.3 s lies halfway
    // between.
    return AIForceShoot ? rt::Lerp(ABTest::BulletTimeRatio(), 1, rt::Clamp01((seconds - slow) / begins)) : 1;
}

/// The goal counts most where a shot makes sense, or the gate that opens it; then the hint's man, then all
/// others in the sector. Who has to play back is not turned round: he sees before him where the ball came
/// from.
Framing BallDestInput::ViewOf(const EngineMessages::PzInput& request, rt::Vec3 ball, const Men& men) const {
    constexpr float fairShot = 20, longPass = 30, knowsHisWay = 45, gateRadius = 2;   // m
    constexpr float mostTurn = 60, across = 95, mustBeSeen = 30;                      // degrees; worth
    const Sector sector = SectorOf(request, ball, men);
    const auto gates = GatesAhead(request, ball, men);
    const float metres = Length(ToXZVector(Court::GoalCenter - ball));
    Motif motif = MotifOf(ball, static_cast<int>(request.playerid()), men);
    motif.yaw = sector.middle;
    const bool hasMate = request.targetid() >= 0 && request.targetid() < std::ssize(men[0]);
    // A gate goes before the mate; with neither, the middle of the sector stands in. The target
    // may be negative or beyond the men of this frame, so hasMate checks both ends.
    const rt::Vec3* aim = !gates.empty() ? &gates.front()
                          : hasMate      ? &men[0][static_cast<size_t>(request.targetid())]
                                         : nullptr;
    const float towards = aim ? Yaw::Of(*aim - ball) : sector.middle;
    // Measured against YawOfPlay: a mate has to lie more than 95 degrees off, a gate more than 60.
    const bool playsBack =
        aim && std::abs(rt::DeltaAngle(YawOfPlay(ball), towards)) > (gates.empty() ? across : mostTurn);
    if (playsBack) motif.yaw = towards, motif.mostTurn = mostTurn;
    motif.prizes = HeroStarManager::Instance().FreeStars();
    // 10 m gives 0.89, 20 m 0.5 and 40 m 0.11: the cube keeps it high near the goal and lets it
    // drop fast beyond.
    if (sector.holdsGoal) motif.shot = 1 / (1 + std::pow(metres / fairShot, 3.f));
    // With the goal in the sector it is worth 18 at 20 m, about 13 at 40 m and nothing from 45 m
    // on. A gate ahead leaves it 2.
    motif.goal = !gates.empty() ? 2 : metres < knowsHisWay ? 12 + 12 * motif.shot : 0;
    if (HasHint() && !hintsWhatEngineSuggests && request.sequenceid() == 0 && _tutorialHint->ShowHand())
        motif.places.push_back({_tutorialHint->Target, 10});
    // The targeted mate is worth 30 when played back to. Otherwise he gets 14 at shot 0, 11.5 at
    // 0.5 and 7.5 at 1, giving way as the goal gains. Other mates count a little, if they are
    // within 30 m of the ball and inside the sector.
    for (int slot = 0; slot < std::ssize(men[0]); ++slot) {
        const rt::Vec3 mate = men[0][static_cast<size_t>(slot)], way = ToXZVector(mate - ball);
        if (slot == request.targetid())
            motif.places.push_back({mate, playsBack ? mustBeSeen : 14 - (3.5f + 3 * motif.shot) * motif.shot,
                                    1});   // or he shoots
        else if (slot != request.playerid() && Length(way) < longPass &&
                 std::abs(rt::DeltaAngle(sector.middle, Yaw::Of(way))) < sector.half)
            motif.places.push_back({mate, 0.26f});
    }
    for (const rt::Vec3 gate : gates)
        motif.places.push_back({gate, gate == gates.front() ? mustBeSeen : 3, 0, gateRadius});
    if (gates.empty())
        for (const auto& gate : _match->tools->OpenGates(ball)) motif.places.push_back({gate.place, 1.3f});
    if (request.targetid() >= 0 && request.vec_size() >= 6)   // where he will meet the ball
        motif.places.push_back(
            {ball + Common::Extentions::ToSceneVector({request.vec(3), request.vec(4), request.vec(5)}),
             1.3f});
    return FramingOf(motif, PlayCamera().Shape());
}

/// Without what it is about.
Motif BallDestInput::MotifOf(rt::Vec3 ball, int kicker, const Men& men) {
    constexpr float atTheBall = 4;   // m: before a free kick he stands back
    // Until he is found within 4 m, the kicker is taken to stand where the ball is. One farther
    // off goes among the other men, and so does everyone when the index is -1.
    Motif motif{.ball = ball, .kicker = ToXZVector(ball)};
    for (const auto& group : men)
        for (const rt::Vec3& man : group)
            if (&group == &men[0] && &man - group.data() == kicker && Length(man - motif.kicker) < atTheBall)
                motif.kicker = man;
            else
                motif.men.push_back(man);
    motif.opponents = men[1];
    return motif;
}

/// In that frame, else now.
BallDestInput::Men BallDestInput::MenOf(const EngineFrame& frame) const {
    Men men;
    // An inactive official is skipped but his index still counts, so the others keep their places
    // in the frame.
    for (int index = 0; index < Match::officialCount; ++index)
        if (const auto* official = _match->GetOfficial(index); official && official->Owner().IsActive())
            men[2].push_back(frame && frame->OfficialPos() ? PlaceInFrame(*frame->OfficialPos(), index)
                                                           : official->Place().Position());
    // The row ends at the first missing slot, so an index in men[0] is also the player's slot, on
    // which ViewOf and MotifOf rely.
    if (!frame) {
        for (int team = 0; team < Match::teamCount; ++team)
            for (int slot = 0; slot < Match::teamPlayerCount && _match->GetPlayerInfo(team, slot); ++slot)
                men[static_cast<size_t>(team)].push_back(_match->GetPlayer(team, slot)->Place().Position());
        return men;
    }
    const auto* counts = frame->Playercount();
    // Runs on across the teams, since the frame holds them in one row: after 11 men of team 0, the
    // first of team 1 has index 11.
    int carried = 0;
    for (flatbuffers::uoffset_t team = 0; counts && team < std::min<size_t>(counts->size(), Match::teamCount);
         ++team)
        for (int slot = 0; slot < counts->Get(team); ++slot)
            men[team].push_back(PlaceInFrame(*frame->PlayerPos(), carried++));
    return men;
}

void BallDestInput::LookAt(std::span<const rt::Vec3> places) {
    if (_inputStep != INPUT_STATE::WAITING_INPUT && _inputStep != INPUT_STATE::SLIDE_CAMERA) return;
    swipeMark = true;
    Show(places);
}

void BallDestInput::Show(std::span<const rt::Vec3> places) {
    constexpr float worth = 15;   // more than all else together
    // The average sets the direction to look in; each place then weighs 15 by itself.
    rt::Vec3 middle;
    for (const rt::Vec3 place : places) middle += place / static_cast<float>(places.size());
    Motif motif = MotifTowards(middle);
    for (const rt::Vec3 place : places) motif.places.push_back({place, worth, 0.5f});
    Show(motif);
}

/// As large as for the surest shot.
void BallDestInput::ShowGoal() {
    Motif motif = MotifTowards(Court::GoalCenter);
    // What ViewOf's 12 + 12 * shot comes to at a shot of 1.
    motif.goal = 24;
    motif.shot = 1;
    Show(motif);
}

Motif BallDestInput::MotifTowards(rt::Vec3 place) const {
    Motif motif = MotifOf(ballPos, CurrentInput ? static_cast<int>(CurrentInput->playerid()) : -1, MenOf({}));
    motif.yaw = Yaw::Of(place - ballPos);
    return motif;
}

void BallDestInput::Show(const Motif& motif) const {
    // Goes past framedDecision, so a later CalculateCameraPoseByInput for the same decision
    // without a frame leaves this view standing.
    PlayCamera().Frame(FramingOf(motif, PlayCamera().Shape()), 0.4f);
}

}   // namespace PZ
