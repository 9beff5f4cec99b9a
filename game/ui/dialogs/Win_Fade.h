#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiGraphic.h"

/// A cover that fades away. Its parameter is the time in seconds, a float.
class Win_Fade : public Common::WindowBase {
public:
    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;

private:
    rt::Ref<rt::UiGraphic> image;
    float duration = 0;
    float nowTime = 0;
};
