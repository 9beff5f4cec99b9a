#include "runtime/core/Statics.h"

#include <mutex>
#include <vector>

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

}   // namespace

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
