#include "runtime/scene/Ref.h"

#include <atomic>

#include "runtime/core/Format.h"

namespace rt {

detail::RefPlace detail::refPlaces[refPlaceLimit];

namespace {

// Held for a few instructions only, so spinning is cheaper than a mutex.
std::atomic_flag lock = ATOMIC_FLAG_INIT;
uint32_t firstFree = 0;   // free places are linked through `copy`
uint32_t used = 1;        // place 0 stands for "none"

struct Guard {
    Guard() {
        while (lock.test_and_set(std::memory_order_acquire)) {
        }
    }
    ~Guard() { lock.clear(std::memory_order_release); }
};

}   // namespace

Referable::Referable() {
    const Guard guard;
    if (firstFree) {
        index = firstFree;
        firstFree = detail::refPlaces[index].copy;
        detail::refPlaces[index].copy = 0;
    } else {
        if (used == detail::refPlaceLimit) throw Error("too many objects");
        index = used++;
        detail::refPlaces[index].generation = 1;
    }
    detail::refPlaces[index].target = this;
}

Referable::~Referable() {
    const Guard guard;
    detail::RefPlace& place = detail::refPlaces[index];
    place.target = nullptr;
    ++place.generation;   // also when references have ended: one may have been made since
    place.copy = firstFree;
    firstFree = index;
}

void Referable::EndReferences() {
    detail::RefPlace& place = detail::refPlaces[index];
    place.target = nullptr;
    ++place.generation;
}

void detail::FailMissing(const char* type) {
    // "T& rt::Ref<T>::operator*() const [with T = Ball]"
    std::string_view name = type;
    const size_t begin = name.rfind("= ");
    if (begin != std::string_view::npos) name = name.substr(begin + 2, name.size() - begin - 3);
    throw Error(Format("a missing {0} was used", name));
}

}   // namespace rt
