// What is shown and heard around the levels: cutscenes, fades, music.

#include "game/foundation/MonoHelper.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/effects/Effects.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/SetPieces.h"
#include "game/match/windows/result/LevelCompleteBanner.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/ui/Splash.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {
namespace {

/// The closing scene has its name by then.
rt::Routine DelayPlayLevelComplete() {
    // Real seconds are used, so the wait does not stretch when the game's time is slowed or
    // stopped.
    co_await rt::RealSeconds(0.2f);
    SoundEffect& sound = SoundEffect::Instance();
    // A season rank other than 0 earns the champion's sound. The closing scene is compared with
    // two different names below, so at most one further sound joins it.
    sound.Play(GameDataEffective::Now().SeasonRank() != 0 ? SoundID::LevelCompleteChampion
                                                          : SoundID::LevelComplete);
    if (MatchEnding::endLeagueTimelineScene() == "endleague") sound.Play(SoundID::EndLeague_1);
    if (MatchEnding::endLeagueTimelineScene() == "endleague2") sound.Play(SoundID::EndLeague_2);
}

}   // namespace

// The opening timeline is started before the music is chosen, and the call does not wait for its
// end.
void GameView::ShowRealGame() {
    setPieces->StartLevelStartTimeline();
    ActiveMatchBGM();
}

// After the offside scene the last frame is played again before the view goes back to the match
// camera, and the warning about energy comes after both.
void GameView::OnTimelineOffsideOver() {
    match->remoteMatch->PlayLastFrameDetail();
    match->picture.SwitchToPzCamera();
    DialogWarningEnergy();
}

// Sound and picture part ways here: both routines start even with a hidden interface, and the
// return after them skips the effect and the banner.
void GameView::ShowLevelComplete(const Common::WindowBase* result) {
    // The jingle runs on the shared helper and uses nothing of this view. The replay music runs on
    // the view itself, since it reads isLeaving when it wakes.
    Common::MonoHelper::StartCoroutine(DelayPlayLevelComplete());
    StartCoroutine(PlayReplayBgm());
    if (PlayerSetting::hideUI()) return;
    const auto& scene = GameDataEffective::Now().Scene;
    // Only fewer goals than the opponent count as a defeat. A draw at 1-1 still gets the winning
    // effect, and so does a match without a scene.
    const bool isDefeat = scene && scene->MyScore < scene->OppoScore;
    if (!isDefeat) Effects::Instance().Play(EffectID::Effect_Win, {});
    // The banner is looked up beneath the window of the result. Without a window, or without a
    // banner in it, nothing is shown.
    auto* banner = result ? result->Owner().GetBelow<LevelCompleteBanner>(true) : nullptr;
    if (banner && !CurrentMode().InInstance) banner->Show();   // the champion road celebrates without
}

rt::Routine GameView::PlayReplayBgm() {
    co_await rt::Seconds(3.5f);
    // The flag is read after the wait, because the player may have left during these 3.5 seconds.
    // A check at the start would miss that and lay the replay music over the menu's.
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

// Fades in a match that has no opening timeline. The cover is lifted as soon as one of three
// things holds: there is no remote match, its player is ready, or the match does not run. Without
// the last one a paused match would stay covered.
rt::Routine GameView::NoTimelineFading() {
    _fade->Cover();
    // A set piece's cutscene pauses the match before its first frame.
    co_await rt::Until(
        [this] { return !match->remoteMatch || match->remoteMatch->PlayerReady || !match->Running(); });
    _fade->Reveal();
}

// The fade can go at once because the loading window is still in front. That window stays until
// the match has counted its first frame. The match itself is tested on each check, as it may not
// exist when the wait begins.
rt::Routine GameView::CloseLoadingAfterMatchFrame() {
    _fade->Hide();
    co_await rt::Until([this] { return match && match->FrameCount >= 1; });
    CloseLoadingWindows();
}

void GameView::CloseLoadingWindows() {
    namespace Id = Common::WindowID;
    // The name is that of the loading window with the splash plan appended, so plan 2 puts a 2 at
    // its end. The string is kept in a local because the list below only views it.
    const std::string ofThisSplash = rt::Format("{0}{1}", Id::Win_Loading, Splash::SplashPlan());
    const std::string_view windows[] = {Id::Win_Loading, ofThisSplash, Id::Win_LoadingInstance,
                                        Id::Win_PvPMatching};
    for (const std::string_view window : windows) Common::ViewManager::Instance().CloseWindow(window);
}

// Chooses by the place: a festive stadium comes before training, and both play their single song
// and return. Other matches get the environment and the crowd on top of it.
void GameView::ActiveMatchBGM() {
    SoundEffect& sound = SoundEffect::Instance();
    const auto& context = GameDataEffective::Now();
    if (CurrentStadium().isFestive) return sound.Play(SoundID::ChristmasBg, {.loop = true, .isBg = true});
    if (GameData::IsTrainingStaduim(context.MatchSceneId))
        return sound.Play(SoundID::NoviceBg, {.loop = true, .isBg = true});
    // An environment that already plays is left running, so it does not start afresh with each
    // level. The flag is true for a cup match or when the avatar id of the player's team lies
    // below AVATAR_INTERVAL.
    if (!sound.IsEnvironmentPlaying())
        sound.PlayEnvironment(GameData::IsCupMatch(context.MatchSceneId) ||
                              context.MyTeamAvatarId < GameDataEffective::AVATAR_INTERVAL);
    sound.Play(SoundID::Play_01_crowd, {.loop = true});   // after the songs, whose start ends every loop
}

void GameView::ActiveMatchSoundEffect(bool start) {
    // A call with false does nothing, and training grounds have no starting sound.
    if (start && !GameData::IsTrainingStaduim(CurrentMode().MatchSceneId))
        SoundEffect::Instance().Play(SoundID::Play_02_start);
}

}   // namespace PZ
