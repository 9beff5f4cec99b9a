#include "game/match/Register.h"

#include "game/match/LevelWatch.h"
#include "runtime/scene/Registry.h"

void RegisterMatch() {
    rt::Register<LevelWatch>("LevelWatch");
}
