/*
 * Declares a hint whose look and time come wholly from its `Parameter`, which `OnOpen` requires.
 */
#pragma once

#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

/// A text that fades away, with its plate.
class Win_Hint : public Common::WindowBase {
public:
    struct Parameter {
        std::string text;   // shown as it is
        // Seconds. Left at 0, the hint closes at its first update.
        float duration = 0;
        // Only red, green and blue count; the fade sets the alpha.
        rt::Color color;
    };
    static void Describe(rt::Fields<Win_Hint>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

private:
    rt::Ref<rt::UiPlate> plate;
    rt::Ref<rt::UiText> text;
    float duration = 0;
    float nowTime = 0;
    rt::Color textColor;
};
