#include "game/level/timeline/MainMenuCameraSwitch.h"

#include "runtime/core/Clock.h"

void MainMenuCameraSwitch::Describe(rt::Fields<MainMenuCameraSwitch>& saved) {
    saved("shotGroupCamera", &MainMenuCameraSwitch::shotGroupCamera);
    saved("loopGroupCamera", &MainMenuCameraSwitch::loopGroupCamera);
    saved("director", &MainMenuCameraSwitch::director);
    saved("selectGroup", &MainMenuCameraSwitch::selectGroup);
}

void MainMenuCameraSwitch::Restart() {
    Show(true);
    director->SetTime(0);
}

void MainMenuCameraSwitch::Show(bool opening) {
    static const std::vector<std::string> oneShotGroup{"Team Home", "Team Away", "Camera 1"};
    static const std::vector<std::string> smallLoopGroup{"Team Home 2", "Team Away 2", "Camera 2"};
    selectGroup->SetActiveGroups(opening ? oneShotGroup : smallLoopGroup);
    shotGroupCamera->Owner().SetActive(opening);
    loopGroupCamera->Owner().SetActive(!opening);
    shotGroups = opening;
}

void MainMenuCameraSwitch::Update() {
    if (shotGroups && director->Duration() - director->Time() < rt::Clock::DeltaTime()) SwitchToSmallLoop();
}
