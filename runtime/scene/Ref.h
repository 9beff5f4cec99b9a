#pragma once

#include <atomic>
#include <cstdint>
#include <type_traits>
#include <vector>

#include "runtime/core/Error.h"

namespace rt {

class Referable;

namespace detail {
/// One place of the reference table. A place that is free or used anew has another generation.
struct RefPlace {
    Referable* target = nullptr;
    std::atomic<uint32_t> generation = 0;
    uint32_t copy = 0;   // while a tree is copied: place of the copy

    /// Any thread.
    bool IsStill(uint32_t known) const { return generation.load(std::memory_order_relaxed) == known; }
};
constexpr uint32_t refPlaceLimit = 1u << 21;
extern RefPlace refPlaces[refPlaceLimit];   // untouched pages cost nothing
[[noreturn]] void FailMissing(const char* type);
}   // namespace detail

/// Base of everything that can end while others still hold a reference to it: objects, components, assets.
/// Any thread may make and destroy one; references are read on the main thread.
class Referable {
public:
    Referable();
    Referable(const Referable&) : Referable() {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable();

    /// Unique among all that live now; never 0.
    uint32_t RefIndex() const { return index; }
    uint32_t RefGeneration() const { return detail::refPlaces[index].generation; }

protected:
    /// From now on every reference reads as none, though the memory lives on.
    void EndReferences();

private:
    uint32_t index;
};

/// A reference that may outlive its target. Then it reads as none; using it throws `rt::Error`.
///
///     if (glow) glow->SetActive(true);
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (target) Set(*target);
    }
    Ref(T& target) { Set(target); }
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other)
        : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const {
        const detail::RefPlace& place = detail::refPlaces[index];
        if (!place.IsStill(generation) || !place.target) return nullptr;
        return static_cast<T*>(place.target);
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* target = Get();
        if (!target) [[unlikely]]
            detail::FailMissing(__PRETTY_FUNCTION__);
        return *target;
    }
    explicit operator bool() const {
        const detail::RefPlace& place = detail::refPlaces[index];
        return place.IsStill(generation) && place.target;
    }
    /// Two references to ended targets are both none, so they are equal.
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

    /// The reference itself, also when its target has ended.
    uint64_t Key() const { return uint64_t(generation) << 32 | index; }

private:
    void Set(T& target) {
        const Referable& referable = target;
        index = referable.RefIndex();
        generation = referable.RefGeneration();
    }

    uint32_t index = 0;   // place 0 is never used
    uint32_t generation = 0;
};

}   // namespace rt
