#pragma once

#include "runtime/scene/Component.h"

namespace PZ {

class Match;

/// A component on the object of `PZ::Match`.
class BaseMatchCompo : public rt::Component {
protected:
    void Enabled() override;

    rt::Ref<Match> _match;
};

}   // namespace PZ
