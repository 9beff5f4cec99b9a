/*
 * Keeps the one AppState that Instance hands to all callers and rates devices by memory alone:
 * 2500 MB is not high-end, 2501 is.
 */
#include "game/foundation/AppState.h"

#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {
rt::Static<AppState> appState;
}

AppState& AppState::Instance() {
    return *appState;
}

bool AppState::IsHighEndDevice() {
    return rt::Profile::Current().memoryMB > 2500;
}

}   // namespace PZ
