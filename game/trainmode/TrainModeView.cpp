/*
 * Connects the practice's screen with its level controller. Start fills the screen once and then
 * listens: OnInit redraws it for a level, RemianShootTimeChanged updates the shots, and OnResult
 * opens the window for a win or a loss. The other way, a choice in the dropdown stores the level
 * and restarts it, which leads back here through OnInit. OnBack ends it all, and results that come
 * after it are ignored.
 */
#include "game/trainmode/TrainModeView.h"

#include <utility>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/trainmode/WindowID.h"
#include "game/ui/dialogs/Win_Hint.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/ui/Canvas.h"

namespace TrainMode {

using Common::ViewManager;
namespace WindowID = Common::WindowID;

void TrainModeView::Describe(rt::Fields<TrainModeView>& saved) {
    saved("backBtn", &TrainModeView::backBtn);
    saved("switchLevelDropDown", &TrainModeView::switchLevelDropDown);
    saved("passConditionText", &TrainModeView::passConditionText);
    saved("levelId", &TrainModeView::levelId);
    saved("remainShootText", &TrainModeView::remainShootText);
}

void TrainModeView::Start() {
    ViewManager::Instance().OpenWindow(WindowID::Win_Fade, {.parameter = 1.f, .closeOther = true});
    backBtn->Clicked.Add(this, &TrainModeView::OnBack);
    std::vector<std::string> levels;
    // Options begin with level 1 while their indices begin with 0; NewLevel and OnSwitchLevel
    // convert between the two.
    for (int level = 1; level <= controller->GetMaxLevel(); ++level) levels.push_back(rt::ToText(level));
    switchLevelDropDown->SetOptions(std::move(levels));
    // Called by hand, since OnInit is heard only from the next line on.
    NewLevel();
    controller->OnInit.Add(this, &TrainModeView::NewLevel);
    controller->OnResult.Add(this, &TrainModeView::OnResult);
    controller->RemianShootTimeChanged.Add(this, &TrainModeView::OnShootTimeChanged);
}

void TrainModeView::Update() {
    if (rt::Input::TakeBack()) OnBack();
    // A press outside the UI folds the open list away.
    for (const rt::Touch& touch : rt::Input::Pointers())
        if (touch.phase == rt::Touch::Phase::Began && !touch.isOverUi) switchLevelDropDown->Close();
}

void TrainModeView::NewLevel() {
    const TrainModeLevelInfo& info = controller->GetCurrentLevelInfo();
    // The listener is off while the index is set. Otherwise showing a level could count as a
    // choice and restart it, which would call this method again.
    switchLevelDropDown->Changed.Clear();
    switchLevelDropDown->SetIndex(info.LevelId - 1);
    switchLevelDropDown->Changed.Add(this, &TrainModeView::OnSwitchLevel);
    passConditionText->SetText(StringLoader::Instance().GetString(info.UserTips));
    levelId->SetText(rt::ToText(info.LevelId));
    remainShootText->SetText(rt::ToText(controller->GetRemainShootTime()));
}

void TrainModeView::OnShootTimeChanged(int shootTime) {
    remainShootText->SetText(rt::ToText(shootTime));
    // The hint of the shot before may still be open; it is closed so that the new one starts
    // afresh.
    ViewManager::Instance().CloseWindow(WindowID::Win_Hint, false);
    ViewManager::Instance().OpenWindow(
        WindowID::Win_Hint,
        {.parameter = Win_Hint::Parameter{StringLoader::Instance().GetString("hud_ready"), 1.2f}});
}

void TrainModeView::OnResult(bool sucess) {
    // OnBack has closed the windows already; a late result must not open another over the way out.
    if (isLeaving) return;
    ViewManager::Instance().OpenWindow(sucess ? WindowID::Win_TrainModeWin : WindowID::Win_TrainModeLose,
                                       {.parameter = controller, .closeOther = true});
    if (sucess) rt::Log::Info("Sucess,Show win UI");
}

void TrainModeView::OnSwitchLevel(int level) {
    rt::Log::Info("Request swtich to level:{0}", level);
    // The dropdown reports an index: 2 means level 3.
    GoToLevel(level + 1);
}

void TrainModeView::GoToLevel(int level) {
    ViewManager::Instance().CloseAllWindow(false);   // a result that still waits
    // Stored first, so that the restart finds the new level as the current one.
    controller->SetLevel(level);
    controller->RestartCurrentLevel();
}

void TrainModeView::OnBack() {
    // The back key and the button both lead here; the second call finds the flag set and does
    // nothing.
    if (std::exchange(isLeaving, true)) return;
    Get<rt::UiGroup>()->blocksRays = false;
    ViewManager::Instance().CloseAllWindow();
    SoundEffect::Instance().StopSounds();
    SoundEffect::Instance().PlayBGM();
    SceneHelper::SwitchToMainMenu();
}

}   // namespace TrainMode
