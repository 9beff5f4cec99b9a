/*
 * Tries a non-blocking exclusive flock every 10 ms until it succeeds, fails for another reason
 * than a rival holder, or the time is up.
 */
#include "runtime/core/FileLock.h"

#include <sys/file.h>

#include <cerrno>
#include <thread>

bool rt::LockFile(int descriptor, std::chrono::milliseconds longestWait) {
    using namespace std::chrono_literals;
    const auto end = std::chrono::steady_clock::now() + longestWait;
    while (flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(10ms);
    }
    return true;
}
