/*
 * Drives a real window on SDL's offscreen driver and checks what reaches the game. Events are
 * pushed into SDL's queue, TakeEvents hands them on, and Step runs the frames in which touches and
 * endings show. Two SDL functions are replaced here, one to play a weak graphics card, the other
 * to catch the caret's place. The tests share the environment, the signal handlers and SDL's state
 * of one process, so several put back what they changed. Where no window can be opened, a test
 * skips itself.
 */
#include "runtime/device/Window.h"

#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>

#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/TextField.h"
#include "tests/TestGame.h"

static bool isOldCard = false;

/// Without OpenGL ES 3.1; the processor has it. The window library finds this one first.
extern "C" SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    // Refuses only until the variable is set, so a window can still open if it sets the variable
    // and tries again.
    if (isOldCard && !std::getenv("LIBGL_ALWAYS_SOFTWARE")) return nullptr;
    // RTLD_NEXT looks behind this definition and finds the library's own; a plain call by name
    // would end up here again.
    static const auto create =
        reinterpret_cast<SDL_GLContext (*)(SDL_Window*)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return create(window);
}

static std::vector<SDL_Rect> composedAt;   // as the input method was told

// Takes the place of SDL's function and does not pass the call on. The rectangle is copied, as the
// pointer need not outlive the call.
extern "C" void SDL_SetTextInputRect(const SDL_Rect* place) {
    composedAt.push_back(*place);
}

namespace {

void Send(SDL_Event event) {
    // SDL copies the event, so a local one will do, but it also stamps it with the present time.
    SDL_PushEvent(&event);
}

void SendWindowEvent(const rt::Window& window, SDL_WindowEventID kind) {
    SDL_Event event{};
    event.window.type = SDL_WINDOWEVENT;
    event.window.windowID = SDL_GetWindowID(window.Handle());
    event.window.event = uint8_t(kind);
    Send(event);
}

std::string Memory() {
    // Lies in the state folder of the running TestGame, so one must exist first, and windows
    // opened within the same test share the file.
    return rt::Folders::State() + "/window";
}

void PressF11(rt::Window& window) {
    SDL_Event event{};
    event.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_F11}};
    Send(event);
    for (int frame = 0; frame < 2; ++frame) window.TakeEvents();   // the new size is told in the second
}

/// Below SDL 2's interface. It takes no typed text from a test, and gives a hidden screen's window another
/// place.
bool IsSdl3() {
    SDL_version version;
    SDL_GetVersion(&version);
    // The layer that offers SDL 2's interface on top of SDL 3 reports patch levels from 50 on.
    return version.patch >= 50;
}

/// As the next start of the game does.
std::unique_ptr<rt::Window> OpenAgain(int width = 0, int height = 0) {
    std::string whyNot;
    return rt::Window::Open({.width = width, .height = height, .memory = Memory()}, whyNot);
}

}   // namespace

TEST(Window, TurnsTheDesktopIntoAPhone) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);   // a screen of 1024 x 768 that nobody sees
    TestGame game;
    std::string whyNot;
    const auto window = rt::Window::Open({.width = 388, .height = 691}, whyNot);
    if (!window) GTEST_SKIP() << whyNot;

    EXPECT_EQ(rt::Profile::Current().screenWidth, 1080);
    // Game pixels for each window pixel: 1080 / 388 = 2.78 if the window got the width it asked
    // for.
    const float zoom = 1080.f / float(window->Width());

    SDL_Event press{};
    press.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 100, .y = 40};
    Send(press);
    window->TakeEvents();
    game.Step();
    ASSERT_EQ(rt::Input::Touches().size(), 1u);
    // SDL counts y from the top and the game from the bottom, so 40 becomes Height() - 40 before
    // it is zoomed.
    EXPECT_LT(Length(rt::Input::Touches()[0].position - rt::Vec2{100, float(window->Height() - 40)} * zoom),
              1);

    press.button.type = SDL_MOUSEBUTTONUP;
    Send(press);
    window->TakeEvents();
    // The released click must be gone before the fingers are counted, or there would be three
    // touches.
    game.Step(2);

    for (const int64_t name : {77123, 77124}) {   // the system's own names of two fingers
        SDL_Event finger{};
        finger.tfinger = {.type = SDL_FINGERDOWN, .fingerId = name, .x = 0.5f, .y = 0.25f};
        Send(finger);
    }
    window->TakeEvents();
    game.Step();
    ASSERT_EQ(rt::Input::Touches().size(), 2u);
    // The game numbers its touches from 0 and does not pass on the system's large names.
    EXPECT_EQ(rt::Input::Touches()[1].id, 1);
    // Fingers come as fractions of the window, again from the top: 0.25 down is 0.75 up.
    EXPECT_FLOAT_EQ(rt::Input::Touches()[1].position.y, 0.75f * float(rt::Profile::Current().screenHeight));

    SendWindowEvent(*window, SDL_WINDOWEVENT_MINIMIZED);
    window->TakeEvents();
    EXPECT_TRUE(rt::AppLife::IsAway());
    SendWindowEvent(*window, SDL_WINDOWEVENT_RESTORED);
    window->TakeEvents();
    EXPECT_FALSE(rt::AppLife::IsAway());
}

TEST(Window, AClickLetsGoOfFingersUnlessItComesWithOne) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    const auto window = rt::Window::Open({}, whyNot);
    if (!window) GTEST_SKIP() << whyNot;
    // Sends with a time of the test's choosing, since the time between finger and click decides
    // whether they belong together.
    const auto send = [](uint32_t type, uint32_t milliseconds, int finger = 0) {
        SDL_Event event{};
        if (type == SDL_FINGERDOWN || type == SDL_FINGERUP)
            event.tfinger = {
                .type = type, .timestamp = milliseconds, .fingerId = finger, .x = 0.5f, .y = 0.5f};
        else
            event.button = {
                .type = type, .timestamp = milliseconds, .button = SDL_BUTTON_LEFT, .x = 9, .y = 9};
        SDL_PeepEvents(&event, 1, SDL_ADDEVENT, 0, 0);   // keeps its time
    };
    // Three steps bring a new touch past its beginning and let an ended one disappear from the
    // list.
    const auto held = [&] {
        window->TakeEvents();
        game.Step(3);
        return rt::Input::Touches().size();
    };
    send(SDL_FINGERDOWN, 1000, 1);
    EXPECT_EQ(held(), 1u);
    for (const uint32_t time : {2000, 3000}) {   // nobody tells that the finger leaves meanwhile
        // In the first round finger 1 is still down. The count stays 1 because the click takes its
        // place; with both kept it would be 2, and 1 would remain after the button is released.
        send(SDL_MOUSEBUTTONDOWN, time);
        EXPECT_EQ(held(), 1u) << "the mouse";
        send(SDL_MOUSEBUTTONUP, time + 50);
        EXPECT_EQ(held(), 0u);
    }
    // A click within a millisecond of a finger is that same finger told twice, in either order. It
    // adds no touch, and the release of the button does not end the finger.
    for (const bool isClickFirst : {true, false}) {
        if (isClickFirst) send(SDL_MOUSEBUTTONDOWN, 4000);
        send(SDL_FINGERDOWN, 4000, 2);
        if (!isClickFirst) send(SDL_MOUSEBUTTONDOWN, 4001);
        EXPECT_EQ(held(), 1u);
        EXPECT_EQ(rt::Input::Touches()[0].phase, rt::Touch::Phase::Stationary);
        send(SDL_MOUSEBUTTONUP, 4300);
        EXPECT_EQ(held(), 1u);
        send(SDL_FINGERUP, 4300, 2);
        EXPECT_EQ(held(), 0u);
    }
}

TEST(Window, TheProcessorDrawsForACardThatCannot) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    // Finds out whether windows open here at all, before the card is made to fail. This window is
    // closed again at the end of the condition.
    if (!rt::Window::Open({}, whyNot)) GTEST_SKIP() << whyNot;
    isOldCard = true;
    const auto window = rt::Window::Open({}, whyNot);
    // Expected rather than asserted, so that the lines below run even after a failure.
    EXPECT_TRUE(window && rt::Gpu::ForWindow(window->Handle())) << whyNot;
    isOldCard = false;
    // Opening has left the variable set. Later windows of this process would otherwise be drawn by
    // the processor too.
    unsetenv("LIBGL_ALWAYS_SOFTWARE");
}

TEST(Window, ShortcutsWorkOnEveryKeyboardButLeaveSecretsAlone) {
    if (IsSdl3()) GTEST_SKIP();
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    const auto window = rt::Window::Open({}, whyNot);
    if (!window) GTEST_SKIP() << whyNot;
    // The key's sym is a Cyrillic letter, so a shortcut can be recognised only by the key's place.
    // The letter also arrives as typed text, which must not get into the field while Ctrl is held.
    const auto press = [&](SDL_Scancode place, const char* written) {   // with Ctrl, on a Russian keyboard
        for (const uint32_t type : {SDL_KEYDOWN, SDL_TEXTINPUT, SDL_KEYUP}) {
            SDL_Event event{};
            event.type = type;
            if (type == SDL_TEXTINPUT)
                SDL_strlcpy(event.text.text, written, sizeof event.text.text);
            else
                event.key.keysym = {.scancode = place, .sym = 0x430 + place};
            Send(event);
        }
        window->TakeEvents();
        game.Step(2);
    };
    auto& field = game.Add<rt::TextField>();
    field.SetText("Tarrow");
    rt::PointerEvents::Select(&field.Owner());
    // Pushed events do not change SDL's own record of the modifiers, so Ctrl is set both there and
    // in the game's input.
    SDL_SetModState(KMOD_LCTRL);
    rt::InputFeed::KeyDown(rt::Key::Control);

    // Select all and cut empty the field and leave "Tarrow" on the clipboard; had the letters been
    // typed, "ч" would stand there. Pasting twice then gives the word twice.
    press(SDL_SCANCODE_A, "ф");
    press(SDL_SCANCODE_X, "ч");
    EXPECT_EQ(field.Text(), "");
    for (int time = 0; time < 2; ++time) press(SDL_SCANCODE_V, "м");
    EXPECT_EQ(field.Text(), "TarrowTarrow");

    field.isSecret = true;
    for (const SDL_Scancode key : {SDL_SCANCODE_A, SDL_SCANCODE_C, SDL_SCANCODE_X}) press(key, "");
    EXPECT_EQ(field.Text(), "TarrowTarrow");
    // Still the word cut before. Had the secret field been copied, it would be "TarrowTarrow".
    EXPECT_EQ(rt::Phone::Clipboard(), "Tarrow");
    SDL_SetModState(KMOD_NONE);
}

TEST(Window, TellsAnInputMethodWhereTheCaretIs) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    const auto window =
        rt::Window::Open({.width = 900, .height = 600}, whyNot);   // 450 of them are the game's
    if (!window) GTEST_SKIP() << whyNot;
    composedAt.clear();
    // The caret is set three times but moves only once after the first, and a place that stays the
    // same is not told again: two calls.
    for (const float x : {540, 540, 1080}) {
        rt::Input::SetCaret({x, 480, 12, 48});
        window->TakeEvents();
    }
    ASSERT_EQ(composedAt.size(), 2u);
    // The game is 1080 x 1440 on 450 x 600 window pixels, a zoom of 2.4, with 225 free on the
    // left. So x is 225 + 540 / 2.4 = 450, and 225 + 1080 / 2.4 = 675. The caret's upper edge is
    // (480 + 48) / 2.4 = 220 above the bottom.
    for (const auto& [place, x] : {std::pair(composedAt[0], 450), {composedAt[1], 675}}) {
        EXPECT_EQ(place.x, x);
        EXPECT_EQ(place.y, 600 - 220);
        EXPECT_EQ(place.w, 5);
        EXPECT_EQ(place.h, 20);
    }
}

TEST(Window, AClosedTerminalEndsTheGameInOrder) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const auto ours = std::signal(SIGTERM, SIG_DFL);   // as in the game, where the window library takes it
    // Must come before the window opens. The default action would end the whole test run at the
    // raise below, so the window has to bring a handler of its own.
    const auto terminal = std::signal(SIGHUP, SIG_DFL);
    {
        // The block closes the window and the game before the former handlers are put back.
        TestGame game;
        std::string whyNot;
        const auto window = rt::Window::Open({}, whyNot);
        if (!window) GTEST_SKIP() << whyNot;
        // The signal alone ends nothing yet: TakeEvents has to hand it on, and the step after it
        // makes the end visible.
        std::raise(SIGHUP);
        window->TakeEvents();
        game.Step();
        EXPECT_TRUE(rt::AppLife::HasEnded());
        EXPECT_THROW(rt::AppLife::RunFrame(window.get()), rt::Error) << "a tool's own loop would go on";
    }
    std::signal(SIGTERM, ours);
    std::signal(SIGHUP, terminal);
}

TEST(Window, ItsXCanBeAnsweredAndTheEndOfASessionCannot) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const auto ours = std::signal(SIGTERM, SIG_DFL);
    {
        TestGame game;
        std::string whyNot;
        const auto window = rt::Window::Open({}, whyNot);
        if (!window) GTEST_SKIP() << whyNot;
        // Answers the wish to close by staying open, which holds for the window's X but not for
        // the SIGTERM below.
        rt::AppLife::Closing().Add(rt::AppLife::KeepOpen);
        SendWindowEvent(*window, SDL_WINDOWEVENT_CLOSE);
        window->TakeEvents();
        game.Step();
        EXPECT_FALSE(rt::AppLife::HasEnded());
        std::raise(SIGTERM);
        window->TakeEvents();
        game.Step();
        EXPECT_TRUE(rt::AppLife::HasEnded());
    }
    std::signal(SIGTERM, ours);
}

TEST(Window, F11FillsTheScreenAndGivesItBack) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    const auto window = rt::Window::Open({}, whyNot);
    if (!window) GTEST_SKIP() << whyNot;
    for (const bool isFull : {true, false}) {
        // The second press is only the repeat of a held key. If it counted, the window would
        // switch twice in a round and be back where it was.
        for (const uint8_t repeat : {0, 1}) {   // a key that is held
            SDL_Event event{};
            event.key = {.type = SDL_KEYDOWN, .repeat = repeat, .keysym = {.sym = SDLK_F11}};
            Send(event);
        }
        window->TakeEvents();
        EXPECT_EQ((SDL_GetWindowFlags(window->Handle()) & SDL_WINDOW_FULLSCREEN) != 0, isFull);
    }
}

TEST(Window, OpensAsThePlayerLeftIt) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    auto window = OpenAgain();
    if (!window) GTEST_SKIP();
    SDL_SetWindowSize(window->Handle(), 800, 500);
    window->TakeEvents();
    PressF11(*window);
    // Closed before the next one opens. In a plain assignment the new window would be opened while
    // the old one still exists.
    window.reset();

    window = OpenAgain(640, 400);   // asked for on the command line, so it is no choice that lasts
    window->TakeEvents();
    EXPECT_EQ(window->Width(), 640);
    window.reset();

    window = OpenAgain();
    // Both the full screen and the 800 x 500 behind it have outlasted the window of 640 x 400 in
    // between.
    EXPECT_TRUE(SDL_GetWindowFlags(window->Handle()) & SDL_WINDOW_FULLSCREEN);
    PressF11(*window);
    EXPECT_EQ(window->Width(), 800);
    EXPECT_EQ(window->Height(), 500);
}

TEST(Window, KeepsItsPlaceWhenF11IsPressedAgainAtOnce) {
    if (IsSdl3()) GTEST_SKIP();
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    auto window = OpenAgain();
    if (!window) GTEST_SKIP();
    SDL_SetWindowPosition(window->Handle(), 60, 40);
    window->TakeEvents();
    // The first press fills the screen and the second gives it back, which leaves the window at
    // 60, 40.
    for (int time = 0; time < 2; ++time) PressF11(*window);
    SDL_SetWindowPosition(window->Handle(), 60, 62);   // below a title bar that the desktop has not told of
    window->TakeEvents();
    PressF11(*window);
    window.reset();
    // The shift from 40 to 62 came right after the return from full screen and is not taken for a
    // move by the player.
    EXPECT_THAT(rt::Files::Read(Memory()).value_or(""), testing::EndsWith("+60+40 full\n"));
}

TEST(Window, OpensAsAKilledGameHadIt) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    if (!OpenAgain()) GTEST_SKIP();
    // Runs in the child process of a death test. SIGKILL cannot be caught, so no destructor runs
    // and the size must reach the file during TakeEvents.
    const auto playAndDie = [&](const std::unique_ptr<rt::Window>& window, std::string_view kept) {
        SDL_SetWindowSize(window->Handle(), 800, 500);
        const uint32_t start = SDL_GetTicks();
        const auto isOver = [&] {
            // Where nothing may be written there is no text to wait for, so a second is given in
            // which a wrong write would happen.
            return kept.empty() ? SDL_GetTicks() > start + 1000
                                : rt::Files::Read(Memory()).value_or("").starts_with(kept);
        };
        while (!isOver()) window->TakeEvents();
        std::raise(SIGKILL);
    };

    EXPECT_EXIT(playAndDie(OpenAgain(), "800x500"), testing::KilledBySignal(SIGKILL), "");
    // Opened in the parent process, which knows of the child's 800 only through the file.
    EXPECT_EQ(OpenAgain()->Width(), 800);
    const auto before = rt::Files::Read(Memory());
    EXPECT_EXIT(playAndDie(OpenAgain(640, 400), ""), testing::KilledBySignal(SIGKILL), "");
    EXPECT_EQ(rt::Files::Read(Memory()), before);   // a size of the command line is no choice that lasts
}

TEST(Window, TheScreenMayDimUnlessSomethingRunsInFront) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    TestGame game;
    std::string whyNot;
    const auto window = rt::Window::Open({}, whyNot);
    if (!window) GTEST_SKIP() << whyNot;
    // TakeEvents has to run first, as it passes the game's wish on to SDL.
    const auto mayDim = [&] {
        window->TakeEvents();
        return SDL_IsScreenSaverEnabled() == SDL_TRUE;
    };
    rt::AppLife::GainFocus();
    EXPECT_TRUE(mayDim());
    rt::AppLife::KeepLit(true);
    EXPECT_FALSE(mayDim());
    rt::AppLife::LoseFocus();
    // The wish to stay lit was not taken back; the lost focus alone overrules it.
    EXPECT_TRUE(mayDim());
}
