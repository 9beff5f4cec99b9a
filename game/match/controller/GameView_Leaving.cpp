// The pause, and the way back to the menus.
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/effects/SkillManager.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/RetryEnergy.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/pause/Win_InGameSetting.h"
#include "game/match/road/MatchSeries.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/graphics/StillPicture.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/device/AppLife.h"

// Whatever waits for a scene is a free function here: the controller ends with its own scene.

namespace PZ {
namespace {

void AfterSwitchScene(bool initiative) {
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard);
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_ScoreBoard1);
    if (!initiative || GameProgress::Progress() < ABTest::SimpleInterstitialQuitLevel()) return;
    const auto& context = GameDataEffective::Now();
    const char* placement = context.MinigameQuit         ? "minigame_quit"
                            : context.PvPQuit            ? "pvp_quit"
                            : context.DailyChallengeQuit ? "daily_challenge_level_quit"
                                                         : "level_quit";
    AdsManager::Instance().ShowInterstitialAd(placement, ABTest::SimpleInterstitialFrequency());
}

/// After a first win the scene just won, unless the next one has a prize; else the last one of the played
/// season.
int SceneThatMayHavePrize() {
    const auto& context = GameDataEffective::Now();
    const int next = context.MatchSceneId;
    if (next == context.LastPlayedScene) return GameData::HavePrize(next) ? next : next - 1;
    const GameData::Season* season = GameData::GetSeasonByProgress(context.LastPlayedScene);
    const auto scenes = GameData::GetScenesBySeason(season ? season->Id : 0);
    return scenes.empty() ? 0 : scenes.back()->Id;
}

bool IsPrizeDue() {
    const int scene = SceneThatMayHavePrize();
    if (SeasonAwardManager::IsPlayedSeasonActivated())
        return SeasonAwardManager::SettleSeasonAndCheckPrize() ||
               (GameData::HavePrize(scene) && !TimelinePrizeRecord::HavePrized(scene));
    const GameData::Season* season =
        scene >= 1 && scene % 20 == 0 ? GameData::GetSeasonByProgress(scene) : nullptr;
    const bool hasPrize = GameData::HavePrize(scene) || (season && GameData::HasGoldenGlobeNew(season->Id));
    return hasPrize && !TimelinePrizeRecord::HavePrized(scene);
}

void GoToMenu(bool initiative, bool pvp) {
    const auto hasArrived = std::make_shared<bool>(false);
    const auto arrive = [initiative, hasArrived] {
        *hasArrived = true;
        GameView::CloseLoadingWindows();
        AfterSwitchScene(initiative);
    };
    pvp ? SceneHelper::SwitchToPvP(arrive) : SceneHelper::SwitchToMainMenu(arrive);
    if (!*hasArrived && SceneHelper::IsLoading()) SceneHelper::ShowLoading({});
}

/// Between two matches of a series. What is due on the map waits: it would open over the next match.
void PassThroughMap() {
    if (Match* match = Match::GetMatch()) match->ClearCache();
    SceneHelper::LoadScenes({ScenePath::LevelTour}, {ScenePath::Stadiums}, GameView::CloseLoadingWindows);
}

/// In the other style the transfer is a scene of its own, which would pass over the season's settlement.
bool ShowPrizeBeforeTransfer(bool initiative) {
    if (ABTest::SimpleStyle() ||
        !(SceneHelper::NeedGoToTransfer() || SceneHelper::NeedGoToLegendaryMatchTransfer()) || !IsPrizeDue())
        return false;
    if (Match* match = Match::GetMatch()) match->ClearCache();
    SceneHelper::SwitchToPrize([initiative](bool) { AfterSwitchScene(initiative); });
    return true;
}

void GoOnAfterTransferCheck(bool hasTransfer, bool needsHero, bool initiative, bool pvp) {
    if (Match* match = Match::GetMatch()) match->ClearCache();
    if (hasTransfer) {
        GameView::LogNewbieLevel1("NeedGoToTransfer");
        return AfterSwitchScene(initiative);
    }
    if (needsHero)
        return SceneHelper::ShowLoading(
            SceneHelper::SwitchToSelectRole([initiative] { AfterSwitchScene(initiative); }));
    if (!pvp && IsPrizeDue())
        SceneHelper::SwitchToPrize([initiative](bool) { AfterSwitchScene(initiative); });
    else
        GoToMenu(initiative, pvp);
    GameView::LogNewbieLevel1("end1");
}

}   // namespace

void GameView::OnGameWin(int finalStar, int recordStar) {
    settlement->Settle({.match = finalStar, .record = recordStar});
}

void GameView::QuitGame() {
    // A pause that is still sliding away would resume or restart the match under the new one.
    if (ingameMenu->IsActive() && !isLeaving && !pauseMenu) OpenPause();
}

/// Closing the window takes all that leaving does, but energy. So at first the pause asks, which names that.
void GameView::NameTheLoss() {
    if (duel) return duel->NameTheLoss();
    if (!match || !CanPause()) return;
    const auto stakes = RunningEvents::AtStake();
    const bool takesRow = stakes.Streak() && RunningEvents::IsFrontier();
    if (!takesRow && !stakes.firstTry && !stakes.boosts) return;
    QuitGame();
    if (!pauseMenu) return;
    rt::AppLife::KeepOpen();
    pauseMenu->AskBeforeEnding();
}

void GameView::OpenPause() {
    auto* menu = Common::ViewManager::Instance().OpenWindow<Win_InGameSetting>(
        Common::WindowID::Win_InGameSettingSimple, {.parameter = true, .closeOther = true});
    if (!menu) return;
    pauseMenu = menu;
    match->ballDestInput->CancelSwipe();   // its end would kick, or resume the match for a dive
    match->Pause();
    menu->OnCancel.Add(this, &GameView::PlayOn);
    menu->OnExitGame.Add(this, &GameView::ExitGame);
    menu->OnRestartGame.Add(this, &GameView::RestartFromMenu);
}

void GameView::PlayOn() {
    if (isLeaving || isRestarting || asksForEnergy) return;
    if (duel) return duel->PlayOn();
    const bool isLost = match->remoteMatch->GamePhase == GamePhase::WaitUserRetry;
    isLost ? LoseSomethingAndRetry() : match->Resume();
}

void GameView::RestartFromMenu() {
    startsOver = true;
    LoseSomethingAndRetry();
}

void GameView::ExitGame() {
    if (duel) return duel->AskToQuit();
    if (!isLeaving) PayEnergyForLeaving();
    Back2Levels(true, false);
}

void GameView::Back2Levels(bool initiative, bool pvp) {
    if (std::exchange(isLeaving, true)) return;
    rewind->Withdraw();
    const bool goesOn = !initiative && SeriesGoesOn();
    // When this fails the player has been told, and the map is still the place to go.
    std::ignore = GameDataEffective::SetupForSeason(GameProgress::Progress());
    if (duel) duel->OnLeaving();
    GameDataEffective::Now().RealPvP = pvp;   // a set-up leaves it as it is
    CloseMatch();
    if (initiative) WinSettlement::DropCollected();   // or the menu would show them as won
    if (ABTest::SimpleBonusItem()) {   // the simple style's prompt gives one for the next match only
        if (ABTest::SimpleStyle()) ItemManager::Instance().ClearItems();
        BuffManager::Instance().BonusItemBuff = BuffID::None;
    }

    const bool needsHero = CurrentMode().MatchSceneId == 2 && SyncIntData::GetInt(Srv::select_role) == 0;
    if (!needsHero) {
        SoundEffect::Instance().StopSounds();
        SoundEffect::Instance().PlayBGM();
    }
    if (goesOn) return PassThroughMap();
    if (pvp) return GoOnAfterTransferCheck(false, false, initiative, true);   // a duel moves no career
    if (ShowPrizeBeforeTransfer(initiative)) return;
    SceneHelper::SwitchToTransferScene(
        [=](bool hasTransfer) { GoOnAfterTransferCheck(hasTransfer, needsHero, initiative, false); });
}

void GameView::CloseMatch() {
    match->OnMatchQuit();
    LogNewbieLevel1("OnMatchQuit");
    CancelTransition();
    HideButtons(false, false);
    SkillManager::Instance().EndAllEffects();
    KeepStillPicture(Owner());   // the cutscene behind the result takes the only camera along
    LevelTimelineLoader::Instance().ClearCallback(false);
    LevelTimelineLoader::Instance().StopTimeLine(true);
    Common::ViewManager::Instance().ViewRoot->SetActive(true);   // the opening hides it
    Common::ViewManager::Instance().CloseAllWindow();
}

void GameView::LogNewbieLevel1(std::string_view step) {
    const int progress = GameProgress::Progress();
    if (progress < 3 || progress == 8 || progress == 9 || progress == 11)
        EventLog::LogEvent("debuglogin", "step", step);
}

}   // namespace PZ
