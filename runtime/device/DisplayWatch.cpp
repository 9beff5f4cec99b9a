// By itself, never in a batch: the display's headers define words such as None.
#include "runtime/device/DisplayWatch.h"

#include <SDL2/SDL_syswm.h>
#include <SDL2/SDL_video.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <string_view>

#include "runtime/core/Log.h"
#include "runtime/device/AppLife.h"

namespace {

constexpr unsigned longestEnd = 60;   // s; a match that loads and a slow disk take their time

std::mutex* calledGame = nullptr;   // of the watch that lives
std::atomic<XID> ownWindow = None;
std::atomic<bool> isWindowGone = false;

/// By itself the library would leave the program from within a call, while all threads are at work.
int TakeError(Display* display, XErrorEvent* error) {
    pollfd connection{ConnectionNumber(display), 0, 0};
    if (poll(&connection, 1, 0) > 0) return 0;   // broken: a library made this up in place of an answer
    char reason[200] = "";
    XGetErrorText(display, error->error_code, reason, sizeof reason);
    rt::Log::Error("the display refuses a call: {0}", reason);
    const bool isAboutWindow = error->error_code == BadWindow || error->error_code == BadDrawable;
    if (isAboutWindow && error->resourceid == ownWindow)
        isWindowGone = true;   // another program has closed it
    return 0;
}

}   // namespace

rt::DisplayWatch::Call::Call() {
    if (calledGame) calledGame->unlock();
}
rt::DisplayWatch::Call::~Call() {
    if (calledGame) calledGame->lock();   // for ever, when the watch has taken over
}

void rt::DisplayWatch::TakeErrors() {
    XSetErrorHandler(TakeError);
}

std::shared_ptr<void> rt::DisplayWatch::Occupy() {
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return nullptr;
    Display* display = XOpenDisplay(nullptr);
    return display ? std::shared_ptr<void>(display, [display](void*) { XCloseDisplay(display); }) : nullptr;
}

rt::DisplayWatch::DisplayWatch(SDL_Window* window) {
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return;
    Display* display = system.info.x11.display;
    ownWindow = system.info.x11.window;
    isWindowGone = false;
    XSetIOErrorHandler([](Display*) { return 0; });   // it would leave the program, too
    XSetIOErrorExitHandler(
        display, [](Display*, void*) {}, nullptr);
    game.lock();
    calledGame = &game;
    thread = std::jthread([this, connection = ConnectionNumber(display)](const std::stop_token& end) {
        Watch(connection, end);
    });
}

rt::DisplayWatch::~DisplayWatch() {
    if (!thread.joinable()) return;
    calledGame = nullptr;
    thread.request_stop();
    game.unlock();
    thread.join();
}

bool rt::DisplayWatch::IsLost() const {
    return isLost || isWindowGone;
}

void rt::DisplayWatch::Watch(int connection, const std::stop_token& end) {
    const int bell = eventfd(0, EFD_CLOEXEC);
    {
        const std::stop_callback ring(end, [bell] { eventfd_write(bell, 1); });
        pollfd watched[] = {{bell, POLLIN, 0}, {connection, 0, 0}};   // a broken connection is always told
        while (poll(watched, std::size(watched), -1) < 0 && errno == EINTR) {
        }
        isLost = watched[1].revents != 0;
    }
    close(bell);
    if (!isLost) return;
    alarm(longestEnd);   // ends the process, whoever hangs
    const std::lock_guard takeOver(game);
    if (end.stop_requested()) return;
    AppLife::EndNow();
    Log::Warning("the display has died within a call");
    std::_Exit(EXIT_FAILURE);
}
