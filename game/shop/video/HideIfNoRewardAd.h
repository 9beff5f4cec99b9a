#pragma once

#include "game/shop/ads/AdsManager.h"
#include "runtime/scene/Component.h"

/// Hides its object when no video is ready as it is made. It does not look again.
class HideIfNoRewardAd : public rt::Component {
    void Created() override {
        if (!AdsManager::Instance().IsRewardAdLoaded()) Owner().SetActive(false);
    }
};
