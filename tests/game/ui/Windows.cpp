/*
 * Drives the game's windows as a player would, with taps, Escape and waiting, and checks which of
 * them are open, what they answer and when they go. WindowGame brings the game to its start page;
 * tests then open windows through ViewManager, step frames and read the stack. A closing window
 * leaves the stack at once but stays in the scene until its animation ends, which is why many
 * tests wait before they look again. The last tests cover time spent away from the app, the area
 * of a screenshot and the average frame time.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <optional>

#include "game/app/Pitchcraft.h"
#include "game/career/WindowID.h"
#include "game/foundation/AppState.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/trainmode/WindowID.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_Hint.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "game/ui/pictures/ScreenshotHelper.h"
#include "game/ui/tweens/Tween_Close.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/device/Screen.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Template.h"
#include "tests/game/OpenedGame.h"

using Common::OpenOptions;
using Common::ViewManager;
using Common::WindowBase;
namespace WindowID = Common::WindowID;

namespace {

/// The start page with its windows; what a test opens lies above it.
class WindowGame : public OpenedGame {
public:
    WindowGame() {
        ReachStartPage();
        rt::Clock::SetTimeScale(1);   // the game runs a little faster than the clock
        // With the scale at 1, the steps in the tests add up to plain seconds: six of 0.04 make
        // 0.24 s.
        Step();
    }
    ViewManager& Windows() { return ViewManager::Instance(); }
};

}   // namespace

TEST(Windows, AButtonReachesAsFarWhileItIsDark) {
    WindowGame game;
    const Win_MessageBox::Parameter question{"exit_title", "exit_words"};
    auto* window =
        game.Windows().OpenWindow<Win_MessageBox>(WindowID::Win_MessageBox, {.parameter = question});
    game.Step(20, 0.04);
    auto& yes = *window->Owner().FindBelow("Yes")->Get<rt::Button>();
    const auto corners = rt::UiBox::Of(yes.Owner()).WorldCorners();
    // Corner 0 is the lower left and corner 2 the upper right, so this point lies midway along the
    // button, 2 units below its lower edge.
    const rt::Vec2 onShadow{(corners[0].x + corners[2].x) / 2, corners[0].y - 2};
    for (const bool isOn : {true, false}) {
        yes.SetInteractable(isOn);
        game.Step(5, 0.04);
        // If the button stopped taking hits while it is off, a tap there would go through to
        // whatever lies behind it.
        EXPECT_TRUE(rt::PointerEvents::HitsAt(onShadow).front()->Owner().IsBelow(yes.Owner())) << isOn;
    }
}

TEST(Windows, OneEscapeClosesTheTopOneOnly) {
    WindowGame game;
    ViewManager& windows = game.Windows();
    const Win_MessageBox::Parameter question{"exit_title", "exit_words"};
    windows.OpenWindow(WindowID::Win_Subpackege);
    auto* top = windows.OpenWindow<Win_MessageBox>(WindowID::Win_MessageBox, {.parameter = question});
    std::vector<bool> answers;
    int closed = 0;
    // Tells the answer as soon as closing begins, while OnWindowClose below comes when the window
    // has really gone.
    top->OnCloseEvent.Add(rt::Delegate<bool>(nullptr, [&](bool yes) { answers.push_back(yes); }));
    top->OnWindowClose.Add(rt::Delegate<>(nullptr, [&] { ++closed; }));
    // The Ref turns false when the window is destroyed; the plain pointer must not be used after
    // that.
    const rt::Ref<WindowBase> window = top;
    game.Step(6, 0.04);

    rt::InputFeed::KeyDown(rt::Key::Back);
    game.Step(1, 0.04);   // begins to close, 0.15 s and a frame before its end
    EXPECT_EQ(answers, std::vector<bool>{false});
    // The window below is current at once, although the upper one is still playing its end.
    EXPECT_EQ(windows.CurrentWindowId(), WindowID::Win_Subpackege);
    EXPECT_EQ(windows.WindowCount(), 1);
    EXPECT_EQ(Tween_Close::ActiveRef(), 1);
    // Now 0.16 s after the first closing frame, and the window is still there; the next frame
    // removes it.
    game.Step(4, 0.04);
    EXPECT_TRUE(window);
    EXPECT_EQ(closed, 0);
    game.Step(1, 0.04);
    EXPECT_FALSE(window);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(Tween_Close::ActiveRef(), 0);

    windows.CloseWindow(WindowID::Win_Subpackege);   // the one below is current within the call
    EXPECT_EQ(windows.CurrentWindowId(), "");
}

TEST(Windows, StackKeepsItsRules) {
    WindowGame game;
    game.ExpectError("UI/Windows/Nowhere");
    ViewManager& windows = game.Windows();
    const auto tip = WindowID::Win_SubpackegeTip, pack = WindowID::Win_Subpackege,
               notice = WindowID::Win_NoConnection;

    WindowBase* first = windows.OpenWindow(tip);
    EXPECT_NE(windows.OpenWindow(tip), first);   // the new copy takes the place of the old
    EXPECT_EQ(windows.WindowCount(), 1);
    WindowBase* older = windows.OpenWindow(notice, 2);
    WindowBase* newer = windows.OpenWindow(notice, 2);   // may be open twice
    // By id the oldest copy is found, while the current window is the newest.
    EXPECT_EQ(windows.GetWindow(notice), older);
    EXPECT_EQ(windows.GetCurrentWindow(), newer);
    older->Close();   // by id: the newest one goes
    EXPECT_EQ(windows.GetCurrentWindow(), older);

    // Opens the new window and clears away the ones still open, so one is left.
    windows.OpenWindow(pack, OpenOptions{.closeOther = true});
    EXPECT_EQ(windows.WindowCount(), 1);
    EXPECT_EQ(windows.CurrentWindowId(), pack);
    windows.CloseAllWindow(false);
    EXPECT_EQ(windows.CurrentWindowId(), "");

    EXPECT_EQ(windows.OpenWindow("UI/Windows/Nowhere"), nullptr);
    // The second try is refused and logged again, but the search for the template is not repeated.
    EXPECT_EQ(windows.OpenWindow("UI/Windows/Nowhere"), nullptr);
    EXPECT_EQ(game.Log().Count("window UI/Windows/Nowhere has no template"), 2);
    EXPECT_EQ(game.Log().Count("Nowhere: "), 1);   // looked for once

    // Covers are kept apart from the stack: they do not count as windows, and opening one twice
    // gives the same cover.
    WindowBase* cover = windows.OpenCover(tip);
    EXPECT_EQ(windows.OpenCover(tip), cover);
    EXPECT_EQ(windows.WindowCount(), 0);
    EXPECT_TRUE(windows.CloseCover(tip));
    EXPECT_FALSE(windows.CloseCover(tip));
}

TEST(Windows, ThoseThatNobodyOpensLeaveTheMemory) {
    WindowGame game;
    ViewManager& windows = game.Windows();
    // FindLoaded must not load anything itself, or the answer could never turn to false.
    const auto isKnown = [] {
        const std::string path = std::string(ViewManager::baseDir) + WindowID::Win_SubpackegeTip;
        return rt::Assets::FindLoaded(typeid(rt::Template), path) != nullptr;
    };
    // The second round shows that a forgotten window can be opened again and is then spared once
    // more.
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(windows.OpenWindow(WindowID::Win_SubpackegeTip));
        windows.CloseAllWindow(false);
        // The first call after closing spares the template, and the second, with no opening in
        // between, drops it.
        windows.ForgetUnusedWindows();
        EXPECT_TRUE(isKnown());
        windows.ForgetUnusedWindows();
        EXPECT_FALSE(isKnown());
    }
}

TEST(Windows, FadingOnesEndWithTheirTime) {
    WindowGame game;
    ViewManager& windows = game.Windows();
    windows.OpenWindow(WindowID::Win_Fade, 0.f);
    // A fade of no length is over after a single frame.
    game.Step();
    EXPECT_EQ(windows.WindowCount(), 0);

    windows.OpenWindow(WindowID::Win_Hint, Win_Hint::Parameter{"Over there", 2, {}});
    game.Step(2, 0.5);
    const auto* text = game.Find("UIRoot/UICanvas/WinRoot/Win_Hint/Plate/Text").Get<rt::UiText>();
    // After 1 s of 2 half the time is left, and 0.5 to the power 0.2 is about 0.87: the hint stays
    // clear for long and fades quickly near its end.
    EXPECT_NEAR(text->Alpha(), std::pow(0.5f, 0.2f), 0.001f);
    game.Picture("hint");
    // At 1.5 s the hint is still open; the next step reaches its 2 s and closes it.
    game.Step(1, 0.5);
    EXPECT_EQ(windows.WindowCount(), 1);
    game.Step(1, 0.5);
    EXPECT_EQ(windows.WindowCount(), 0);
}

TEST(Windows, NothingLightsUpBetweenTwoDialogs) {
    WindowGame game;
    ViewManager& windows = game.Windows();
    const auto open = [&] {
        return windows.OpenWindow(WindowID::Win_AlertBox, Win_AlertBox::AlertBoxParameter{});
    };
    const auto light = [&] {   // that reaches the player from behind them
        // Each active window lets through one minus its alpha, and the shares multiply: two at 0.5
        // leave 0.25. Closing windows still in the scene count too. Each window needs a graphic of
        // its own, as the pointer is not checked.
        float share = 1;
        for (const WindowBase* window : windows.WinRoot->AllBelow<WindowBase>())
            if (window->Owner().IsActiveInScene()) share *= 1 - window->Get<rt::UiGraphic>()->Alpha();
        return share;
    };
    open();
    game.Wait(0.5);
    // The light behind a single dialog at rest, which the change from one to the next has to keep.
    const float dimmed = light();
    for (const bool withAnim : {false, true}) {
        windows.CloseWindow(WindowID::Win_AlertBox, withAnim);
        // Opened in the same frame as the closing, with and without an animation on the old one.
        open();
        game.Step();   // unseen
        for (int frame = 0; frame < 20; ++frame) {
            game.Step();
            EXPECT_NEAR(light(), dimmed, 0.01f) << frame;
        }
    }
}

TEST(Windows, MissingConnectionIsToldOnceASecond) {
    WindowGame game;
    const auto count = [&] { return game.Windows().WindowCount(); };
    Win_NoConnection::Show("");
    EXPECT_EQ(count(), 0);
    Win_NoConnection::Show("no_connection");
    // The second call finds the message already open and adds no other.
    Win_NoConnection::Show("no_connection");
    EXPECT_EQ(count(), 1);
    game.Wait(0.5);
    game.Picture("no_connection");
    game.Wait(1);
    // 1.5 s after the first call the limit of one second is over, so it is the open message that
    // holds this one back.
    Win_NoConnection::Show("no_connection");   // the first is still there
    EXPECT_EQ(count(), 1);
    game.Wait(3);
    EXPECT_EQ(count(), 0);

    Win_NoConnection::Show("no_connection");
    // Closed by force, so from here only the limit in time can hold back the next one.
    game.Windows().CloseAllWindow(false);
    game.Wait(0.5);
    Win_NoConnection::Show("no_connection");
    EXPECT_EQ(count(), 0);
    // 1.2 s after the last message shown. The refused call at 0.5 s does not start the second
    // anew.
    game.Wait(0.7);
    Win_NoConnection::Show("no_connection");
    EXPECT_EQ(count(), 1);
}

TEST(Windows, ADoubleTapAnswersOnceAndWhoWaitsGoesOn) {
    WindowGame game;
    auto* box = game.Windows().OpenWindow<Win_MessageBox>(
        WindowID::Win_MessageBox, {.parameter = Win_MessageBox::Parameter{"alert_title", "exit_words"}});
    std::vector<bool> answers;
    box->OnCloseEvent.Add({nullptr, [&](bool yes) { answers.push_back(yes); }});
    bool hasGoneOn = false;
    // Window and flag are passed as parameters, because a coroutine keeps copies of those.
    // Captures would live in the lambda object, which is gone before the routine goes on.
    rt::StartRoutine([](rt::Ref<WindowBase> window, bool* done) -> rt::Routine {
        co_await WindowBase::UntilClosed(window);
        *done = true;
    }(box, &hasGoneOn));
    game.Wait(0.5);
    const rt::Vec3 yes = box->Owner().Find("Sheet/Yes")->Place().Position();
    // The second tap hits a window that is already closing and must not answer again.
    for (int tap = 0; tap < 2; ++tap) game.Tap({yes.x + 100, yes.y + 50});
    // The answer has been given, but whoever waits for the window goes on only when its end has
    // played.
    EXPECT_FALSE(hasGoneOn);
    game.Wait(0.5);
    EXPECT_EQ(answers, std::vector{true});
    EXPECT_TRUE(hasGoneOn);
}

TEST(Windows, OneThatCannotReadItsParameterSaysSoAndGoes) {
    WindowGame game;
    game.ExpectError("needs a parameter of type Win_MessageBox::Parameter, not int");
    // The wrong type is found while opening: the caller gets null and nothing stays on the stack.
    EXPECT_FALSE(game.Windows().OpenWindow(WindowID::Win_MessageBox, 7));
    EXPECT_EQ(game.Windows().WindowCount(), 0);
    // A double is accepted here, as the float was in the test of fading windows.
    EXPECT_TRUE(game.Windows().OpenWindow(WindowID::Win_Fade, 0.5));
    // Plain characters are accepted as the parameter too, and are looked up as a text id.
    EXPECT_EQ(game.Windows()
                  .OpenWindow(WindowID::Win_NoConnection, "exit_leave")
                  ->Owner()
                  .GetBelow<rt::UiText>()
                  ->Text(),
              "Leave");
}

TEST(Windows, AlertAnswersItsButton) {
    WindowGame game;
    game.ExpectError("alert box need parameter");
    ViewManager& windows = game.Windows();
    int called = 0;
    // Below TopRoot, because both alerts that are clicked are opened with onTop.
    const std::string button = "UIRoot/UICanvas/TopRoot/Win_AlertBox/Sheet/Yes";
    windows.OpenWindow(
        WindowID::Win_AlertBox,
        OpenOptions{
            .parameter = Win_AlertBox::AlertBoxParameter{"", "exit_words", "", {nullptr, [&] { ++called; }}},
            .onTop = true});
    game.Wait(0.5);
    game.Picture("alert");
    // Without words for a title, the title is switched off.
    EXPECT_FALSE(windows.GetWindow(WindowID::Win_AlertBox)->Owner().Find("Sheet/Title")->IsActive());
    game.Click(button);
    EXPECT_EQ(called, 1);
    EXPECT_EQ(windows.WindowCount(), 1);   // closing is the callback's business

    // Takes the place of the alert still open from above. It has no callback, so its button closes
    // it, and the count falls to 0.
    windows.OpenWindow(
        WindowID::Win_AlertBox,
        OpenOptions{.parameter = Win_AlertBox::AlertBoxParameter{"alert_title", "exit_words", "", {}},
                    .onTop = true});
    game.Wait(0.5);
    game.Click(button);
    EXPECT_EQ(windows.WindowCount(), 0);

    // Tries Escape and a tap beside the alert, each with and without a callback. An alert with a
    // callback stays open, so the count equals acts, and neither way may run the callback.
    for (const bool acts : {true, false})   // Escape and a tap beside only put a plain message away
        for (const bool byTap : {true, false}) {
            Win_AlertBox::AlertBoxParameter alert{"", "exit_words", "", {}};
            if (acts) alert.Callback = {nullptr, [&] { ++called; }};
            windows.OpenWindow(WindowID::Win_AlertBox, std::any(alert));
            game.Wait(0.6);
            byTap ? game.Tap({20, 20}) : game.PressBack();
            EXPECT_EQ(windows.WindowCount(), acts);
            // Clears away the alert that stayed, so that the next round starts with none.
            windows.CloseAllWindow(false);
        }
    EXPECT_EQ(called, 1);

    // Without a parameter there is nothing to show, and the error is logged once.
    windows.OpenWindow(WindowID::Win_AlertBox);
    EXPECT_EQ(game.Log().Count("alert box need parameter:"), 1);
}

TEST(Windows, ATapBesideAQuestionMeansNo) {
    WindowGame game;
    auto* box = game.Windows().OpenWindow<Win_MessageBox>(
        WindowID::Win_MessageBox, {.parameter = Win_MessageBox::Parameter{"alert_title", "exit_words"}});
    // Empty until an answer comes, so a missing answer is not mistaken for no.
    std::optional<bool> answer;
    box->OnCloseEvent.Add({nullptr, [&](bool yes) { answer = yes; }});
    game.Wait(0.6);
    game.Tap({20, 20});
    EXPECT_EQ(answer, false);
}

TEST(Windows, TheSecondOfTwoQuickEscapesIsNotForTheWindowBelow) {
    WindowGame game;
    ViewManager& windows = game.Windows();
    const Win_AlertBox::AlertBoxParameter message{"", "exit_words", "", {}};
    // Once with a dialog below and once with a full page, since both must let the second Escape
    // pass by.
    for (const std::string below : {WindowID::Win_AlertBox, "UI/WindowsActivity/CardCollectionInfo"}) {
        SCOPED_TRACE(below);
        windows.OpenWindow(below, message);
        windows.OpenWindow(WindowID::Win_MessageBox, Win_MessageBox::Parameter{"exit_title", "exit_words"});
        game.Wait(0.3);
        game.PressBack();
        EXPECT_EQ(windows.CurrentWindowId(), below);
        // Comes right after the window below has become current, which does not listen yet; after
        // 0.3 s it does.
        game.PressBack();
        EXPECT_EQ(windows.CurrentWindowId(), below);
        game.Wait(0.3);
        // Hides the window and shows it again. That starts its deaf time anew, although it was
        // current all along.
        for (const bool isShown : {false, true}) {
            windows.GetCurrentWindow()->Owner().SetActive(isShown);
            game.Step();
        }
        game.PressBack();
        EXPECT_EQ(windows.CurrentWindowId(), below) << "nor for one that comes back from behind a screen";
        game.Wait(0.3);
        game.PressBack();
        EXPECT_EQ(windows.WindowCount(), 0);
    }
    // The page below all windows waits longer: at 0.7 s it still ignores Escape, and 0.2 s later
    // the same key asks whether to leave the game.
    game.Wait(0.7);
    game.PressBack();
    EXPECT_EQ(windows.WindowCount(), 0) << "nor for the page below all windows";
    game.Wait(0.2);
    game.PressBack();
    EXPECT_EQ(windows.CurrentWindowId(), WindowID::Win_ExitGameSimple);
}

TEST(Windows, ATapBetweenThingsAtTheWindowsSidesIsNotBesideThePage) {
    WindowGame game;
    rt::Screen::SetWindow(1920, 1080);
    for (const bool hasSuchThings : {false, true}) {
        const rt::Object& page = game.Windows().OpenWindow("UI/WindowsActivity/CardCollectionInfo")->Owner();
        // A tiny box of 10 by 10 that stands at the window's sides in the wide form.
        const auto thing = rt::Template::Read(
            R"({"components": [{"type": "UiBox"}, {"type": "WindowSides"}, {"type": "WideForm", "values": [
            {"field": "UiBox.size", "value": "[10, 10]"}]}]})",
            "thing");
        if (hasSuchThings) thing->Copy(page.Child(0));
        game.Wait(0.5);
        // Left of the screen's column but still inside the wide window. For a plain page this is
        // beside it and closes it; with things standing out there the page stays, so the count
        // equals hasSuchThings.
        game.Tap({-200, 700});
        game.Wait(0.5);
        EXPECT_EQ(game.Windows().WindowCount(), hasSuchThings);
    }
    // The page from the second round is still open and has to close with Escape as usual.
    game.PressBack();
    game.Wait(0.5);
    EXPECT_EQ(game.Windows().WindowCount(), 0);
}

/// At the window's side, though its page stands in a column.
TEST(Windows, APageClosesFarOutInAWideWindow) {
    WindowGame game;
    rt::Screen::SetWindow(1920, 1080);
    const rt::Object& page = game.Windows().OpenWindow("UI/Windows/PlayerInfoNew")->Owner();
    game.Wait(0.5);
    const rt::Vec3 close = page.FindBelow("Close")->Place().Position();
    // The button lies more than 500 units beyond the screen's right edge, so this test fails if it
    // moves back into the column.
    EXPECT_GT(close.x, rt::Canvas::ScreenSize().x + 500);
    for (const bool onButton : {false, true}) {
        // The first tap lands 300 to the left of the button, still outside the column, and must
        // not close the page. The second is on the button and does.
        game.Tap({close.x - (onButton ? 0 : 300), close.y});
        game.Wait(0.5);
        EXPECT_EQ(game.Windows().WindowCount(), !onButton);
    }
}

TEST(Windows, ADialogsPaperGrowsWithItsWords) {
    WindowGame game;
    const rt::Object& alert =
        game.Windows()
            .OpenWindow(WindowID::Win_AlertBox,
                        Win_AlertBox::AlertBoxParameter{"alert_title", "exit_words", "", {}})
            ->Owner();
    rt::UiText& words = *alert.Find("Sheet/Words")->Get<rt::UiText>();
    // Six lines set after opening, so the paper has to follow a later change too.
    words.SetText("one\ntwo\nthree\nfour\nfive\nsix");
    game.Wait(0.5);
    game.Picture("alert_long");

    const auto lowest = [](const rt::Object& part) { return rt::UiBox::Of(part).WorldCorners()[0].y; };
    // Corner 1 is the upper left, as corner 0 is the lower left.
    const auto highest = [](const rt::Object& part) { return rt::UiBox::Of(part).WorldCorners()[1].y; };
    // The words fit their box, and the box ends above the button.
    EXPECT_LE(words.PreferredHeight(), words.Box().Size().y);
    EXPECT_GT(lowest(words.Owner()), highest(*alert.Find("Sheet/Yes")));
}

TEST(AppRoot, CountsTimeAwayOnce) {
    struct Case {
        const char* what;
        int seconds;
        bool withAd;
        int videosLeft;
    };
    // A stay of ten seconds still keeps the video just watched, and eleven are too long.
    const Case cases[] = {
        {"ten seconds", 10, false, 1}, {"eleven", 11, false, 0}, {"with an ad", 30, true, 0}};
    for (auto [what, seconds, withAd, videosLeft] : cases) {
        SCOPED_TRACE(what);
        OpenedGame game;
        game.ReachStartPage();
        PZ::Pitchcraft& root = PZ::Pitchcraft::Instance();
        PZ::AppState::Instance().JustWatchedVideo = 1;
        PZ::AppState::Instance().ShowingAd = withAd;
        rt::Frame::Pause(false);   // a return without a leave
        // A return that no leave came before counts nothing.
        EXPECT_EQ(root.BackStageTime(), 0);
        rt::Frame::Pause(true);
        // Moves the calendar on by eight hours while real time stands still. The time away must
        // come from the real clock, or it would be 28,800 s too long.
        rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + 28'800'000);   // the computer sleeps
        rt::ClockDriver::AdvanceRealTime(seconds);
        rt::Frame::Pause(false);
        // A second return in a row must not add to the time or clear it.
        rt::Frame::Pause(false);
        game.Step(2);
        EXPECT_EQ(root.BackStageTime(), seconds);
        EXPECT_EQ(root.AdTime(), withAd ? seconds : 0);
        EXPECT_EQ(PZ::AppState::Instance().JustWatchedVideo, videosLeft);
    }
}

TEST(Screenshot, TakesWhatIsOnTheScreen) {
    struct Case {
        const char* what;
        rt::Rect box, area;
    };
    // The screen here is 1080 by 1920. A box from -100 with a width of 300 keeps its 200 on the
    // screen, and one from 1000 keeps 80. A box wholly outside becomes the last pixel, so the area
    // is not empty.
    const Case cases[] = {
        {"inside", {100, 200, 300, 50}, {100, 200, 300, 50}},
        {"over the left edge", {-100, 0, 300, 50}, {0, 0, 200, 50}},
        {"over the right edge", {1000, 0, 300, 50}, {1000, 0, 80, 50}},
        {"outside", {3000, 3000, 300, 50}, {1079, 1919, 1, 1}},
    };
    for (const auto& [what, box, area] : cases) {
        SCOPED_TRACE(what);
        TestGame game;
        auto& rect = game.Add<rt::UiBox>();
        // With the pivot at zero the anchored position is the box's lower left corner, as in the
        // table.
        rect.SetPivot({0, 0});
        rect.SetSizeDelta({box.width, box.height});
        rect.SetAnchoredPosition({box.x, box.y});
        EXPECT_EQ(ScreenshotHelper::AreaOf(rect), area);
    }
}

TEST(FrameTimes, AverageForgetsOldBuckets) {
    FrameTimeCalculator small(6, 10);
    // Before the first frame there is nothing to average, and 0.016 stands in.
    EXPECT_DOUBLE_EQ(small.GetAvgTime(), 0.016);
    // Each frame adds its own number, so the average tells which frames are kept. Six buckets of
    // ten hold 20 to 69 in five full ones and 70 to 74 in the one begun: (20 + 74) / 2 = 47.
    for (int frame = 0; frame < 75; ++frame) small.AddFrame(frame, frame);
    EXPECT_DOUBLE_EQ(small.GetAvgTime(), (20 + 74) / 2.0);   // the 55 frames from 20 on
}
