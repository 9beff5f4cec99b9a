/*
 * Shows what a level controller reports and passes the player's choices back to it. SetController
 * has to be called before Start, which reads the controller at once.
 */
#pragma once

#include "game/trainmode/TrainModeLevelController.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace TrainMode {

/// The practice's screen: the level, its task, the shots left, and the way out.
class TrainModeView : public rt::Component {
public:
    static void Describe(rt::Fields<TrainModeView>& saved);

    void SetController(TrainModeLevelController& c) { controller = c; }

private:
    void Start() override;
    void Update() override;
    void NewLevel();
    void OnShootTimeChanged(int shootTime);
    void OnResult(bool sucess);
    void OnSwitchLevel(int level);
    void GoToLevel(int level);
    void OnBack();

    rt::Ref<rt::Button> backBtn;
    rt::Ref<rt::Dropdown> switchLevelDropDown;
    // Handed over at run time, so it is not among the fields that Describe names.
    rt::Ref<TrainModeLevelController> controller;
    rt::Ref<rt::UiText> passConditionText, levelId, remainShootText;
    // Set by OnBack and not cleared again.
    bool isLeaving = false;
};

}   // namespace TrainMode
