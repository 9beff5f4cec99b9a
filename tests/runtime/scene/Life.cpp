/*
 * Checks the order in which components are created, enabled, started, disabled and destroyed, and
 * what happens when a callback changes the very tree being worked on. Tracer components write
 * their callbacks to CallTrace and run the hooks a test gave them. Destroy only marks its target,
 * which goes during a later game.Step, whereas DestroyNow acts within the call; the expected
 * traces rest on that difference.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/scene/Registry.h"
#include "tests/TestGame.h"
#include "tests/runtime/scene/CallTrace.h"

using rt::Object;

namespace {

/// An inactive object with tracers of these names, so that a test can set them up first.
Object& Sleeping(std::string_view name, std::initializer_list<const char*> tracers,
                 Object* parent = nullptr) {
    // Switched off before the tracers are added, because adding to an active object calls Created
    // at once. SetActive(true) later sets off the sequence, when `who` and the hooks are in place.
    Object& object = Object::Create(name, parent);
    object.SetActive(false);
    for (const char* who : tracers) object.Add<Tracer>().who = who;
    return object;
}

Tracer& TracerOf(const Object& object, int place = 0) {
    return *object.All<Tracer>().at(static_cast<size_t>(place));
}

}   // namespace

TEST(Life, CreatesAllBeforeEnablingAnyAndStartsLater) {
    TestGame game;
    Object& parent = Sleeping("parent", {"A", "B"});
    Object::Create("child", parent).Add<Tracer>().who = "C";

    parent.SetActive(true);
    EXPECT_EQ(CallTrace::Take(), "created A, created B, created C, enabled A, enabled B, enabled C");
    game.Step();
    EXPECT_EQ(CallTrace::Take(), "start A, start B, start C");

    // Start belongs to the first activation: the second round brings enabled again, but no start.
    parent.SetActive(false);
    parent.SetActive(true);
    game.Step();
    EXPECT_EQ(CallTrace::Take(), "disabled A, disabled B, disabled C, enabled A, enabled B, enabled C");

    parent.Destroy();
    EXPECT_EQ(CallTrace::Take(), "");
    EXPECT_EQ(Object::FindInScenes("parent"), &parent);   // works until the pass
    game.Step();
    EXPECT_EQ(CallTrace::Take(), "disabled A, disabled B, disabled C, destroyed A, destroyed B, destroyed C");
}

TEST(Life, WhatACallbackDoesCountsAtOnce) {
    struct Case {
        const char* what;
        void (*inCreatedOfA)(Tracer&);
        const char* trace;
    };
    // What Created of A disables or marks for removal is not enabled afterwards, and so is
    // destroyed without a disabled before it. Hiding the object even keeps B from being created.
    // The added tracer first reports as "object", since Add runs its callbacks before `who` is
    // set; it starts ahead of A and B because it was enabled first.
    const Case cases[] = {
        {"disables itself", [](Tracer& a) { a.SetEnabled(false); },
         "created A, created B, enabled B, start B"},
        {"removes itself", [](Tracer& a) { a.Destroy(); },
         "created A, created B, enabled B, start B, destroyed A"},
        {"removes itself now", [](Tracer& a) { a.DestroyNow(); },
         "created A, destroyed A, created B, enabled B, start B"},
        {"destroys its object", [](Tracer& a) { a.Owner().Destroy(); },
         "created A, created B, destroyed A, destroyed B"},
        {"hides its object", [](Tracer& a) { a.Owner().SetActive(false); }, "created A"},
        {"disables the next", [](Tracer& a) { TracerOf(a.Owner(), 1).SetEnabled(false); },
         "created A, created B, enabled A, start A"},
        {"adds another", [](Tracer& a) { a.Owner().Add<Tracer>().who = "C"; },
         "created A, created object, enabled object, created B, enabled A, enabled B, start C, start A, "
         "start B"},
        {"fails", [](Tracer&) { throw rt::Error("no ball"); },
         "created A, created B, enabled A, enabled B, start A, start B"},
    };
    for (auto [what, action, trace] : cases) {
        SCOPED_TRACE(what);
        TestGame game;
        if (std::string_view(what) == "fails") game.ExpectError("no ball");
        Object& object = Sleeping("object", {"A", "B"});
        TracerOf(object).inCreated = action;
        object.SetActive(true);
        game.Step();
        EXPECT_EQ(CallTrace::Take(), trace);
        EXPECT_EQ(game.Log().Count("Tracer on object: no ball"), std::string_view(what) == "fails");
    }
}

TEST(Life, EndedTargetsReadAsNone) {
    TestGame game;
    Object& parent = Object::Create("parent");
    for (const char* name : {"a", "b", "c"}) Object::Create(name, parent).Add<Tracer>();
    const std::vector<rt::Ref<Object>> children(parent.Children().begin(), parent.Children().end());
    const rt::Ref<Tracer> tracer = parent.Child(0).Get<Tracer>();
    game.Step();
    CallTrace::Take();

    for (Object* child : parent.Children()) {   // a forward loop reaches all
        child->Destroy();
        // A second Destroy on a marked object changes nothing: the trace shows one end for each
        // child.
        child->Destroy();
    }
    EXPECT_EQ(parent.ChildCount(), 3);
    game.Step();
    EXPECT_EQ(parent.ChildCount(), 0);
    EXPECT_EQ(CallTrace::Take(), "disabled a, destroyed a, disabled b, destroyed b, disabled c, destroyed c");
    // New objects may take over the places of the ended ones; the old references must not come
    // alive with them.
    for (int reused = 0; reused < 10; ++reused) Object::Create("new").Add<Tracer>();
    EXPECT_FALSE(tracer);
    EXPECT_EQ(std::count(children.begin(), children.end(), nullptr), 3);
    EXPECT_THROW((void)tracer->Name(), rt::Error);
    EXPECT_THROW((void)parent.Child(0), rt::Error);
}

TEST(Life, AnObjectCanEndLater) {
    TestGame game;
    const rt::Ref<Object> effect = Object::Create("effect"), gone = Object::Create("gone");
    effect->DestroyAfter(0.3f);
    gone->DestroyAfter(0.3f);
    // Ends in the first step while its timer has time left, so the timer later meets an object
    // that is gone. For effect, two frames of 0.1 stay below 0.3 and the third reaches it.
    gone->Destroy();
    game.Step(2, 0.1);
    EXPECT_TRUE(effect);
    game.Step(1, 0.1);
    EXPECT_FALSE(effect);
}

TEST(Life, CallbacksOfTheEndMayEndMore) {
    struct Case {
        const char* what;
        void (*inDestroyedOfChild)(Tracer&);
    };
    // These run from Destroyed of the first child, while its parent is being taken down. However
    // they re-enter the removal, the four callbacks must come exactly once, which equal results of
    // find and rfind prove. A child born there gets no callback.
    const Case cases[] = {
        {"itself", [](Tracer& t) { t.Owner().DestroyNow(); }},
        {"its parent", [](Tracer& t) { t.Owner().Parent()->DestroyNow(); }},
        {"the whole tree", [](Tracer& t) { t.Owner().Root().DestroyNow(); }},
        {"its neighbour", [](Tracer& t) { t.Owner().Parent()->Child(1).DestroyNow(); }},
        {"a new child", [](Tracer& t) { Object::Create("late", t.Owner()).Add<Tracer>(); }},
    };
    for (auto [what, action] : cases) {
        SCOPED_TRACE(what);
        TestGame game;
        Object& root = Object::Create("root");
        Object& parent = Object::Create("parent", root);
        Object::Create("first", parent).Add<Tracer>().inDestroyed = action;
        Object::Create("second", parent).Add<Tracer>();
        CallTrace::Take();
        parent.Destroy();
        game.Step();
        const std::string trace = CallTrace::Take();
        for (const char* each :
             {"disabled first", "destroyed first", "disabled second", "destroyed second"}) {
            EXPECT_NE(trace.find(each), std::string::npos) << each;
            EXPECT_EQ(trace.find(each), trace.rfind(each)) << each;
        }
        EXPECT_EQ(trace.find("late"), std::string::npos);
    }
}

TEST(Life, MovingToAnotherParentKeepsThePlaceAndSwitches) {
    TestGame game;
    Object& hidden = Object::Create("hidden");
    hidden.SetActive(false);
    hidden.Place().SetLocalPosition({10, 0, 0});
    hidden.Place().SetLocalScale({2, 2, 2});
    Object& ball = Object::Create("ball");
    ball.Add<Tracer>();
    ball.Place().SetLocalPosition({1, 2, 3});
    CallTrace::Take();

    // The place in the world stays, so the local values are worked out anew: ((1 - 10) / 2, 2 / 2,
    // 3 / 2) = (-4.5, 1, 1.5), with a scale of 1 / 2.
    ball.SetParent(hidden);
    EXPECT_EQ(CallTrace::Take(), "disabled ball");
    EXPECT_NEAR(Length(ball.Place().Position() - rt::Vec3{1, 2, 3}), 0, 1e-5);
    EXPECT_NEAR(ball.Place().LocalScale().x, 0.5, 1e-5);
    // With false the local values stay instead, so the ball jumps to (-4.5, 1, 1.5) in the world.
    ball.SetParent(nullptr, false);
    EXPECT_EQ(CallTrace::Take(), "enabled ball");
    EXPECT_EQ(ball.Place().Position(), ball.Place().LocalPosition());
    ball.SetParent(hidden);
    // The ball is a child of hidden by now, so this would close a circle.
    EXPECT_THROW(hidden.SetParent(ball), rt::Error);
}
