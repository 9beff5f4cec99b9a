/*
 * Wires the two buttons of the win and lose windows to the controller's ways of going on. The
 * shared base first takes the controller out of the opening parameter; its buttons then close the
 * window and call one controller method.
 */
#include "game/trainmode/ResultWindows.h"

#include "game/shop/ads/AdsManager.h"
#include "game/ui/controls/Optional.h"

namespace TrainMode {

void ResultWindow::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    controller = ParameterAs<rt::Ref<TrainModeLevelController>>(parameter);
}

// A click that comes when the window is no longer open does nothing. The window closes before the
// controller acts, and an empty controller reference leaves it at closing.
void ResultWindow::Offer(rt::Button& button, void (TrainModeLevelController::*way)()) {
    button.Clicked.Add({this, [this, way] {
                            if (!IsOpen()) return;
                            Close();
                            if (controller) (controller.Get()->*way)();
                        }});
}

void Win_TrainModeWin::Describe(rt::Fields<Win_TrainModeWin>& saved) {
    saved("nextLevel", &Win_TrainModeWin::nextLevel);
    saved("restartLevel", &Win_TrainModeWin::restartLevel);
}

void Win_TrainModeWin::OnOpen(const std::any& parameter) {
    ResultWindow::OnOpen(parameter);
    Offer(*nextLevel, &TrainModeLevelController::GoToNextLevel);
    ui::Show(nextLevel, TrainModeLevelController::GetLevel() < TrainModeLevelController::GetMaxLevel());
    Offer(*restartLevel, &TrainModeLevelController::RestartCurrentLevel);
}

void Win_TrainModeLose::Describe(rt::Fields<Win_TrainModeLose>& saved) {
    saved("retryButton", &Win_TrainModeLose::retryButton);
    saved("closeButton", &Win_TrainModeLose::closeButton);
}

void Win_TrainModeLose::OnOpen(const std::any& parameter) {
    ResultWindow::OnOpen(parameter);
    // Retry keeps the scenes and the tasks already done, while the close button below starts the
    // whole level afresh.
    Offer(*retryButton, &TrainModeLevelController::RetryCurrentLevel);
    Offer(*closeButton, &TrainModeLevelController::RestartCurrentLevel);
    CheckVideo();
    // The ad may load or lapse while the window is open, so the button's state is looked up
    // repeatedly.
    Schedule(&Win_TrainModeLose::CheckVideo, 1, 1);
}

void Win_TrainModeLose::CheckVideo() {
    retryButton->SetInteractable(AdsManager::Instance().IsRewardAdLoaded());
}

}   // namespace TrainMode
