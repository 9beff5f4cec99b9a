/*
 * Calls the AppLife events by hand and collects what a component hears of them in one string. The
 * events come between two steps, and the string is compared after the second, when they must have
 * been delivered. Leaving includes losing the focus, and returning includes gaining it, whether or
 * not the platform says so itself.
 */
#include "runtime/device/AppLife.h"

#include <gtest/gtest.h>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Profile.h"
#include "tests/TestGame.h"

namespace {

class Listener : public rt::Component {
public:
    std::string heard;

private:
    void Paused(bool paused) override { heard += paused ? "pause " : "resume "; }
    void Focused(bool focused) override { heard += focused ? "focus " : "blur "; }
    void Quitting() override { (void)rt::Files::Write(rt::Folders::Persistent() + "/last words", "bye"); }
};

}   // namespace

TEST(AppLife, TellsLeavingAndReturningInOrder) {
    struct Case {
        const char* what;
        std::vector<void (*)()> happens;
        const char* heard;
    };
    const Case cases[] = {
        {"the first focus at the start", {}, ""},
        {"another window in front", {rt::AppLife::LoseFocus, rt::AppLife::GainFocus}, "blur focus "},
        {"minimised", {rt::AppLife::Leave, rt::AppLife::Return}, "blur pause resume focus "},
        {"minimised behind a window",
         {rt::AppLife::LoseFocus, rt::AppLife::Leave, rt::AppLife::Return},
         "blur pause resume focus "},
        {"told twice",
         {rt::AppLife::Leave, rt::AppLife::Leave, rt::AppLife::Return, rt::AppLife::Return},
         "blur pause resume focus "},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        TestGame game;
        auto& listener = game.Add<Listener>();
        // The focus at the start is the normal state, so no listener hears of it. Without it, the
        // first blur would have nothing to take away.
        rt::AppLife::GainFocus();
        game.Step();
        // Told twice, an event must still be heard once, as systems may repeat themselves.
        for (const auto happen : each.happens) happen();
        game.Step();
        EXPECT_EQ(listener.heard, each.heard);
    }
}

TEST(AppLife, AQuitCallbackCanStillWriteAFile) {
    TestGame game;
    game.Add<Listener>();
    rt::AppLife::Quit();
    // Quit is only a request. The next step calls Quitting, in which files can still be written,
    // and then the game counts as ended.
    EXPECT_FALSE(rt::AppLife::HasEnded());
    game.Step();
    EXPECT_TRUE(rt::AppLife::HasEnded());
    EXPECT_EQ(rt::Files::Read(rt::Folders::Persistent() + "/last words"), "bye");
}
