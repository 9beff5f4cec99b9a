/*
 * Takes the player from a press on the save button to a video that can be watched and shared.
 * Record starts the replay and the screen recorder together; the recorder answers through
 * OnStarted or OnFailed, and the end of the replay stops it and brings the video's path to
 * OnPathQuery, which opens the preview. The match is paused while the recorder gets ready and
 * again under the preview, and ResumeMatch ends both pauses. Failure, an empty path and the
 * closing of the preview all meet in TellClosed, so listeners hear of the end either way.
 */
#include "game/match/windows/Win_MatchRecorder.h"

#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/MatchScoreBoard.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchEnding.h"
#include "game/platform/help/Links.h"
#include "game/platform/recording/ScreenRecorder.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Random.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/Canvas.h"

namespace {

void LogShare(std::string_view event) {
    const auto& levels = PZ::MatchLevels::Entries();
    // A clip beyond the levels is logged as sub_level 0. A negative one would turn into a huge
    // size_t and so end up as 0 too.
    const auto clip = static_cast<size_t>(ReplayManager::Instance().CurrentReplayClip());
    EventLog::LogEvent(event, {{"level", PZ::CurrentMode().MatchSceneId},
                               {"sub_level", clip < levels.size() ? levels[clip].LevelId() : 0}});
}

/// "Redmoor - Westhaven": who is at home comes first, as on the score board. What has no such board has no
/// clubs either.
std::string NameOfMatch() {
    const auto& match = PZ::GameDataEffective::Now();
    // A legendary match is named after its clubs even when its scene counts as training.
    if (PZ::GameData::IsTraining(match.MatchSceneId) && !match.IsLegendaryMatch)
        return StringLoader::Instance().GetString(
            PZ::GameData::IsTrial(match.MatchSceneId) ? "CompName_Trial" : "CompName_Training");
    if (!PZ::MatchScoreBoard::IsAllowed() || !match.MyClub || !match.OppoClub) return "";
    const std::string own = PZ::GameData::GetString(match.MyClub->NameStr),
                      other = PZ::GameData::GetString(match.OppoClub->NameStr);
    const bool isHome = match.Scene && match.Scene->IsHome;
    return rt::Format("{0} - {1}", isHome ? own : other, isHome ? other : own);
}

}   // namespace

void Win_MatchRecorder::Describe(rt::Fields<Win_MatchRecorder>& saved) {
    saved("bgImage", &Win_MatchRecorder::bgImage);
    saved("videoPlayer", &Win_MatchRecorder::videoPlayer);
    saved("btnSave", &Win_MatchRecorder::btnSave);
    saved("btnClose", &Win_MatchRecorder::btnClose);
    saved("btnShare", &Win_MatchRecorder::btnShare);
    saved("btnPlay", &Win_MatchRecorder::btnPlay);
    saved("recordingIcon", &Win_MatchRecorder::recordingIcon);
    saved("preview", &Win_MatchRecorder::preview);
}

void Win_MatchRecorder::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // OnClose brings the banner back.
    Win_HighlightBanner::HideBanner();
    ScreenRecorder::Instance().Init();
    btnSave->Clicked.Add(this, &Win_MatchRecorder::Record);
    btnClose->Clicked.Add(this, &Win_MatchRecorder::ClosePreview);
    btnShare->Clicked.Add(this, &Win_MatchRecorder::Share);
    btnPlay->Clicked.Add(this, &Win_MatchRecorder::Play);
    videoPlayer->prepareCompleted.Add(this, &Win_MatchRecorder::OnPrepared);
}

void Win_MatchRecorder::OnCurrentWindowUpdate(float) {
    // TakeBack is asked only while there is something to leave: the preview is closed, a running
    // recording is given up.
    if (preview->IsActive() && TakeBack()) ClosePreview();
    if (recordingIcon->IsActive() && TakeBack()) GiveUp();
}

void Win_MatchRecorder::OnClose() {
    WindowBase::OnClose();
    videoPlayer->Stop();
    ScreenRecorder::Instance().GiveUpRecording();
    Win_HighlightBanner::ShowBanner("after_share");
}

void Win_MatchRecorder::Record() {
    PZ::Match* match = PZ::Match::GetMatch();
    // The icon doubles as the mark of a recording under way, so a second press does nothing until
    // OnStopped or OnCycleOver has put it out.
    if (!match || !match->remoteMatch || recordingIcon->IsActive()) return;
    LogShare("share_download");
    OnRecord.RaiseGuarded();
    recordingIcon->SetActive(true);
    // Held through the recording and the preview, until TellClosed lets it go.
    upright.emplace();
    ui::Show(btnSave, false);
    match->gameView->ending->GoToReplay();
    match->gameView->CoverPicture(false);   // or the film begins with the wipe
    match->remoteMatch->StartReplay(true, {this, &Win_MatchRecorder::OnCycleOver});
    match->Pause();
    // Pause and timer come before StartRecording, because OnStarted and OnFailed undo both through
    // ResumeMatch. Were the recorder to answer within the call, a pause or timer set afterwards
    // would be left standing.
    Schedule(&Win_MatchRecorder::ResumeMatch, 2);   // the recorder may never answer
    ScreenRecorder::Instance().StartRecording(NameOfMatch(), {this, &Win_MatchRecorder::OnStarted},
                                              {this, &Win_MatchRecorder::OnFailed});
}

void Win_MatchRecorder::ResumeMatch() {
    // Whoever resumes first also takes the timer away. Otherwise it could go off later and set the
    // match running under the preview.
    CancelSchedule(&Win_MatchRecorder::ResumeMatch);
    if (PZ::Match* match = PZ::Match::GetMatch()) match->Resume();
}

void Win_MatchRecorder::OnStarted() {
    // From here on the end of the replay has a recording to stop; see OnCycleOver.
    IsRecording = true;
    ResumeMatch();
}

void Win_MatchRecorder::GiveUp() {
    ScreenRecorder::Instance().GiveUpRecording();
    OnFailed();
}

void Win_MatchRecorder::OnFailed() {
    // Puts the window back as it was before Record: icon off, save button on. The film is stopped
    // as well, since nothing records it any more.
    OnStopped();
    if (PZ::Match* match = PZ::Match::GetMatch()) match->remoteMatch->StopFilm();
    TellClosed();
    IsRecording = false;
    ResumeMatch();
}

void Win_MatchRecorder::OnCycleOver() {
    // The flag is cleared as it is read, so one recording is stopped once. If the recorder never
    // reported a start, there is no video to wait for and the listeners are told at once.
    if (std::exchange(IsRecording, false))
        return ScreenRecorder::Instance().StopRecording({this, &Win_MatchRecorder::OnStopped},
                                                        {this, &Win_MatchRecorder::OnPathQuery});
    recordingIcon->SetActive(false);
    TellClosed();
}

void Win_MatchRecorder::OnStopped() {
    recordingIcon->SetActive(false);
    ui::Show(btnSave, true);
}

void Win_MatchRecorder::OnPathQuery(const std::string& path) {
    // No path means no preview, so the end is told here instead of in ClosePreview.
    if (path.empty()) return TellClosed();
    preview->SetActive(true);
    rt::Gpu* gpu = rt::Gpu::Current();
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // The video is drawn into a picture of the screen's size, which both the player's own image
    // and the background show. Without a Gpu the canvas size stands in.
    videoPlayer->targetTexture = std::make_shared<rt::RenderTarget>(
        gpu ? gpu->Screen().Width() : int(screen.x), gpu ? gpu->Screen().Height() : int(screen.y),
        rt::RenderTargetOptions{.depth = false});
    rt::UiBox& box = rt::UiBox::Of(videoPlayer->Owner());   // as high as laid out, in the screen's shape
    // The height stays and the width follows: a box 960 high on a screen of 1080 x 1920 becomes
    // 960 * 1080 / 1920 = 540 wide.
    box.SetSize({box.Size().y * screen.x / screen.y, box.Size().y});
    videoPlayer->Get<rt::UiRawImage>()->SetTexture(videoPlayer->targetTexture->Picture());
    bgImage->SetTexture(videoPlayer->targetTexture->Picture());
    videoPlayer->Prepare(path);
    // A second way to the play button, in case OnPrepared is not called.
    Schedule(&Win_MatchRecorder::OfferPlay, 2);
    if (PZ::Match* match = PZ::Match::GetMatch()) match->Pause();
}

void Win_MatchRecorder::OnPrepared() {
    // The preview is tested first, so a call while it is hidden does not use up firstShowPlay.
    // After the first showing, further calls leave the button alone until ClosePreview sets the
    // flag again.
    if (preview->IsActive() && std::exchange(firstShowPlay, false)) ui::Show(btnPlay, true);
}

void Win_MatchRecorder::OfferPlay() {
    // If the player has already pressed play, the button must not come back over the running
    // video.
    if (!videoPlayer->IsPlaying()) ui::Show(btnPlay, true);
}

void Win_MatchRecorder::Play() {
    videoPlayer->Play();
    ui::Show(btnPlay, false);
}

void Win_MatchRecorder::Share() {
    // The number drawn picks the text: a 3 gives the key "share_slogan3", whose text is then
    // formatted with the link.
    const std::string slogan = rt::Format("share_slogan{0}", rt::Random::Shared().Int(1, 5));
    ScreenRecorder::Instance().ShareVideo(
        rt::Format(StringLoader::Instance().GetString(slogan), Links::ShareLink()));
    LogShare("share_click");
}

void Win_MatchRecorder::TellClosed() {
    // Let go before the listeners run, so they no longer find the screen held by this window.
    upright.reset();
    OnPreviewClosed.RaiseGuarded();
}

void Win_MatchRecorder::ClosePreview() {
    // Otherwise the timer could show the play button again after the preview has gone.
    CancelSchedule(&Win_MatchRecorder::OfferPlay);
    videoPlayer->Stop();
    ScreenRecorder::Instance().GiveUpRecording();
    ui::Show(btnPlay, false);
    preview->SetActive(false);
    firstShowPlay = true;
    TellClosed();
    // Ends the pause that OnPathQuery began.
    ResumeMatch();
    LogShare("share_close");
}
