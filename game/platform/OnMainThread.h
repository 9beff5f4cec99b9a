#pragma once

#include <utility>

#include "game/foundation/MonoHelper.h"
#include "runtime/services/Script.h"

/// Services answer on any thread. This reply hands the answer to `take` on the main one.
inline rt::ServiceReply OnMainThread(rt::ServiceReply take) {
    return [take = std::move(take)](const rt::ServiceAnswer& answer) {
        Common::MonoHelper::AddTaskToMainThread([take, answer] { take(answer); });
    };
}
