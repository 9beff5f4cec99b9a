#pragma once

#include <functional>
#include <utility>

#include "game/foundation/Later.h"

namespace Common {

template <class Signature>
class Seam;

/// A call to a feature that fills it in at start-up. Until then it does nothing, answers false, 0 or none,
/// and logs once whose call it stands for.
///
///     Common::Seam<bool()> isOpen{"ABTest::MiniGameEnabled"};
///     isOpen = [] { return ...; };
template <class Result, class... Args>
class Seam<Result(Args...)> {
public:
    explicit Seam(const char* name) : name(name) {}

    Seam& operator=(std::function<Result(Args...)> filled) {
        call = std::move(filled);
        return *this;
    }
    bool IsFilled() const { return static_cast<bool>(call); }

    Result operator()(Args... values) const {
        if (call) return call(std::forward<Args>(values)...);
        if (!std::exchange(wasAsked, true)) Later(name);
        return Result();
    }

private:
    const char* name;
    std::function<Result(Args...)> call;
    mutable bool wasAsked = false;
};

}   // namespace Common
