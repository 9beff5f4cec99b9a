#include <gtest/gtest.h>

#include <map>

#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "runtime/assets/Files.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

/// With the served flags. The first two matches are played, the others only counted as won.
TEST(Journey, OpensOneThingAfterTheOtherAndTheMapAlwaysTakesInputAgain) {
    const std::map<std::string, int> afterMatch = {
        {"Player", 8},         {"Left/Award", 8},    {"Rewinds/Free", 10}, {"Rewinds/Tickets", 18},
        {"Right/Store", 18},   {"Right/Member", 18}, {"Right/Cards", 26},  {"Left/Road", 33},
        {"Left/Minigame", 37}, {"Right/Build", 45},  {"Left/Daily", 13},   {"Left/Jigsaw", 50},
    };
    rt::Folders::SetData(BUILD_DIR "/content");
    robot::Session session({});
    robot::Player player(session);
    player.PlayCareer(2);

    std::map<std::string, int> seenAfter;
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
        for (const auto& [entry, match] : afterMatch)
            if (const rt::Object* shown = rt::Object::FindInScenes("Tour/Edges/" + entry);
                shown && shown->IsActive())
                seenAfter.emplace(entry, won);
    }
    EXPECT_EQ(seenAfter, afterMatch);
}
