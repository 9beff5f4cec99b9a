/*
 * Covers the helpers that the rest of the game stands on: the dispatcher that brings tasks to the
 * main thread, delayed actions, singletons, kept objects and the dictionary that can be
 * serialized. Tests queue work, move the game on by whole frames with Step, and compare what was
 * done in which order.
 */
#include <gtest/gtest.h>

#include <thread>

#include "game/foundation/GameObjectKeeper.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/data/SerializableDictionary.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Scene.h"
#include "tests/TestGame.h"

using Common::MonoHelper;

namespace {

// Writes down who spoke, one after the other. Take hands out the record and empties it, so each
// comparison covers just the frames since the last one.
struct Steps {
    std::string said;
    void Say(const char* what) { said += what; }
    std::string Take() { return std::exchange(said, {}); }
    void Listen() { Say("L"); }
    void Fail() { throw rt::Error("no"); }
};

}   // namespace

TEST(Dispatcher, RunsNewTasksBeforeThoseThatRepeat) {
    TestGame game;
    // Made on the main thread, before the other one starts and needs it.
    MonoHelper::Instance();
    Steps steps;
    int turns = 0;
    std::thread([&] {
        MonoHelper::AddTaskToMainThread([&] {
            steps.Say("A");
            // A task that returns a bool is run again each frame until it returns true, here at
            // the third turn.
            return ++turns == 3;
        });
        MonoHelper::RunTaskInMainThread([&] { steps.Say("B"); });
    }).join();
    // Work handed over by another thread waits for a frame, even when it was meant to run at once.
    EXPECT_EQ(steps.Take(), "");
    MonoHelper::AddUpdateListener({&steps, &Steps::Listen});
    game.Step();
    EXPECT_EQ(steps.Take(), "LAB");
    MonoHelper::AddTaskToMainThread([&] { steps.Say("C"); });
    MonoHelper::RunTaskInMainThread([&] { steps.Say("now"); });
    EXPECT_EQ(steps.Take(), "now");
    game.Step();
    // C is new and goes ahead of A, which is at its second turn. The two frames after it read LA
    // and L, since A ends with its third.
    EXPECT_EQ(steps.Take(), "LCA");
    game.Step(2);
    EXPECT_EQ(steps.Take(), "LAL");
}

TEST(Dispatcher, FailuresCostWhatTheyMust) {
    TestGame game;
    game.ExpectError("an update listener failed");
    game.ExpectError("lost");
    Steps steps;
    int runs = 0;
    MonoHelper::AddUpdateListener({&steps, &Steps::Listen});
    MonoHelper::AddUpdateListener({&steps, &Steps::Fail});
    MonoHelper::AddUpdateListener({&steps, &Steps::Listen});
    MonoHelper::AddTaskToMainThread([&]() -> bool {
        ++runs;
        throw rt::Error("lost");
    });
    game.Step(2);
    // The task ran although a listener failed in the same frame, and having thrown, it was not
    // tried again.
    EXPECT_EQ(steps.Take(), "LL");   // the later listener loses each frame, the first none
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(game.Log().Count("lost"), 1);
    MonoHelper::RemoveUpdateListener({&steps, &Steps::Fail});
    game.Step();
    // The same letters as before, but from a single frame: with Fail removed, both other listeners
    // are reached.
    EXPECT_EQ(steps.Take(), "LL");
}

TEST(Dispatcher, DelaysAskWhetherTheirObjectIsThere) {
    TestGame game;
    rt::Object& shown = rt::Object::Create("shown");
    rt::Object& gone = rt::Object::Create("gone");
    MonoHelper::StartCoroutine(MonoHelper::delaySetActive(shown, 0.5f, false));
    MonoHelper::StartCoroutine(MonoHelper::delaySetActive(gone, 0.5f, false));
    MonoHelper::StartCoroutine(MonoHelper::delayAction(0.5f, {}));
    // Destroyed after its delay has begun, so the delay has to look again when its time is up. The
    // empty action must be passed over as well.
    gone.Destroy();
    // Ten steps make a second, twice the delay, but at time scale 0 none of it counts. At scale 1,
    // six steps give 0.6 and the delay ends.
    rt::Clock::SetTimeScale(0);
    game.Step(10, 0.1);
    EXPECT_TRUE(shown.IsActive());
    rt::Clock::SetTimeScale(1);
    game.Step(6, 0.1);
    EXPECT_FALSE(shown.IsActive());
}

namespace {

class Referee : public MonoSingleton<Referee> {};

/// Each needs the other to its very end.
class Left : public MonoSingleton<Left> {
    void Destroyed() override;
};
class Right : public MonoSingleton<Right> {
    void Destroyed() override { Left::Instance(); }
};
// Defined down here because it needs the whole of Right. When the game ends, each makes the other
// anew, and the chain has to be cut.
void Left::Destroyed() {
    Right::Instance();
}

}   // namespace

TEST(Singletons, ThatNeedEachOtherEndToo) {
    TestGame game;
    game.ExpectError("was made again and again");
    Left::Instance();
}   // the test is that this returns

TEST(Singletons, TheFirstCopyStays) {
    TestGame game;
    Referee& made = Referee::Instance();
    EXPECT_EQ(made.Name(), "[Singleton]Referee");
    // Gone at once, without a frame between, so that the placed one meets no older instance.
    made.Owner().DestroyNow();
    Referee& placed = game.Add<Referee>("placed");   // by a scene, before any use
    EXPECT_EQ(&Referee::Instance(), &placed);

    const rt::Ref<rt::Object> first = rt::Object::Create("first"), second = rt::Object::Create("second");
    first->Add<GameObjectKeeper>();
    second->Add<GameObjectKeeper>();
    game.Step();
    // The Ref notices that its object was destroyed: the second keeper gives way, and the first
    // moves to the persistent scene.
    EXPECT_FALSE(second);
    EXPECT_EQ(&first->InScene(), &rt::Scenes::Persistent());
}

TEST(SerializableDictionary, RefusesListsThatDoNotMatch) {
    Common::Dictionary_StrInt goals;
    goals["Ada"] = 3;
    goals["Bo"] = 1;
    goals.OnBeforeSerialize();
    // Clears the entries but not the two lists, from which the next call fills them again.
    goals.clear();
    goals.OnAfterDeserialize();
    EXPECT_EQ(goals.at("Ada"), 3);
    goals.keys.push_back("Cy");
    try {
        goals.OnAfterDeserialize();
        ADD_FAILURE();
    } catch (const rt::Error& error) {
        EXPECT_STREQ(error.what(), "3 things in keys and 2 things in vals. Mismatch.");
    }
}
