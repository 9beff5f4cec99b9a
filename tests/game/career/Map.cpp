#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/career/entries/MapFeatures.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/ScenePath.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Scene.h"
#include "tests/game/OpenedGame.h"

namespace {

using Common::WindowID;

class CareerMap : public testing::Test, public OpenedGame {
protected:
    void SetUp() override {
        ReachStartPage();
        GameProgress::SetProgress(9);
        SceneHelper::SignFirstOffer();
    }

    void ComeBackAt(int progress) {
        GameProgress::SetProgress(progress);
        SceneHelper::SwitchToMainMenu();
        ASSERT_TRUE(Reach("Tour"));
    }
    void StandIn(const std::string& path, const char* text) {
        rt::Assets::Provide(path, kept.emplace_back(rt::Template::Read(text, path)));
    }
    bool TakesInput() const { return Find("Tour").Get<PZ::UI_LevelTour>()->TakesInput(); }
    static std::string Window() { return Common::ViewManager::Instance().CurrentWindowId().value_or(""); }

    std::vector<std::shared_ptr<rt::Template>> kept;
};

}   // namespace

TEST_F(CareerMap, ShowsWhatIsDueOneThingAtATimeAndOnlyOnce) {
    for (const char* id :
         {WindowID::Win_AutoSaveFile, WindowID::Win_Subscription1, WindowID::Win_NewMinigame})
        StandIn(std::string("Assets/GameData/") + id,
                R"({"name": "Plain", "components": [{"type": "UiBox"}, {"type": "DummyWindow"}]})");
    MapFeatures& features = MapFeatures::Now();
    features.server.loadSaveCopy = [] { return true; };
    features.minigame.isOpen = [] { return true; };
    features.services.isVideoLoaded = [] { return true; };
    PZ::ABTest::SetRemoteValue("iap_item_popup_rule", "subscription_weekly,2,10|5;no_ads,0");
    PZ::ABTest::SetRemoteValue("video_skip_ticket", "1;0;15");
    rt::Settings::SetInt("popped_match_info", 19);
    const auto close = [] { Common::ViewManager::Instance().GetCurrentWindow()->Close(); };

    ComeBackAt(20);
    Wait(3);
    ASSERT_EQ(Window(), WindowID::Win_AutoSaveFile);
    EXPECT_FALSE(TakesInput());
    close();
    Wait(0.9);
    EXPECT_EQ(Window(), "");
    Wait(0.3);
    ASSERT_EQ(Window(), WindowID::Win_Subscription1);
    close();
    Wait(2);
    ASSERT_EQ(Window(), WindowID::Win_NewMinigame);
    EXPECT_TRUE(TakesInput());
    EXPECT_EQ(rt::Settings::GetInt("popped_match_info"), 20);
    close();

    SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
    ComeBackAt(20);
    Wait(3);
    EXPECT_EQ(Window(), "");
    EXPECT_TRUE(TakesInput());
}

TEST_F(CareerMap, OffersAPlayedMatchAgainButNoLockedOne) {
    rt::Settings::SetInt("popped_match_info", 12);
    ComeBackAt(12);
    Wait(1);
    Click("Tour/Strip/Content/Season1/PointLayer/Point13");
    EXPECT_EQ(Window(), "");
    Click("Tour/Strip/Content/Season1/PointLayer/Point11");
    EXPECT_EQ(Window(), WindowID::Win_MatchInfoSimple1);
    EXPECT_EQ(PZ::GameDataEffective::Now().MatchSceneId, 11);
}

TEST_F(CareerMap, SettlesEachChestOnceAndShowsTheLastBeforeTheMap) {
    StandIn(ScenePath::OpenTourChest, R"({"name": "x", "children": [{"name": "Chest"}]})");
    using Type = CareerRewards::ChestType;
    std::vector<int> paid;
    std::function<void(bool)> claim;
    CareerRewards::Chests& chests = CareerRewards::Now().chests;
    chests.at = [](int scene) { return scene == 6 || scene == 8 ? Type::Avatar : Type::None; };
    chests.claim = [&](int scene, bool) { paid.push_back(scene); };
    chests.prepareScene = [&](int, Type, std::function<void(bool)> given) { claim = given; };
    LocalDataBase::SetTourChestProgress(5);
    GameProgress::SetProgress(9);

    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(Reach("Chest"));
    EXPECT_FALSE(rt::Object::FindInScenes("Tour"));
    EXPECT_THAT(paid, testing::ElementsAre(6));
    claim(false);
    claim(false);
    ComeBackAt(9);
    EXPECT_THAT(paid, testing::ElementsAre(6, 8));
    EXPECT_EQ(LocalDataBase::TourChestProgress(), 8);
}

TEST_F(CareerMap, RefillsTheFreeRewindsAfterEightInTheEvening) {
    constexpr int evening = 1772395200;
    const auto leftAt = [this](int utc) {
        for (int frame = 0; frame < 40; ++frame) {
            PZ::Utils::SetNetworkTime(std::chrono::sys_seconds(std::chrono::seconds(utc)));
            Step();
        }
        return std::pair(SyncIntData::GetInt(Srv::key_count), EasySave::GetInt("free_rewind_refresh", 0));
    };
    rt::Profile::Current().network = rt::Profile::Network::Local;
    PZ::ABTest::SetRemoteValue("daily_free_rewind", "15;3");
    ComeBackAt(16);
    EasySave::SetInt("free_rewind_refresh", 0);
    EXPECT_EQ(leftAt(evening - 60), std::pair(3, evening));
    SyncIntData::SetInt(Srv::key_count, 1);
    EXPECT_EQ(leftAt(evening), std::pair(1, evening));
    EXPECT_EQ(leftAt(evening + 1), std::pair(3, 1772481600));
}
