#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// The cloth that stays up during play, under the flag of the same name; without it, what would hang there.
class TifoInMatch : public rt::Component {
public:
    static void Describe(rt::Fields<TifoInMatch>& saved);

private:
    void Enabled() override;

    std::vector<rt::Ref<rt::Object>> conflictObjs;
};
