#pragma once

#include "runtime/scene/Component.h"

namespace PZ {

/// Shows the outline beside it only by night.
class NightRim : public rt::Component {
private:
    void Enabled() override;
};

}   // namespace PZ
