/*
 * One count shared by all enabled components decides when the quality level is saved and put back.
 * Enabling only ever raises it: from 0, wishes for 1, 3 and 2 leave 3.
 */
#include "game/ui/graphics/SetMinGraphicsLevel.h"

#include <algorithm>

#include "runtime/core/Statics.h"
#include "runtime/draw/Quality.h"

namespace {
struct GraphicsGates {
    int refCount = 0;
    int level = 0;   // before the first one
};
rt::Static<GraphicsGates> gates;
}   // namespace

void SetMinGraphicsLevel::Enabled() {
    if (gates->refCount++ == 0) gates->level = rt::Quality::Level();
    rt::Quality::SetLevel(std::max(rt::Quality::Level(), qualityLevel));
}

void SetMinGraphicsLevel::Disabled() {
    if (--gates->refCount == 0) rt::Quality::SetLevel(gates->level);
}
