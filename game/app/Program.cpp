/*
 * Turns the command line into options and runs the whole game with them, in a window or into
 * memory. RunProgram sets up the folders, the seat and the server in that order, then picks
 * RunInWindow or RunHeadless. Both create the graphics first and call Begin, which opens the game
 * and takes the seat now or as soon as an earlier game has ended. After each frame they let the
 * seat answer other copies, and at the end they throw a start error that was only shown until
 * then.
 */
#include "game/app/Program.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "game/app/Heap.h"
#include "game/app/OwnServer.h"
#include "game/app/Seat.h"
#include "game/app/Sides.h"
#include "game/app/Start.h"
#include "game/app/StartGame.h"
#include "game/foundation/start/StartError.h"
#include "game/ui/texts/LanguageTag.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Home.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/audio/Audio.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/device/Window.h"
#include "runtime/draw/Image.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/Script.h"

namespace {

#ifdef GOALRUSH_DEV
constexpr bool showsWarnings = true;
#else
constexpr bool showsWarnings = false;
#endif

constexpr int longestOpening = 3000;   // frames without a window until what is wanted must be there

/// While it lives, the game keeps its files in an empty folder, and the player's career is safe.
class OwnFolder {
public:
    OwnFolder() { rt::Folders::UseRoot(folder.path); }

private:
    rt::TemporaryFolder folder;
};

bool IsSet(const char* name) {
    const char* value = std::getenv(name);
    return value && *value;
}

/// The window library would also take over a bare console.
bool HasDisplay() {
    return IsSet("DISPLAY") || IsSet("WAYLAND_DISPLAY");
}

// Without --screen the window keeps its own default size: the 1080 by 1920 of the options then
// counts only for drawing into memory.
rt::WindowOptions WindowFor(const ProgramOptions& options, const std::string& memory) {
    rt::WindowOptions window{.memory = memory};
    if (options.hasScreen) {
        window.width = options.width;
        window.height = options.height;
    }
    return window;
}

std::optional<rt::Image> ShippedPicture(const std::string& path) {
    return rt::LoadImage(rt::Folders::Data() + "/" + path);
}

/// Ends the game and its threads while the graphics driver is still there, also after an error.
struct GameEnd {
    ~GameEnd() { rt::Frame::End(); }
};

/// A game that was started from the desktop has no terminal. The run before is kept, for it may have crashed.
void KeepLogs() {
    rt::ServiceScript::RecordTo(rt::Folders::State() + "/services.log");   // instead of sending anything
    const std::string path = rt::Folders::State() + "/game.log";
    std::error_code noneYet;
    // On a first run there is no log to rename; the error code keeps that from throwing.
    std::filesystem::rename(path, path + ".old", noneYet);
    rt::Log::WriteTo(path);
}

// Opens the game at once, even while an earlier one is still saving. What needs the folders for
// itself waits in takeSeat.
void Begin(const ProgramOptions& options, Seat& seat, OwnServer& server) {
    ShowSidesOnceWide();
    if (!options.language.empty()) {
        rt::Profile& device = rt::Profile::Current();
        device.languageTag = options.language;
        // "pt-BR" gives "pt". Without a hyphen find returns npos and the whole tag stays: "de"
        // gives "de".
        device.languageName = options.language.substr(0, options.language.find('-'));
        StringLoader::Instance().Prefer(options.language);
    }
    // Runs only as the owner of the seat: KeepLogs renames game.log, which another copy may still
    // be writing. The match and the style are chosen before the server is handed over.
    const auto takeSeat = [&] {
        KeepLogs();
        if (options.match) options.match->Ask();
        if (options.otherStyle) ChooseOtherStyle();
        server.HandToGame();
    };
    if (seat.Look() == Seat::Owner::Own)
        takeSeat();
    else
        StartGame::WaitFor([&seat, takeSeat] {
            const Seat::Owner owner = seat.Look();
            if (owner == Seat::Owner::Other && !Common::HasStartError())
                Common::ShowStartError(Common::StartTrouble::AlreadyRunning);
            // The answer is true only after takeSeat has run. A game that has been told to end no
            // longer takes the seat, even if it is free now.
            if (owner != Seat::Owner::Own || rt::AppLife::HasEnded()) return false;
            takeSeat();
            return true;
        });
    OpenGame();
}

/// Exact frames: the same call gives the same picture.
void RunHeadless(const ProgramOptions& options, Seat& seat, OwnServer& server,
                 const std::function<bool()>& isThere) {
    // A machine without a driver can still run the frames; only a picture needs one.
    const auto gpu = rt::Gpu::Offscreen(options.width, options.height);
    if (!gpu && !options.picture.empty()) throw rt::Error("no driver to draw a picture with");
    rt::Screen::SetWindow(options.width, options.height);
    // Declared after the graphics and so destroyed before them, also when something below throws.
    const GameEnd end;
    rt::LockStep::SetOn(true);
    rt::ClockDriver::UseManualTime(rt::Clock::UtcMilliseconds());   // a match goes by real time
    rt::Random::FixSeedForTest(1);
    // Blocking is fine here, since nobody looks at a window. If another copy turns out to play,
    // Begin's callback raises the start error that ends the loop below.
    seat.Wait();
    Begin(options, seat, server);
    const auto runFrame = [&seat] {
        rt::Frame::Run(1.0 / 60);
        seat.AnswerOthers();
    };
    // Without isThere this loop is skipped. With it, these frames are not counted, and 3000 of
    // them at 1/60 second give the game 50 seconds of its own time to get there.
    for (int frame = 0; isThere && !isThere(); ++frame) {
        Common::ThrowStartError();
        if (frame == longestOpening || rt::AppLife::HasEnded()) throw rt::Error("the game did not get there");
        runFrame();
    }
    for (int frame = 0; frame < options.frames && !rt::AppLife::HasEnded(); ++frame) runFrame();
    if (!options.picture.empty()) {
        // The graphics exist here: a picture without a driver was refused at the top.
        const auto picture = gpu->WholeWindow().Read();
        if (!picture || !rt::SavePng(*picture, options.picture))
            throw rt::Error("cannot write " + options.picture);
    }
    Common::ThrowStartError();
}

void RunInWindow(rt::Window& window, const ProgramOptions& options, Seat& seat, OwnServer& server,
                 const std::function<bool()>& isThere) {
    if (!rt::Audio::UseSoundCard() && !showsWarnings)
        std::fputs("There is no sound card: the game is silent.\n", stderr);
    const auto gpu = rt::Gpu::ForWindow(window.Handle());
    if (!gpu) throw rt::Error("the graphics driver offers no OpenGL ES 3.1");
    rt::Presenter presenter(*gpu);
    const GameEnd end;
    if (const auto icon = ShippedPicture("data/icon.png")) window.SetIcon(*icon);
    Begin(options, seat, server);
    int frames = 0;
    rt::Frame::On(rt::Step::EndOfFrame, [&] {
        if (window.CanShow() && !rt::AppLife::HasEnded()) presenter.Present();
        // Frames spent waiting for the earlier game, or before isThere is true, do not count
        // towards --frames.
        if (seat.Look() == Seat::Owner::Ending || (isThere && !isThere())) return;
        // With frames at 0 there is no limit, because the count is already 1 at the first
        // comparison.
        if (++frames == options.frames) rt::AppLife::Quit();
    });
    // The window goes as soon as the end begins, while GameEnd may still have threads to finish.
    rt::AppLife::Ending().Add({nullptr, [&] { window.Hide(); }});
    while (!rt::AppLife::HasEnded()) {
        rt::AppLife::RunFrame(&window);
        seat.AnswerOthers();
    }
    if (!window.CanShow()) {   // neither driver nor window can be taken down any more
        // _Exit runs no destructors, so GameEnd would never do this. The presenter, the graphics
        // and the window are left as they are.
        rt::Frame::End();
        std::_Exit(EXIT_FAILURE);
    }
    Common::ThrowStartError();
}

}   // namespace

ProgramOptions ProgramOptions::Read(int count, char** words,
                                    const std::function<bool(const std::string& word)>& other) {
    ProgramOptions options;
    for (int place = 1; place < count; ++place) {
        const std::string word = words[place];
        // Moves place on to the value, so that the loop's own step lands on the next option.
        const auto value = [&]() -> std::string {
            if (++place >= count) throw rt::Error(word + " needs a value");
            return words[place];
        };
        if (word == "--no-window") {
            options.hasWindow = false;
        } else if (word == "--other-style") {
            options.otherStyle = true;
        } else if (word == "--frames") {
            if (!rt::TryParse(value(), options.frames) || options.frames < 1)
                throw rt::Error("--frames needs a number above 0");
        } else if (word == "--practice") {
            options.match = DirectMatch{.isPractice = true};
        } else if (word == "--tool") {
            options.match = DirectMatch{.tool = value()};
        } else if (word == "--scene") {
            // Adds to a match that --practice or --tool has already set: "--tool Levels --scene 3"
            // keeps both.
            if (!options.match) options.match.emplace();
            if (!rt::TryParse(value(), options.match->scene) || options.match->scene < 1)
                throw rt::Error("--scene needs a number above 0");
        } else if (word == "--screen") {
            options.hasScreen = true;
            if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 ||
                options.width < 64 || options.height < 64 || options.width > 8192 || options.height > 8192)
                throw rt::Error("--screen needs a size such as 1080x1920");
        } else if (word == "--language") {
            options.language = ReadLanguageTag(value());
        } else if (word == "--picture") {
            options.picture = value();
            // A picture is read from memory, so it rules out the window even without --no-window.
            options.hasWindow = false;
        } else if (!other || !other(word)) {
            throw rt::Error(word + " is no option");
        }
    }
    // One second of game time at 1/60 second a frame. Without a window nobody could end the run by
    // closing it.
    if (!options.hasWindow && !options.frames) options.frames = 60;
    return options;
}

void RunProgram(ProgramOptions options, const std::function<bool()>& isThere) {
    std::string windowMemory;   // also a match with a save of its own opens in the player's window
    if (options.hasWindow) windowMemory = rt::Folders::State() + "/window";
    // Stands before the seat, whose lock lies in the state folder: a match with its own folder
    // therefore does not wait for the player's game. It is also destroyed after the seat and the
    // server, which use it.
    std::optional<OwnFolder> ownFolder;
    if (options.match)
        ownFolder.emplace();
    else if (rt::HomeFolder().empty())
        std::printf("There is no home folder: the career lies in %s.\n", rt::Folders::Persistent().c_str());
    Seat seat;
    WarmHeap();
    OwnServer server;
    // The server keeps its data in the persistent folder, so it may not start while another game
    // holds the seat. In that case HandToGame starts it later.
    if (seat.Look() == Seat::Owner::Own) server.Start();   // the window opens meanwhile
    if (showsWarnings) rt::Log::SetFilter(rt::Log::Level::Warning);
    std::string whyNot;
    const auto window = options.hasWindow && HasDisplay()
                            ? rt::Window::Open(WindowFor(options, windowMemory), whyNot)
                            : nullptr;
    if (window) return RunInWindow(*window, options, seat, server, isThere);
    // A display that refuses a window is an error; only a missing display leads on to drawing into
    // memory.
    if (options.hasWindow && HasDisplay())
        throw rt::Error("there is no window: " + whyNot + "; --no-window runs without it");
    if (options.hasWindow) std::puts("There is no display: the game draws into memory.");
    // Read sets no limit for a run that was meant to have a window, and RunHeadless with 0 would
    // draw no counted frame.
    if (!options.frames) options.frames = 60;
    RunHeadless(options, seat, server, isThere);
}
