#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// The hero's picture on a great cloth that stays up during play; without it, what would hang there.
class TifoInMatch : public rt::Component {
public:
    /// The hosts' fans hold it up: only if he is one of theirs.
    static bool IsUp();
    static void Describe(rt::Fields<TifoInMatch>& saved);

private:
    void Enabled() override;

    std::vector<rt::Ref<rt::Object>> conflictObjs;
};
