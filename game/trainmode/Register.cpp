/*
 * Hands the practice's components and windows to the runtime's registry in a single call, each
 * under a string of its own.
 */
#include "game/trainmode/Register.h"

#include "game/trainmode/LaunchTrainMode.h"
#include "game/trainmode/PhysicsEventListener.h"
#include "game/trainmode/ResultWindows.h"
#include "game/trainmode/TrainModePlayer.h"
#include "runtime/scene/Registry.h"

// The strings repeat the class names without their namespace, but the compiler does not tie the
// two together: renaming a class leaves its string as it was, and the string has to be changed or
// kept deliberately.
void RegisterTrainMode() {
    rt::Register<TrainMode::Box>("Box");
    rt::Register<TrainMode::Car>("Car");
    rt::Register<TrainMode::LaunchTrainMode>("LaunchTrainMode");
    rt::Register<TrainMode::PhysicsEventListener>("PhysicsEventListener");
    rt::Register<TrainMode::Plank>("Plank");
    rt::Register<TrainMode::PlayerWall>("PlayerWall");
    rt::Register<TrainMode::Rake>("Rake");
    rt::Register<TrainMode::TeddyBear>("TeddyBear");
    rt::Register<TrainMode::TrainModeGoal>("TrainModeGoal");
    rt::Register<TrainMode::TrainModeLevelController>("TrainModeLevelController");
    rt::Register<TrainMode::TrainModePlayer>("TrainModePlayer");
    rt::Register<TrainMode::TrainModeView>("TrainModeView");
    rt::Register<TrainMode::Win_TrainModeLose>("Win_TrainModeLose");
    rt::Register<TrainMode::Win_TrainModeWin>("Win_TrainModeWin");
}
