#include "game/stadium/ground/ClimateController.h"

#include "runtime/core/Statics.h"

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

void ClimateController::SetClimate(Climate climate) {
    *targetClimate = climate;
}

void ClimateController::Created() {
    *climateInstance = this;
}

void ClimateController::Enabled() {}
void ClimateController::Pause() {}
void ClimateController::Play(float, float) {}
