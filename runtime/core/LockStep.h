#pragma once

#include <functional>

namespace rt {

/// Makes a game with threads repeatable, for tests, tools and pictures: the main thread goes on only when the
/// other threads have done all they were given. The same touches then give the same frames, however busy the
/// machine is. Off in a game that somebody plays. Main thread.
class LockStep {
public:
    /// Lasts until the game ends.
    static void SetOn(bool on);

    /// Whoever owns a thread tells how to wait until it is idle. Lasts until the game ends.
    static void AddWorker(std::function<void()> waitUntilIdle);
    /// The same for one that only writes to the disk.
    static void AddWriter(std::function<void()> waitUntilIdle);
    /// From now on nobody waits for writers: a game that will be killed must not find its disk always ready.
    static void LeaveOutWriters();

    /// Before and after each frame, and wherever the work of other threads is taken over within one.
    static void Settle();
};

}   // namespace rt
