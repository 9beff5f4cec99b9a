/*
 * Declares a growing motion that repeats at each enabling unless `onlyOnce` is set.
 */
#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Pops in by growing, well beyond its size and back.
class Tween_PromptButton : public rt::Component {
public:
    static constexpr float DT = 0.45f;
    // Handed to `OutBack`: the larger, the further it goes beyond the final scale.
    static constexpr float overshoot = 3.2f;
    static void Describe(rt::Fields<Tween_PromptButton>& saved) {
        saved("onlyOnce", &Tween_PromptButton::onlyOnce);
    }

private:
    void Enabled() override;
    void Disabled() override;
    rt::Routine DelayPrompt();

    // Switches the component off after its first full run, so that showing the object again does
    // not repeat it.
    bool onlyOnce = false;
    rt::Vec3 localScale{1, 1, 1};
};
