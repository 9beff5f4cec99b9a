// What is shown and heard around the levels: cutscenes, fades, music.

#include "game/avatar/PlayerInfo.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/Court.h"
#include "game/level/CurrentStadium.h"
#include "game/level/effects/Effects.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/ScreenFade.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/show/MatchOpening.h"
#include "game/match/windows/result/LevelCompleteBanner.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/ui/Splash.h"
#include "game/ui/sound/SoundEffect.h"

namespace PZ {
namespace {

rt::Routine DelayPlayPenaltyTimelineSound(rt::Ref<GameView> view, float delay) {
    co_await rt::Seconds(delay);
    if (view) SoundEffect::Instance().Play(SoundID::sfx_whistle_fault);
}

/// The closing scene has its name by then.
rt::Routine DelayPlayLevelComplete() {
    co_await rt::RealSeconds(0.2f);
    SoundEffect& sound = SoundEffect::Instance();
    sound.Play(GameDataEffective::Now().SeasonRank() != 0 ? SoundID::LevelCompleteChampion
                                                          : SoundID::LevelComplete);
    if (MatchEnding::endLeagueTimelineScene() == "endleague") sound.Play(SoundID::EndLeague_1);
    if (MatchEnding::endLeagueTimelineScene() == "endleague2") sound.Play(SoundID::EndLeague_2);
}

}   // namespace

void GameView::ShowRealGame() {
    StartLevelStartTimeline();
    ActiveMatchBGM();
}

void GameView::StartLevelStartTimeline() {
    const EngineMessages::MatchState state = match->GetMatchConfig().matchstate();
    const auto note = [&](int played) { stateTimelinePlayed[LevelIndex()] = played; };
    const bool isShootOut = CurrentLevel() && CurrentLevel()->IsShootOut();   // no foul has led to its kicks
    // The clock of a duel does not stop for a cutscene.
    if (MatchOpening::NeedTimeline() && !MatchStateTimelinePlayed() && !isShootOut && !duel) {
        const bool hasTime = MatchCutscene::HasTimeFor(MatchCutscene::longestSetPiece);
        if (hasTime && state == EngineMessages::Placement_Penalty) {
            note(state);
            const bool savesFreeKick = match->GetBallPos().x > -40 && GameDataEffective::Now().SavePenalty;
            return savesFreeKick ? StartFreeKickTimeline(true) : StartPenaltyTimeline();
        }
        if (hasTime && state == EngineMessages::Placement_FreeKick && HasWall()) {
            note(state);
            return StartFreeKickTimeline(false);
        }
        if (IsWalkInDue()) {
            HideButtons(false, false);
            note(EngineMessages::Playing);
            return opening->StartAdmissionTimeline();   // its kick-off comes back here
        }
    }
    if (const std::string walkIn = MatchOpening::GetAdmissionTimeLine(); !walkIn.empty())
        LevelTimelineLoader::UnLoadScene(walkIn);
    ShowGameUI();
}

/// The cutscene shows how the keeper sets one up. From far out there is none.
bool GameView::HasWall() const {
    constexpr float farthest = 12, halfWidth = 3;   // m from the ball, and beside its way to the goal
    const rt::Vec3 ball = match->GetBallPos(), way = Normalized(Court::GoalCenter - ball);
    int men = 0;
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) {
        const PlayerInfo* opponent = match->GetPlayerInfo(1, slot);
        if (!opponent || !opponent->Owner().IsActive()) continue;
        const rt::Vec3 off = opponent->Place().Position() - ball;
        const float ahead = Dot(off, way);
        men += ahead > 0 && ahead < farthest && Length(off - way * ahead) < halfWidth;
    }
    return men > 1;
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
    match->picture.SwitchToPzCamera();
    match->Resume();
    // Now, or they stand in the rest pose for a moment.
    match->remoteMatch->UpdateFrame(2 * RemoteMatch::FrameDt);
    ShowGameUI();
}

void GameView::OnTimelineOffsideOver() {
    match->remoteMatch->PlayLastFrameDetail();
    match->picture.SwitchToPzCamera();
    DialogWarningEnergy();
}

void GameView::ShowLevelComplete(const Common::WindowBase* result) {
    Common::MonoHelper::StartCoroutine(DelayPlayLevelComplete());
    StartCoroutine(PlayReplayBgm());
    if (PlayerSetting::hideUI()) return;
    const auto& scene = GameDataEffective::Now().Scene;
    const bool isDefeat = scene && scene->MyScore < scene->OppoScore;
    if (!isDefeat) Effects::Instance().Play(EffectID::Effect_Win, {});
    auto* banner = result ? result->Owner().GetBelow<LevelCompleteBanner>(true) : nullptr;
    if (banner && !CurrentMode().InInstance) banner->Show();   // the champion road celebrates without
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
    if (CurrentStadium().isFestive) return sound.Play(SoundID::ChristmasBg, {.loop = true, .isBg = true});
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

}   // namespace PZ
