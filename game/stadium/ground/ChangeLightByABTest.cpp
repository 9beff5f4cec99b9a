/*
 * Takes the light's intensity once at creation and scales that value at each enabling, so repeated
 * showing does not compound the ratio.
 */
#include "game/stadium/ground/ChangeLightByABTest.h"

#include "game/remoteconfig/ABTest.h"

void ChangeLightByABTest::Created() {
    lightC = Get<StadiumLight>();
    if (lightC) intensity = lightC->Intensity();
}

void ChangeLightByABTest::Enabled() {
    if (lightC) lightC->SetIntensity(intensity * PZ::ABTest::PlayerBrighterRatio());
}
