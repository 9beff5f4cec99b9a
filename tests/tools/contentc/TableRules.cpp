/*
 * Proves that the table rules notice broken tables. The test builds texts and tables once into a
 * temporary folder and expects no fault there. Then it takes one case after the other: Spoiled
 * damages a single table, Breaches runs the rules whose sentence begins as the case says, and the
 * good text is written back. The cases share that one tree, so each relies on the one before
 * having restored its file.
 */
#include "tools/contentc/tables/rules/TableRules.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "tools/contentc/frame/Build.h"

namespace {

// A file that cannot be opened gives an empty text; no pattern matches in it, so the test stops at
// its ASSERT_NE.
std::string ReadAll(const std::string& file) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

/// The first match replaced; "$1" stands for what its first group has matched.
std::string Spoiled(std::string text, const char* from, std::string to) {
    const auto matches = rt::Regex(from).All(text);
    // The unchanged text tells the caller that the pattern no longer fits the table.
    if (matches.empty()) return text;
    // Groups are filled in by number, "$0" first. For season 10 the replacement "\n10$1\n11$1"
    // writes the rest of the row twice, which adds a season 11 with the same content.
    for (size_t group = 0; group < matches[0].groups.size(); ++group)
        to = rt::Replace(to, "$" + std::to_string(group), matches[0].groups[group]);
    return text.replace(matches[0].begin, matches[0].end - matches[0].begin, to);
}

/// What the rules whose sentence begins like this have to say about the tree.
std::string Breaches(const std::string& tree, std::string_view sentence = {}) {
    std::string told;
    for (const content::Rule& rule : content::TableRules()) {
        // A fresh Check for each rule keeps the faults of one rule out of the report of the next.
        content::Check check(tree);
        if (!std::string_view(rule.sentence).starts_with(sentence) || !check.Test(rule)) continue;
        for (const std::string& fault : check.Faults())
            told += std::string(rule.sentence) + ": " + fault + "\n";
    }
    // Without this, the next call could still answer from tables that were loaded before the file
    // changed.
    rt::Statics::DestroyAll();   // the readers look into this tree no longer
    return told;
}

TEST(TableRules, EachNoticesItsBreach) {
    struct Case {
        const char* table;
        const char* from;   // regular expression
        const char* to;
        const char* rule;
    };
    // Most patterns begin with a line break, which ties them to the start of a row. The first case
    // moves scene 40 from season 2 to season 3, so that one has a scene too few and the other one
    // too many.
    const Case cases[] = {
        {"scenes.csv", "\n40,([^,]*),2,", "\n40,$1,3,", "every season has twenty scenes"},
        {"levels.csv", "(\n200,[^\n]*)+", "", "every season has twenty scenes"},
        {"seasons.csv", "\n10(,[^\n]*)", "\n10$1\n11$1", "every season has twenty scenes"},
        {"scenes.csv", "\n7,training,", "\n7,league,", "the career begins with"},
        {"scenes.csv", "\n10,league,1,0,", "\n10,league,1,9,", "opponents exist"},
        {"scenes.csv", ",world_cup_group,6,0,", ",world_cup_group,6,4,", "opponents exist"},
        {"scenes.csv", ",world_cup_group,6,0,", ",world_cup_group,6,3,",
         "opponents exist"},   // no stranger is spare
        {"scenes.csv", "\n17,league_cup,", "\n17,club_champion_cup,", "every kind of match"},
        {"seasons.csv", "7\\|L10\\|11", "7|L10", "seasons offer clubs"},
        {"seasons.csv", ",L4T3,", ",L9T9,", "seasons offer clubs"},
        {"clubs.csv", "\nNational_Italy_Women,[^\n]*", "", "clubs have a league"},
        {"nation_league.csv", "(\nItaly,)([^,]*),[^,]*,", "$1$2,$2,", "the first clubs of a nation differ"},
        {"scenes.csv", "match_day\\|3\\|", "match_day|8|", "the weather of every match"},
        {"strings.csv", "\nSeason_2_title,", "\nSeason_2_name,", "every text of the career exists"},
        {"legendary_seasons.csv", "National_Brazil", "National_India", "legendary tournaments"},
        {"competitions.csv", "\nComp_ReserveCup,", "\nComp_NoCup,", "the tables fit together"},
        {"../../sub_level_difficulty_by_rank.csv", "\n0,", "\n9,", "tuning tables rise"},
        {"../../champion_road_rotation.csv", "\n14,[^\n]*", "", "the champion road rotates"},
        {"../../daily_challenge_bonus.csv", ",-23018,", ",-55,", "events pay items"},
        {"../../pvp_rank_bonus.csv", "\n5,", "\n6,", "the prize of every duel rank"},
        {"../../teamAvatar/1001.csv", "\nplayer,[^\n]*", "", "every team has two kits"},
        {"../../collection_avatar_jigsaw_trail_1.csv", "\n10009,", "\n10099,", "chests pay looks"},
        {"item_config.csv", "\nSight,[^\n]*", "", "every item has its match"},
        {"../../ui_string.csv", "\nitem_guide_sight,[^\n]*", "", "every item has its match"},
        {"../../ui_string.csv", "\nfaq_answer7,[^\n]*", "", "each question of the help"},
    };
    const rt::TemporaryFolder own;
    const std::string tree = own.path + "/content";   // its state is kept beside it
    for (const char* kind : {"texts", "tables"})
        ASSERT_TRUE(content::Build({.source = SOURCE_DIR, .output = tree, .only = kind}).Run());
    // If the untouched tree had faults, a case below could pass without its damage being noticed.
    EXPECT_EQ(Breaches(tree), "");

    for (const auto& [table, from, to, rule] : cases) {
        SCOPED_TRACE(std::string(table) + " " + to);
        // Table names are relative to the folder B, so "../../" leads up to excels.
        const std::string file = tree + "/Assets/GameData/excels/gamedata/B/" + table;
        const std::string good = ReadAll(file);
        const std::string bad = Spoiled(good, from, to);
        ASSERT_NE(bad, good);
        // The temporary stream closes at the end of the statement, so the bad table is on disk
        // before the rules read it.
        std::ofstream(file) << bad;
        // EXPECT instead of ASSERT, so that the good table is restored after a failure too.
        EXPECT_NE(Breaches(tree, rule), "");
        std::ofstream(file) << good;
    }
}

}   // namespace
