#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Log.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

/// A game for one test: no window, exact frames, its own clocks, chance, log, services and save, in lock-step
/// with all workers. It starts in a few milliseconds, on a phone of 1080 x 1920 in English, at noon of 1 June
/// 2026 UTC. Its end destroys every state that the game has made, so the next test begins anew. Its luck is
/// always the same, and must not matter: `--gtest_random_seed=7` draws another.
///
/// The test fails for each error line and each unknown text id that it has not declared with `ExpectError`.
///
///     TestGame game;
///     auto& bar = game.Add<CrossbarTarget>();
///     game.Step(2, 0.5);   // two frames of half a second
///     game.Click("Canvas/Result/Close");
class TestGame {
public:
    TestGame();
    ~TestGame();
    TestGame(const TestGame&) = delete;
    TestGame& operator=(const TestGame&) = delete;

    void Step(int frames = 1, double seconds = frameLength);
    /// Frames of 1/60 s until so much game time has passed.
    void Wait(double seconds);
    /// The same until the condition holds; false when it does not within that time.
    template <class Condition>
    [[nodiscard]] bool WaitUntil(Condition condition, double longest = 10) {
        for (double passed = 0; !condition(); passed += frameLength) {
            if (passed > longest) return false;
            Step();
        }
        return true;
    }

    /// A new root object with this component.
    template <class T>
    T& Add(std::string_view name = "Test") {
        return rt::Object::Create(name).Add<T>();
    }
    rt::Object& Find(std::string_view path) const;   // throws when there is none

    // Touches need a frame each to begin and to end. Pixels from the lower left corner.
    void Tap(rt::Vec2 position);
    void Drag(rt::Vec2 from, rt::Vec2 to, int frames = 5);
    /// Taps the middle of a node of the UI. Whatever covers it gets the tap.
    void Click(std::string_view path);
    void PressBack();

    /// Everything written to the log since the start, also what the filter hides.
    rt::Log::Capture& Log() { return log; }
    /// Error lines that contain this text belong to the test. It fails when there is none by its end.
    void ExpectError(std::string_view part) { expectedErrors.emplace_back(part); }
    /// Changes what outside services answer, line by line.
    void Script(std::string_view lines);
    /// The last lines of the living game, when there is one, to the console.
    static void TellLog();
    /// An empty folder of this game: its save, settings and caches.
    const std::string& Folder() const { return folder.path; }

    static constexpr double frameLength = 1.0 / 60;

private:
    void CheckErrors() const;

    const rt::TemporaryFolder folder;
    rt::Log::Capture log;
    rt::Log::Capture wholeLog;   // the test cannot clear this one
    std::vector<std::string> expectedErrors;
};
