// What is shown and heard around the levels: cutscenes, fades, music, cameras.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/foundation/MonoHelper.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/SceneSetting.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/Commentary.h"
#include "game/match/hud/LevelCompleteBanner.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/match/show/GoalCelebration.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchOpening.h"
#include "game/protocol/game.pb.h"
#include "game/ui/Splash.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"
#include "runtime/tween/Tween.h"

namespace PZ {
namespace {

constexpr int parkedPriority = 1, livePriority = 11;
constexpr float goalLine = 55;   // m

/// Cuts from the play camera to one that stands exactly where that stood. False when it is live already.
bool TakeOverPicture(rt::VirtualCamera& camera) {
    if (camera.priority >= livePriority) return false;
    PitchcraftCamera& play = *PitchcraftCamera::Instance();
    play.SetEnabled(false);
    play.CameraBrain->blend = rt::CameraBrain::Blend::Cut;
    const rt::Transform& seen = play.ControlCamera->Place();
    camera.Place().SetPositionAndRotation(seen.Position(), seen.Rotation());
    camera.fieldOfView = play.ControlCamera->fieldOfView;
    camera.priority = livePriority;
    return true;
}

rt::Routine DelayPlayPenaltyTimelineSound(rt::Ref<GameView> view, float delay) {
    co_await rt::Seconds(delay);
    if (view) SoundEffect::Instance().Play(SoundID::sfx_whistle_fault);
}

}   // namespace

void GameView::ShowRealGame() {
    StartLevelStartTimeline();
    ActiveMatchBGM();
}

void GameView::StartLevelStartTimeline() {
    const EngineMessages::MatchState state = match->GetMatchConfig().matchstate();
    const auto note = [&](int played) { stateTimelinePlayed[LevelIndex()] = played; };
    const bool isShootOut = CurrentLevel() && CurrentLevel()->Time < 0;   // no foul has led to its kicks
    // The clock of a duel does not stop for a cutscene.
    if (MatchOpening::NeedTimeline() && !MatchStateTimelinePlayed() && !isShootOut && !duel) {
        const bool hasTime = MatchCutscene::HasTimeFor(MatchCutscene::longestSetPiece);
        if (hasTime && state == EngineMessages::Placement_Penalty) {
            note(state);
            const bool savesFreeKick = match->GetBallPos().x > -40 && GameDataEffective::Now().SavePenalty;
            return savesFreeKick ? StartFreeKickTimeline(true) : StartPenaltyTimeline();
        }
        if (hasTime && state == EngineMessages::Placement_FreeKick) {
            note(state);
            return StartFreeKickTimeline(false);
        }
        if (IsWalkInDue()) {
            HideButtons(false, false);
            note(EngineMessages::Playing);
            return match->remoteMatch->opening->StartAdmissionTimeline();   // its kick-off comes back here
        }
    }
    if (const std::string walkIn = MatchOpening::GetAdmissionTimeLine(); !walkIn.empty())
        LevelTimelineLoader::UnLoadScene(walkIn);
    ShowGameUI();
}

/// After a first entry that plays before the kick-off.
bool GameView::IsWalkInDue() const {
    if (LevelIndex() != 1 || CurrentMode().InPvP) return false;
    const GameData::Level* first = GameData::GetLevelById(Entries()[0].LevelId());
    return first && first->Time <= 0;
}

bool GameView::MatchStateTimelinePlayed() const {
    return stateTimelinePlayed.contains(LevelIndex());
}

void GameView::StartFreeKickTimeline(bool reverse) {
    const rt::Vec3 fromGoal = match->GetBallPos() - rt::Vec3{reverse ? -55.f : 55.f, 0, 0};
    const float angle = rt::SignedAngle({-1, 0, 0}, fromGoal, {0, 1, 0});
    PlaySetPieceTimeline(LevelTimeLineConfig::GetFreekickTimeline(reverse ? -angle : angle));
}

void GameView::StartPenaltyTimeline() {
    const std::string path = LevelTimeLineConfig::GetPenaltyKickTimeLine();
    PlaySetPieceTimeline(path);
    const auto is = [&](std::string_view name) { return path.find(name) != path.npos; };
    Common::MonoHelper::StartCoroutine(DelayPlayPenaltyTimelineSound(this, is("penalty_foul") ? 2.0f
                                                                           : is("var")        ? 2.1f
                                                                                              : 0.4f));
}

void GameView::PlaySetPieceTimeline(const std::string& path) {
    HideButtons(false, false);   // a pause under the cutscene would be resumed by its end
    match->Pause();
    MatchCutscene{.path = path,
                  .takesCamera = true,
                  .loaded = {match->remoteMatch.get(), &RemoteMatch::CheckForceLOD3},
                  .over = {this, &GameView::OnSetPieceTimelineOver}}
        .Play();
}

void GameView::OnSetPieceTimelineOver() {
    match->remoteMatch->CancelForceLOD3();
    PitchcraftCamera::Instance()->EnableSelf(true);
    match->Resume();
    // Now, or they stand in the rest pose for a moment.
    match->remoteMatch->UpdateFrame(2 * RemoteMatch::FrameDt);
    ShowGameUI();
}

void GameView::OnTimelineOffsideOver() {
    match->remoteMatch->PlayLastFrameDetail();
    PitchcraftCamera::Instance()->EnableSelf(true);
    DialogWarningEnergy();
}

void GameView::OnCelebrationTimelineOver(bool /*endMatch*/) {
    commentary->HideCommentary(0);
}

void GameView::OnEndTimeLineOver() {
    ShowPlot(false);
}

void GameView::ShowLevelComplete() {
    levelComplete->Show();
    StartCoroutine(PlayReplayBgm());
}

rt::Routine GameView::PlayReplayBgm() {
    co_await rt::Seconds(3.5f);
    if (isLeaving) co_return;   // the menu's music plays already
    SoundEffect::Instance().StopEnvironment();
    SoundEffect::Instance().Play(SoundID::ReplayBgm, {.loop = true, .isBg = true});
}

void GameView::CoverPicture(bool isCovered) {
    isCovered ? _fade->Cover() : _fade->Hide();
}

void GameView::StartReplayFading() {
    _fade->Reveal();
}

rt::Routine GameView::NoTimelineFading() {
    _fade->Cover();
    // A set piece's cutscene pauses the match before its first frame.
    co_await rt::Until(
        [this] { return !match->remoteMatch || match->remoteMatch->PlayerReady || !match->Running(); });
    _fade->Reveal();
}

rt::Routine GameView::CloseLoadingAfterMatchFrame() {
    _fade->Hide();
    co_await rt::Until([this] { return match && match->FrameCount >= 1; });
    CloseLoadingWindows();
}

void GameView::CloseLoadingWindows() {
    namespace Id = Common::WindowID;
    const std::string ofThisSplash = rt::Format("{0}{1}", Id::Win_Loading, Splash::SplashPlan());
    const std::string_view windows[] = {Id::Win_Loading, ofThisSplash, Id::Win_LoadingInstance,
                                        Id::Win_PvPMatching};
    for (const std::string_view window : windows) Common::ViewManager::Instance().CloseWindow(window);
}

void GameView::ActiveMatchBGM() {
    SoundEffect& sound = SoundEffect::Instance();
    const auto& context = GameDataEffective::Now();
    if (SceneSetting::currentStadiumName().starts_with("christmas"))
        return sound.Play(SoundID::ChristmasBg, {.loop = true, .isBg = true});
    if (GameData::IsTrainingStaduim(context.MatchSceneId))
        return sound.Play(SoundID::NoviceBg, {.loop = true, .isBg = true});
    if (!sound.IsEnvironmentPlaying())
        sound.PlayEnvironment(GameData::IsCupMatch(context.MatchSceneId) ||
                              context.MyTeamAvatarId < GameDataEffective::AVATAR_INTERVAL);
    sound.Play(SoundID::Play_01_crowd, {.loop = true});   // after the songs, whose start ends every loop
}

void GameView::ActiveMatchSoundEffect(bool start) {
    if (start && !GameData::IsTrainingStaduim(CurrentMode().MatchSceneId))
        SoundEffect::Instance().Play(SoundID::Play_02_start);
}

rt::Routine GameView::SwitchToShootCamera(rt::Vec3 target) {
    co_await rt::Until([this] { return match->FrameCount >= match->ballDestInput->heroTimeFrameCount; });
    rt::VirtualCamera& camera = *match->shootVCam;
    if (!TakeOverPicture(camera)) co_return;
    // It waits for the run-up of a set piece, or it would pass the ball.
    const rt::Vec3 rest = match->GetBallPos();
    co_await rt::Until(
        [&] { return rt::Length(match->GetBallPos() - rest) > 0.2f || camera.priority < livePriority; });
    if (camera.priority < livePriority) co_return;
    // A ball that is aimed over the bar has its target far behind the stand.
    const rt::Vec3 from = camera.Place().Position();
    const float share = 0.2f * rt::Clamp01((goalLine - from.x) / std::max(target.x - from.x, 1.f));
    rt::MoveWorldTo(camera.Owner(), rt::Lerp(from, target, share), 1).SetEase(rt::Ease::InCubic);
}

void GameView::SwitchToFaileCamera() {
    const Match& match = *Match::GetMatch();
    if (!TakeOverPicture(*match.failVCam)) return;
    match.shootVCam->priority = parkedPriority;
    match.failVCam->lookAt = nullptr;
}

void GameView::SwitchToPzCamera() {
    const Match* match = Match::GetMatch();
    PitchcraftCamera* play = PitchcraftCamera::Instance();
    if (!match || !play) return;
    // The offside cutscene enables the play camera while another one still has the picture.
    const bool isCovered = std::max(match->failVCam->priority, match->shootVCam->priority) > parkedPriority;
    if (play->IsEnabled() && !isCovered) return;
    play->EnableSelf(match->shootVCam->priority == parkedPriority);
    ParkCameras();
    match->failVCam->priority = parkedPriority;
    rt::Tweens::KillOf(match->failVCam->Owner());
    if (match->remoteMatch) match->remoteMatch->celebration->StopDelayCelebrationCamera();
}

void GameView::ParkCameras() {
    const Match& match = *Match::GetMatch();
    if (match.celebrationCamera) match.celebrationCamera->Deactive();
    match.shootVCam->priority = parkedPriority;
    rt::Tweens::KillOf(match.shootVCam->Owner());
}

}   // namespace PZ
