#pragma once

#include <optional>
#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/match/pause/UI_Stakes.h"
#include "game/ui/texts/StringID.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiBox.h"

class Win_QuitLevelConfirm;

/// Music, sound and vibration; in the menus also the save's copies, help, rating and the game's pages. With
/// the parameter true it is the pause of a match, and offers to start over or to leave. The opener learns the
/// choice when the window has gone.
class Win_InGameSetting : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_InGameSetting>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;
    /// The player closes the game: names what leaving the match costs, and ends both if he agrees.
    void AskBeforeEnding();

    rt::Callbacks<> OnRestartGame, OnExitGame;
    rt::Callbacks<> OnCancel;   // at every close, after those two

private:
    void ShowSwitches();
    void SwitchMusic();
    void SwitchSound();
    void SwitchVibration();

    void ShowPauseFace();
    void ShowCost();
    void OnCloseButton();
    void AskBeforeLeaving();
    Win_QuitLevelConfirm* AskBefore(const rt::Delegate<>& leave);
    void Leave();
    void Restart();

    void ShowMenuFace();
    void OpenHelp();
    void OpenLogin();
    void StepAsideFor(Common::WindowBase* window);
    rt::Routine HideUntilClosed(rt::Ref<Common::WindowBase> window);

    rt::Ref<rt::Button> closeBtn, resumeBtn, restartBtn, redBtn, exitBtn;
    rt::Ref<rt::Button> musicBtn, soundBtn, vibrateBtn;
    rt::Ref<rt::Object> musicOn, musicOff, soundOn, soundOff, vibrateOn, vibrateOff;
    rt::Ref<rt::Object> LanguagePanel;
    rt::Ref<StringID> pauseTitle, buttonText;
    rt::Ref<rt::UiBox> cost;     // of leaving and starting over: only time,
    rt::Ref<UI_Stakes> stakes;   // or more

    rt::Ref<rt::Object> pauseFace, menuFace;
    rt::Ref<rt::Object> menuRows, menuCorner;   // the three switches and `closeBtn` move there
    rt::Ref<rt::Button> feedbackBtn, fbLoginBtn, socialBtn, privacyBtn, privacyBtn1, contactBtn, faqBtn;
    std::vector<rt::Ref<rt::Button>> socialBtns;   // in the order of `Links::Social`
    rt::Ref<StringID> version;

    bool inGame = false;
    std::optional<rt::StillWorld> stadium;           // behind the pause
    const rt::Callbacks<>* OnCloseExtra = nullptr;   // what he has chosen
};
