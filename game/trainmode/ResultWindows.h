#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/trainmode/TrainModeLevelController.h"
#include "runtime/ui/Controls.h"

namespace TrainMode {

/// The end of a level: two buttons, each of which closes it and tells the controller, its parameter, how to
/// go on.
class ResultWindow : public Common::WindowBase {
public:
    void OnOpen(const std::any& parameter) override;

protected:
    void Offer(rt::Button& button, void (TrainModeLevelController::*way)());

private:
    rt::Ref<TrainModeLevelController> controller;
};

class Win_TrainModeWin : public ResultWindow {
public:
    static void Describe(rt::Fields<Win_TrainModeWin>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> nextLevel, restartLevel;
};

/// One more shot is offered while a video is ready, though none is shown.
class Win_TrainModeLose : public ResultWindow {
public:
    static void Describe(rt::Fields<Win_TrainModeLose>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void CheckVideo();

    rt::Ref<rt::Button> retryButton, closeButton;
};

}   // namespace TrainMode
