#pragma once

#include <deque>

#include "runtime/scene/Component.h"

/// Takes the banner away when frames stay slow while it shows. There is one, from its first use on.
class BannerSwitch : public rt::Component {
public:
    static BannerSwitch& Instance();

    void StartWorking() { working = true; }
    void StopWorking() { working = false; }

    bool ShowingLowFPS = false;   // the banner is the one for slow devices, which stays

private:
    static constexpr size_t recordNumber = 10;

    void Created() override;
    void Start() override { StartCoroutine(Watch()); }
    rt::Routine Watch();
    bool IsSlowAfter(float framesPerSecond);

    std::deque<float> recordFpses;   // one a second
    bool working = false;
};
