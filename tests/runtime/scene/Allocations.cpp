/*
 * Runs a frame with a waiting coroutine, a callback and a ray cast over and over, and checks that
 * the program's allocation count stays still meanwhile.
 */
#include <gtest/gtest.h>

#include "runtime/core/Delegate.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "tests/TestGame.h"

/// How often this program has asked for memory; see CountAllocations.cpp.
extern int CountAllocations();

namespace {

class Waiter : public rt::Component {
public:
    int frames = 0;
    void Hear(int) {}

private:
    void Start() override { StartCoroutine(Wait()); }
    rt::Routine Wait() {
        for (;;) {
            co_await rt::NextFrame();
            co_await rt::Seconds(0.01f);
            ++frames;
        }
    }
};

}   // namespace

TEST(Allocations, FramesWaitsRaisesAndRaysNeedNone) {
    TestGame game;
    auto& waiter = game.Add<Waiter>();
    game.Add<rt::BoxCollider>("wall").Place().SetPosition({5, 0, 0});
    rt::Callbacks<int> callbacks;
    callbacks.Add(&waiter, &Waiter::Hear);
    rt::RayHit hits[5];
    const auto frame = [&] {
        game.Step();
        callbacks.Raise(1);
        EXPECT_EQ(rt::Physics::RayCast({{0, 0, 0}, {1, 0, 0}}, 100, hits), 1);
    };
    // First use may still set up storage, so these frames are left out of the count.
    for (int warm = 0; warm < 10; ++warm) frame();
    const int before = CountAllocations();
    for (int count = 0; count < 100; ++count) frame();
    EXPECT_EQ(CountAllocations(), before);
    // A pass waits for a frame and then 0.01 s more, so it can take several frames; more than 40
    // shows that the coroutine kept running.
    EXPECT_GT(waiter.frames, 40);
}
