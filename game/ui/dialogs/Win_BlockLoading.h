#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiGraphic.h"

/// Takes all touches while something must finish.
class Win_BlockLoading : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BlockLoading>& saved);
    void OnUpdate(float deltaTime) override;

private:
    rt::Ref<rt::UiGraphic> circleImage;
    float rotateSpeed = 360;   // degrees a second
};
