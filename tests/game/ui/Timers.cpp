/*
 * Checks the two helpers that wait for time to pass: timers that call back, and the pool that
 * releases an asset after its last owner has gone. Both go by the scaled game clock, so the tests
 * step frames of known length and stop time with a scale of 0.
 */
#include <gtest/gtest.h>

#include "game/ui/AssetLifetimeBinder.h"
#include "game/ui/Timer.h"
#include "runtime/core/Clock.h"
#include "tests/TestGame.h"

TEST(Timer, CountsOnlyWhatItShould) {
    TestGame game;
    EXPECT_FALSE(Timer::Contains("x"));
    int done = 0;
    const Timer::Done add(nullptr, [&] { ++done; });

    const auto timer = Timer::Register(2, add, "x");
    rt::Clock::SetTimeScale(0);
    // Three seconds of frames, more than the timer needs, but none of them count at scale 0.
    game.Step(30, 0.1);
    EXPECT_EQ(done, 0);
    rt::Clock::SetTimeScale(1);
    game.Step(10, 0.1);
    timer->Pause();
    game.Step(50, 0.1);
    // Ten steps of 0.1 s before the pause make 1 s, and the 5 s spent paused add nothing.
    EXPECT_NEAR(timer->GetTimeElapsed(), 1, 1e-5);
    timer->Resume();
    // Brings the timer to 1.9 s, just short of its 2 s.
    game.Step(9, 0.1);
    EXPECT_EQ(done, 0);
    game.Step(1, 0.1);
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(timer->isCompleted);
    EXPECT_FALSE(Timer::Contains("x"));

    // Each cycle begins in the frame that ended the last one.
    const auto looped = Timer::Register(1, add, {}, {}, true);
    EXPECT_EQ(looped->Name, "0");
    // The 0.2 s left over is dropped at each end. Carried over, it would bring a third call within
    // these 3.2 s.
    game.Step(8, 0.4);   // at 1.2 and 2.4
    EXPECT_EQ(done, 3);
    Timer::CancelAllRegisteredTimers();
    game.Step(8, 0.4);
    EXPECT_EQ(done, 3);
}

TEST(Timer, EndsWithItsOwnerAndSurvivesErrors) {
    TestGame game;
    game.ExpectError("late");
    int done = 0;
    rt::Component& owner = game.Add<Timer::TimerManager>("owner");
    const auto attached = TimerExtensions::AttachTimer(owner, 0.1f, [&] { ++done; });
    Timer::Register(0.1f, {nullptr, [] { throw rt::Error("late"); }});
    Timer::Register(0.1f, {nullptr, [&] { done += 10; }});
    owner.DestroyNow();
    // The owner went before its timer was due, so that timer counts as done without calling back:
    // done becomes 10, not 11. The error in the second timer must not keep the third from running.
    game.Step(3, 0.1);
    EXPECT_TRUE(attached->isDone());
    EXPECT_EQ(done, 10);
    EXPECT_EQ(game.Log().Count("late"), 1);
}

TEST(AssetLifetimeBinder, GivesBackWhatNobodyNeeds) {
    TestGame game;
    AssetLifetimeBinderPool pool;
    const auto texture = std::make_shared<int>(1);
    rt::Object &a = rt::Object::Create("a"), &b = rt::Object::Create("b");
    int released = 0;
    const auto release = [&](const std::shared_ptr<void>& asset) {
        EXPECT_EQ(asset, texture);
        ++released;
    };
    pool.AddBinder(a, texture, release);
    pool.AddBinder(b, texture, release);
    // Two owners of the same asset share one binder.
    EXPECT_EQ(pool.Count(), 1);
    // Updates the pool by hand after each frame, as this pool belongs to the test.
    const auto pass = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            game.Step(1, 0.1);
            pool.Update();
        }
    };
    a.DestroyNow();
    // Six seconds, longer than the wait at the end, but b still needs the texture.
    pass(60);
    EXPECT_EQ(released, 0);
    b.DestroyNow();
    rt::Clock::SetTimeScale(0);
    pass(100);
    EXPECT_EQ(released, 0);
    rt::Clock::SetTimeScale(1);
    // The wait starts to run only now: 51 frames make 5.1 s, and the asset is released once.
    pass(51);
    EXPECT_EQ(released, 1);
    EXPECT_FALSE(pool.RemoveBinder(texture));
}
