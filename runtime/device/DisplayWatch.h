#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <thread>

struct SDL_Window;

namespace rt {

/// Notices when the display of a window dies, so that the game can end as if the window had been closed.
/// Nothing may be asked of it from then on: a driver can wait for ever for a display that has gone, or crash.
/// So whoever is in such a call already does not come back, and the watch ends the game in his place.
///
/// The game belongs to one thread at a time, by the lock `game`: to the main thread, but for its calls, and
/// from its last one on to the watch.
class DisplayWatch {
public:
    /// From now on a call that the display refuses only fails. Before a window is made: some refuse GLX.
    static void TakeErrors();
    /// Keeps a display from beginning anew, as some do when their last client goes: they refuse the next one
    /// then.
    static std::shared_ptr<void> Occupy();

    explicit DisplayWatch(SDL_Window* window);
    ~DisplayWatch();

    /// Also when another program has destroyed the window alone.
    bool IsLost() const;

    /// Around each call that may wait for the display. The main thread touches nothing of the game in it.
    class Call {
    public:
        Call();
        ~Call();
        Call(const Call&) = delete;
        Call& operator=(const Call&) = delete;
    };

private:
    void Watch(const std::stop_token& end);
    void TakeGame();
    void LetGameGo();
    [[noreturn]] void WaitForEnd();

    int connection = -1;
    int bell = -1;   // wakes the watch
    std::atomic<bool> isLost = false;
    std::mutex game;
    std::jthread thread;   // last: it uses the rest
};

}   // namespace rt
