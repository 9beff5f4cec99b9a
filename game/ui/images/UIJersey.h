#pragma once

#include "runtime/draw/Renderer.h"
#include "runtime/ui/UiBox.h"

/// Tells the material of a model inside a list where the list's window ends, so that its shader can cut it.
class UIJersey : public rt::Component {
public:
    static void Describe(rt::Fields<UIJersey>& saved);
    void UpdateCullInfo();

    rt::Ref<rt::UiBox> exclude;   // nothing is drawn there

private:
    void Enabled() override { UpdateCullInfo(); }
    void LateUpdate() override { UpdateCullInfo(); }   // whoever has moved it

    rt::Ref<rt::Renderer> target;
};
