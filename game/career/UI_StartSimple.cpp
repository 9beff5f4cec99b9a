/*
 * Runs the start page: the picture pops in, the button leads to the level select, and the back key
 * asks whether to leave. Creation hooks up the button and shows the banner; the start that follows
 * sets the looks and sends the start-up events. A tap first settles the career and loads the
 * streaks, then switches scenes, and an advert may follow once the map is there.
 */
#include "game/career/UI_StartSimple.h"

#include <algorithm>

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/MissedSettlement.h"
#include "game/level/SceneHelper.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/tween/Tween.h"

void UI_StartSimple::Describe(rt::Fields<UI_StartSimple>& saved) {
    saved("startButton", &UI_StartSimple::startButton);
    saved("canvasGroup", &UI_StartSimple::canvasGroup);
    saved("bgs", &UI_StartSimple::bgs);
    saved("icon", &UI_StartSimple::icon);
    saved("logo", &UI_StartSimple::logo);
}

void UI_StartSimple::Created() {
    if (PZ::ABTest::ExtraLog()) EventLog::LogEvent("ui_start_start");
    startButton->Clicked.Add(this, &UI_StartSimple::OnStart);
    Win_HighlightBanner::ShowBanner("enter_game");
    // The allowance begins at progress 10, as 9 itself does not pass.
    SceneHelper::AllowSupplementaryInterstitial() = GameProgress::Progress() > 9;
}

void UI_StartSimple::Start() {
    // Small and transparent before the routine starts, since it waits a frame before it animates
    // and the icon would otherwise be seen at full size.
    icon->Place().SetLocalScale({0.5f, 0.5f, 0.5f});
    icon->Get<rt::UiGraphic>()->SetColor({1, 1, 1, 0});
    StartCoroutine(PopIn());

    Owner().GetOrAdd<LoadClickhint>().SetupTarget(*startButton, {}, true, true);
    if (PZ::ABTest::ExtraLog()) EventLog::LogEvent("ui_start");
    ShowBackgrounds();
    Splash::SendStartUpEvent();
    ReportAdvertLeft();
}

void UI_StartSimple::ShowBackgrounds() {
    for (size_t place = 0; place < bgs.size(); ++place) {
        Splash::Raise(bgs[place].Get());
        // Plans count from 1 and places from 0: plan 2 shows bgs[1] alone, and a plan without a
        // picture, such as 0, hides them all.
        bgs[place]->SetActive(Splash::SplashPlan() == static_cast<int>(place) + 1);
    }
    Splash::Raise(logo->Owner().Parent());
}

/// The player left the game while an advert was on the screen.
void UI_StartSimple::ReportAdvertLeft() {
    // With extra logging off the saved time stays, so a later start with logging on can still
    // report it.
    if (!EasySave::HasInt(saveKey::ivTime) || !PZ::ABTest::ExtraLog()) return;
    // Reported as at most 100; the key is deleted afterwards so that one exit is not counted
    // twice.
    EventLog::LogEvent("iv_time_quitgame", "time", std::min(EasySave::GetInt(saveKey::ivTime, 0), 100));
    EasySave::DeleteInt(saveKey::ivTime);
}

rt::Routine UI_StartSimple::PopIn() {
    co_await rt::NextFrame();
    SoundEffect::Instance().PlayBGM();
    rt::ScaleTo(icon->Owner(), 1, 0.5f).SetEase(rt::Ease::OutBack);
    rt::Animate(*icon->Get<rt::UiGraphic>(), &rt::UiGraphic::Color, &rt::UiGraphic::SetColor, rt::Color{},
                0.5f);
    Lookups::RequestCityInfo(false);
}

/// When the map is there.
static void OnEnterGame() {
    // Both conditions must hold: progress has reached the configured level, and the plan is not 2.
    // The result of the attempt is kept in the ads manager.
    if (GameProgress::Progress() >= PZ::ABTest::SimpleInterstitialEnterGameLevel() &&
        PZ::ABTest::SimpleInterstitialEnterGamePlan() != 2)
        AdsManager::Instance().InterstitialFirstTimeDisplayed = AdsManager::Instance().ShowInterstitialAd(
            "enter_game", PZ::ABTest::SimpleInterstitialFrequency());
}

void UI_StartSimple::OnStart() {
    // The exchange sets the flag and returns its old value, so the first tap goes on and a second
    // one during the load returns here.
    if (std::exchange(bLoading, true)) return;
    ResumeCareer();
    SceneHelper::SwitchToLevelSelect(OnEnterGame, true);
}

void UI_StartSimple::ResumeCareer() {
    PZ::UI_LevelTour::SetPrizeReturn(PZ::SettleMissedSeason());
    // A negative count is raised to zero; zero and above stay as they are.
    if (RewindCoinData::Count() < 0) RewindCoinData::SetCount(0);
    PZ::GameDataEffective& career = PZ::GameDataEffective::Now();
    career.SetWinningStreakCount(EasySave::GetInt(saveKey::winningStreak, 0));
    career.SetSeasonWinningStreakCount(EasySave::GetInt(saveKey::seasonWinningStreak, 0));
    OuterBuildManager::Instance().LoadWinningStreak();
    PrepareRewinds();
}

void UI_StartSimple::PrepareRewinds() {
    if (GameProgress::Progress() <= PZ::ABTest::DailyFreeRewindLevel())
        SyncIntData::SetInt(Srv::key_count, 0);   // the map counts none, so no offer may
    // Copied only while the key is absent, so later starts keep the first value even when the
    // other count has moved on.
    if (!EasySave::HasInt(saveKey::videoOldRewindCount))
        EasySave::SetInt(saveKey::videoOldRewindCount, EasySave::GetInt(saveKey::videoRewindCount, 0));
}

void UI_StartSimple::Update() {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    // The back key is asked for only when no window is open, because the first test ends the
    // condition early.
    if (windows.WindowCount() > 0 || !Common::TakeBackBelow()) return;
    windows.OpenWindow(Common::WindowID::Win_ExitGameSimple);
    SoundEffect::Instance().Play(SoundID::tap);
}
