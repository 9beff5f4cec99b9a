#pragma once

#include "runtime/scene/Component.h"

/// On the words of a question that may end a run on the champion road: says what follows.
class LostRunWords : public rt::Component {
    void Enabled() override;
};
