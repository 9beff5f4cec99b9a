/*
 * Follows the game from its start scene to the first thing a player sees, and from the start page
 * into the next match. The first test changes the save while the start scene is still loaded,
 * because the choice of the next scene is made from it.
 */
#include <gtest/gtest.h>

#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "runtime/scene/Scene.h"
#include "tests/game/OpenedGame.h"
#include "tools/robot/Eyes.h"

TEST(FirstScene, FollowsTheSave) {
    const struct {
        const char* who;
        int progress, role;
        const char* scenes;
    } cases[] = {
        {"a new player", 1, 0, "city_training+InGame"},
        {"one who left before he had a hero", 2, 0, "city_training+SelectRole_B"},
        {"one who comes back", 2, 1, "MainMenuSimple"},
    };
    for (const auto& [who, progress, role, scenes] : cases) {
        SCOPED_TRACE(who);
        OpenedGame game;
        // Waits for the start scene first: progress and role have to be set after it has come and
        // before it is left.
        ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
        GameProgress::SetProgress(progress);
        SyncIntData::SetInt(Srv::select_role, role);
        ASSERT_TRUE(game.WaitUntil([] { return !rt::Scenes::Find(ScenePath::Start); }));
        // Compares only the beginning, as further scenes may be loaded behind the expected ones.
        EXPECT_TRUE(robot::SceneNames().starts_with(scenes)) << robot::SceneNames();
        EXPECT_EQ(PZ::GameDataEffective::Now().MatchSceneId, progress);
        EXPECT_EQ(SyncIntData::GetInt(Srv::select_role), role);
    }
}

TEST(FirstScene, TheStartButtonLeadsToTheNextMatchWhichItsPointOffersAgain) {
    OpenedGame game;
    game.ReachStartPage();
    const auto isOffered = [] {
        return Common::ViewManager::Instance().IsWindowOpen(Common::WindowID::Win_MatchInfoSimple1);
    };
    game.Click("StartPage/Kick off");
    ASSERT_TRUE(game.WaitUntil(isOffered, 2));
    EXPECT_EQ(robot::SceneNames(), "LevelTour");
    game.Wait(0.5);
    game.PressBack();
    // Going back closes the offer at once; the point of the season on the map must then open the
    // same window again.
    EXPECT_FALSE(isOffered());
    game.Wait(1);
    game.Click("Tour/Strip/Content/Season1/PointLayer/Point2");
    EXPECT_TRUE(isOffered());
}
