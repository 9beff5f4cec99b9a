#pragma once

#include "runtime/draw/Quality.h"
#include "runtime/scene/Component.h"

/// Sets how much of their own shadows figures show, for as long as its scene is shown.
class CustomizeShadowSetting : public rt::Component {
public:
    static void Describe(rt::Fields<CustomizeShadowSetting>& saved) {
        saved("targetQuality", &CustomizeShadowSetting::targetQuality);
    }

    rt::Quality::Shadows targetQuality = rt::Quality::Shadows::All;

private:
    void Enabled() override {
        oldQuality = rt::Quality::OwnShadows();
        rt::Quality::SetOwnShadows(targetQuality);
    }
    void Disabled() override { rt::Quality::SetOwnShadows(oldQuality); }

    rt::Quality::Shadows oldQuality = rt::Quality::Shadows::All;
};
