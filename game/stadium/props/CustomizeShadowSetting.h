#pragma once

#include <optional>

#include "runtime/draw/Quality.h"
#include "runtime/scene/Component.h"

/// Sets how much of their own shadows figures show, for as long as it exists.
class CustomizeShadowSetting : public rt::Component {
public:
    static void Describe(rt::Fields<CustomizeShadowSetting>& saved) {
        saved("targetQuality", &CustomizeShadowSetting::targetQuality);
    }

    rt::Quality::Shadows targetQuality = rt::Quality::Shadows::All;

private:
    void Start() override {
        oldQuality = rt::Quality::Current().shadows;
        rt::Quality::Current().shadows = targetQuality;
    }
    void Destroyed() override {
        if (oldQuality) rt::Quality::Current().shadows = *oldQuality;
    }

    std::optional<rt::Quality::Shadows> oldQuality;
};
