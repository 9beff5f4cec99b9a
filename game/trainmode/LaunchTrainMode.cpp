/*
 * Sets up the practice, then turns frames of varying length into equal steps of ball, rules and
 * physics, in that order. The clock's fixed step and automatic physics are global settings, so
 * they are changed at the start and restored at the end.
 */
#include "game/trainmode/LaunchTrainMode.h"

#include "game/trainmode/TrainModeGame.h"
#include "game/trainmode/TrainModePlayer.h"
#include "runtime/core/Clock.h"
#include "runtime/physics/Physics.h"

namespace TrainMode {

void LaunchTrainMode::Describe(rt::Fields<LaunchTrainMode>& saved) {
    saved("hero", &LaunchTrainMode::hero);
    saved("view", &LaunchTrainMode::view);
}

void LaunchTrainMode::InitTrainMode() {
    hero->Add<TrainModePlayer>();
    TrainModeGame::Instance().Init(Owner());
    TrainModeGame::Instance().Start();
    controller = Owner().Add<TrainModeLevelController>();
    view->SetController(*controller);
    controller->Begin(ReadLevelInfos());
    Init = true;
    stepBefore = rt::Clock::FixedDeltaTime();
    rt::Clock::SetFixedDeltaTime(timeDelta);
    rt::Physics::SetAutomatic(false);
}

void LaunchTrainMode::Update() {
    if (!Init) return;
    TrainModeGame::Instance().GetInput();
    // The remainder is carried over. A frame of 33.3 ms makes two steps of 14.3 ms and leaves 4.8
    // ms; a short frame may make none.
    for (totalTime += rt::Clock::DeltaTime(); totalTime > timeDelta; totalTime -= timeDelta) {
        TrainModeGame::Instance().DoUpdate();
        controller->DoUpdate();
        rt::Physics::Step(timeDelta);
    }
}

void LaunchTrainMode::Destroyed() {
    // Before set-up `stepBefore` holds no real step to restore.
    if (!Init) return;
    if (TrainModeGame::Exists()) TrainModeGame::Instance().Leave();
    rt::Clock::SetFixedDeltaTime(stepBefore);
    rt::Physics::SetAutomatic(true);
}

}   // namespace TrainMode
