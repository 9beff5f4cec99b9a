/*
 * Opens the career match by match and records after which match each entry of the map first shows.
 * The expected matches come from robot::openings; from the third match on the loop only sets the
 * progress and returns to the map. At each return the map must take input with one window open.
 */
#include <gtest/gtest.h>

#include <map>

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "runtime/assets/Files.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Openings.h"
#include "tools/robot/Player.h"

/// With the served flags. The first two matches are played, the others only counted as won.
TEST(Journey, OpensOneThingAfterTheOtherAndTheMapAlwaysTakesInputAgain) {
    std::map<std::string, int> afterMatch;
    for (const robot::Opening& opening : robot::openings)
        if (opening.kind == robot::Opening::Entry) afterMatch.emplace(opening.name, opening.afterMatch);
    rt::Folders::SetData(BUILD_DIR "/content");
    robot::Session session({});
    robot::Player player(session);
    player.PlayCareer(2);

    std::map<std::string, int> seenAfter;
    // Progress names the next match, so three matches won means progress 4.
    for (int won = 3; won < 60; ++won) {
        SCOPED_TRACE(won);
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
        GameProgress::SetProgress(won + 1);
        ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(won + 1));
        PZ::GameDataEffective::Now().LastPlayedScene = won + 1;
        SceneHelper::SwitchToMainMenu();
        player.ReachPoster();

        ASSERT_TRUE(rt::Object::FindInScenes("Tour")->Get<PZ::UI_LevelTour>()->TakesInput());
        ASSERT_EQ(Common::ViewManager::Instance().WindowCount(), 1);
        // emplace keeps the first match at which an entry is active. One that shows too early, too
        // late or not at all makes the maps differ.
        for (const auto& [entry, match] : afterMatch)
            if (const rt::Object* shown = rt::Object::FindInScenes("Tour/Edges/" + entry);
                shown && shown->IsActive())
                seenAfter.emplace(entry, won);
    }
    EXPECT_EQ(seenAfter, afterMatch);
}
