#include "game/stadium/stands/TifoPic.h"

#include "game/foundation/Later.h"
#include "runtime/core/Statics.h"

void TifoPic::Refresh(bool) {
    Common::Later("TifoPic::Refresh");
}
