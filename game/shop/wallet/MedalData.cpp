/*
 * Shows the medal balance and, when ShopData reports a change, rolls the number there frame by
 * frame.
 */
#include "game/shop/wallet/MedalData.h"

#include <cmath>

#include "game/shop/ShopData.h"

void MedalData::Start() {
    currentCount = targetCount = ShopData::Instance().Medal;
    medalCount->SetText(std::to_string(targetCount));
    ShopData::Instance().OnMedalChange.Add(this, &MedalData::RollTo);
}

void MedalData::Update() {
    if (std::floor(currentCount) == targetCount) return;
    // Aims half a medal past the target so that the floor reaches it: from 0 to 10 the first step
    // gives 0.525, and rolling stops once the value lies between 10 and 11.
    currentCount += (targetCount + 0.5 - currentCount) * 0.05;
    medalCount->SetText(std::to_string(static_cast<int>(std::floor(currentCount))));
}

void MedalData::Destroyed() {
    if (ShopData::Exists()) ShopData::Instance().OnMedalChange.Remove(this, &MedalData::RollTo);
}
