#include "game/match/Register.h"

#include "game/match/LevelWatch.h"
#include "game/match/buffs/Register.h"
#include "game/match/controller/Register.h"
#include "game/match/input/Register.h"
#include "game/match/scene/Register.h"
#include "game/match/windows/Register.h"
#include "runtime/scene/Registry.h"

void RegisterMatch() {
    RegisterMatchScene();
    RegisterBuffs();
    RegisterMatchWindows();
    RegisterMatchInput();
    RegisterMatchController();
    rt::Register<LevelWatch>("LevelWatch");
}
