/*
 * Tells listeners true when this component is enabled and false when it is disabled.
 */
#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class DetectEnableEvent : public rt::Component {
public:
    rt::Callbacks<bool> EnableChanged;

private:
    void Enabled() override { EnableChanged.RaiseGuarded(true); }
    void Disabled() override { EnableChanged.RaiseGuarded(false); }
};
