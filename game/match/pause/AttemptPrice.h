#pragma once

#include "runtime/scene/Component.h"

/// The sign of one energy on whatever gives an attempt up. Seen only where that costs some.
class AttemptPrice : public rt::Component {
public:
    static void Describe(rt::Fields<AttemptPrice>& saved);

private:
    void Created() override;

    bool isForLeaving = false;   // who has none left may go
};
