// By itself, never in a batch: the display's headers define words such as None.
#include "runtime/device/DisplayWatch.h"

#include <SDL2/SDL_syswm.h>
#include <SDL2/SDL_video.h>
#include <dlfcn.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "runtime/core/Log.h"
#include "runtime/device/AppLife.h"

namespace {

constexpr unsigned longestEnd = 60;   // s; a match that loads and a slow disk take their time

std::atomic<rt::DisplayWatch*> living = nullptr;
thread_local bool hasGame = false;
std::atomic<XID> ownWindow = None;
std::atomic<bool> isWindowGone = false;

bool IsBroken(int connection) {
    pollfd watched{connection, 0, 0};   // it is always told
    return poll(&watched, 1, 0) > 0;
}

/// By itself the library would leave the program from within a call, while all threads are at work.
int TakeError(Display* display, XErrorEvent* error) {
    if (IsBroken(ConnectionNumber(display))) return 0;   // a library made this up in place of an answer
    char reason[200] = "";
    XGetErrorText(display, error->error_code, reason, sizeof reason);
    rt::Log::Error("the display refuses a call: {0}", reason);
    const bool isAboutWindow = error->error_code == BadWindow || error->error_code == BadDrawable;
    if (isAboutWindow && error->resourceid == ownWindow)
        isWindowGone = true;   // another program has closed it
    return 0;
}

int ConnectionOf(wl_display* display) {
    void* library =
        dlopen("libwayland-client.so.0", RTLD_LAZY | RTLD_NOLOAD);   // the window's library has it
    const auto number =
        library ? reinterpret_cast<int (*)(wl_display*)>(dlsym(library, "wl_display_get_fd")) : nullptr;
    return number ? number(display) : -1;
}

}   // namespace

rt::DisplayWatch::Call::Call() {
    if (DisplayWatch* watch = living) watch->LetGameGo();
}
rt::DisplayWatch::Call::~Call() {
    if (DisplayWatch* watch = living) watch->TakeGame();   // never, when the watch has it
}

void rt::DisplayWatch::TakeGame() {
    game.lock();
    hasGame = true;
}

void rt::DisplayWatch::LetGameGo() {
    if (std::exchange(hasGame, false)) game.unlock();
}

/// In a call that has lost the display. Its caller could not go on without an answer.
void rt::DisplayWatch::WaitForEnd() {
    LetGameGo();
    eventfd_write(bell, 1);
    for (;;) pause();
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
    if (!SDL_GetWindowWMInfo(window, &system)) return;
    if (system.subsystem == SDL_SYSWM_X11) {
        connection = ConnectionNumber(system.info.x11.display);
        ownWindow = system.info.x11.window;
        isWindowGone = false;
        XSetIOErrorHandler([](Display*) -> int {
            if (DisplayWatch* watch = living) watch->WaitForEnd();
            std::_Exit(EXIT_FAILURE);
        });
    } else if (system.subsystem == SDL_SYSWM_WAYLAND) {
        connection = ConnectionOf(system.info.wl.display);
    }
    if (connection < 0) return;
    bell = eventfd(0, EFD_CLOEXEC);
    living = this;
    TakeGame();
    thread = std::jthread([this](const std::stop_token& end) { Watch(end); });
}

rt::DisplayWatch::~DisplayWatch() {
    if (!thread.joinable()) return;
    living = nullptr;
    thread.request_stop();
    eventfd_write(bell, 1);
    LetGameGo();
    thread.join();
    close(bell);
}

/// Looks for itself: some libraries leave the program as soon as they notice.
bool rt::DisplayWatch::IsLost() const {
    return isLost || isWindowGone || IsBroken(connection);
}

void rt::DisplayWatch::Watch(const std::stop_token& end) {
    pollfd watched[] = {{bell, POLLIN, 0}, {connection, 0, 0}};
    while (poll(watched, std::size(watched), -1) < 0 && errno == EINTR) {
    }
    if (end.stop_requested()) return;
    isLost = true;
    alarm(longestEnd);   // ends the process, whoever hangs
    const std::lock_guard takeOver(game);
    if (end.stop_requested()) return;
    if (!AppLife::HasEnded()) AppLife::EndNow();
    Log::Warning("the display has died within a call");
    std::_Exit(EXIT_FAILURE);
}
