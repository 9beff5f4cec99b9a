// By itself, never in a batch: the display's headers define words such as None.
#include "runtime/device/DisplayWatch.h"

#include <SDL2/SDL_syswm.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

namespace {

constexpr int longestEnd = 5000;   // ms

/// Waits until one of them has something to say.
template <size_t Count>
int Poll(pollfd (&watched)[Count], int milliseconds) {
    int told = 0;
    do told = poll(watched, Count, milliseconds);
    while (told < 0 && errno == EINTR);
    return told;
}

}   // namespace

rt::DisplayWatch::DisplayWatch(SDL_Window* window) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return;
    Display* display = system.info.x11.display;
    // By itself the library would leave the program from within a call, while all threads are at work.
    XSetIOErrorHandler([](Display*) { return 0; });
    XSetIOErrorExitHandler(
        display, [](Display*, void*) {}, nullptr);
    thread = std::jthread([this, connection = ConnectionNumber(display)](const std::stop_token& end) {
        Watch(connection, end);
    });
}

void rt::DisplayWatch::Watch(int connection, const std::stop_token& end) {
    const int bell = eventfd(0, EFD_CLOEXEC);
    {
        const std::stop_callback ring(end, [bell] { eventfd_write(bell, 1); });
        pollfd watched[] = {{bell, POLLIN, 0}, {connection, 0, 0}};   // a broken connection is always told
        Poll(watched, -1);
        isLost = watched[1].revents != 0;
        pollfd ended[] = {{bell, POLLIN, 0}};
        if (isLost && Poll(ended, longestEnd) == 0) std::_Exit(EXIT_FAILURE);
    }
    close(bell);
}
