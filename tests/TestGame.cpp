/*
 * Takes over the runtime's global state for one test and drives it frame by frame. The constructor
 * settles clock, chance, folder and profile before it starts drawing and the UI; the destructor
 * ends the frames, gives clock and chance back and judges the log. Gestures feed `rt::InputFeed`
 * and then run `Step`, so a press and its release fall into different frames. `living` leads the
 * static `TellLog` to the current game.
 */
#include "tests/TestGame.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <set>

#include "runtime/assets/Files.h"
#include "runtime/audio/Audio.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Random.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/PlayScript.h"
#include "runtime/services/RemoteConfig.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"

#ifdef __SANITIZE_ADDRESS__
/// The compiler inside the software graphics driver frees with `free` what it made with `new`.
extern "C" const char* __asan_default_options() {
    // AddressSanitizer reads this as it starts; ASAN_OPTIONS still wins over it.
    return "alloc_dealloc_mismatch=0";
}
/// A driver stays loaded, or the leak detector takes what it keeps for another library's:
/// leaks_of_libraries.txt.
extern "C" int dlclose(void*) {
    // 0 means success, so the caller goes on as if the library were gone.
    return 0;
}
#endif

namespace {

// In milliseconds: 1780272000 s since 1970 are midnight, and 43200 s more are noon.
constexpr int64_t noonOfFirstJune = 1780315200000;
constexpr size_t mostLinesShown = 80;   // of the log of a test that fails

const TestGame* living = nullptr;

}   // namespace

TestGame::TestGame() {
    rt::ClockDriver::Reset();
    rt::ClockDriver::UseManualTime(noonOfFirstJune);
    rt::ClockDriver::SetZone("UTC");
    // Without the flag `random_seed` is 0 and the seed 1; with 7 it is 8.
    rt::Random::FixSeedForTest(1 + GTEST_FLAG_GET(random_seed));
    rt::Folders::UseRoot(folder.path);
    rt::LockStep::SetOn(true);

    rt::Profile& profile = rt::Profile::Current();
    profile.screenWidth = 1080;
    profile.screenHeight = 1920;
    profile.canVibrate = true;
    profile.languageName = "en";
    profile.languageTag = "en-US";
    profile.network = rt::Profile::Network::Local;
    rt::ServiceScript::Read(rt::playScript, "PlayScript.h");
    rt::RemoteConfig::SetValues({});   // not those of a build that happens to lie beside the tests
    rt::StartDrawing();
    rt::RegisterUi();
    rt::RegisterAudio();
    rt::Ui::Start();
    living = this;
}

TestGame::~TestGame() {
    rt::Frame::End();
    rt::ClockDriver::Reset();
    rt::Random::FixSeedForTest({});
    // After the end of the frames, so that errors logged there count too, and before `HasFailure`,
    // since it may add failures.
    CheckErrors();
    // An exception that leaves the test passes here before gtest has noted a failure, so
    // `HasFailure` alone would miss it.
    if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) TellLog();
    living = nullptr;
}

void TestGame::TellLog() {
    if (!living) return;
    const auto lines = living->wholeLog.Lines();
    // Of 200 lines it starts at 120, of 30 at 0: `min` keeps the unsigned difference from
    // wrapping.
    for (size_t line = lines.size() - std::min(lines.size(), mostLinesShown); line < lines.size(); ++line)
        std::fprintf(stderr, "log: %s\n", lines[line].text.c_str());
}

void TestGame::CheckErrors() const {
    // A set, so an error that comes in every frame is reported once.
    std::set<std::string> errors;
    for (const auto& [level, text] : wholeLog.Lines())
        if (level == rt::Log::Level::Error || text.starts_with("failed load string")) errors.insert(text);
    std::set<std::string> undeclared = errors;
    for (const std::string& part : expectedErrors) {
        const auto isMeant = [&](const std::string& error) { return error.find(part) != error.npos; };
        // Searches `errors`, not `undeclared`: two declared parts may match the same line, which
        // the first has already erased there.
        if (std::ranges::none_of(errors, isMeant)) ADD_FAILURE() << "this error never came: " << part;
        std::erase_if(undeclared, isMeant);
    }
    for (const std::string& error : undeclared) ADD_FAILURE() << "error in the log: " << error;
}

void TestGame::Step(int frames, double seconds) {
    for (int frame = 0; frame < frames; ++frame) rt::Frame::Run(seconds);
}

void TestGame::Wait(double seconds) {
    // Summed frames may fall short of the end by a rounding error; the microsecond below keeps
    // that from costing another frame.
    const double end = rt::Clock::GameTime() + seconds;
    while (rt::Clock::GameTime() + 0.000001 < end) Step();
}

rt::Object& TestGame::Find(std::string_view path) const {
    rt::Object* found = rt::Object::FindInScenes(path);
    if (!found) throw rt::Error("no active node " + std::string(path));
    return *found;
}

void TestGame::Tap(rt::Vec2 position) {
    rt::InputFeed::TouchDown(0, position);
    Step();
    rt::InputFeed::TouchUp(0, position);
    Step();
}

void TestGame::Drag(rt::Vec2 from, rt::Vec2 to, int frames) {
    rt::InputFeed::TouchDown(0, from);
    Step();
    for (int frame = 1; frame <= frames; ++frame) {
        // With 5 frames the finger goes 1/5, 2/5 and so on to 5/5 of the way, so it already lies
        // on `to` before the release.
        rt::InputFeed::TouchMove(0, Lerp(from, to, float(frame) / float(frames)));
        Step();
    }
    rt::InputFeed::TouchUp(0, to);
    Step();
}

void TestGame::Click(std::string_view path) {
    const auto corners = rt::UiBox::Of(Find(path)).WorldCorners();
    // The mean of two opposite corners is the centre, also of a turned box.
    const rt::Vec3 middle = (corners[0] + corners[2]) / 2;
    Tap({middle.x, middle.y});
}

void TestGame::PressBack() {
    rt::InputFeed::KeyDown(rt::Key::Back);
    Step();
    rt::InputFeed::KeyUp(rt::Key::Back);
    Step();
}

void TestGame::Script(std::string_view lines) {
    rt::ServiceScript::Change(lines);
}
