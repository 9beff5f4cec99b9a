#pragma once

#include <atomic>
#include <thread>

struct SDL_Window;

namespace rt {

/// Notices when the display of a window dies, so that the game can end as if the window had been closed.
/// Nothing may be drawn from then on: a driver can wait for ever for a display that has gone. When the game
/// has not ended 5 s later, the process does.
class DisplayWatch {
public:
    explicit DisplayWatch(SDL_Window* window);

    /// Also when another program has destroyed the window alone.
    bool IsLost() const;

private:
    void Watch(int connection, const std::stop_token& end);

    std::atomic<bool> isLost = false;
    std::jthread thread;   // last: it uses the rest
};

}   // namespace rt
