/*
 * Checks callback lists, the random numbers, the lifetime of statics and the rotation maths. The
 * callback tests let listeners write into a shared string, so that one comparison shows who was
 * called and in which order. Listeners may change the list while it is being raised, or end before
 * the next raise. The statics are tested by opening and closing a TestGame, whose end destroys
 * them.
 */
#include <gtest/gtest.h>

#include "runtime/core/Delegate.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/math/Quat.h"
#include "tests/TestGame.h"

/// Outside the nameless namespace: only visible functions have a name at run time.
struct Speaker {
    Speaker(std::string* said, std::string name) : said(said), name(std::move(name)) {}
    virtual ~Speaker() = default;

    std::string* said;
    std::string name;
    // Runs inside Say, so a test can change the list in the middle of a raise.
    std::function<void()> then;
    void Say(int) {
        *said += name;
        if (then) then();
    }
    void Shout(const int&) { *said += name + "!"; }
    // A pointer to a virtual method holds a place in the class's table and not an address, so
    // finding its name is a case of its own.
    virtual void Whisper(int) { *said += "."; }
};

namespace {

class Listener : public rt::Component {
public:
    int heard = 0;
    void Hear(int) { ++heard; }
};

}   // namespace

TEST(Callbacks, RaiseASnapshotInOrder) {
    std::string said;
    rt::Callbacks<int> callbacks;
    Speaker a{&said, "A"}, b{&said, "B"}, c{&said, "C"};
    callbacks.Add(&a, &Speaker::Say);
    callbacks.Add(&b, &Speaker::Say);
    bool isFirst = true;
    a.then = [&] {
        // The nested raise below calls this again. Without the early return it would never end.
        if (!std::exchange(isFirst, false)) return;
        callbacks.Remove(&b, &Speaker::Say);
        callbacks.Add(&c, &Speaker::Shout);
        callbacks.Raise(0);   // has a snapshot of its own
        said += " ";
    };
    callbacks.Raise(0);
    // The outer raise says A. The inner one finds B gone and C there, and says "AC!". Then the
    // outer one still calls B from its older snapshot.
    EXPECT_EQ(said, "AAC! B");

    said.clear();
    callbacks.Add(&a, &Speaker::Say);
    // The list was A, C, A. Taking the last A leaves A before C; taking the first would give
    // "C!A".
    callbacks.Remove(&a, &Speaker::Say);   // the last of two
    callbacks.Remove(&b, &Speaker::Say);
    callbacks.Raise(0);
    EXPECT_EQ(said, "AC!");
}

TEST(Callbacks, DropListenersThatHaveEnded) {
    TestGame game;
    rt::Callbacks<int> callbacks;
    Listener& listener = game.Add<Listener>();
    int lambdas = 0;
    callbacks.Add(&listener, &Listener::Hear);
    // A lambda has no object of its own, so the listener is named as the one whose end also ends
    // the lambda.
    callbacks.Add({&listener, [&](int) { ++lambdas; }});
    listener.SetEnabled(false);
    callbacks.Raise(1);
    EXPECT_EQ(listener.heard, 1);   // disabled ones still hear
    listener.DestroyNow();
    callbacks.Raise(1);
    EXPECT_EQ(lambdas, 1);
    callbacks.Add({nullptr, [](int) {}});
    // Both entries of the dead listener are gone. The one without an owner has nothing that could
    // end, and stays.
    EXPECT_EQ(callbacks.Count(), 1);
}

TEST(Callbacks, KnowTheirNames) {
    std::string said;
    Speaker a{&said, ""};
    const rt::Delegate<int> say(&a, &Speaker::Say), whisper(&a, &Speaker::Whisper);
    EXPECT_EQ(say.ClassName() + "." + say.MethodName(), "Speaker.Say");
    EXPECT_EQ(whisper.MethodName(), "Whisper");
}

TEST(Random, DrawsTheSameEverywhere) {
    rt::Random random(1);
    std::vector<int> drawn;
    for (int count = 0; count < 5; ++count) drawn.push_back(random.Int(0, 1000));
    EXPECT_EQ(drawn, (std::vector<int>{312, 955, 404, 522, 806}));
    // The upper bound is never drawn, so 0 is the only result here.
    for (int count = 0; count < 100; ++count) EXPECT_EQ(random.Int(0, 1), 0);
    EXPECT_EQ(random.Pick(std::vector<std::string>{}), "");

    TestGame game;
    rt::Random::FixSeedForTest(1);
    rt::Random::SeedShared(99);   // the game's own seed does not count under a test's
    EXPECT_EQ(rt::Random::Shared().Int(0, 1000), drawn[0]);
}

TEST(Statics, EndInReverseOrder) {
    static std::string order;
    struct First {
        ~First() { order += "first "; }
    };
    static rt::Static<First> first;
    struct Second {
        // Touching first here creates it before second is complete, so it has to end after second.
        Second() { (void)*first; }
        // Existing looks without creating. Using *first here could bring it back to life during
        // the teardown.
        ~Second() { order += first.Existing() ? "second " : "too late "; }
    };
    static rt::Static<Second> second;
    // The second round shows that statics are made anew after a game has destroyed them.
    for (int game = 0; game < 2; ++game) {
        order.clear();
        {
            TestGame test;
            (void)*second;
        }
        EXPECT_EQ(order, "second first ");
    }
}

TEST(Math, IsLeftHanded) {
    const auto expectNear = [](rt::Vec3 a, rt::Vec3 b) {
        EXPECT_LT(Length(a - b), 1e-5) << a.x << " " << a.y << " " << a.z;
    };
    // The turn about x comes first, then the one about y. The other order would give z = +0.5.
    const rt::Quat turned = rt::Quat::Euler(90, 90, 0);
    for (const auto& [got, wanted] :
         {std::pair{turned.x, 0.5f}, {turned.y, 0.5f}, {turned.z, -0.5f}, {turned.w, 0.5f}})
        EXPECT_NEAR(got, wanted, 1e-6);
    expectNear(rt::Quat::Euler(0, 30, 0) * rt::Vec3{1, 0, 0}, {std::cos(0.5235988f), 0, -0.5f});
    expectNear(rt::Quat::LookRotation({1, 0, 0}) * rt::Vec3{1, 0, 0},
               {0, 0, -1});   // looking along +x, -z is right
    // At 90 and 270 degrees about x, the y and z turns share one axis and many angles mean the
    // same rotation. So the rotations are compared, not the angles.
    for (const rt::Vec3 angles : {rt::Vec3{10, 20, 30}, {350, 200, 5}, {90, 40, 0}, {270, 10, 0}}) {
        const rt::Quat there = rt::Quat::Euler(angles), back = rt::Quat::Euler(there.EulerAngles());
        EXPECT_LT(Angle(there, back), 0.1f) << angles.x;
        expectNear(
            rt::Quat::LookRotation(there * rt::Vec3{0, 0, 1}, there * rt::Vec3{0, 1, 0}) * rt::Vec3{1, 2, 3},
            there * rt::Vec3{1, 2, 3});
    }
    // The short way from 350 to 10 leads over 360 and is +20, not -340.
    EXPECT_NEAR(rt::DeltaAngle(350, 10), 20, 1e-4);
    EXPECT_NEAR(rt::SignedAngle({1, 0, 0}, {0, 0, -1}, {0, 1, 0}), 90, 1e-4);
}
