#pragma once

#include <functional>

#include "game/ui/sound/SoundID.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/PointerEvents.h"

/// What every button does when it is touched: it sounds, trembles and gives way. Also tells of taps while it
/// is switched off.
class ClickExtension : public rt::Component,
                       public rt::PointerClickHandler,
                       public rt::PointerDownHandler,
                       public rt::PointerUpHandler {
public:
    static void Describe(rt::Fields<ClickExtension>& saved);

    std::function<void()> uninteractiveAction;   // set by the owner

    void PointerDown(rt::PointerEvent& event) override;
    void PointerUp(rt::PointerEvent& event) override;
    void PointerClick(rt::PointerEvent& event) override;

private:
    void Created() override;
    void Update() override;
    rt::Vec3 PressedScale() const {
        return {localScale.x * scaleRatio, localScale.y * scaleRatio, localScale.z};
    }

    bool hasSFX = true;
    bool middleVib = false;
    bool hasScale = true;
    SoundID soundId = SoundID::tap;
    rt::Ref<rt::Object> target;   // what gives way; none: its own object
    float scaleRatio = 0.95f;

    rt::Vec3 localScale{1, 1, 1};   // remembered at the press
    rt::Ref<rt::Control> selectable;
    bool interactable = true;   // at the last frame
};
