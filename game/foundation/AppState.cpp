#include "game/foundation/AppState.h"

#include <algorithm>

#include "runtime/core/Statics.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {
rt::Static<AppState> appState;
}

AppState& AppState::Instance() {
    return *appState;
}

void AppState::SetTargetFrameRate(int framesPerSecond) {
    rt::AppLife::SetTargetFrameRate(framesPerSecond);
    _invertFrameRate = 1 / static_cast<float>(std::max(framesPerSecond, 1));
}

bool AppState::IsHighEndDevice() {
    return rt::Profile::Current().memoryMB > 2500;
}

}   // namespace PZ
