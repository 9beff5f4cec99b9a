/*
 * Created records the first keeper in inst; the early return stops a later one from replacing it.
 */
#include "game/foundation/GameObjectKeeper.h"

#include "runtime/core/Statics.h"

namespace {
rt::Static<rt::Ref<GameObjectKeeper>> inst;
}

void GameObjectKeeper::Created() {
    if (*inst) {
        Owner().Destroy();
        return;
    }
    *inst = *this;
    Owner().Persist();
}
