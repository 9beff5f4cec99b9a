// The end of a level, and what a won match shows.
#include "game/match/show/MatchEnding.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/help/Win_Review.h"

#include "game/avatar/PlayerInfo.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/ScoreNews.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/BuffOffers.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/GoalReplay.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/scene/Match.h"
#include "game/match/show/CutsceneProps.h"
#include "game/match/show/GoalCelebration.h"
#include "game/match/show/MatchOpening.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/tools/PitchTools.h"
#include "game/match/windows/Win_ScoreBoard.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/stands/Crowd.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Clock.h"

namespace PZ {
namespace {

// A counter that was never saved starts from 0.
void Raise(const std::string& counter, int amount = 1) {
    EasySave::SetInt(counter, EasySave::GetInt(counter, 0) + amount);
}

}   // namespace

// A won level goes on through OnLevelWon, the celebration if there is one, OnCelebrateTimelineOver
// and GoOn, which leads to the next level or to EndMatch. A lost one stops in OnLevelLost and
// waits for the player.
void MatchEnding::OnGameOver(const EngineMessages::PzGameOver& message) {
    rt::Log::Info("Recevie GameOver,Is win:{0} MatchState:{1}", message.win(),   // sic
                  EngineMessages::MatchState_Name(match.GetMatchConfig().matchstate()));
    rt::Log::Info("AI fps {0}", message.fps());
    driver.ShowAutoShoot(false);
    message.win() ? OnLevelWon() : OnLevelLost(message.offside());
}

void MatchEnding::OnLevelWon() {
    auto& context = GameDataEffective::Now();
    GameView& view = *match.gameView;
    view.OnLevelWon();

    const bool isPlayed = !match.IsCinematic();
    // Copied because SavePenalty is cleared below, while the choice of the celebration still
    // depends on it.
    const bool savedPenalty = context.SavePenalty;
    // Celebrate marks the time of a goal, but it is not run while a penalty is to be saved, so the
    // mark is set here.
    if (isPlayed && savedPenalty) {
        ReplayManager::Instance().MarkGoalTime();
        EasySave::SetInt("save_penalty", 1);
        match.ballDestInput->ResetInputStep();
    }
    view.settlement->EndLevel();
    const bool isInMatchTime = MatchLevels::CurrentLevel() && MatchLevels::CurrentLevel()->Time > 0;
    // A level without match time gives a clip only in a real duel. The clip is described by the
    // current level and its entry, so it is saved before GoOn moves to the next one.
    if (isPlayed && (context.RealPvP || isInMatchTime) && !view.buffOffers->MinigameSkippedThisLevel)
        ReplayManager::Instance().SaveClip(match.matchConfig, MatchLevels::CurrentLevelData(),
                                           MatchLevels::LevelIndex(),
                                           GoalReplay::TaskFor(match, MatchLevels::CurrentEntry()));
    if (isPlayed) match.OnLevelFinish(MatchLevels::CurrentLevelId());
    context.SavePenalty = false;   // after the reports, before the next level sets its own

    const bool isTrial = MatchOpening::TimelineMemorySupprot() && GameData::IsTrial(context.MatchSceneId);
    // A trial goes this way even without a celebration, because it may have a closing scene. The
    // argument is true in the last entry: with 5 entries, index 4 gives 4 + 1 == 5.
    if (isTrial || (isPlayed && !savedPenalty && match.gameView->celebration->NeedCeleTimeline()))
        match.gameView->celebration->StartCelebrateTimeline(MatchLevels::LevelIndex() + 1 ==
                                                            std::ssize(MatchLevels::Entries()));
    else
        OnCelebrateTimelineOver();
}

void MatchEnding::OnLevelLost(bool isOffside) {
    driver.miss.EndLevel(match);
    match.OnMatchFailed(MatchLevels::CurrentLevelId());
    // Nothing here leads on to another level; the phase waits for the retry.
    driver.GamePhase = GamePhase::WaitUserRetry;
    match.gameView->OnGameFail(isOffside);
    // The two tests are separate, so one loss can raise the frontier counters and the daily one as
    // well.
    if (RunningEvents::IsFrontier()) {
        Raise(saveKey::failedInPhase);
        Raise(saveKey::failedInScene);
    }
    if (CurrentMode().DailyChallenge) Raise(saveKey::failedInDailyChallenge);
}

// Can run twice for one level, first from OnCelebrateTimelineOver and then from GoOn, so each step
// has to bear repeating. keepsPicture spares only the switch of the camera.
void MatchEnding::ClearStage(bool keepsPicture) {
    namespace Id = Common::WindowID;
    CutsceneProps::TakeBallBack();
    for (const std::string_view window : {Id::Win_GoalBoard, Id::Win_GoalBoard1, Id::Win_ScoreBoardMatch})
        Common::ViewManager::Instance().CloseWindow(window);
    if (!keepsPicture) match.picture.SwitchToPzCamera();
    match.picture.StandStill();
    if (Crowd* crowd = Crowd::Instance()) crowd->ActiveCelebration(false, false);
}

// Reached when the cutscene has ended, was skipped or had no path, and straight from OnLevelWon
// when none was wanted. It must not count on a timeline having been loaded.
void MatchEnding::OnCelebrateTimelineOver() {
    match.gameView->celebration->celebrating = false;
    // Only when later goals are told is the driver let go here; otherwise pauseUpdate stays as the
    // celebration left it.
    if (match.gameView->scoreNews->TellLaterGoals()) {   // over the pitch, where play goes on
        LevelTimelineLoader::Instance().UnLoadPreTimeline();
        ClearStage();
        // The scene holds the score still to come: 2 there against 1 in the level means that the
        // other team scores next.
        const bool isTheirs =
            GameDataEffective::Now().Scene->OppoScore > MatchLevels::CurrentLevel()->OppoScore;
        // True for their goal when IsHome is false, and for ours when it is true.
        match.picture.SwitchToFans(isTheirs != MatchDay::IsHome());
        driver.pauseUpdate = false;
    }
    // While the clock runs, GoOn is left to the routine, which waits for it to stop. The cast
    // gives both branches the type void.
    match.gameView->scoreNews->IsClockRunning() ? (void)match.StartCoroutine(GoOnWhenWhistled()) : GoOn();
}

rt::Routine MatchEnding::GoOnWhenWhistled() {
    co_await rt::Until([this] { return !match.gameView->scoreNews->IsClockRunning(); });
    GoOn();
}

/// To the next level, or to the end of the match.
void MatchEnding::GoOn() {
    ClearStage(true);   // the scorer keeps the picture until a wipe or the closing scene covers it
    // The result decides the way: true goes on with another level, false ends the match.
    if (match.gameView->NextLevel()) {
        match.gameView->words->EndCommentary();
        StartDuelEndWhenKnown();
    } else {
        EndMatch();
    }
    // Done on both ways, after the next level or the end has been set going. Empty places in the
    // list are skipped.
    for (const auto& board : match.AdBoardEffects)
        if (board) board->ResetCelebrationEffect();
}

void MatchEnding::EndMatch() {
    const auto& context = GameDataEffective::Now();
    // A trial is taken out of training here, so it can get the final board like a normal match.
    const bool isTraining =
        GameData::IsTraining(context.MatchSceneId) && !GameData::IsTrial(context.MatchSceneId);
    // A legendary match gets the board in any case; the others only outside training, duels and
    // minigames.
    if (context.IsLegendaryMatch || (!isTraining && !context.InPvP && !context.Minigame))
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_ScoreBoard1,
                                                   std::any(Win_ScoreBoard::ScoreBoardType::PostGame));
    match.gameView->words->EndCommentary();
    match.gameView->words->ShowPlot(false);   // the board has the score now
    match.gameView->settlement->Finish();
    // OnLevelWon makes this report for a played level, so it is left out once the game over has
    // come.
    if (!driver.gameOverReceived) match.OnLevelFinish(MatchLevels::CurrentLevelId());
    match.OnMatchOver();
    HeroStarManager::Instance().Clear();
    CarnivalManager::Instance().Clear();
    driver.LogFPS();
    ShowInterstitial();
    // One closing is chosen. A real duel comes first, then a season match with a rank other than
    // 0, and legendary matches or rank 0 take the plain end.
    if (context.RealPvP)
        StartDuelEndWhenKnown();
    else if (!context.IsLegendaryMatch && context.SeasonRank() != 0)
        StartEndLeagueTimeline();
    else
        StartEndMatchTimeline();
}

// Debriefing and banner are held as callbacks: they are handed to the ad, or called at the bottom
// when no ad was shown. The early return after an ad keeps them from being run a second time from
// here.
void MatchEnding::ShowInterstitial() {
    const auto& context = GameDataEffective::Now();
    if (context.InPvP) return;   // a duel opens its own result
    const rt::Delegate<> result(this, [this] {
        const Common::WindowBase* page = ShowDebriefing();
        if (ABTest::ABPlan() != "C" && ABTest::ShowLevelComplete() &&
            !GameDataEffective::Now().IsNoviceScene())
            match.gameView->ShowLevelComplete(page);
    });
    const rt::Delegate<> banner(this, [] {
        Win_HighlightBanner::ShowBanner(rt::Format("level_end_{0}", MatchReports::SceneCode()));
    });
    // With InterstitialOnNext the ad is not shown at this point, and a level with a bonus chest
    // can go without one.
    if (NeedShowMatchendInterstitial() && !ABTest::InterstitialOnNext() &&
        !(ABTest::RemoveBonusChestIV() && IsBonusChestLevel())) {
        // The minigame is tested first, so its placement wins when it belongs to a daily challenge
        // too.
        const char* placement = context.Minigame         ? "minigame_win"
                                : context.DailyChallenge ? "daily_challenge_level_win"
                                                         : "level_win";
        const float played = static_cast<float>(rt::Clock::RealTime()) - MatchEventLog::StartTime();
        const double frequency = GameData::GetIVFrequencyFactor(played);
        if (AdsManager::Instance().ShowInterstitialAd(placement, static_cast<float>(frequency), result,
                                                      banner))
            return;
    }
    result();
    banner();
}

// Progress equal to the threshold is enough. The review check comes last, so it is asked only when
// the style and the progress already allow an ad.
bool MatchEnding::NeedShowMatchendInterstitial() {
    return ABTest::SimpleStyle() && GameProgress::Progress() >= ABTest::SimpleInterstitialWinLevel() &&
           !Win_Review::CheckPopReview(false);
}

// Daily levels and legendary matches count as having no chest, whatever the chest manager would
// say.
bool MatchEnding::IsBonusChestLevel() {
    return !CurrentMode().DailyLevels() && !CurrentMode().IsLegendaryMatch &&
           TourChestManager::Instance().IsChestAvailable(CurrentMode().MatchSceneId, false).type !=
               ChestType::None;
}

Common::WindowBase* MatchEnding::ShowDebriefing() {
    namespace Id = Common::WindowID;
    // The chests and the camera lengths are brought up to date before the page opens.
    TourChestManager::Instance().ReloadIfNeeded();
    if (GameData::ReloadCameraAutoLength()) GameData::InitCameraAutoLength();
    const bool isDaily = CurrentMode().DailyChallenge;
    Common::ViewManager& windows = Common::ViewManager::Instance();
    // The news page comes before the daily one. It is handed the game view, while the other two
    // get an int, 1 for daily and 0 otherwise, so window and argument have to be changed together.
    return ABTest::NewsDebriefing()
               ? windows.OpenWindow(Id::Win_NewsDebriefing, std::any(match.gameView.Get()))
               : windows.OpenWindow(isDaily ? Id::Win_DebriefingChallenge : Id::Win_DebriefingNew,
                                    std::any(isDaily ? 1 : 0));
}

}   // namespace PZ
