/*
 * Shows the particle group of the wanted weather and hides the others. The wanted climate is
 * static and is read when a ground's controller is enabled, which also collects the particle
 * systems that Pause and Play act on.
 */
#include "game/stadium/ground/ClimateController.h"

#include "runtime/core/Statics.h"
#include "runtime/effects/ParticleSystem.h"

static rt::Static<rt::Ref<ClimateController>> climateInstance;
static rt::Static<ClimateController::Climate> targetClimate;

void ClimateController::Describe(rt::Fields<ClimateController>& saved) {
    saved("groups", &ClimateController::groups);
    saved.Method("Pause", &ClimateController::Pause);
}

ClimateController* ClimateController::Instance() {
    return climateInstance->Get();
}

ClimateController::Climate ClimateController::TargetClimate() {
    return *targetClimate;
}

// Only stores the wish: groups already showing change when a controller is next enabled.
void ClimateController::SetClimate(Climate climate) {
    *targetClimate = climate;
}

void ClimateController::Created() {
    *climateInstance = this;
}

void ClimateController::Enabled() {
    *climateInstance = this;   // grounds stay loaded: the one that is shown counts
    // Groups begin at Rain, so Rain (1) gives group 0 and Snow (2) gives group 1. None gives -1,
    // which matches no group and hides them all.
    const int wanted = static_cast<int>(TargetClimate()) - 1;
    particles.clear();
    for (int group = 0; group < std::ssize(groups); ++group) {
        if (!groups[group]) continue;
        groups[group]->SetActive(group == wanted);
        if (group != wanted) continue;
        for (rt::ParticleSystem* system : groups[group]->AllBelow<rt::ParticleSystem>(true))
            particles.push_back(system);
    }
}

void ClimateController::InkRain(rt::Color ink) {
    // Goes by the group and not by `particles`, which holds the systems of the wanted climate.
    const auto& rain = groups[static_cast<size_t>(Climate::Rain) - 1];
    for (rt::ParticleSystem* system : rain->AllBelow<rt::ParticleSystem>(true)) system->startColor = ink;
}

void ClimateController::Pause() {
    for (const auto& system : particles)
        if (system) system->Pause();
}

void ClimateController::Play(float, float) {
    for (const auto& system : particles)
        if (system) system->Play();
}
