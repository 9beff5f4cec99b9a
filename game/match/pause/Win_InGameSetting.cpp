/*
 * Runs the pause of a match or the settings of the menus, as the bool given to OnOpen says.
 * Restart and Leave do not act themselves: they note in `OnCloseExtra` which callbacks are meant
 * and close the window, and OnClose raises them. Leaving goes through AskBefore first, which hands
 * the way out to a question or takes it at once. The switches write to SoundEffect and are redrawn
 * from what it then reports.
 */
#include "game/match/pause/Win_InGameSetting.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/RetryEnergy.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/pause/Win_QuitLevelConfirm.h"
#include "game/match/scene/Match.h"
#include "game/shop/ShopData.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"

void Win_InGameSetting::Describe(rt::Fields<Win_InGameSetting>& saved) {
    saved("closeBtn", &Win_InGameSetting::closeBtn);
    saved("resumeBtn", &Win_InGameSetting::resumeBtn);
    saved("restartBtn", &Win_InGameSetting::restartBtn);
    saved("redBtn", &Win_InGameSetting::redBtn);
    saved("exitBtn", &Win_InGameSetting::exitBtn);   // on no template
    saved("musicBtn", &Win_InGameSetting::musicBtn);
    saved("musicOn", &Win_InGameSetting::musicOn);
    saved("musicOff", &Win_InGameSetting::musicOff);
    saved("soundBtn", &Win_InGameSetting::soundBtn);
    saved("soundOn", &Win_InGameSetting::soundOn);
    saved("soundOff", &Win_InGameSetting::soundOff);
    saved("vibrateBtn", &Win_InGameSetting::vibrateBtn);
    saved("vibrateOn", &Win_InGameSetting::vibrateOn);
    saved("vibrateOff", &Win_InGameSetting::vibrateOff);
    saved("LanguagePanel", &Win_InGameSetting::LanguagePanel);   // on no template
    saved("pauseFace", &Win_InGameSetting::pauseFace);
    saved("menuFace", &Win_InGameSetting::menuFace);
    saved("menuRows", &Win_InGameSetting::menuRows);
    saved("menuCorner", &Win_InGameSetting::menuCorner);
    saved("feedbackBtn", &Win_InGameSetting::feedbackBtn);
    saved("fbLoginBtn", &Win_InGameSetting::fbLoginBtn);
    saved("socialBtn", &Win_InGameSetting::socialBtn);
    saved("privacyBtn", &Win_InGameSetting::privacyBtn);
    saved("privacyBtn1", &Win_InGameSetting::privacyBtn1);
    saved("contactBtn", &Win_InGameSetting::contactBtn);
    saved("faqBtn", &Win_InGameSetting::faqBtn);
    saved("socialBtns", &Win_InGameSetting::socialBtns);
    saved("version", &Win_InGameSetting::version);
    saved("pauseTitle", &Win_InGameSetting::pauseTitle);
    saved("buttonText", &Win_InGameSetting::buttonText);
    saved("cost", &Win_InGameSetting::cost);
    saved("stakes", &Win_InGameSetting::stakes);
}

void Win_InGameSetting::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Without a bool as parameter the window opens as the menu's.
    inGame = TryParameterAs<bool>(parameter).value_or(false);
    ui::OnClick(closeBtn, this, &Win_InGameSetting::OnCloseButton);
    // Resuming is plain closing: `OnCloseExtra` stays null, so OnClose raises `OnCancel` alone.
    ui::OnClick(resumeBtn, this, &Win_InGameSetting::OnCloseButton);
    ui::OnClick(musicBtn, this, &Win_InGameSetting::SwitchMusic);
    ui::OnClick(soundBtn, this, &Win_InGameSetting::SwitchSound);
    ui::OnClick(vibrateBtn, this, &Win_InGameSetting::SwitchVibration);
    ShowSwitches();
    ui::Show(LanguagePanel, false);
    // Has to be settled before the face is shown: ShowPauseFace shortens the sheet when this row
    // is hidden.
    ui::Show(vibrateBtn, rt::Profile::Current().canVibrate);
    inGame ? ShowPauseFace() : ShowMenuFace();
}

void Win_InGameSetting::OnClose() {
    WindowBase::OnClose();
    if (OnCloseExtra) OnCloseExtra->RaiseGuarded();
    OnCancel.RaiseGuarded();
}

void Win_InGameSetting::OnCloseButton() {
    SoundEffect::Instance().Play(SoundID::cancel);
    Close();
}

void Win_InGameSetting::ShowSwitches() {
    for (const auto& [on, off, isOn] : {std::tuple{musicOn, musicOff, SoundEffect::MusicOn()},
                                        {soundOn, soundOff, SoundEffect::SoundOn()},
                                        {vibrateOn, vibrateOff, SoundEffect::VibrateOn()}}) {
        ui::Show(on, isOn);
        ui::Show(off, !isOn);
    }
}

void Win_InGameSetting::SwitchMusic() {
    SoundEffect::SetMusicOn(!SoundEffect::MusicOn());
    ShowSwitches();
    if (!SoundEffect::MusicOn()) SoundEffect::Instance().StopBgMusic();
    if (inGame)
        PZ::GameView::ActiveMatchBGM();   // also without music: the crowd's loop has stopped with it
    else
        SoundEffect::Instance().Play(SoundID::InGameBg, {.loop = true, .isBg = true});
}

void Win_InGameSetting::SwitchSound() {
    SoundEffect::SetSoundOn(!SoundEffect::SoundOn());
    ShowSwitches();
    // Switching off stops what is playing; switching on brings back the match's background, but
    // starts nothing in the menus.
    if (!SoundEffect::SoundOn())
        SoundEffect::Instance().StopSounds();
    else if (inGame)
        PZ::GameView::ActiveMatchBGM();   // the crowd, too, was stopped
}

void Win_InGameSetting::SwitchVibration() {
    SoundEffect::SetVibrateOn(!SoundEffect::VibrateOn());
    ShowSwitches();
}

void Win_InGameSetting::ShowPauseFace() {
    stadium.emplace();
    if (pauseTitle && PZ::CurrentMode().InPvP) pauseTitle->SetString("settings_title");
    if (buttonText) buttonText->SetString("exit_level");
    // Closes the gap of the missing row: a sheet of 900 with a row of 120 shrinks to 780.
    if (rt::UiBox& sheet = rt::UiBox::Of(*pauseFace); !ui::IsShown(vibrateBtn))
        sheet.SetHeight(sheet.Size().y - rt::UiBox::Of(vibrateBtn->Owner()).Size().y);
    // Must come before ShowCost, which reads from this button whether a new start is offered.
    ui::Show(restartBtn, !PZ::CurrentMode().InInstance && !PZ::CurrentMode().InPvP);
    ui::OnClick(restartBtn, this, &Win_InGameSetting::Restart);
    ui::OnClick(redBtn, this, &Win_InGameSetting::AskBeforeLeaving);
    ShowCost();
    const PZ::Match* match = PZ::Match::GetMatch();
    // The match waits for the player to decide on a retry, so resuming would be a new attempt.
    // Without energy the button says so instead.
    const bool isLost =
        match && match->remoteMatch && match->remoteMatch->GamePhase == PZ::GamePhase::WaitUserRetry;
    // It can only start over, and that costs one.
    if (isLost && PZ::DoesAttemptCostEnergy() && ShopData::Instance().Energy() == 0)
        resumeBtn->Owner().GetBelow<StringID>()->SetString("energy_title");
}

/// Duels and the road have no new start, and a question of their own.
void Win_InGameSetting::ShowCost() {
    const bool isDuel = PZ::CurrentMode().InPvP;
    if (!isDuel && !ui::IsShown(restartBtn)) return;
    // ShowOn both tests and draws. The plain cost appears only when it finds nothing at stake, so
    // the sheet grows for one of them, not for both.
    if (!isDuel && stakes->ShowOn(*pauseFace)) return;
    if (isDuel) cost->Get<StringID>()->SetString("pvp_clock_runs");
    cost->Owner().SetActive(true);
    rt::UiBox& sheet = rt::UiBox::Of(*pauseFace);
    sheet.SetHeight(sheet.Size().y + cost->Size().y);
}

void Win_InGameSetting::AskBeforeLeaving() {
    AskBefore({this, &Win_InGameSetting::Leave});
}

void Win_InGameSetting::AskBeforeEnding() {
    // Quitting joins the exit callbacks only when he agrees. Added earlier, it would stay there
    // after a refusal and end the game at an ordinary exit.
    Win_QuitLevelConfirm* question = AskBefore({this, [this] {
                                                    OnExitGame.Add(rt::AppLife::Quit);
                                                    Leave();
                                                }});
    // With nothing at stake the way out has already been taken and there is no question. Otherwise
    // staying closes this window too, and the match goes on.
    if (question) question->OnStay.Add(this, &Win_InGameSetting::Close);
}

/// None when nothing is at stake: then he has left.
Win_QuitLevelConfirm* Win_InGameSetting::AskBefore(const rt::Delegate<>& leave) {
    const PZ::Match* match = PZ::Match::GetMatch();
    // A run has begun with the first input of its first level, or once a later level is reached:
    // on the second level it counts even before any input.
    const bool hasBegun = (match && match->ballDestInput && match->ballDestInput->InputSequenceId() >= 1) ||
                          PZ::MatchLevels::LevelIndex() > PZ::MatchLevels::FirstPlayableLevelIndex();
    const auto asks = [&](const char* id) {
        auto* window =
            Common::ViewManager::Instance().OpenWindow<Win_QuitLevelConfirm>(id, {.parameter = leave});
        StepAsideFor(window);
        return window;
    };
    // A run that has not begun, or whose question did not open, falls through to the ordinary
    // stakes.
    if (PZ::CurrentMode().InInstance && hasBegun)
        if (auto* question = asks(Common::WindowID::Win_QuitInstanceConfirm)) return question;
    const auto atStake = PZ::RunningEvents::AtStake();
    // The first that applies wins, so the order is the rank: with both the first try and boosts at
    // stake, the season award's question opens, not the one for buffs.
    const char* warning = atStake.building   ? Common::WindowID::Win_OuterBuildQuitConfirm
                          : atStake.firstTry ? Common::WindowID::Win_QuitLevelConfirmSeasonAward
                          : atStake.jigsaw   ? Common::WindowID::Win_QuitLevelConfirm
                          : atStake.boosts   ? Common::WindowID::Win_QuitLevelConfirmBuff
                                             : nullptr;
    auto* question = warning ? asks(warning) : nullptr;
    // Also reached when a warning was due but its window did not open: the player is not kept in
    // the match by that.
    if (!question) leave();
    return question;
}

void Win_InGameSetting::Leave() {
    if (!IsOpen()) return;
    // Read first: leaving sets the career up again.
    PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    // At most one flag is set, by the first mode that fits; an ordinary match has none. It is
    // written before the window closes, so whoever hears `OnExitGame` can already read it.
    bool* hasQuit = match.InInstance       ? &match.InstanceQuit
                    : match.DailyChallenge ? &match.DailyChallengeQuit
                    : match.Minigame       ? &match.MinigameQuit
                    : match.InPvP          ? &match.PvPQuit
                                           : nullptr;
    if (hasQuit) *hasQuit = true;
    // Set before closing, since OnClose reads it. It points to a member, so it holds as long as
    // the window does.
    OnCloseExtra = &OnExitGame;
    CloseWithoutAnim();
}

void Win_InGameSetting::Restart() {
    // No question comes first: ShowCost has already put the price on the sheet. A second click
    // finds the window closed and does nothing.
    if (!IsOpen()) return;
    OnCloseExtra = &OnRestartGame;
    Close();
}
