/*
 * Runs the loading of the game's tables against damaged, shortened or extra files and checks what
 * the game then holds, logs or throws. A test takes a folder of tables from CareerGame::OwnTables,
 * edits files there, and then sets off the loading by a reload, a full load, a restart or a remote
 * flag. Tests that go through a list of edits use Replace to undo each one, so that the next round
 * meets one contradiction and not two. Several tests also compare with the tables loaded before,
 * because a refused load has to leave those in use.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "game/avatar/catalogue/AvatarCatalogue.h"
#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/ABTestSave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "tests/game/gamedata/CareerGame.h"

using namespace PZ::GameData;

namespace {

// Reads the whole file into memory before writing, since opening the output stream empties the
// file. The input stream is a temporary that is closed at the end of its statement. A failed
// assertion returns from this function only; the calling test goes on with the file unchanged.
void Replace(const std::string& file, const std::string& from, const std::string& to) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    std::string content = text.str();
    // Only the first match is replaced, so the texts carry a newline or neighbouring cells to hit
    // the right row: "\n9,league," cannot match inside a row that starts with 19.
    const size_t place = content.find(from);
    ASSERT_NE(place, content.npos) << from << " in " << file;
    std::ofstream(file) << content.replace(place, from.size(), to);
}

TEST(Tables, ABadCellIsNamedAndTheOldTableStays) {
    struct Case {
        const char* table;
        const char* from;
        const char* to;
        std::vector<std::string> told;
    };
    // Each text in told is looked up in the log on its own, so the message may word and order them
    // freely. Three edits spoil a cell or an Id within one table; the one in levels.csv breaks the
    // link from a level to its scene.
    const Case cases[] = {
        {"gamedata/B/scenes.csv",
         "\n9,league,",
         "\n9,leagueX,",
         {"scenes.csv", "10", "MatchType", "leagueX"}},
        {"gamedata/B/scenes.csv", "\n9,league,", "\n8,league,", {"scenes.csv", "10", "Id"}},
        {"gamedata/B/levels.csv", "\n200,", "\n201,", {"levels.csv", "scene"}},
        {"gamedata/B/seasons.csv", "L4T2,True", "L4T2,Yes", {"seasons.csv", "3", "CanStay", "Yes"}},
    };
    CareerGame game;
    game->ExpectError("The levels stay as they were");
    const std::string folder = game.OwnTables();
    for (const auto& [table, from, to, told] : cases) {
        SCOPED_TRACE(to);
        // Without this the count of exactly one below would include the messages of earlier
        // rounds.
        game->Log().Clear();
        Replace(folder + table, from, to);
        MarkLevelsDirty();
        ReloadLevels();

        // Index 8 is the row with Id 9, which the first two edits damage. That it still reads
        // league shows that the old table is in use, not a new one with a gap or a default.
        EXPECT_EQ(GetScenes().size(), 200u);
        EXPECT_EQ(GetScenes()[8].MatchType, MatchType::league);
        EXPECT_EQ(game->Log().Count("The levels stay as they were"), 1);
        for (const std::string& part : told) EXPECT_GE(game->Log().Count(part), 1) << part;
        Replace(folder + table, to, from);
    }
}

TEST(Tables, WhatContradictsItselfStopsTheStart) {
    struct Case {
        const char* table;
        const char* from;
        const char* to;
        const char* told;
    };
    // The cells stay readable here, but tables no longer agree: renaming the Comp_GermanCup row of
    // the colour table, for example, leaves that competition without its colours. The last text is
    // what the exception has to mention.
    const Case cases[] = {
        {"gamedata/B/clubs.csv", "\nClub_Youth_Team,", "\nClub_Old_Team,", "Club_Youth_Team is missing"},
        {"gamedata/B/clubs.csv", ",7|10,1,", ",7|10,2,", "number in saves"},
        {"gamedata/B/competitions.csv", ",Club_EnglishA_RavenseyCity,", ",Club_EnglishA_Nobody,",
         "Club_EnglishA_Nobody"},
        {"gamedata/B/competitions_color.csv", "\nComp_GermanCup,", "\nComp_Other,", "Comp_GermanCup"},
        {"gamedata/B/nations.csv", "Comp_AsianCupA", "Comp_NoCup", "Comp_NoCup"},
        {"gamedata/B/plot_strings.csv", ",league,,home", ",league,,hall", "hall"},
    };
    CareerGame game;
    const std::string folder = game.OwnTables();
    for (const auto& [table, from, to, told] : cases) {
        SCOPED_TRACE(told);
        Replace(folder + table, from, to);
        // ADD_FAILURE does not leave the test, so the edit is undone even when the load wrongly
        // succeeds. An exception of another type would end the whole test.
        try {
            Load(true);
            ADD_FAILURE() << "loaded";
        } catch (const rt::DataError& error) {
            EXPECT_NE(std::string(error.what()).find(told), std::string::npos) << error.what();
        }
        EXPECT_EQ(GetScenes().size(), 200u);
        Replace(folder + table, to, from);
    }
}

/// Content made before a column was added has shorter rows.
TEST(Tables, WhatWasMadeBeforeAColumnCameStillStarts) {
    CareerGame game;
    const std::string folder = game.OwnTables();
    // The number is how many leading columns are kept. Only the first entry spells out std::pair;
    // the others take their type from it.
    for (const auto& [table, columns] : {std::pair{"heroAvatar/hairConfig.csv", 12},
                                         {"jersey_up_compare_weight.csv", 2},
                                         {"gamedata/B/clubs.csv", 20},
                                         {"gamedata/B/levels.csv", 6},
                                         {"gamedata/B/scenes.csv", 25}}) {
        std::string shorter;
        for (const auto& row : Common::Util::ReadCsv(table, false)) {
            // Makes sure that the cut really removes something; a row that is already this short
            // would prove nothing.
            ASSERT_GT(row.size(), columns) << table;
            // Each cell is put in quotes so that a comma inside it does not become a new column:
            // the cells a and b,c are written as "a","b,c".
            for (int column = 0; column < columns; ++column)
                shorter += (column ? ",\"" : "\"") + row[column] + "\"";
            shorter += "\n";
        }
        std::ofstream(folder + table) << shorter;
    }
    Init();
    AvatarCatalogue catalogue;
    catalogue.Load();
    // The cut rows no longer tell about headwear, and that must read as no.
    EXPECT_FALSE(std::ranges::any_of(catalogue.All<HairInfo>(), &HairInfo::IsHeadwear));
}

TEST(Tables, ADifficultyPlanThatLeavesPlayersOutIsNotUsed) {
    CareerGame game({"Spain", 50, 3, "Club_SpanishA_Costabrea"});
    game->ExpectError("7.csv: ");
    const std::string folder = game.OwnTables();
    struct Case {
        const char *flag, *value, *file, *rows;
    };
    // The first two files have a header and no rows at all. The third has one well-formed row,
    // which is still too little to be used.
    for (const auto& [flag, value, file, rows] :
         {Case{"auto_difficulty_sublevel_plan", "7", "sub_level_difficulty_by_rank7.csv", ""},
          {"champion_road_difficulty_plan", "7", "auto_difficulty_champion_plan7.csv", ""},
          {"auto_difficulty_deflect_direction", "7,7", "auto_difficulty_deflect_direction7.csv",
           "8,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0\n"}}) {
        std::ofstream(folder + file) << "header\n" << rows;
        // The log is checked right after the flag is set, so the file has to be in place before
        // this call.
        PZ::ABTest::SetRemoteValue(flag, value);
        EXPECT_EQ(game->Log().Count(file), 2) << file;   // read, and refused
    }
    // Three refusals later there must still be plans to work with, including for a default
    // argument.
    EXPECT_FALSE(Difficulty().SublevelDiffByRank.Empty());
    EXPECT_FALSE(GetInstanceAutoDiffConfig(0).empty());
    EXPECT_NO_THROW(GetAutoDifficultyDeflectDirection({}));
}

TEST(Tables, VariantsOfTheLevelsNeedAFileAndANumberFromEight) {
    CareerGame game;
    const std::string folder = game.OwnTables() + "gamedata/B/";
    // Makes scenes12.csv and levels12.csv beside the plain tables of B, so 12 is the one number
    // below that gets its suffix back.
    for (const char* table : {"scenes", "levels"})
        std::filesystem::copy(folder + table + ".csv", folder + table + "12.csv");
    EXPECT_EQ(GetVariant("scenes", -1, "B"), "");
    EXPECT_EQ(GetVariant("scenes", 7, "B"), "");
    EXPECT_EQ(GetVariant("scenes", 12, "B"), "12");
    EXPECT_EQ(GetVariant("scenes", 13, "B"), "");
    EXPECT_EQ(GetVariant("scenes", 12, "A"), "");
}

TEST(Tables, TextsFollowTheLanguageAndMissingOnesShowTheirId) {
    CareerGame game;
    EXPECT_EQ(GetString(""), "");
    EXPECT_EQ(GetNationName("Germany"), "Germany");
    // The id itself comes back, so a gap is visible on the screen, and one lookup leaves one line
    // in the log.
    EXPECT_EQ(GetString("no_such_text"), "no_such_text");
    EXPECT_EQ(game->Log().Count("Missing string no_such_text"), 1);
    EXPECT_EQ(Loaded().Strings.at("Str_National_Germany").Contents[3], "Deutschland");
}

}   // namespace

TEST(Tables, AStoredFlagCannotSpoilTheStart) {
    CareerGame game;
    // The values are stored before the restart so that the next start finds them.
    ABTestSave::SetString("levels_variant", "2022");   // the champion road's
    ABTestSave::SetString("time_scale", "0");
    ABTestSave::SetString("max_scene_id", "0");
    game.Restart();
    game->ExpectError("levels_variant 2022 is not used");
    // The stored 0 must not become the limit: with 200 scenes the answer is 200.
    EXPECT_EQ(PZ::ABTest::MaxSceneId(), int(PZ::GameData::GetScenes().size()));
    EXPECT_FLOAT_EQ(rt::Clock::TimeScale(), 1.1f);
}

TEST(Tables, AReloadLeavesRecordsThatSomebodyHolds) {
    CareerGame game;
    const PZ::GameData::Season* held = PZ::GameData::GetSeasonById(2);
    // Two rounds, because a loader that keeps just the previous tables would pass after one and
    // drop the held record in the second.
    for (int reload = 0; reload < 2; ++reload) {
        PZ::GameData::MarkLevelsDirty();
        PZ::GameData::ReloadLevels();
    }
    // A different address proves that the reload made new records; reading the old one afterwards
    // is then the real check.
    EXPECT_NE(PZ::GameData::GetSeasonById(2), held);
    EXPECT_EQ(held->Id, 2);
}

TEST(Tables, CountStepLevelsLieInTheAreaOfTheirLastDigit) {
    CareerGame game;
    // The scene column is empty, so the area can come only from the level number. The rows end in
    // 3, 0 and 7, but two levels are expected, the second of them in area 7.
    ASSERT_TRUE(
        rt::Files::Write(game.OwnTables() + "gamedata/B/levels-1.csv", "scene,level\n,503\n,510\n,527\n"));
    PZ::GameData::LevelTables tables;
    PZ::GameData::ParseCountStepLevels("B", tables);
    ASSERT_EQ(tables.CountStepLevels.size(), 2u);
    EXPECT_EQ(tables.CountStepLevels[1].SceneId, 7);
}
