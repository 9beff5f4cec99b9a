/*
 * Keeps the one shared profiler and passes its requests for screen size and graphics quality on to
 * the systems that carry them out.
 */
#include "game/devtools/Profiler.h"

#include <algorithm>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Screen.h"

namespace PZ {
namespace {
rt::Static<Profiler> profiler;
}

Profiler& Profiler::Instance() {
    return *profiler;
}

void Profiler::SwitchResolution(int width, int height) {
    rt::Screen::RequestSize(width, height);
}

void Profiler::SetGraphicLevel(int level) {
    // Levels outside 0 to 4 go to the nearer end: 7 becomes 4 and -1 becomes 0.
    Common::AutoGraphicQuality::SetQualityLevel(std::clamp(level, 0, 4));
}

}   // namespace PZ
