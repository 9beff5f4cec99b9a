#pragma once

#include <optional>

#include "runtime/core/Statics.h"

namespace PZ {

/// What the server has said about the running duel, as far as opening and ending wait for it. The duel's link
/// writes it.
struct DuelServer {
    enum class Result { Win, Draw, Loss };

    bool isPlaying = false;
    bool isSettled = false;
    std::optional<Result> result;

    bool IsOver() const { return isSettled || result; }

    static DuelServer& Current() {
        static rt::Static<DuelServer> current;
        return *current;
    }
};

}   // namespace PZ
