/*
 * Works the developer panel and the tool scenes by taps, keys and typed text, and reads the
 * outcome from labels, saved values, analytics calls and the log. The fixture brings the game to
 * the locker room, where a sequence of taps on the gate switches the developer mode on; only then
 * can the panel be opened and its tools used. The remaining tests need no panel: they start a game
 * of their own, mostly straight in a tool scene or a match. The mode and its wishes, such as the
 * automatic shooter, are static state of CheatingTool.
 */
#include <gmock/gmock.h>

#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/devtools/FileUploader.h"
#include "game/devtools/checker/BallDestAutoInput.h"
#include "game/devtools/checker/LevelChecker.h"
#include "game/devtools/panel/CheatingTool.h"
#include "game/duel/PvPTierInfo.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/MonoHelper.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/shop/ShopData.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Scene.h"
#include "tests/game/match/PlayedMatch.h"
#include "tests/game/platform/PlatformGame.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Hand.h"

using testing::HasSubstr;

namespace {

class DeveloperMode : public PlatformGame {
protected:
    // Progress is set to 3 before the locker room is entered, and later tests count on that
    // number. A failed ASSERT_TRUE here keeps the test body from running.
    void SetUp() override {
        PlatformGame::SetUp();
        GameProgress::SetProgress(3);
        SceneHelper::SwitchToLockerRoom();
        ASSERT_TRUE(Reach("Developer"));
        Wait(1);
    }
    // Taps the sequence that CheatingTool itself defines, letting the given pause pass before each
    // tap. The sides are 0 and 1, so 1 - side is the wrong one. wrongAt counts from 0, and its
    // default of -1 matches no tap.
    void TapGate(double pause, int wrongAt = -1) {
        for (int tap = 0; const int side : PZ::CheatingTool::cheatingSequence) {
            Step(1, pause);
            Click(rt::Format("Developer/Gate/{0}", tap++ == wrongAt ? 1 - side : side));
        }
    }
    void OpenPanel() {
        TapGate(0.1);
        Click("Developer/Open");
        Step(2);
    }
    void Use(const std::string& tool) {
        Click("Developer/Panel/Tools/Grid/" + tool);
        Wait(0.5);
    }
    // Marks the old text first, so that what is typed replaces it. The hand gets Step to let
    // frames pass while it types.
    void Type(const std::string& box, std::string_view text) {
        Click("Developer/Panel/" + box);
        Find("Developer/Panel/" + box).Get<rt::TextField>()->MarkAll();
        robot::Hand([this] { Step(); }).Type(text);
    }
    // Opens a dump, filters it and overwrites the first row left, so the filter has to put the
    // wanted line on top. Nothing is taken over before Apply.
    void Edit(const char* dump, const char* line, std::string_view text) {
        Use(dump);
        Type("Editor/Filter", line);
        Type("Editor/Rows/0/Value", text);
        const rt::Object& box = Find("Developer/Panel/Editor/Rows/0/Value");
        // The caret's place is turned into the box's own coordinates and compared with half the
        // width, which is the right edge when x counts from the middle. A long text must scroll to
        // keep the caret inside.
        const rt::Vec2 caret = rt::UiBox::Of(box).WorldToLocal(box.Find("Text/Cursor")->Place().Position());
        EXPECT_LT(caret.x, rt::UiBox::Of(box).Size().x / 2) << "the caret is out of sight";
        Picture(std::string("edit_") + dump);
        Click("Developer/Panel/Editor/Apply");
    }
};

}   // namespace

TEST_F(DeveloperMode, SetsAndClearsTheRankOfTheDuels) {
    TestWire wire;
    // Reconnects with the test wire already in place, so that the duel tools talk to it.
    ServerLink::ForceReconnect();
    OpenPanel();
    Find("Developer/Panel/Tools/Grid/Tier").Get<rt::TextField>()->SetText("4,2,1");
    for (const auto& [button, tier] : {std::pair{"SetTier", 4}, {"ClearDuels", 1}}) {
        Click(std::string("Developer/Panel/Tools/Grid/") + button);
        Wait(1);
        EXPECT_EQ(PvPTierInfo::CurrentTierId(), tier);
    }
}

TEST_F(DeveloperMode, OpensOnlyForTenRightTapsInTime) {
    // Right taps three seconds apart are too slow, and quick ones with the seventh wrong do not
    // count either. Together with the 2.9 seconds below this fixes the time limit from both sides.
    TapGate(3);
    TapGate(0.1, 6);
    EXPECT_FALSE(PZ::CheatingTool::IsOn() || rt::Object::FindInScenes("Developer/Open"));
    // Lets the correct taps left over from the failed round run out, so the next round starts from
    // nothing.
    Step(1, 3);
    TapGate(2.9);
    EXPECT_TRUE(PZ::CheatingTool::IsOn());
    Click("Developer/Open");
    Wait(1.2);
    EXPECT_THAT(TextOf("DeveloperOverlay(Clone)/Rate"), testing::StartsWith("FPS: "));
    Click("Developer/Panel/Tools/Grid/NextClub");
    Picture("panel");
    Click("Developer/Panel/Tools/Grid/Timelines");
    Picture("panel_list");
    EXPECT_NE(TextOf("Developer/Panel/Tools/Grid/Timelines/List/Item 2/Words"), "");
    Click("Developer/Panel/Tools/Grid/Timelines/List/Item 2");

    // Saving and loading again shows that the mode is part of the player's settings and outlasts a
    // restart.
    PlayerSetting::SaveBeforeLeaving();
    ASSERT_TRUE(PlayerSetting::Load());
    EXPECT_TRUE(PZ::CheatingTool::IsOn());
    Click("Developer/Panel/Tools/Grid/Practice");
    EXPECT_TRUE(Reach("Practice"));
}

TEST_F(DeveloperMode, EditsTheSaveAndTheFlagsAndRefusesABrokenDump) {
    OpenPanel();
    ShopData& wallet = ShopData::Instance();
    // Brings the wallet to exactly 100 whatever it held; the second half accepts a wallet that was
    // already there. The gain of 150 expected below is 250 - 100.
    ASSERT_TRUE(wallet.BuyMedal(100 - wallet.Medal, "test") || wallet.Medal == 100);
    std::vector<int> told;
    wallet.OnMedalChange.Add({nullptr, [&](int medals) { told.push_back(medals); }});

    // The filter differs from the new line in case and spacing and must still find the row. The
    // new text keeps its comma, since it replaces a whole line of the dump.
    Edit("Save", "\"MEDAL\":100", "\"medal\": 250,");
    EXPECT_THAT(told, testing::ElementsAre(250));
    EXPECT_THAT(Sent("analytics.event"), testing::Contains("medal_gain cheating=150"));

    // The doubled brace makes the dump unreadable. It must then be refused as a whole: the medals
    // stay at 250 and the progress at 3.
    ExpectError("the dump cannot be read");
    Edit("Synced", "\"medal\"", "\"medal\": {{");
    EXPECT_EQ(GameProgress::Medal(), 250);
    EXPECT_EQ(GameProgress::Progress(), 3);

    // A row of the flags takes the bare value, without the key that a line of the save carries.
    Edit("Flags", "max_scene_id", "77");
    EXPECT_EQ(PZ::ABTest::MaxSceneId(), 77);
    Edit("Flags", "hero_star_plan", R"({"HeroStarConfig": [{"id": 1, "Count": 10, "medal": 5}]})");
    EXPECT_EQ(PZ::ABTest::HeroStarPlan().HeroStarConfig.size(), 1);
}

TEST_F(DeveloperMode, EachToolDoesItsWork) {
    TestWire wire;
    OpenPanel();
    const auto status = [this] { return TextOf("Developer/Panel/Tools/Status"); };
    // Text without numbers gets a request for input. A full-width comma and a blank separate
    // numbers just as a comma does, and values too low are raised: 3,0,-2 becomes 3,1,0.
    for (const auto& [typed, told] :
         {std::pair{"x", "请输入"}, {"3，2 1", "OK 大段3 小段2 星1 "}, {"3,0,-2", "OK 大段3 小段1 星0 "}}) {
        Type("Tools/Grid/Tier", typed);
        Use("SetTier");
        EXPECT_THAT(status(), testing::StartsWith(told));
    }
    Use("ClearDuels");
    EXPECT_THAT(status(), testing::StartsWith("OK 大段1 "));

    Use("Nation");
    Picture("panel_nations");
    const auto nations = Find("Developer/Panel/Tools/Grid/Nation").Get<rt::Dropdown>()->Options();
    // The item is found by its position in the options, so the test does not depend on their
    // order.
    Use(rt::Format("Nation/List/Item {0}", std::ranges::find(nations, "England") - nations.begin()));
    Use("NextClub");
    EXPECT_EQ(TextOf("Developer/Panel/Tools/Grid/Club"), "Club_EnglishA_RavenseyCity");
    Use("Stadium");
    Use("Stadium/List/Item 5");
    EXPECT_EQ(SceneSetting::GetStadiumbyLevel(3), "Scenes/stadiums/beach");
    Use("Stars");
    EXPECT_GT(PZ::Utils::GetAllLevelStarRecordCount(), 500);

    // Gives the Consent tool something to remove.
    EasySave::SetInt("ump_denied", 1);
    // The owned item has an id made up for the test and must be consumed all the same, exactly
    // once. Its token must not appear in the log.
    Script("billing.owned: owned id=unheard_of token=secret; done");
    for (const char* tool : {"Consent", "DeleteCopy", "Consume", "AdInfo", "Hair", "Shooter"}) Use(tool);
    EXPECT_FALSE(EasySave::HasInt("ump_denied"));
    EXPECT_THAT(wire.askedPaths, testing::Contains(HasSubstr("/auto/delete")));
    EXPECT_EQ(Sent("billing.consume").size(), 1);
    EXPECT_EQ(Log().Count("secret"), 0);
    EXPECT_EQ(Sent("ads.inspector").size(), 1);
    EXPECT_TRUE(HeroAvatarConfig::LowpolyHair() && PZ::CheatingTool::WantsAutoShooter());
    Picture("panel_used");

    // Leaving must also take back the automatic shooter, which the Shooter tool has just switched
    // on.
    Use("Leave");
    EXPECT_FALSE(PZ::CheatingTool::IsOn() || PZ::CheatingTool::WantsAutoShooter());
}

// The gate alone is passed here and the panel stays closed. With progress at 3, the mode must let
// point 5 start match scene 5.
TEST_F(DeveloperMode, StartsAMatchAheadOfTheProgressFromTheMap) {
    TapGate(0.1);
    PlayerSetting::SetHeroNameInputted(true);
    rt::Settings::SetInt("popped_match_info", 3);
    SceneHelper::SignFirstOffer();
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(Reach("Tour"));
    Wait(1);
    Click("Tour/Strip/Content/Season1/PointLayer/Point5");
    Wait(1);
    Click("Sheet/Play");
    ASSERT_TRUE(WaitUntil([] { return PZ::Match::GetMatch(); }));
    EXPECT_EQ(PZ::GameDataEffective::Now().MatchSceneId, 5);
}

TEST(LevelChecker, NamesExactlyTheLevelThatIsDamaged) {
    PlayedMatch game({.tool = "Levels"});
    ASSERT_TRUE(game.Reach("LevelChecker"));
    const std::string folder = "Assets/GameData/LevelsFlatbuffer/";
    const std::string blob = rt::Content::Read(folder + "LevelContent.bytes");
    const auto index = rt::Split(rt::Content::Read(folder + "LevelHeader.csv"), '\n');
    // Row 0 holds the column names, so row 2 is the second level: its first cell is the name and
    // its second the offset of its data in the blob.
    const auto second = rt::Split(index.at(2), ',');
    std::vector<uint8_t> bytes(blob.begin(), blob.end());
    std::fill_n(bytes.begin() + rt::ToInt(second.at(1)), 16, 0xFF);
    game.ExpectError(second[0]);
    // The index is cut to three levels with the damaged one in the middle, so an intact neighbour
    // on either side must pass without a word.
    LoadLevelData::Fill(bytes, rt::Format("{0}\n{1}\n{2}\n{3}\n", index[0], index[1], index[2], index.at(3)),
                        rt::Content::Read(folder + "anims.txt"));

    game.Step(2);
    // The second press comes while the first run may still be going. The exact output below has
    // one start and one finish, so it must not begin another run.
    for (int press = 0; press < 2; ++press) game.Click("LevelChecker/Keys/Check");
    const LevelChecker& checker = *game.Find("LevelChecker").Get<LevelChecker>();
    ASSERT_TRUE(game.WaitUntil([&] { return !checker.IsRunning(); }));
    game.Picture("levels");
    EXPECT_EQ(checker.Output(),
              "=======================Start=======================\ntest level " + second[0] +
                  ": GetMatchConfig Failed!\n=======================Finished=======================\n");
}

TEST(AutoShooter, TriesOnePointAfterTheOther) {
    PlayedMatch game({.scene = 9, .levels = {11007}});
    PZ::CheatingTool::WantsAutoShooter() = true;
    ASSERT_TRUE(game.ReachDecision());
    BallDestAutoInput& shooter = *game.Match().Get<BallDestAutoInput>();
    // Starting at 101 and stopping at 107 means that points 101 to 106 have been tried. Six
    // results are then no longer 0, which leaves 220 - 6 = 214 zeros.
    shooter.hitIndex = 101;
    shooter.working = true;
    ASSERT_TRUE(game.WaitUntil([&] { return shooter.hitIndex == 107; }, 90));
    game.Picture("shooter");
    EXPECT_EQ(std::ranges::count(shooter.Results(), 0), 220 - 6);
}

TEST(ToolScenes, OpenAndAnswer) {
    for (const std::string tool : {"Checks", "Stadium", "Explode", "Kits", "Banner"}) {
        SCOPED_TRACE(tool);
        PlayedMatch game({.tool = tool});
        ASSERT_TRUE(game.WaitUntil([&] { return rt::Scenes::Find("Scenes/Tools/" + tool); }));
        game.Wait(0.5);
        if (tool == "Checks") {
            game.Click("CheckTools/Keys/Seasons");
            EXPECT_EQ(game.TextOf("CheckTools/Report"), "seasons ok");
        }
        if (tool == "Stadium") {
            game.Tap({100, 1500});
            EXPECT_EQ(game.Log().Count("Total Texture count"), 1);
            // The blank after the 0 confines the match to a count of exactly zero; the line above
            // has already made sure that one count was logged.
            EXPECT_EQ(game.Log().Count("Total Texture count: 0 "), 0);
        }
        if (tool == "Kits") {
            game.Find("ClothViewer/Search").Get<rt::TextField>()->SetText("white4");
            EXPECT_THAT(game.Find("ClothViewer/Coat/Info").Get<rt::TextField>()->Text(), HasSubstr("white4"));
        }
        // Each tool scene gets this key, with or without a branch of its own above, and must
        // survive it and still be drawn.
        rt::InputFeed::KeyDown(rt::Key::Space);
        game.Wait(0.15);
        game.Picture("tool_" + tool);
    }
}

// No frame passes between the start of the coroutine and the expectation, so both failures must be
// told at once and only once. The second path is a real file, which takes the upload past the file
// check to the missing service.
TEST(FileUploader, FailsWithoutAFileOrAService) {
    OpenedGame game;
    for (const auto& [path, told] :
         {std::pair{"/no/such/file", "/no/such/file"}, {BUILD_DIR "/CMakeCache.txt", "upload_service"}}) {
        std::vector<std::string> failures;
        Common::MonoHelper::StartCoroutine(PZ::FileUploader::Upload(
            path, [&](bool ok, const std::string& text) { failures.push_back(ok ? "" : text); }));
        EXPECT_THAT(failures, testing::ElementsAre(HasSubstr(told)));
    }
}
