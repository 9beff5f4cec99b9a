/*
 * Checks how scenes are loaded, hidden, kept and dropped when the game moves between map, match
 * and duels, and what the loading screen shows meanwhile. The fixture replaces the real scenes by
 * tiny ones and writes the loaded set as a short text, so that one comparison covers names,
 * visibility and the active scene. A load takes frames, so a check before the next Step tells what
 * happens inside the call, and one after it what the load did.
 */
#include "game/level/SceneHelper.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/net/save/GameProgress.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiText.h"
#include "tests/game/OpenedGame.h"

namespace {

/// The game at its start page, with small scenes in the place of the real ones: a root "A", a root "B" that
/// is authored off, and fireworks.
class SmallScenes : public testing::Test, public OpenedGame {
protected:
    // The start page is reached with the real scenes; the small ones are provided afterwards and
    // serve the loads that the tests ask for.
    void SetUp() override {
        ReachStartPage();
        for (const char* path : {ScenePath::LevelTour, ScenePath::InGame, ScenePath::s2, ScenePath::s3,
                                 ScenePath::PvP, ScenePath::Treasure_Bag})
            rt::Assets::Provide(
                path,
                kept.emplace_back(rt::Template::Read(
                    R"({"name": "x", "children": [{"name": "A"}, {"name": "B", "active": false}, {"name": "fireworks"}]})",
                    path)));
    }

    /// Every loaded scene with its roots that are on; the active one has a star.
    static std::string Loaded() {
        // "LevelTour*:Af s2:f" means that LevelTour is active with its roots A and fireworks on,
        // and that s2 is loaded but hidden except for its fireworks. B must never show up: if it
        // did, showing a scene would have switched on a root that was authored off.
        std::string text;
        for (int place = 0; place < rt::Scenes::Count(); ++place) {
            const rt::Scene* scene = rt::Scenes::At(place);
            text += (place ? " " : "") + scene->Name() + (scene == &rt::Scenes::Active() ? "*:" : ":");
            for (const rt::Object* root : scene->Roots())
                if (root->IsActive()) text += root->Name().front();
        }
        return text;
    }

    std::vector<std::shared_ptr<rt::Template>> kept;
    int completions = 0;
    const SceneHelper::Done count = [this] { ++completions; };
};

}   // namespace

TEST_F(SmallScenes, IntoAMatchAndBack) {
    SceneHelper::LoadScenes({ScenePath::LevelTour}, {});
    Step(3);
    // The last argument loads the scene hidden, so that it waits behind the map.
    SceneHelper::LoadScenesAsync({ScenePath::s2}, {}, true);
    Step(3);
    ASSERT_EQ(Loaded(), "LevelTour*:Af s2:f");

    // LevelTour is in the second list and therefore stays loaded but hidden; s2 is in neither list
    // and is dropped.
    const auto progress =
        SceneHelper::LoadScenes({ScenePath::s3, ScenePath::InGame}, {ScenePath::LevelTour}, count);
    Step();
    // After one frame nothing has changed yet. The new scenes appear and the old ones go together
    // in the second, so no half-finished mix is seen.
    EXPECT_EQ(Loaded(), "LevelTour*:Af s2:f");
    EXPECT_LT(progress->GetProgress(), 1);
    Step();
    EXPECT_EQ(Loaded(), "LevelTour:f s3*:Af InGame:Af");
    EXPECT_EQ(completions, 1);

    // The map is still loaded, so no frame is needed: the callback has run and the scenes are
    // switched when the call returns.
    SceneHelper::SwitchToMainMenu(count);
    EXPECT_EQ(completions, 2);
    EXPECT_EQ(Loaded(), "LevelTour*:Af s3:f");

    // LevelTour is named twice here, by the folder of scenes to hide and by the list of those to
    // keep on.
    SceneHelper::LoadScenes({ScenePath::Treasure_Bag}, {"Scenes/UI/"}, {}, {ScenePath::LevelTour});
    Step(3);
    EXPECT_EQ(Loaded(), "LevelTour:Af Treasure_bag*:Af");   // keeping goes before hiding
}

TEST_F(SmallScenes, AMatchLeavesNoPageOfTheMapOpen) {
    namespace WindowID = Common::WindowID;
    Common::ViewManager& windows = Common::ViewManager::Instance();
    // Puts a window of the map in the way; it has to be closed, and the loading window open,
    // before a single frame has passed.
    ASSERT_TRUE(windows.OpenWindow(WindowID::Win_ExitGameSimple));
    SceneHelper::StartMatch();
    EXPECT_FALSE(windows.IsWindowOpen(WindowID::Win_ExitGameSimple));
    EXPECT_TRUE(windows.IsWindowOpen(WindowID::Win_Loading));
    Step(3);
}

TEST_F(SmallScenes, ALoadingScreenTeachesNewcomersAndPromisesOnlyWhatTheNextMatchHas) {
    using Match = PZ::GameDataEffective;
    using Beginnings = std::set<std::string>;
    // Shows the loading screen six times and collects the first eight letters of the tips. The
    // longest list expected below has six tips, so they must take turns without a repeat to be all
    // seen. A switched-off tip adds nothing, which gives the empty set at progress 41.
    const auto tips = [] {
        Common::ViewManager& windows = Common::ViewManager::Instance();
        Beginnings seen;
        for (int time = 0; time < 6; ++time) {
            SceneHelper::ShowLoading({});
            const auto* screen = windows.GetWindow(Common::WindowID::Win_Loading);
            const rt::Object* tip = screen->Owner().FindBelow("Tip");
            if (tip->IsActive()) seen.insert(tip->Get<rt::UiText>()->Text().substr(0, 8));
            windows.CloseWindow(Common::WindowID::Win_Loading);
        }
        return seen;
    };
    // Adds the three tips on aiming that are expected in each stage up to the duels; the argument
    // is a copy and can be changed freely.
    const auto aimingAnd = [](Beginnings more) {
        more.insert({"Swipe on", "Drag som", "Aim betw"});
        return more;
    };
    ASSERT_TRUE(Match::SetupForSeason(2));
    EXPECT_EQ(tips(), aimingAnd({})) << "the lesson of bending is still to come";
    GameProgress::SetProgress(12);
    ASSERT_TRUE(Match::SetupForSeason(12));
    EXPECT_EQ(tips(), aimingAnd({"Swipe in", "A missed"})) << "he has met no star yet";
    // A star on record for one level is what brings the tip about stars into the round.
    PZ::Utils::SetLevelStarRecordCount(9, 1);
    EXPECT_EQ(tips(), aimingAnd({"Swipe in", "A missed", "Stars wa"}));
    ASSERT_TRUE(Match::SetupForDailyChallenge(false, 0, true));
    EXPECT_FALSE(tips().contains("Stars wa"));
    ASSERT_TRUE(Match::SetupForSeason(12));
    SceneHelper::SwitchToPvP(count);
    EXPECT_EQ(tips(), aimingAnd({"Swipe in"}))
        << "the career's match is still set up on the way to the duels";
    GameProgress::SetProgress(41);
    EXPECT_EQ(tips(), Beginnings{});
    Step(3);
}

TEST_F(SmallScenes, ATipThatWasGoneBeforeItShowedComesAgain) {
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(2));
    SceneHelper::LoadScenes({ScenePath::InGame}, {});
    Step(3);
    Common::ViewManager& windows = Common::ViewManager::Instance();
    std::vector<std::string> tips;
    // A screen closed after 0.1 s does not count as read, so the second and third show the first
    // tip again. The third stays for 0.6 s, and the fourth gets a new one.
    for (const double seconds : {0.1, 0.1, 0.6, 0.1}) {
        SceneHelper::ShowLoading({});
        const auto* screen = windows.GetWindow(Common::WindowID::Win_Loading);
        tips.push_back(screen->Owner().FindBelow("Tip")->Get<rt::UiText>()->Text());
        Wait(seconds);
        windows.CloseWindow(Common::WindowID::Win_Loading);
    }
    EXPECT_EQ(tips[0], tips[1]);
    EXPECT_EQ(tips[1], tips[2]);
    EXPECT_NE(tips[2], tips[3]);
}

TEST_F(SmallScenes, ASecondRequestJoinsTheLoadAndTheDuelLobbyRefusesIt) {
    SceneHelper::SwitchToMainMenu(count);
    Step();
    // Asked again while the first load is on its way: there is one map in the end, but both
    // callbacks run.
    SceneHelper::SwitchToMainMenu(count);
    Step(3);
    EXPECT_EQ(Loaded(), "LevelTour*:Af");
    EXPECT_EQ(completions, 2);

    // The second of these two is refused and its callback is never called, so the count rises by
    // one to 3. Once the lobby is there, another request completes inside the call.
    SceneHelper::SwitchToPvP(count);
    SceneHelper::SwitchToPvP(count);
    Step(3);
    EXPECT_EQ(completions, 3);
    SceneHelper::SwitchToPvP(count);
    EXPECT_EQ(completions, 4);
}

TEST_F(SmallScenes, AFailedLoadIsToldAndLeadsToTheMap) {
    ExpectError("Scenes/stadiums/lost");
    // InGame could be loaded, but one lost scene fails the whole request: neither stays, and the
    // callback is not called. The alert is then the only window, so the loading screen has been
    // closed too.
    SceneHelper::ShowLoading(SceneHelper::LoadScenes({"Scenes/stadiums/lost", ScenePath::InGame}, {}, count));
    Wait(1);
    EXPECT_EQ(Loaded(), "LevelTour*:Af");
    EXPECT_EQ(completions, 0);
    const Common::ViewManager& windows = Common::ViewManager::Instance();
    EXPECT_EQ(windows.WindowCount(), 1);
    EXPECT_EQ(windows.CurrentWindowId(), Common::WindowID::Win_AlertBox);
}

TEST_F(SmallScenes, ASceneThatIsGivenUpWhileItLoadsNeverStays) {
    // The load is given up before its first frame. The steps after it leave time for a late
    // arrival, which must not stay either.
    SceneHelper::LoadScenesAsync({ScenePath::s2}, {})->UnloadAll();
    Step(4);
    EXPECT_EQ(rt::Scenes::Find("s2"), nullptr);
}
