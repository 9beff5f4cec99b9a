#include "runtime/core/Statics.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "runtime/core/Error.h"

namespace {

/// Recursive: making one value may make others.
std::recursive_mutex& Lock() {
    static std::recursive_mutex lock;
    return lock;
}

std::vector<std::function<void()>>& Ends() {
    static std::vector<std::function<void()>> ends;
    return ends;
}

/// Outermost first; guarded by the lock.
std::vector<const void*>& InMaking() {
    static std::vector<const void*> statics;
    return statics;
}

}   // namespace

rt::StaticInMaking::StaticInMaking(const void* which, const std::type_info& type) {
    if (std::ranges::count(InMaking(), which) > 0)
        throw Error(NameOf(type) + " is needed while it is being made");
    InMaking().push_back(which);
}
rt::StaticInMaking::~StaticInMaking() {
    InMaking().pop_back();
}

rt::StaticsLock::StaticsLock() {
    Lock().lock();
}
rt::StaticsLock::~StaticsLock() {
    Lock().unlock();
}

void rt::Statics::AtEnd(std::function<void()> destroy) {
    const StaticsLock lock;
    Ends().push_back(std::move(destroy));
}

void rt::Statics::DestroyAll() {
    for (;;) {
        std::function<void()> destroy;
        {
            const StaticsLock lock;
            if (Ends().empty()) return;
            destroy = std::move(Ends().back());
            Ends().pop_back();
        }
        destroy();   // without the lock: it may wait for a thread that still uses a static
    }
}
