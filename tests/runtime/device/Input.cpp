/*
 * Feeds raw touches, mouse buttons and keys into InputFeed and checks what Input shows after each
 * step. The feed can bring many events between two frames, while a touch shows one phase per
 * frame, so events wait for later frames. Touches writes a frame as a short text, which lets a
 * whole course of frames be compared at once. Input keeps separate views: all touches, those that
 * count for playing, and the pointers.
 */
#include "runtime/device/Input.h"

#include <gtest/gtest.h>

#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "tests/TestGame.h"

using rt::Input;
using rt::InputFeed;
using Phase = rt::Touch::Phase;

namespace {

/// "0b" = touch 0 began; also m(oved), s(tationary), e(nded), c(ancelled).
std::string Touches(std::span<const rt::Touch> touches = Input::Touches()) {
    std::string text;
    // The phase picks its letter by number, so the letters must keep the order of the Phase
    // values.
    for (const rt::Touch& touch : touches)
        text += std::to_string(touch.id) + "bmsec"[static_cast<int>(touch.phase)] + ' ';
    return text;
}

}   // namespace

TEST(Input, EveryTouchBeginsAndEndsInAFrameOfItsOwn) {
    TestGame game;
    // Two taps between two frames
    for (float x : {10, 20}) {
        InputFeed::TouchDown(0, {x, 10});
        InputFeed::TouchMove(0, {x + 1, 10});
        InputFeed::TouchUp(0, {x + 2, 10});
    }
    std::string frames;
    for (int frame = 0; frame < 5; ++frame) {
        game.Step();
        frames += Touches() + "| ";
        if (frame == 1) {
            // The end also carries the moves since the frame before: from 10 over 11 to 12, a
            // movement of 2.
            EXPECT_EQ(Input::Touches()[0].position, (rt::Vec2{12, 10}));
            EXPECT_EQ(Input::Touches()[0].movement, (rt::Vec2{2, 0}));
        }
    }
    // Both taps were over before the first step, yet each beginning and end gets its own frame,
    // and the second tap waits for the first.
    EXPECT_EQ(frames, "0b | 0e | 0b | 0e | | ");
}

TEST(Input, ATouchWhoseEndGotLostIsCancelledByTheNext) {
    TestGame game;
    InputFeed::TouchDown(0, {10, 10});
    game.Step();
    // The same finger goes down again without having come up. The old touch must end first, so the
    // new one begins a frame later.
    InputFeed::TouchDown(0, {50, 10});
    std::string frames;
    for (int frame = 0; frame < 3; ++frame) {
        game.Step();
        frames += Touches();
    }
    EXPECT_EQ(frames, "0c 0b 0s ");
}

TEST(Input, AHandThatHoldsTheScreenCountsOnlyAsLongAsItIsAlone) {
    TestGame game;
    std::string frames;
    const auto step = [&] {
        game.Step();
        frames += Touches(Input::Playing()) + "| ";
    };
    // A finger at the left edge, as of a hand that holds the phone. While it is the only one, it
    // counts.
    InputFeed::TouchDown(0, {20, 900});
    step();
    for (const float x : {540, 1070}) {   // also from the other edge: a mate may be picked there
        InputFeed::TouchDown(1, {x, 900});
        step();
        InputFeed::TouchDown(2, {540, 30});
        InputFeed::TouchMove(0, {130, 900});   // no thumb is still
        step();
        InputFeed::TouchUp(1, {x, 900});
        InputFeed::TouchUp(2, {540, 30});
        step();
        step();
    }
    // In the first round touch 1 is in the middle, keeps playing, and touch 2 is left out. In the
    // second it is at the right edge itself, so it gives way when touch 2 begins.
    EXPECT_EQ(frames, "0b | 1b | 1s | 1e | | 1b | 2b | 2e | | ");
    EXPECT_EQ(Touches(), "0s ") << "the interface hears of all";
}

TEST(Input, TheMouseIsATouchOnPhonesOnly) {
    TestGame game;
    for (const bool isMobile : {true, false}) {
        rt::Profile::Current().isMobile = isMobile;
        InputFeed::MouseDown(Input::Button::Left, {5, 6});
        game.Step();
        EXPECT_EQ(Touches(), isMobile ? "0b " : "");
        EXPECT_EQ(Input::Pointers().size(), 1u);   // the interface hears it in both cases
        EXPECT_EQ(Input::Pointer(), (rt::Vec2{5, 6}));
        InputFeed::MouseUp(Input::Button::Left, {5, 6});
        // One frame for the end of the touch and one to clear it, so the next round starts with
        // nothing held.
        game.Step(2);
    }
}

TEST(Input, TheBackKeyIsTakenOnce) {
    TestGame game;
    InputFeed::KeyDown(rt::Key::Back);
    game.Step();
    EXPECT_TRUE(Input::TakeBack());
    EXPECT_FALSE(Input::TakeBack());
    // No KeyUp came in between, which is how a repeated key looks.
    InputFeed::KeyDown(rt::Key::Back);   // still held: repeats are no new press
    game.Step();
    EXPECT_FALSE(Input::TakeBack());
}

TEST(Input, NothingStaysHeldWhenTheFocusGoes) {
    TestGame game;
    rt::AppLife::GainFocus();
    InputFeed::MouseDown(Input::Button::Left, {5, 6});
    InputFeed::KeyDown(rt::Key::Left);
    game.Step();
    // Neither a MouseUp nor a KeyUp will come from here on. The touch is cancelled and not ended,
    // so that it does not pass for a tap.
    rt::AppLife::LoseFocus();
    game.Step();
    EXPECT_EQ(Touches(), "0c ");
    EXPECT_FALSE(Input::IsHeld(rt::Key::Left));
}
