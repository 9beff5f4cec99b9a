#pragma once

#include "game/trainmode/TrainModeView.h"

namespace TrainMode {

/// The root of the practice's scene. It starts the parts, and steps ball, rules and physics together, 70
/// times a second. Each step is 10 ms of the ball's model, so a shot flies at 70 % of its speed.
class LaunchTrainMode : public rt::Component {
public:
    static constexpr float timeDelta = 1.f / 70;
    static void Describe(rt::Fields<LaunchTrainMode>& saved);

private:
    void Created() override { InitTrainMode(); }
    void InitTrainMode();
    void Update() override;
    void Destroyed() override;

    rt::Ref<rt::Object> hero;
    rt::Ref<TrainModeView> view;
    rt::Ref<TrainModeLevelController> controller;
    bool Init = false;
    float totalTime = 0;    // seconds not yet stepped
    float stepBefore = 0;   // the game's own fixed step
};

}   // namespace TrainMode
