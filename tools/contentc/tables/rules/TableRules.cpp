/*
 * Gathers the rules that the design tables must keep as a whole, beyond what a single row can
 * show. TableRules at the end gives each rule a title, a list of paths and the function that runs
 * it; some of those functions come from FixtureRules and RewardRules. Every function gets the
 * tables it needs by itself and hands nothing to the next, so the order of the list carries no
 * meaning for them. Faults go to Check::Fail with file, row and column, and a rule goes on after a
 * fault, so one run can report several.
 */
#include "tools/contentc/tables/rules/TableRules.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "game/foundation/data/TableRow.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/Items.h"
#include "game/gamedata/career/Weather.h"
#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/tables/rules/CareerTables.h"
#include "tools/contentc/tables/rules/FixtureRules.h"
#include "tools/contentc/tables/rules/RewardRules.h"

namespace content {
namespace {

using Common::Util::TableFile;
using Common::Util::TableRow;
using namespace PZ::GameData;
using enum PZ::GameData::MatchType;

// Check wants paths with this folder in front, TableFile wants names without it. Where one name
// serves both, as in KitsAreComplete, the folder is added only for Exists.
const std::string folder = "Assets/GameData/excels/";
// Lies below the folder above; a path for Check needs both, in that order.
const std::string plan = "gamedata/B/";

// The Check stays unused, because CheckTogether is not given it: tables that do not fit can only
// make themselves known through that call itself.
void FitTogether(Check&) {
    CheckTogether(ReadCareerTables());
}

void SeasonsAreTwentyScenesLong(Check& check) {
    const Tables tables = ReadCareerTables();
    std::map<int, int> scenes;
    for (const Scene& scene : tables.Scenes) ++scenes[scene.SeasonId];
    // Looking up a season without scenes creates the entry with 0, so it is reported as having 0
    // scenes rather than skipped.
    for (const Season& season : tables.Seasons)
        if (const int count = scenes[season.Id]; count != 20)
            check.Fail("scenes.csv", 0, {},
                       rt::Format("season {0} has {1} scenes, not 20", season.Id, count));
    // The number of the last scene must equal the count of scenes: ten seasons of twenty scenes
    // need a MaxScene of 200.
    if (tables.MaxScene != static_cast<int>(tables.Scenes.size()))
        check.Fail("levels.csv", 0, {},
                   "the last level does not belong to the last scene: the career would end early");
}

void TheCareerBeginsWithTrials(Check& check) {
    for (const Scene& scene : ReadCareerTables().Scenes) {
        // Scene 1 must be of the type training itself, scenes 2 to 8 may be of any training type,
        // and scene 9 must not be one. From scene 10 on, either is accepted.
        const bool isFine = scene.Id == 1  ? scene.MatchType == training
                            : scene.Id < 9 ? IsTrainingType(scene.MatchType)
                                           : scene.Id > 9 || !IsTrainingType(scene.MatchType);
        if (!isFine)
            check.Fail("scenes.csv", RowOf(scene), "MatchType",
                       "scenes 1 to 8 are training and trials, 9 is a match");
    }
}

void LevelsStandOnce(Check& check) {
    const Tables tables = ReadCareerTables();
    std::set<int> ids;
    // The insertion fails on an id already seen, so an id that stands three times is reported
    // twice.
    for (const Level& level : tables.Levels)
        if (!ids.insert(level.Id).second)
            check.Fail("levels.csv", 0, {}, rt::Format("level {0} belongs to two scenes", level.Id));
}

void SeasonsOfferClubsAndNumbers(Check& check) {
    const Tables tables = ReadCareerTables();
    // Has to be filled before the seasons are read below, since an offer may name a tier.
    std::set<std::string> tiers;
    for (const TableRow row : TableFile("team_rank_tags1.csv")) {
        tiers.insert(row.Text(0));
        // Has comes first so that Text is not asked for a column the row lacks.
        if (!row.Has(1) || row.Text(1).empty())
            check.Fail("team_rank_tags1.csv", row.Number(), "Clubs", "an empty tier");
        // The first column is the tier's name and the clubs follow it; the row ends at the first
        // column it does not have.
        for (int column = 1; row.Has(column); ++column)
            if (!Find(tables.Clubs, row.Text(column)))
                check.Fail("team_rank_tags1.csv", row.Number(), "Clubs", "no such club");
    }
    // Offers that are accepted by name alone, without being looked up among the clubs.
    const std::set<std::string> rules{"Mother_Club", "Mother_League", "Current_League", "History_Club"};
    for (const Season& season : tables.Seasons) {
        // Row 1 is the header and seasons count from 1, so season 1 stands in row 2.
        const size_t row = season.Id + 1;
        // Only numbers above 0 count as choices. Longer lists pass as long as exactly nine entries
        // are positive, and the club's and the nation's numbers are judged separately.
        for (const auto* numbers : {&season.NumberChoice, &season.NationNumberChoice})
            if (std::ranges::count_if(*numbers, [](int number) { return number > 0; }) != 9)
                check.Fail("seasons.csv", row, "NumberChoice", "nine numbers");
        if (!season.LegendaryNumber || !season.LegendaryNationNumber)
            check.Fail("seasons.csv", row, "NumberChoice", "one number is a legend's");
        // An empty offer is passed over. Anything else must be a rule, begin with Mother_League_,
        // be a tier or be the id of a club; what follows Mother_League_ is not looked at.
        for (const std::string& offer : season.ClubIds)
            if (!offer.empty() && !rules.contains(offer) && !offer.starts_with("Mother_League_") &&
                !tiers.contains(offer) && !Find(tables.Clubs, offer))
                check.Fail("seasons.csv", row, "Club", "nobody knows what " + offer + " offers");
    }
}

void ClubsHaveTheirPlaces(Check& check) {
    const Tables tables = ReadCareerTables();
    for (const Club& club : tables.Clubs) {
        // The row comes from the club's position in the vector: index 0 is row 2, below the
        // header. This needs the loop variable to stay a reference, as a copy would have an
        // unrelated address.
        const size_t row = static_cast<size_t>(&club - tables.Clubs.data()) + 2;
        const auto fail = [&](const char* column, const std::string& why) {
            check.Fail("clubs.csv", row, column, why);
        };
        if (club.IsNationalTeam()) continue;
        const Competition* own = Find(tables.Competitions, club.CompId);
        // The link must hold from both sides: the club names a competition, and that competition
        // lists the club.
        if (!own || std::find(own->Clubs.begin(), own->Clubs.end(), club.Id) == own->Clubs.end())
            fail("CompId", "its league does not list it");
    }
    // Each nation needs both a National_ team under its id and a second one with _Women at the
    // end.
    for (const Nation& nation : tables.Nations)
        for (const char* suffix : {"", "_Women"})
            if (!Find(tables.Clubs, "National_" + nation.Id + suffix))
                check.Fail("clubs.csv", 0, {}, "no team National_" + nation.Id + suffix);
}

void FirstClubsDiffer(Check& check) {
    const Tables tables = ReadCareerTables();
    // Raised at the top of the loop, before anything can fail, so the first choice is row 2, below
    // the header.
    size_t row = 1;
    for (const Season1& choice : tables.Season1s) {
        ++row;
        std::set<std::string> flags;
        for (const auto& id : choice.ClubIds) {
            const Club* club = Find(tables.Clubs, id);
            if (!club) {
                check.Fail("nation_league.csv", row, "Club", "no club " + id);
                // An unknown club is reported and left out of the comparison; the rest of the row
                // is still checked.
                continue;
            }
            // Two flags count as equal when the type and the r, g and b of the first colour agree.
            // The second colour is not part of the key, so flags that differ in it alone are
            // reported. A flag without colours is compared by its type.
            std::string flag = club->TourFlagType;
            if (club->TourFlagColor)
                for (float part : {club->TourFlagColor->first.r, club->TourFlagColor->first.g,
                                   club->TourFlagColor->first.b})
                    flag += rt::Format(" {0}", part);
            // The set is made anew for every row, so the same flag may appear again in another
            // choice.
            if (!flags.insert(flag).second)
                check.Fail("nation_league.csv", row, "Club", "two clubs with one flag");
        }
    }
}

void KitsAreComplete(Check& check) {
    const Tables tables = ReadCareerTables();
    std::set<int> kits{998, 9999, 19999};   // the vests
    // The second kit has the first one's number plus 10000: a club with AvatarId 12 needs 12.csv
    // and 10012.csv.
    for (const Club& club : tables.Clubs) kits.insert({club.AvatarId, club.AvatarId + 10000});
    // The third kit, 20012 for the same club, is optional. It joins the set only if its file
    // exists, and then has to be as complete as the others.
    for (const Club& club : tables.Clubs)   // only who needs one has a third
        if (const int third = club.AvatarId + 20000;
            check.Exists(folder + rt::Format("teamAvatar/{0}.csv", third)))
            kits.insert(third);
    for (const int id : kits) {
        const std::string file = rt::Format("teamAvatar/{0}.csv", id);
        if (!check.Exists(folder + file)) {
            check.Fail(file, 0, {}, "missing");
            continue;
        }
        size_t players = 0;
        // The counter is compared before it rises, so only the second row has its coat tested, and
        // that list must hold three entries. Every row is counted all the same.
        for (const TableRow row : TableFile(file))
            if (players++ == 1 && row.List(1).size() != 3)
                check.Fail(file, row.Number(), "coat", "needs two colours");
        // First kits and the vests 998 and 9999 need 14 rows; second and third kits and 19999 need
        // 11. The legends come as a pair or not at all: 14 or 16 rows pass, 15 do not.
        const size_t expected = id < 10000 ? 14 : 11;   // two legends may follow
        if (players != expected && players != expected + 2)
            check.Fail(file, 0, {}, rt::Format("{0} rows, not {1}", players, expected));
    }
}

void TextsExist(Check& check) {
    const Tables tables = ReadCareerTables();
    // An empty id means that no text is wanted and passes; any other must be a key of
    // tables.Strings.
    const auto need = [&](const char* file, const std::string& id) {
        if (!id.empty() && !tables.Strings.contains(id)) check.Fail(file, 0, {}, "no text " + id);
    };
    for (const Club& club : tables.Clubs) need("clubs.csv", club.NameStr);
    for (const Competition& competition : tables.Competitions) need("competitions.csv", competition.NameStr);
    for (const Season& season : tables.Seasons) need("seasons.csv", season.SeasonTitleStr);
    for (const auto* scenes :
         {&tables.Scenes, &tables.DailyScenes, &tables.MinigameScenes, &tables.InstanceScenes})
        for (const Scene& scene : *scenes)
            for (const auto& id : {scene.StartStr, scene.CommentStr, scene.NewsStr, scene.InfoStr,
                                   scene.TitleStr, scene.Title})
                need("scenes.csv", id);
    for (const auto& [type, lines] : tables.PlotStrings)
        for (const PlotString& line : lines) need("plot_strings.csv", line.Id);
    // These ids come from the game's code instead of a table, so a change there can make this rule
    // fail with the tables untouched.
    for (const char* id : LegendaryScheduleName) need("legendary_competitions.csv", id);
    for (const char* id : InfoStrs) need("scenes.csv", id);
}

void LegendsCanBeChosen(Check& check) {
    const Tables tables = ReadCareerTables();
    std::set<LegendaryType> types;
    int expected = 0;
    for (const LegendarySeason& season : tables.LegendarySeasons) {
        // The expected id rises with every row, so expected + 1 is also the row in the file. With
        // ids 1, 2, 4 the third season fails, as 3 was expected, and is reported at row 4.
        if (season.Id != ++expected)
            check.Fail("legendary_seasons.csv", expected + 1, "Id", "ids count from 1");
        types.insert(season.Type);
        // A club on offer needs an entry in the legendary competitions that has both this season's
        // competition and this club; a match in only one of the two does not count.
        for (const auto& club : season.ClubChoices)
            if (std::none_of(tables.LegendaryCompetitions.begin(), tables.LegendaryCompetitions.end(),
                             [&](const LegendaryCompetition& way) {
                                 return way.CompId == season.CompId && way.ClubId == club;
                             }))
                check.Fail("legendary_seasons.csv", expected + 1, "Club", club + " has no matches there");
    }
    // The cup of clubs is asked for by its type, while any second type satisfies the other half.
    if (!types.contains(LegendaryType::ChampionLeague) || types.size() < 2)
        check.Fail("legendary_seasons.csv", 0, {}, "needs a cup of clubs and one of nations");
}

void TuningTablesAscend(Check& check) {
    // The end of the career as the tables give it, so the tuning tables must grow along when
    // scenes are added.
    const int last = ReadCareerTables().MaxScene;
    struct Table {
        const char* file;
        bool hasZero;   // a rank 0, for players without one
        // The last key may be higher. With 0 the table needs at least one row, and its last key
        // must not be negative.
        int atLeast;    // last key
    };
    const Table all[] = {
        {"sub_level_difficulty_by_rank.csv", true, 0},
        {"sub_level_freerewind_by_rank.csv", true, 0},
        {"sub_level_formation_by_rank.csv", true, 0},
        {"level_standard_failed_times.csv", false, last},
        {"adjust_difficulty_userdata.csv", false, last},
        {"daily_challenge_dynamic_difficulty.csv", true, 0},
        {"auto_difficulty_deflect_direction1.csv", false, last + 1},
        {"auto_difficulty_champion_plan.csv", false, 0},
    };
    // The binding follows the order of the members in Table, so that order and this line must
    // change together.
    for (const auto& [file, hasZero, atLeast] : all) {
        std::vector<int> keys;
        for (const TableRow row : TableFile(file)) {
            // Equal keys fail too. Each row is compared with the one right before it, even if that
            // one failed: of 1, 5, 3, 4 only the 3 is reported.
            if (!keys.empty() && row.NeedInt(0) <= keys.back())
                check.Fail(file, row.Number(), "0", "must rise");
            keys.push_back(row.NeedInt(0));
        }
        if (hasZero && std::find(keys.begin(), keys.end(), 0) == keys.end())
            check.Fail(file, 0, {}, "needs a row 0");
        // The test for an empty table comes first, because back() needs an element.
        if (keys.empty() || keys.back() < atLeast)
            check.Fail(file, 0, {}, rt::Format("must reach {0}", atLeast));
    }
}

void TheRoadRotates(Check& check) {
    const Tables tables = ReadCareerTables();
    // Maps a chapter to the last scene seen in it; in the instance scenes the SeasonId is the
    // chapter.
    std::map<int, int> lastScene;
    for (const Scene& scene : tables.InstanceScenes) {
        const auto known = lastScene.find(scene.SeasonId);
        // Within a chapter the ids must rise by exactly 1: 11, 12, 13 pass, while 11, 13 fails at
        // 13. A chapter's first scene has nothing before it and may start anywhere.
        if (known != lastScene.end() && known->second != scene.Id - 1)
            check.Fail("scenes2022.csv", RowOf(scene), "SeasonId",
                       "the scenes of a chapter follow each other");
        lastScene[scene.SeasonId] = scene.Id;
    }
    std::set<int> chapters;
    int days = 0;
    for (const TableRow row : TableFile("champion_road_rotation.csv")) {
        ++days;
        chapters.insert(row.NeedInt(1));
        // Relies on the loop above having seen all instance scenes, as any chapter with a scene
        // has an entry by then.
        if (!lastScene.contains(row.NeedInt(1)))
            check.Fail("champion_road_rotation.csv", row.Number(), "Chapter", "has no scenes");
    }
    // Chapters are counted without repeats and days by rows, so a chapter may return within the
    // rotation.
    if (chapters.size() < 10 || days < 14)
        check.Fail("champion_road_rotation.csv", 0, {}, "needs 10 chapters over 14 days");
    if (tables.MinigameScenes.size() != 30) check.Fail("scenes3001.csv", 0, {}, "needs exactly 30 scenes");
}

/// Any other would be drawn at random.
void WeathersExist(Check& check) {
    const Tables tables = ReadCareerTables();
    // Both bounds are included, so 0 passes here as well as 1 to weatherCount.
    for (const auto* scenes :
         {&tables.Scenes, &tables.DailyScenes, &tables.MinigameScenes, &tables.InstanceScenes})
        for (const Scene& scene : *scenes)
            if (scene.Climate < 0 || scene.Climate > weatherCount)
                check.Fail("scenes.csv", 0, {},
                           rt::Format("match {0} has the weather {1}; they go from 1 to {2}", scene.Id,
                                      scene.Climate, weatherCount));
}

/// Where one is missing, the match would go on without a word; what no row names is never seen.
void CelebrationsHaveTheirCutscenes(Check& check) {
    ReadCelebrations("celebrations.csv");   // refuses what the game could not read
    const std::string celebrations = "TimeLineResources/Timeline/celebration";
    std::set<std::string> named;
    for (const TableRow row : TableFile("celebrations.csv")) {
        // The first column serves as both folder and file name, below the folder from the second:
        // knee_slide in excited becomes excited/knee_slide/knee_slide.json.
        const std::string file = rt::Format("{0}/{1}/{2}/{2}.json", celebrations, row.Text(1), row.Text(0));
        named.insert(file);
        if (!check.Exists(file))
            check.Fail("celebrations.csv", row.Number(), "timeline",
                       "no cutscene in celebration/" + row.Text(1));
    }
    // The opposite direction, which needs the set of names complete. Paths are compared as text,
    // so the ones built above must be spelled exactly as List returns them.
    for (const std::string& file : check.List(celebrations, ".json"))
        if (!named.contains(file)) check.Fail(file, 0, {}, "no row of celebrations.csv names it");
}

/// The game asks for the occasion only when every row names one. Less than three of a kind are soon known.
void EachOccasionHasItsCelebrations(Check& check) {
    using Occasion = CelebrationNewType;
    const std::vector<Celebration> all = ReadCelebrations("celebrations.csv");
    // A single row without an occasion is a fault, however many occasions the other rows cover.
    for (const Celebration& one : all)
        if (std::ranges::count(one.NewType, Occasion::none))
            check.Fail("celebrations.csv", 0, "newTypes", one.Timeline + " names no occasion");
    constexpr int least = 3, men = 1, women = 2;
    // The occasion none is left out of this list, since the loop above already refuses it.
    for (const Occasion occasion : {Occasion::assist, Occasion::goal, Occasion::behind, Occasion::lastgoal,
                                    Occasion::super, Occasion::lastwinning, Occasion::sorry})
        for (const int gender : {men, women})
            if (const auto count = std::ranges::count_if(all,
                                                         [&](const Celebration& one) {
                                                             // A celebration with gender 0 counts for men and for
                                                             // women. Two of those and one for women alone make
                                                             // three for women but only two for men, so the men's
                                                             // side is reported.
                                                             return std::ranges::count(one.NewType,
                                                                                       occasion) &&
                                                                    (one.Gender == 0 || one.Gender == gender);
                                                         });
                count < least)
                check.Fail("celebrations.csv", 0, "newTypes",
                           rt::Format("{0} of {1} for {2}", count, CelebrationNewTypeTexts[int(occasion)],
                                      gender == men ? "men" : "women"));
}

/// The slots of the shelf in the match, by name.
std::set<std::string> ItemSlots(const nlohmann::json& node) {
    std::set<std::string> names;
    // A node without children yields an empty list and ends the descent. The name is read from a
    // const node, where nlohmann/json requires the key to exist, so every node that has children
    // needs a name.
    for (const auto& child : node.value("children", nlohmann::json::array()))
        if (node["name"] == "Slots")
            names.insert(child["name"].get<std::string>());
        else
            names.merge(ItemSlots(child));
    return names;
}

/// What an item needs beside its row in the code.
void ItemsAreWhole(Check& check) {
    const std::string hud = "Scenes/UI/InGame.json";
    // Without the scene file the optional stays empty and only the test for slots is dropped;
    // matches and texts are still checked.
    const auto slots =
        check.Exists(hud) ? std::optional(ItemSlots(nlohmann::json::parse(check.Read(hud)))) : std::nullopt;
    const auto firstColumn = [](const std::string& file) {
        std::set<std::string> ids;
        for (const TableRow row : TableFile(file)) ids.insert(row.Text(0));
        return ids;
    };
    const auto matches = firstColumn(plan + "item_config.csv"), texts = firstColumn("ui_string.csv");
    // The list of items comes from the game's code, so an item added there fails here until its
    // match, slot and texts exist.
    for (const std::string_view text : ItemIDTexts) {
        const std::string name(text);
        if (!matches.contains(name)) check.Fail("item_config.csv", 0, "item", name + " never opens");
        if (slots && !slots->contains(name))
            check.Fail("assets/ui/parts/ItemShelf.json", 0, "Slots", name + " has no slot");
        // Texts are looked up in lower case, while matches and slots need the name as it is
        // written: an item Foo needs item_name_foo, item_desc_foo and item_guide_foo.
        for (const char* kind : {"item_name_", "item_desc_", "item_guide_"})
            if (!texts.contains(kind + rt::ToLower(name)))
                check.Fail("assets/text/en.txt", 0, {}, "no text " + (kind + rt::ToLower(name)));
    }
}

void QuestionsHaveTheirAnswer(Check& check) {
    // Complete before the search begins, so a question and its answer may stand in any order. For
    // an id that occurs twice the later row is kept.
    std::map<std::string, size_t> rows;
    for (const TableRow row : TableFile("ui_string.csv")) rows[row.Text(0)] = row.Number();
    // Both directions are tried with the same ending: faq_question3 needs faq_answer3, and an
    // answer without its question fails as well.
    for (const auto& [id, row] : rows)
        for (const auto& [one, other] :
             {std::pair{"faq_question", "faq_answer"}, {"faq_answer", "faq_question"}})
            if (id.starts_with(one) && !rows.contains(other + id.substr(std::string_view(one).size())))
                check.Fail("ui_string.csv", row, "text", id + " has no " + other);
}

void NothingReplacesTheCareer(Check& check) {
    for (const char* file :
         {"gamedata/B/levels-1.csv", "gamedata/B/scenes-1.csv", "gamedata/B/seasons-1.csv"})
        if (check.Exists(folder + file)) check.Fail(file, 0, {}, "would replace the career");
}

}   // namespace

// The paths are built from the strings at the top of the file, which are set up during static
// initialisation, so this must not be called while another file's globals are still being
// initialised. A rule takes part only if it is listed here.
std::vector<Rule> TableRules() {
    const std::vector<std::string> career{folder + plan + "scenes.csv"};
    return {
        {"the tables fit together", career, FitTogether},
        {"every season has twenty scenes, and every scene a level", career, SeasonsAreTwentyScenesLong},
        {"the career begins with eight trainings and trials", career, TheCareerBeginsWithTrials},
        {"a level belongs to one scene", career, LevelsStandOnce},
        {"every kind of match can be played", career, KindsOfMatchCanBePlayed},
        {"opponents exist in every competition", career, OpponentsExist},
        {"seasons offer clubs and nine numbers", career, SeasonsOfferClubsAndNumbers},
        {"clubs have a league, and nations two teams", career, ClubsHaveTheirPlaces},
        {"the first clubs of a nation differ", career, FirstClubsDiffer},
        {"every team has two kits", career, KitsAreComplete},
        {"the weather of every match exists", career, WeathersExist},
        {"every text of the career exists", career, TextsExist},
        {"legendary tournaments can be played", career, LegendsCanBeChosen},
        {"tuning tables rise and reach the end of the career", career, TuningTablesAscend},
        {"the champion road rotates", career, TheRoadRotates},
        {"events pay items of their collection", career, EventsPayTheirItems},
        {"the prize of every duel rank can be won", career, DuelRanksCanBeLeft},
        {"every badge has a picture",
         {"Assets/GameData/SpriteAtlas/GloryRoom.spriteatlas"},
         BadgesHavePictures},
        {"every celebration has its cutscene",
         {"TimeLineResources/Timeline/celebration/excited/knee_slide/knee_slide.json"},
         CelebrationsHaveTheirCutscenes},
        {"each occasion has its celebrations", {}, EachOccasionHasItsCelebrations},
        {"every item has its match, its slot and its texts", {folder + "ui_string.csv"}, ItemsAreWhole},
        {"each question of the help has its answer", {folder + "ui_string.csv"}, QuestionsHaveTheirAnswer},
        {"no variant replaces the career", career, NothingReplacesTheCareer},
        {"chests pay looks that exist",
         {folder + "collection_avatar_jigsaw_trail_1.csv"},
         ChestsPayLooksThatExist},
        {"every card has a name and a picture",
         {folder + "card_collection_event_1.csv",
          "Assets/UI/CardCollection/SpritesEvent/Event_1/card_1_1.png"},
         CardsHaveNameAndPicture},
    };
}

}   // namespace content
