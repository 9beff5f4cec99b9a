#pragma once

#include <functional>
#include <utility>

#include "runtime/core/Log.h"

namespace Common {

template <class Signature>
class Seam;

/// A call from a lower layer into a feature above it, which fills it in when it registers. One that nobody
/// has filled is an error: it says so once, and answers false, 0 or none.
///
///     Common::Seam<bool()> isOpen{"EventFlags::MiniGameEnabled"};
///     isOpen = [] { return ...; };
template <class Result, class... Args>
class Seam<Result(Args...)> {
public:
    explicit Seam(const char* name) : name(name) {}

    Seam& operator=(std::function<Result(Args...)> filled) {
        call = std::move(filled);
        return *this;
    }

    Result operator()(Args... values) const {
        if (call) return call(std::forward<Args>(values)...);
        if (!std::exchange(wasAsked, true)) rt::Log::Error("nobody has filled in {0}", name);
        return Result();
    }

private:
    const char* name;
    std::function<Result(Args...)> call;
    mutable bool wasAsked = false;
};

}   // namespace Common
