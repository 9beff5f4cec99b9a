#pragma once

#include "runtime/scene/Component.h"

/// The sign of one energy on whatever gives an attempt up. Seen only where that costs some.
class AttemptPrice : public rt::Component {
    void Created() override;
};
