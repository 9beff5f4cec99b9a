/*
 * Damages shipped tables cell by cell in a private copy and asserts that the data checks name each
 * damaged spot in the expected words. In the first test every group of faults gets a fresh game
 * whose data root is moved to its own tree. All faults of the group are written, and then one run
 * of the check must report them together. The second test writes small level tables and level
 * files from scratch and compares the complete report. The data root set through rt::Folders is
 * shared state: WriteTable follows it, so it has to be moved before a table is written.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "game/devtools/checker/CheckTables.h"
#include "game/devtools/checker/CheckToolsUtil.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"
#include "tests/game/OpenedGame.h"

namespace {

namespace fs = std::filesystem;
const std::string tablesFolder = "/Assets/GameData/excels/";

/// The shipped tree with tables of its own, which may be spoiled.
void UseOwnTables(const TestGame& game) {
    // The tree lies in the game's own folder, so the shipped content stays as it is.
    const std::string tree = game.Folder() + "/tree";
    fs::create_directories(tree + "/Assets/GameData");
    // These folders are only linked, and a write below one of them would land in the build's own
    // content. Spoiled tables therefore belong in the tables folder, which is truly copied.
    for (const char* shared : {"/authoring", "/Assets/Models", "/Assets/GameData/SpriteAtlas",
                               "/Assets/GameData/LevelsFlatbuffer"})
        fs::create_directory_symlink(std::string(BUILD_DIR "/content") + shared, tree + shared);
    fs::copy(BUILD_DIR "/content" + tablesFolder, tree + tablesFolder, fs::copy_options::recursive);
    rt::Folders::SetData(tree);
}

// The table is named relative to the tables folder, so a name that begins with "../" reaches its
// neighbours. A failed ASSERT_TRUE leaves just this helper; the caller runs on.
void WriteTable(const std::string& table, const std::string& text) {
    ASSERT_TRUE(rt::Files::Write(rt::Folders::Data() + tablesFolder + table, text));
}

// Replaces one cell and writes the whole table back. Row and column count from 0 in what ReadCsv
// returns, and at() throws when a table has become too small, so a fault cannot silently miss its
// cell.
void Spoil(const std::string& table, size_t row, size_t column, const std::string& text) {
    auto rows = Common::Util::ReadCsv(table, false);
    rows.at(row).at(column) = text;
    std::string csv;
    for (const auto& cells : rows) {
        // Each cell is quoted because texts such as "down|1,2,3" hold commas and must stay one
        // cell. Comparing addresses finds the first cell of the row, which gets no comma before
        // it.
        for (const std::string& cell : cells) csv += (&cell == &cells[0] ? "\"" : ",\"") + cell + '"';
        csv += '\n';
    }
    WriteTable(table, csv);
}

}   // namespace

TEST(DataChecks, EachFindsItsFault) {
    // One cell to overwrite and the words that must follow from it. Where the reported text ends
    // in a line break, it pins the end of the message too.
    struct Fault {
        const char* table;
        size_t row, column;
        const char *text, *reported;
    };
    // Faults of one group are in force at the same time, so a new one must neither hide nor undo
    // another of its group.
    const std::pair<CheckToolsUtil::Report (*)(), std::vector<Fault>> cases[] = {
        {CheckToolsUtil::CheckAvatars,
         {{"teamAvatar/1001.csv", 3, 5, "skin_none", "skin_none.png in teamAvatar/1001.csv"},
          {"teamAvatar/1002.csv", 5, 2, "down|1,2,3", "player 1 to 10 is not same in teamAvatar/1002.csv\n"},
          {"teamAvatar/1003.csv", 2, 16, "nobody", "missing AdLogo/nobody in teamAvatar/1003.csv\n"},
          {"heroAvatar/selectRoleCandidates.csv", 2, 5, "2001",
           "wrong skin id in selectrole face/skin_african\n"},
          {"heroAvatar/selectRoleCandidates.csv", 3, 2, "face/none", "can't find skin type of face/none\n"},
          {"heroAvatar/selectRoleCandidates.csv", 1, 5, "2999", "wrong headMeshName in selectrole 2999\n"},
          {"teamAvatar/11001.csv", 2, 1, "jersey_up_white8|255,246,228|238,63,36",
           "teamAvatar 11001 1001 is same!\n"},
          {"teamAvatar/11001.csv", 2, 2, "down|27,26,58|238,63,36", "teamAvatar 11001 1001 is same!\n"},
          {"collection_avatar_jigsaw_trail_2.csv", 1, 0, "7", "repeated equipment id7\n"},
          {"collection_avatar_jigsaw_challenge.csv", 1, 0, "7", "repeated equipment id7\n"}}},
        {CheckToolsUtil::CheckCompititionClub,
         {{"gamedata/B/competitions.csv", 1, 4, "Club_Nowhere",
           "club missing in competitions Comp_EnglishCup,Club_Nowhere\n"},
          {"gamedata/B/clubs.csv", 1, 5, "Atlantis",
           "club.city not found in city_position.csv Club_EnglishA_HarwickTown Atlantis\n"},
          {"gamedata/B/clubs.csv", 2, 14, "1", "repeated EnumIndex 1\n"},
          {"gamedata/B/clubs.csv", 51, 3, "Atlantis",
           "nation id/str/name wrong National_France,Str_National_France,Atlantis\n"
           "nation not found in nations.csv Atlantis\nnation flag not found Atlantis\n"},
          {"gamedata/B/nation_league.csv", 1, 2, "Club_Nowhere", "not presented in club.csv ,Club_Nowhere\n"},
          {"gamedata/B/competitions_colorB.csv", 1, 0, "x",
           "didn't set color in competition: Comp_EnglishCup, file: competitions_colorB\n"}}},
        {CheckToolsUtil::CheckScores,
         {{"gamedata/B/scenes.csv", 1, 11, "0",
           "score wrong in 1 gamedata/B/scenes.csv, gamedata/B/levels.csv\n"},
          {"gamedata/B/levels.csv", 10, 3, "0", "score wrong in 9-11009 gamedata/B/levels.csv\n"},
          {"gamedata/B/levels3001.csv", 1, 3, "x", "1 int.Parse failed in gamedata/B/levels3001.csv\n"}}},
        {CheckToolsUtil::CheckOrderIds,
         {{"gamedata/B/scenes.csv", 9, 3, "32", "orderId 32 is illegal at seasonId: 1"},
          {"gamedata/B/scenes.csv", 15, 4, "False", "league orderId 0 same side twice in season 1"},
          {"gamedata/B/scenes.csv", 11, 8, "CompName_Semi", "scene 11 shouldn't have InfoStr"},
          {"gamedata/B/scenes.csv", 17, 1, "league_cup_semi_final", "MatchType is incorrect in scene 18"},
          {"gamedata/B/scenes.csv", 20, 8, "CompName_Semi", "scene 20 InfoStr is incorrect in scenes\n"},
          {"gamedata/B/scenes.csv", 21, 1, "training_star",
           "first scene in season is training_star! 21 scenes"},
          {"gamedata/B/scenes.csv", 19, 3, "4", "knockout orderId 4 appears time more than once in season 1"},
          {"gamedata/B/scenes.csv", 35, 3, "1", "group or qualifier orderId 1 same side twice in season 2"},
          {"gamedata/B/scenes2022.csv", 1, 4, "0", "orderId is same to myOrderId in:sceneId1, scenes2022\n"},
          {"gamedata/B/scenes2022.csv", 2, 4, "99", "orderId 99 is illegal at: sceneId2, scenes2022\n"},
          {"gamedata/B/scenes3001.csv", 1, 22, "Comp_None", "cant find comp by id Comp_None\n"}}},
        {CheckToolsUtil::CheckSeasons,
         {{"gamedata/B/seasons.csv", 2, 10, "L7|7", "Season 2 NationNumber 7 repeated in seasons!\n"},
          {"gamedata/B/seasons.csv", 3, 2, "L5T1", "club wrong in season seasons.csv,L5T1\n"},
          {"gamedata/B/seasons.csv", 2, 7, "", "Season 2 dont have SubClub in seasons!\n"},
          {"gamedata/B/scenes.csv", 20, 10, "5", "Scene 20 rank is incorrect in scenes!\n"}}},
    };
    for (const auto& [run, faults] : cases) {
        OpenedGame game;
        game.ReachStartPage();
        // The start page is reached on the shipped tables; the damage comes only after it.
        UseOwnTables(game);
        for (const Fault& fault : faults) {
            Spoil(fault.table, fault.row, fault.column, fault.text);
            game.ExpectError(fault.reported);
        }
        // A single run has to report the entire group. The expected texts are looked for one by
        // one, so further lines in the report do no harm.
        const std::string report = CheckToolsUtil::Run({"", run});
        for (const Fault& fault : faults) EXPECT_THAT(report, testing::HasSubstr(fault.reported));
    }
}

// Level 501 has neither a header row nor a bytes file, while 31001 has both. The second JSON file
// also has HeroId 0 but does not appear in the expected report, and neither does the repeated
// 31001.
TEST(DataChecks, NameMissingAndRepeatedLevelsAndLevelsWithoutAHero) {
    TestGame game;
    // The data root is the bare game folder, so the tables written here are not mixed with the
    // shipped ones.
    rt::Folders::SetData(game.Folder());
    WriteTable("gamedata/B/levels5.csv",
               "scene,level,minute,score\n10,501,30,1\n10,501,35,2\n11,31001,20,1\n11,31001,25,2\n");
    WriteTable("../LevelsFlatbuffer/LevelHeader.csv", "id\n31001\n");
    WriteTable("../LevelsFlatbuffer/Level31001.bytes", "x");
    for (const char* level : {"/levels/x/Level7.json", "/levels/Level855.json"})
        ASSERT_TRUE(rt::Files::Write(game.Folder() + level, "{\n \"HeroId\": 0,\n}"));
    rt::Settings::SetString("LevelDirectory", game.Folder() + "/levels");
    game.ExpectError("missing level");
    // Both lines are expected once for each row that uses the level. Level 501 stands in two rows,
    // hence the text is added twice below, followed by a single line for the duplicate.
    const std::string missing = "missing level 501 in levels5.csv\nmissing bytes 501 in levels5.csv\n";
    // The list must hold exactly one text, equal in full, so an additional complaint would fail
    // the test. The JSON path is given relative to LevelDirectory, and /x shows that subfolders
    // are searched.
    EXPECT_THAT(CheckToolsUtil::CheckLevels(),
                testing::ElementsAre(missing + missing +
                                     "duplicate level 501 in levels5.csv\nHeroId is 0 in /x/Level7.json\n"));
}
