#include "game/foundation/Register.h"

#include "game/foundation/ButtonEvent.h"
#include "game/foundation/GameObjectKeeper.h"
#include "game/foundation/MonoHelper.h"
#include "runtime/scene/Registry.h"

void RegisterFoundation() {
    rt::Register<ButtonEvent>("ButtonEvent");
    rt::Register<GameObjectKeeper>("GameObjectKeeper");
    rt::Register<Common::MonoHelper>("MonoHelper");
}
