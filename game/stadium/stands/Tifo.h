#pragma once

#include "runtime/scene/Component.h"

/// Marks the great cloth of a walk-in. While it is up, flags, smoke and banners behind that goal give way.
class Tifo : public rt::Component {
public:
    static Tifo* Instance();

private:
    void Enabled() override;
    void Disabled() override;
};
