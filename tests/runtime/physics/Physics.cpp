/*
 * Checks ray and box queries, trigger entries and falling bodies on small scenes built with At.
 * Entries counts what a collider's Touched raises and can run a callback from inside the step.
 * Settings changed on a collider are followed by Changed() before the game steps.
 */
#include "runtime/physics/Physics.h"

#include <gtest/gtest.h>

#include "runtime/core/Clock.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/RigidBody.h"
#include "tests/TestGame.h"

using rt::Physics;
using rt::Vec3;

namespace {

// Places the object before adding the component, so a collider or body starts out where it
// belongs.
template <class T>
T& At(Vec3 place, std::string_view name = "solid") {
    rt::Object& object = rt::Object::Create(name);
    object.Place().SetPosition(place);
    return object.Add<T>();
}

struct Entries {
    int count = 0;
    std::function<void()> then;
    void Take(const rt::Contact&) {
        ++count;
        if (then) then();
    }
};

}   // namespace

TEST(Physics, RaysFindTheNearestFirst) {
    TestGame game;
    // Built out of order at x = 2 to 14, so creation order cannot pass for nearest first.
    for (const float x : {7, 3, 1, 6, 2, 5, 4}) At<rt::BoxCollider>({x * 2, 0, 0}, std::to_string(int(x)));
    rt::RayHit hits[5];
    const rt::Ray ray{{0, 0, 0}, {1, 0, 0}};
    // Seven boxes lie on the ray, but the count stops at the size of hits. The fronts are half a
    // unit before the centres, at 1.5, 3.5, 5.5 and so on, so a reach of 4 finds two.
    ASSERT_EQ(Physics::RayCast(ray, 100, hits), 5);
    for (int place = 0; place < 5; ++place) {
        EXPECT_EQ(hits[place].Target().Name(), std::to_string(place + 1));
        EXPECT_NEAR(hits[place].distance, place * 2 + 1.5f, 1e-3);
    }
    EXPECT_EQ(Physics::RayCast(ray, 4, hits), 2);

    rt::Object& second = hits[1].Target();
    second.SetLayer(9);
    EXPECT_EQ(Physics::RayCast(ray, 100, hits, Physics::Layer(9)), 1);
    second.Place().SetPosition({0, 0, 50});   // moved since
    EXPECT_EQ(Physics::RayCast(ray, 100, hits, Physics::Layer(9)), 0);
}

TEST(Physics, TriggersTellOncePerEntry) {
    struct Case {
        const char* what;
        bool ballIsTrigger, targetIsTrigger;
    };
    for (auto [what, ballIsTrigger, targetIsTrigger] :
         {Case{"target notices", false, true}, Case{"ball notices", true, false},
          Case{"both solid", false, false}}) {
        SCOPED_TRACE(what);
        TestGame game;
        Entries entries;
        auto& target = At<rt::BoxCollider>({5, 0, 0});
        target.isTrigger = targetIsTrigger;
        target.Changed();
        target.Touched.Add(&entries, &Entries::Take);

        rt::Object& ball = rt::Object::Create("ball");
        auto& body = ball.Add<rt::RigidBody>();
        body.SetKinematic(true);
        auto& form = ball.Add<rt::SphereCollider>();
        form.isTrigger = ballIsTrigger;
        form.Changed();
        // The ball crosses the target at x = 5 in steps of 0.5 and overlaps it for more than one
        // of them, yet that is one entry. It has left by x = 10, so the return counts as a second.
        for (int step = 0; step <= 20; ++step) {
            body.MoveTo({float(step) * 0.5f, 0, 0});
            game.Step(1, 0.02);
        }
        EXPECT_EQ(entries.count, 1);
        body.MoveTo({5, 0, 0});
        game.Step(1, 0.02);
        EXPECT_EQ(entries.count, 2);
    }
}

TEST(Physics, AMissedBallFliesFreeAndLands) {
    TestGame game;
    auto& pitch = At<rt::BoxCollider>({0, -0.5f, 0}, "pitch");
    pitch.size = {100, 1, 100};
    pitch.Changed();

    rt::Object& ball = rt::Object::Create("ball");
    ball.Place().SetPosition({0, 2, 0});
    auto& body = ball.Add<rt::RigidBody>();
    body.SetKinematic(true);
    auto& form = ball.Add<rt::SphereCollider>();
    form.radius = 0.11f;
    form.Changed();
    Entries entries;
    auto& line = At<rt::BoxCollider>({1, 2, 0}, "line");
    line.isTrigger = true;
    line.size = {0.5f, 1, 1};
    line.Changed();
    entries.then = [&] {   // a listener may free the body within the step
        body.SetKinematic(false);
        body.SetVelocity({3, 0, 0});
    };
    line.Touched.Add(&entries, &Entries::Take);
    // Stops at the first entry, so MoveTo is not called again on a body that has just been freed.
    for (int step = 0; entries.count == 0 && step < 100; ++step) {
        body.MoveTo({float(step) * 0.05f, 2, 0});
        game.Step(1, 0.02);
    }
    // 4 s are ample for the fall of about 1.9 m, which takes some 0.6 s and carries the ball on by
    // about 1.9 m at 3 m/s. It rests with its centre one radius, 0.11, above the pitch's top at y
    // = 0.
    game.Step(200, 0.02);
    const Vec3 rest = ball.Place().Position();
    EXPECT_NEAR(rest.y, 0.11f, 0.03f);
    EXPECT_GT(rest.x, 2);
}

TEST(Physics, StepsByHandSeeEveryPose) {
    TestGame game;
    auto& post = At<rt::CapsuleCollider>({0, 0, 0}, "post");
    Physics::SetAutomatic(false);
    rt::Collider* found[4];
    EXPECT_EQ(Physics::OverlapBox({10, 0, 0}, {1, 1, 1}, {}, found), 0);
    post.Place().SetPosition({10, 0, 0});
    EXPECT_EQ(Physics::OverlapBox({10, 0, 0}, {1, 1, 1}, {}, found), 1);   // without a step
    EXPECT_EQ(found[0], &post);

    auto& body = At<rt::RigidBody>({0, 100, 0}, "falling");
    // Automatic stepping is off, so a second of game time leaves the body hanging. The 70 calls
    // below make up 1 s of fall, 9.81 / 2 = 4.905 m.
    game.Step(10, 0.1);
    EXPECT_EQ(body.Place().Position().y, 100);
    for (int step = 0; step < 70; ++step) Physics::Step(1 / 70.0f);
    EXPECT_NEAR(body.Place().Position().y, 100 - 9.81f / 2, 0.1f);
}
