// How the camera frames a decision.

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/foundation/Extentions.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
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
    const int decision = static_cast<int>(request.sequenceid());
    if (frame) ballPosFrame = PlaceInFrame(*frame->BallPosRotation(), 0);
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
        FrameDecision(request, ball, MenOf(frame), std::max(seconds, shortestGlide));
    }
    AIForceShoot = camera.AutoMoving && request.targetid() < 0 && request.func() == EngineMessages::SHOT &&
                   (!request.onetouch() || ABTest::BulletTimeTriggerScene() == 0);
    return ball;
}

void BallDestInput::SlowDownForShot() {
    const GameDataEffective& context = GameDataEffective::Now();
    if (!AIForceShoot || context.ScoreMode || context.RealPvP) return;
    _match->TimeScale *= ABTest::BulletTimeRatio();
    PlayCamera().BulletTime = true;
}

/// The goal counts most where a shot makes sense, then the hint's man, then all others in the sector.
void BallDestInput::FrameDecision(const EngineMessages::PzInput& request, rt::Vec3 ball, const Men& men,
                                  float seconds) {
    constexpr float fairShot = 20, longPass = 30, knowsHisWay = 45;   // m
    const Sector sector = SectorOf(request, ball);
    const float metres = Length(ToXZVector(Court::GoalCenter - ball));
    PitchcraftCamera::Motif motif{.ball = ball, .yaw = sector.middle};
    if (sector.holdsGoal) motif.shot = 1 / (1 + std::pow(metres / fairShot, 3.f));
    motif.goal = sector.holdsGoal ? 3 + 3 * motif.shot : metres < knowsHisWay ? 2.0f : 0;
    if (_hintTarget && request.sequenceid() == 0 && _tutorialHint->ShowHand())
        motif.places.push_back({_tutorialHint->Target, 3});
    for (int slot = 0; slot < std::ssize(men[0]); ++slot) {
        const rt::Vec3 mate = men[0][static_cast<size_t>(slot)], way = ToXZVector(mate - ball);
        if (slot == request.targetid())
            motif.places.push_back(
                {mate, 2.6f - 2.1f * motif.shot * motif.shot, 0.7f});   // he may as well shoot
        else if (slot != request.playerid() && Length(way) < longPass &&
                 std::abs(rt::DeltaAngle(sector.middle, Yaw::Of(way))) < sector.half)
            motif.places.push_back({mate, 0.08f});
    }
    for (const rt::Vec3 gate : _match->tools->OpenGates()) motif.places.push_back({gate, 0.4f});
    if (request.targetid() >= 0 && request.vec_size() >= 6)   // where he will meet the ball
        motif.places.push_back(
            {ball + Common::Extentions::ToSceneVector({request.vec(3), request.vec(4), request.vec(5)}),
             0.4f});
    for (const auto& team : men) motif.men.insert(motif.men.end(), team.begin(), team.end());

    const PitchcraftCamera::Framing framing = PlayCamera().FramingOf(motif);
    CalculatedCameraAngle = framing.yaw;
    PlayCamera().Frame(framing, seconds);
}

/// In that frame, else now.
BallDestInput::Men BallDestInput::MenOf(const EngineFrame& frame) const {
    Men men;
    if (!frame) {
        for (int team = 0; team < Match::teamCount; ++team)
            for (int slot = 0; slot < Match::teamPlayerCount && _match->GetPlayerInfo(team, slot); ++slot)
                men[static_cast<size_t>(team)].push_back(_match->GetPlayer(team, slot)->Place().Position());
        return men;
    }
    const auto* counts = frame->Playercount();
    int carried = 0;
    for (flatbuffers::uoffset_t team = 0; counts && team < std::min<size_t>(counts->size(), men.size());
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
    constexpr float worth = 5, seconds = 0.4f;   // more than all else together
    PitchcraftCamera::Motif motif{.ball = ballPos, .yaw = InputAngle};
    for (const rt::Vec3 place : places) motif.places.push_back({place, worth, 0.5f});
    PlayCamera().Frame(PlayCamera().FramingOf(motif), seconds);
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
