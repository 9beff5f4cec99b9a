#pragma once

#include "game/foundation/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// Music, sound and vibration. With the parameter true it is the pause of a match, and offers to start over
/// or to leave. The opener learns the choice when the window has gone.
class Win_InGameSetting : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_InGameSetting>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    rt::Callbacks<> OnRestartGame, OnExitGame;
    rt::Callbacks<> OnCancel;   // at every close, after those two

private:
    void ShowSwitches();
    void SwitchMusic();
    void SwitchSound();
    void SwitchVibration();
    void FollowEffects(bool on);

    void ShowPauseFace();
    void ShowMenuFace();
    void OnCloseButton();
    void AskBeforeLeaving();
    void Leave();
    void Restart();

    rt::Ref<rt::Button> closeBtn, resumeBtn, restartBtn, redBtn, exitBtn;
    rt::Ref<rt::Button> musicBtn, soundBtn, vibrateBtn;
    rt::Ref<rt::Object> musicOn, musicOff, soundOn, soundOff, vibrateOn, vibrateOff;
    rt::Ref<rt::Object> LanguagePanel;
    rt::Ref<StringID> title, buttonText;

    bool inGame = false;
    const rt::Callbacks<>* OnCloseExtra = nullptr;   // what he has chosen
};
