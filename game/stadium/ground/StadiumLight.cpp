/*
 * Keeps a static list of the lights that are on and derives the scene's intensity from it.
 * Switching a light on or off, or changing its intensity, recomputes the maximum.
 */
#include "game/stadium/ground/StadiumLight.h"

#include <algorithm>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"

static rt::Static<std::vector<const StadiumLight*>> lightsOn;

static void LightScene() {
    const auto brightest = std::ranges::max_element(*lightsOn, {}, &StadiumLight::Intensity);
    // With no light on, the intensity falls back to 1, not to darkness.
    rt::SceneLight::Current().intensity = brightest == lightsOn->end() ? 1 : (*brightest)->Intensity();
}

void StadiumLight::Describe(rt::Fields<StadiumLight>& saved) {
    saved("intensity", &StadiumLight::intensity);
}

void StadiumLight::SetIntensity(float value) {
    intensity = value;
    LightScene();
}

void StadiumLight::Enabled() {
    lightsOn->push_back(this);
    LightScene();
}

void StadiumLight::Disabled() {
    std::erase(*lightsOn, this);
    LightScene();
}
