#include "game/ui/graphics/SetMinGraphicsLevel.h"

#include <algorithm>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Quality.h"

namespace {
struct GraphicsGates {
    int refCount = 0;
    int level = 0, pixelLights = 0, antiAliasing = 0;   // before the first one
};
rt::Static<GraphicsGates> gates;
}   // namespace

void SetMinGraphicsLevel::Describe(rt::Fields<SetMinGraphicsLevel>& saved) {
    saved("qualityLevel", &SetMinGraphicsLevel::qualityLevel);
    saved("pixelLightCount", &SetMinGraphicsLevel::pixelLightCount);
    saved("antiAliasing", &SetMinGraphicsLevel::antiAliasing);
}

void SetMinGraphicsLevel::Enabled() {
    using rt::Quality;
    if (gates->refCount++ == 0) {
        gates->level = Quality::Level();
        gates->pixelLights = Quality::Current().pixelLights;
        gates->antiAliasing = Quality::Current().antiAliasing;
    }
    if (Quality::Level() < qualityLevel) Quality::SetLevel(qualityLevel);   // resets the other two
    Quality::Current().pixelLights = std::max(Quality::Current().pixelLights, pixelLightCount);
    if (Common::AutoGraphicQuality::EstimateQualityLevel() > 1)
        Quality::Current().antiAliasing = std::max(Quality::Current().antiAliasing, antiAliasing);
}

void SetMinGraphicsLevel::Disabled() {
    using rt::Quality;
    if (--gates->refCount > 0) return;
    if (Quality::Level() != gates->level) Quality::SetLevel(gates->level);
    Quality::Current().pixelLights = gates->pixelLights;
    Quality::Current().antiAliasing = gates->antiAliasing;
}
