/*
 * Goes from the start page into a level and back, once with a working engine and once with one
 * that never starts. The tests step frame by frame and watch the stage of the level, since the
 * engine answers from another thread.
 */
#include "game/match/LevelWatch.h"

#include <gtest/gtest.h>

#include "game/engine/VurireMatchAI.h"
#include "runtime/draw/Camera.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/engine/ScriptedEngine.h"

/// From the start button through the match engine and back: the whole road once.
TEST(LevelWatch, TheStartButtonOpensALevelAndATapAnswersIt) {
    using Stage = LevelWatch::Stage;
    OpenedGame game;
    game.ReachStartPage();
    game.Click("StartPage/Kick off");
    // Counts a level that does not exist yet as loading, so it can be asked from the first frame.
    const auto stage = [] {
        const rt::Object* level = rt::Object::FindInScenes("Level");
        return level ? level->Get<LevelWatch>()->CurrentStage() : Stage::Loading;
    };
    // The engine works on a thread of its own, so some frames pass without play.
    const auto reaches = [&](auto wanted) {
        // Gives up after 3000 frames, so a stage that never comes fails the test and does not hang
        // it.
        for (int i = 0; i < 3000 && !wanted(stage()); ++i) {
            game.Step();
        }
        return wanted(stage());
    };
    ASSERT_TRUE(reaches([](Stage now) { return now == Stage::Asking; }));
    for (int i = 0; i < 40; ++i) game.Step();   // the camera comes to rest
    game.Picture("level_asking");
    EXPECT_EQ(game.TextOf("Level/Plate"), "Tap where the ball should go");

    const rt::Camera& eye = *rt::Object::FindInScenes("Eye")->Get<rt::Camera>();
    // The posts stand 3.66 m to either side of the middle. A positive z also rules out a point
    // behind the camera.
    for (const float post : {-3.66f, 3.66f}) {   // a shot can be aimed
        const rt::Vec3 place = eye.WorldToViewport({55, 1, post});
        EXPECT_TRUE(place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1 && place.z > 0) << post;
    }
    game.Drag({540, 1200}, {640, 1200});
    EXPECT_EQ(stage(), Stage::Asking) << "a drag only turns the view";

    game.Tap({540, 1200});
    EXPECT_EQ(stage(), Stage::Playing);
    for (int i = 0; i < 45; ++i) {
        game.Step();
    }
    game.Picture("level_playing");
    EXPECT_TRUE(reaches([](Stage now) { return now != Stage::Playing; }));
    for (int i = 0; i < 40; ++i) game.Step();
    game.Picture("level_after");
}

TEST(LevelWatch, TellsWhenTheEngineNeverGetsReadyAndLeadsBack) {
    // Does nothing when a match is started, so no word of being ready ever comes.
    EngineLibrary mute = ScriptedEngine::Library("");
    mute.match_init = [](const char*, int) { return 0; };
    // Put in place before the game opens, so that no other engine is used.
    Common::VurireMatchAI::UseLibrary(mute);
    OpenedGame game;
    game.ExpectError("not ready after 30 s");
    game.ReachStartPage();
    game.Click("StartPage/Kick off");
    ASSERT_TRUE(game.WaitUntil([] { return rt::Object::FindInScenes("Level"); }));
    // One second short of the limit there must be no message yet. It has to come within the next
    // five.
    game.Wait(29);
    EXPECT_FALSE(rt::Object::FindInScenes("Win_AlertBox"));
    EXPECT_TRUE(game.WaitUntil([] { return rt::Object::FindInScenes("Win_AlertBox"); }, 5));
    game.Wait(0.5);
    game.Picture("engine_missing");
    game.Click("Win_AlertBox/Sheet/Yes");
    EXPECT_TRUE(game.WaitUntil([] { return rt::Object::FindInScenes("StartPage"); }));
}
