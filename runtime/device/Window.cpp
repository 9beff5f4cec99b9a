#include "runtime/device/Window.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <optional>
#include <utility>

#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Image.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/gpu/Gpu.h"

namespace rt {

namespace {

constexpr uint32_t settlesIn = 250;   // ms: a desktop tells size, place and state one after the other
constexpr int leastWidth = 270, leastHeight = 480;   // below it no text can be read

void SetHints() {
    SDL_SetHint(SDL_HINT_APP_NAME, "Goalrush");
    for (const char* name : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"})
        SDL_setenv(name, "goalrush", 0);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");   // a finger is a finger
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");     // `MindScreenSaver` forbids it now and then
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");   // `AppLife` decides; only signals quit at once
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");   // an input method shows what is being composed itself
}

/// False without a display.
bool ConnectDisplay(std::string& whyNot) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        whyNot = SDL_GetError();
        return false;
    }
    // The library's last resort, when the display does not answer, is one that nobody sees.
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_getenv("SDL_VIDEODRIVER")) {
        whyNot = "the display does not answer";
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }
    DisplayWatch::TakeErrors();
    Gpu::PrepareWindow();
    return true;
}

/// A closed terminal ends the game as SIGTERM does: what has been won is saved first. Behind `nohup` it does
/// not.
void EndWithTerminal() {
    const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

/// What the panels of the desktop leave free of each screen.
std::vector<Rect> FreeScreens() {
    std::vector<Rect> screens;
    for (int screen = 0; screen < SDL_GetNumVideoDisplays(); ++screen)
        if (SDL_Rect free; SDL_GetDisplayUsableBounds(screen, &free) == 0 && free.w > 0 && free.h > 0)
            screens.push_back({float(free.x), float(free.y), float(free.w), float(free.h)});
    if (screens.empty()) screens.push_back({0, 0, 1280, 800});
    return screens;
}

WindowPlace PlaceFor(const WindowOptions& options) {
    const std::vector<Rect> screens = FreeScreens();
    if (options.width > 0 && options.height > 0) {
        const Rect& screen = screens.front();
        return {.x = int(screen.x + std::max(0.0f, screen.width - float(options.width)) / 2),
                .y = int(screen.y + std::max(0.0f, screen.height - float(options.height)) / 2),
                .width = options.width,
                .height = options.height};
    }
    const bool isKept = !options.memory.empty() && Files::Exists(options.memory);
    return WindowPlace::FromText(isKept ? Files::Read(options.memory).value_or("") : "").FittedTo(screens);
}

SDL_Window* Create(const std::string& title, const WindowPlace& place) {
    const uint32_t full = place.isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0;
    return SDL_CreateWindow(title.c_str(), place.x, place.y, place.width, place.height,
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | full);
}

/// Whether the driver has what drawing will ask of it.
bool CanDraw(SDL_Window* window) {
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    if (context) SDL_GL_DeleteContext(context);
    return context != nullptr;
}

/// After a window that could not be made or drawn into: library and drivers choose their ways as they begin.
/// False when there is no other.
bool TakeOtherWay(bool hadWindow) {
    if (!hadWindow && !SDL_GetHintBoolean(SDL_HINT_VIDEO_X11_FORCE_EGL, SDL_FALSE))
        return SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");   // some remote desktops are without GLX
    // Cards of 2012 are without OpenGL ES 3.1: there the processor draws
    constexpr const char* asksForIt = "LIBGL_ALWAYS_SOFTWARE";
    return !SDL_getenv(asksForIt) && SDL_setenv(asksForIt, "1", 0) == 0;
}

/// SDL 2 makes a window so that its frame stands at the given place. SDL 3, which newer systems have below
/// the same interface, puts its content there. Only that one's patches count from 50.
bool StandsByContent() {
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch >= 50;
}

/// By what is printed on the key. Where that is no Latin letter it has the place of one: Ctrl+V works on
/// every keyboard.
std::optional<Key> ToKey(const SDL_Keysym& pressed) {
    const bool isForeign = pressed.sym > SDLK_DELETE && !(pressed.sym & SDLK_SCANCODE_MASK);
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    const SDL_Keycode code =
        isForeign && isLetter ? int(SDLK_a) + int(pressed.scancode) - int(SDL_SCANCODE_A) : pressed.sym;
    if (code >= SDLK_a && code <= SDLK_z) return static_cast<Key>(int(Key::A) + code - SDLK_a);
    if (code >= SDLK_F1 && code <= SDLK_F12) return static_cast<Key>(int(Key::F1) + code - SDLK_F1);
    switch (code) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::Return;
        case SDLK_SPACE:
            return Key::Space;
        case SDLK_TAB:
            return Key::Tab;
        case SDLK_BACKSPACE:
            return Key::Backspace;
        case SDLK_DELETE:
            return Key::Delete;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
            return Key::Control;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return Key::Shift;
        default:
            return std::nullopt;
    }
}

std::optional<Input::Button> ToButton(int button) {
    switch (button) {
        case SDL_BUTTON_LEFT:
            return Input::Button::Left;
        case SDL_BUTTON_RIGHT:
            return Input::Button::Right;
        case SDL_BUTTON_MIDDLE:
            return Input::Button::Middle;
        default:
            return std::nullopt;
    }
}

/// Minimised, on another workspace or wholly covered. The library has no word for it, but newer systems have
/// its successor below it, which knows.
bool IsOutOfSight(SDL_Window* window) {
    constexpr uint64_t occluded = 4;
    static const auto readFlags = [] {
        void* successor = dlopen("libSDL3.so.0", RTLD_LAZY | RTLD_NOLOAD);
        return successor ? reinterpret_cast<uint64_t (*)(SDL_Window*)>(dlsym(successor, "SDL_GetWindowFlags"))
                         : nullptr;
    }();
    return readFlags && (readFlags(window) & occluded);
}

}   // namespace

std::unique_ptr<Window> Window::Open(const WindowOptions& options, std::string& whyNot) {
    SetHints();
    if (!ConnectDisplay(whyNot)) return nullptr;
    EndWithTerminal();
    const WindowPlace place = PlaceFor(options);
    SDL_Window* handle = Create(options.title, place);
    while (!handle || !CanDraw(handle)) {
        whyNot = SDL_GetError();
        const bool hasOtherWay = TakeOtherWay(handle);
        const auto meanwhile = DisplayWatch::Occupy();
        if (handle) SDL_DestroyWindow(handle);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        if (!hasOtherWay || !ConnectDisplay(whyNot)) return nullptr;
        handle = Create(options.title, place);
    }
    SDL_SetWindowMinimumSize(handle, std::min(leastWidth, place.width), std::min(leastHeight, place.height));
    // Only now: Wayland ends a client whose very first picture is not as large as it asks
    if (place.isMaximized && !place.isFull) SDL_MaximizeWindow(handle);
    return std::unique_ptr<Window>(new Window(handle, place, options.width > 0 ? "" : options.memory));
}

Window::Window(SDL_Window* handle, const WindowPlace& place, const std::string& memory)
    : handle(handle), display(handle), place(place), seenPlace(place) {
    if (!memory.empty()) this->memory.emplace(memory, 0644, [this] { return this->place.ToText(); });
    float dpi = 0;
    if (SDL_GetDisplayDPI(0, &dpi, nullptr, nullptr) == 0 && Profile::Current().dpi == 0)
        Profile::Current().dpi = dpi;
    // Wayland tells nobody where his window is, and lets nobody choose
    knowsPlace = std::string_view(SDL_GetCurrentVideoDriver()) != "wayland";
    ReadSize();
    ReadDisplayRate();
}

Window::~Window() {
    KeepPlace();
    SDL_DestroyWindow(handle);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::SetIcon(const Image& icon) {
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormat(0, icon.width, icon.height, 32, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return;
    for (int row = 0; row < icon.height; ++row)   // ours begin at the bottom
        SDL_memcpy(static_cast<char*>(surface->pixels) + row * surface->pitch,
                   icon.At(0, icon.height - 1 - row), size_t(icon.width) * 4);
    SDL_SetWindowIcon(handle, surface);
    SDL_FreeSurface(surface);
}

void Window::TakeEvents() {
    if (display.IsLost()) {
        KeepPlace();
        return AppLife::EndNow();
    }
    if (const auto size = Screen::TakeRequestedSize()) SDL_SetWindowSize(handle, int(size->x), int(size->y));
    for (SDL_Event event; SDL_PollEvent(&event);) {
        Presenter::Stir();
        Take(event);
    }
    ReadPlace();
    MindScreenSaver();
    TellCaret();
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "wayland") ReadSight();
}

void Window::WaitForEvent() {
    SDL_Event event;
    if (SDL_WaitEventTimeout(&event, 500)) Take(event);
    MindScreenSaver();
}

void Window::Hide() {
    KeepPlace();
    if (!CanShow()) return;
    const DisplayWatch::Call call;
    SDL_HideWindow(handle);
}

void Window::MindScreenSaver() {
    const bool mayDim = !AppLife::IsKeptLit();
    if (mayDim != (SDL_IsScreenSaverEnabled() == SDL_TRUE))
        mayDim ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void Window::TellCaret() {
    const Rect caret = Input::Caret();
    const Screen& screen = Screen::Current();
    const Vec2 from = screen.ToWindow({caret.x, caret.Top()}), to = screen.ToWindow({caret.Right(), caret.y});
    int unitsWide = 1;
    SDL_GetWindowSize(handle, &unitsWide, nullptr);
    const float unit = float(unitsWide) / float(width);
    const Rect place{from.x * unit, (float(height) - from.y) * unit, (to.x - from.x) * unit,
                     (from.y - to.y) * unit};
    if (place == std::exchange(toldCaret, place)) return;
    const SDL_Rect told{int(place.x), int(place.y), int(place.width), int(place.height)};
    SDL_SetTextInputRect(&told);
}

void Window::ReadSight() {
    const bool isOut = IsOutOfSight(handle) && !AppLife::IsKeptAwake();
    if (isOut == std::exchange(isUnseen, isOut)) return;
    if (isOut) return AppLife::Leave();
    AppLife::Return();
    if (!(SDL_GetWindowFlags(handle) & SDL_WINDOW_INPUT_FOCUS)) AppLife::LoseFocus();
}

void Window::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return AppLife::Quit();
        case SDL_APP_LOWMEMORY:
            return AppLife::ReportLowMemory();
        case SDL_WINDOWEVENT:
            return TakeWindowEvent(event.window.event);
        case SDL_TEXTINPUT:
            // Some keyboards write a letter with a shortcut; others need Ctrl and Alt for a sign
            if ((SDL_GetModState() & KMOD_CTRL) && !(SDL_GetModState() & (KMOD_ALT | KMOD_MODE))) return;
            return InputFeed::Text(event.text.text);
        case SDL_KEYDOWN:
            if (event.key.keysym.sym == SDLK_F11 && !event.key.repeat) ToggleFullScreen();
            if (const auto key = ToKey(event.key.keysym)) InputFeed::KeyDown(*key);
            return;
        case SDL_KEYUP:
            if (const auto key = ToKey(event.key.keysym)) InputFeed::KeyUp(*key);
            return;
        case SDL_MOUSEMOTION:
            return InputFeed::MouseMove(ToPixels(float(event.motion.x), float(event.motion.y)));
        case SDL_MOUSEBUTTONDOWN:
            if (IsOfFinger(event)) return;
            LetFingersGo();
            if (const auto button = ToButton(event.button.button))
                InputFeed::MouseDown(*button, ToPixels(float(event.button.x), float(event.button.y)));
            return;
        case SDL_MOUSEBUTTONUP:
            if (const auto button = ToButton(event.button.button))
                InputFeed::MouseUp(*button, ToPixels(float(event.button.x), float(event.button.y)));
            return;
        case SDL_MOUSEWHEEL:
            return InputFeed::MouseWheel(event.wheel.preciseY);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return TakeFinger(event);
        default:
            return;
    }
}

void Window::ToggleFullScreen() {
    SettlePlace();
    isToggling = true;
    seenSince = SDL_GetTicks();
    place.isFull = !place.isFull;
    if (memory) memory->Change();
    SDL_SetWindowFullscreen(handle, place.isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (place.isFull) return;
    if (place.isMaximized)
        SDL_MaximizeWindow(handle);   // by itself it would only get its first size back
    else
        SDL_SetWindowSize(handle, place.width, place.height);   // one that began full knows no other
}

void Window::ReadPlace() {
    const uint32_t flags = SDL_GetWindowFlags(handle);
    if (flags & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    WindowPlace now;
    now.isFull = flags & SDL_WINDOW_FULLSCREEN_DESKTOP;
    now.isMaximized = now.isFull ? place.isMaximized : (flags & SDL_WINDOW_MAXIMIZED) != 0;
    SDL_GetWindowSize(handle, &now.width, &now.height);
    int above = 0, before = 0;
    SDL_GetWindowPosition(handle, &now.x, &now.y);
    if (!StandsByContent()) SDL_GetWindowBordersSize(handle, &above, &before, nullptr, nullptr);
    now.x -= before, now.y -= above;
    if (!knowsPlace) now.x = place.x, now.y = place.y;
    if (now != std::exchange(seenPlace, now)) seenSince = SDL_GetTicks();
    if (SDL_GetTicks() - seenSince < settlesIn) return;
    isToggling = false;
    SettlePlace();
    if (memory) memory->FlushSoon();   // a killed game has no end
}

/// Size and place only count while the window has those that the player gave it.
void Window::SettlePlace() {
    if (isToggling) return;   // the desktop has given it a frame, but not told so: all of it would lie lower
    const WindowPlace last = std::exchange(place, seenPlace);
    if (place.isFull || place.isMaximized)
        place.x = last.x, place.y = last.y, place.width = last.width, place.height = last.height;
    if (memory && place != last) memory->Change();
}

void Window::KeepPlace() {
    SettlePlace();
    if (memory) memory->Flush();
}

void Window::TakeWindowEvent(int kind) {
    switch (kind) {
        case SDL_WINDOWEVENT_EXPOSED:
            return Presenter::ShowAgain();
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            Presenter::ShowAgain();   // a wide window may keep the size of its middle
            return ReadSize();
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            return ReadDisplayRate();
        case SDL_WINDOWEVENT_MINIMIZED:
            return AppLife::Leave();
        case SDL_WINDOWEVENT_RESTORED:   // also after it was maximised
            if (AppLife::IsAway()) AppLife::Return();
            return;
        case SDL_WINDOWEVENT_CLOSE:
            if (AppLife::IsAway()) SDL_RestoreWindow(handle);   // there may be something to read
            return AppLife::CloseWindow();
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return AppLife::LoseFocus();
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return AppLife::GainFocus();
        default:
            return;
    }
}

void Window::TakeFinger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    const bool isNew = event.type == SDL_FINGERDOWN;
    auto place = std::find(fingers.begin(), fingers.end(), isNew ? -1 : finger.fingerId);
    if (place == fingers.end()) {
        if (!isNew) return;
        place = fingers.insert(place, -1);
    }
    const int id = int(place - fingers.begin());
    const Vec2 position = Screen::Current().ToGame({finger.x * float(width), (1 - finger.y) * float(height)});
    *place = event.type == SDL_FINGERUP ? -1 : finger.fingerId;
    if (isNew) {
        lastFinger = finger.timestamp;
        return InputFeed::TouchDown(id, position);
    }
    if (event.type == SDL_FINGERUP) return InputFeed::TouchUp(id, position);
    InputFeed::TouchMove(id, position);
}

/// Some versions of the library send a click with each finger that comes down, before it or after, and
/// nothing in it says so.
bool Window::IsOfFinger(const SDL_Event& click) const {
    constexpr uint32_t together = 100;   // ms; no hand does both so fast
    return SDL_HasEvent(SDL_FINGERDOWN) || (lastFinger > 0 && click.button.timestamp - lastFinger < together);
}

/// A click takes hold of the mouse, and some displays never tell after it that a finger has left.
void Window::LetFingersGo() {
    if (std::ranges::count(fingers, -1) == std::ssize(fingers)) return;
    fingers.clear();
    InputFeed::ReleaseAll();
}

void Window::ReadSize() {
    int newWidth = 0, newHeight = 0;
    SDL_GetWindowSizeInPixels(handle, &newWidth, &newHeight);
    if (newWidth == width && newHeight == height) return;
    width = newWidth;
    height = newHeight;
    ++sizeChanges;
    Screen::SetWindow(width, height);
    if (sizeChanges > 1) InputFeed::ReleaseAll();   // where a finger began means nothing any more
}

void Window::ReadDisplayRate() {
    SDL_DisplayMode mode{};
    const bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(handle), &mode) == 0;
    Screen::SetDisplayRate(isKnown ? mode.refresh_rate : 0);
}

Vec2 Window::ToPixels(float x, float y) const {
    int unitsWide = 1, unitsHigh = 1;
    SDL_GetWindowSize(handle, &unitsWide, &unitsHigh);
    return Screen::Current().ToGame(
        {x * float(width) / float(unitsWide), float(height) - y * float(height) / float(unitsHigh)});
}

}   // namespace rt
