#include "game/match/cameras/MatchPicture.h"

#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/protocol/level_generated.h"
#include "runtime/tween/Tween.h"

namespace PZ {
namespace {

void PlaceAt(rt::VirtualCamera& camera, const rt::View& view) {
    camera.Place().SetPositionAndRotation(view.position, view.rotation);
    camera.fieldOfView = view.fieldOfView;
}

rt::View Seen() {
    return PitchcraftCamera::Instance()->ControlCamera->Seen();
}

}   // namespace

void MatchPicture::Give(Of whose) {
    constexpr int parked = 1, live = 11;   // the play camera has 10
    if (shown == Of::Shot) rt::Tweens::KillOf(match.shootVCam->Owner());
    if (shown == Of::Scorer) match.celebrationCamera->Deactive();
    shown = whose;
    cameFromShot = false;

    PitchcraftCamera& play = *PitchcraftCamera::Instance();
    const LevelView level = GameView::CurrentLevelData();
    const bool isFixed = level.Level() && level.Level()->CameraConstant();
    play.SetEnabled(whose == Of::Play && !isFixed);
    play.ControlCamera->SetEnabled(whose != Of::Others);
    play.CameraBrain->SetEnabled(whose != Of::Others);
    match.mainVCam->SetEnabled(whose != Of::Others);
    match.shootVCam->priority = whose == Of::Shot ? live : parked;
    match.failVCam->priority = whose == Of::Miss ? live : parked;
    match.celebrationCamera->Lens().priority = whose == Of::Scorer ? live : parked;
}

void MatchPicture::SwitchToPzCamera() {
    promised.Stop();
    shot.Stop();
    Give(Of::Play);
}

void MatchPicture::FollowBall() {
    // Some news of a lost level come after its picture.
    if (promised.IsRunning() || match.remoteMatch->GamePhase == GamePhase::WaitUserRetry) return;
    if (shown != Of::Shot) return;
    Give(Of::Play);
    cameFromShot = true;
    PitchcraftCamera::Instance()->FollowPlay();
}

void MatchPicture::SwitchToShootCamera(rt::Vec3 target) {
    shot.Stop();
    shot = match.StartCoroutine(FilmShot(target));
}

rt::Routine MatchPicture::FilmShot(rt::Vec3 target) {
    constexpr float goalLine = 55;   // m
    co_await rt::Until([this] { return match.FrameCount >= match.ballDestInput->heroTimeFrameCount; });
    if (shown != Of::Play) co_return;
    PlaceAt(*match.shootVCam, Seen());
    Give(Of::Shot);
    // It waits for the run-up of a set piece, or it would pass the ball.
    const rt::Vec3 rest = match.GetBallPos();
    co_await rt::Until([&] { return rt::Length(match.GetBallPos() - rest) > 0.2f || shown != Of::Shot; });
    if (shown != Of::Shot) co_return;
    // A ball that is aimed over the bar has its target far behind the stand.
    const rt::Vec3 from = match.shootVCam->Place().Position();
    const float share = 0.2f * rt::Clamp01((goalLine - from.x) / std::max(target.x - from.x, 1.f));
    rt::MoveWorldTo(match.shootVCam->Owner(), rt::Lerp(from, target, share), 1).SetEase(rt::Ease::InCubic);
}

void MatchPicture::SwitchToFaileCamera(const rt::View& view) {
    PlaceAt(*match.failVCam, view);
    Give(Of::Miss);
}

void MatchPicture::SwitchToScorer(rt::Object& man) {
    Give(Of::Scorer);
    match.celebrationCamera->Active(man);
}

void MatchPicture::LeaveToOthers() {
    Give(Of::Others);
}

void MatchPicture::StandStill() {
    PitchcraftCamera::Instance()->SetEnabled(false);
}

void MatchPicture::Promise(rt::Routine show) {
    promised.Stop();
    promised = match.StartCoroutine(std::move(show));
}

}   // namespace PZ
