/*
 * Checks the scene tables of the plan folder: which opponents a season meets, how often, on which
 * side and in which order of stages. Each table becomes a SceneTable, which parses its rows into
 * Fixtures and writes layout findings into a section shared by all tables. CheckOrderId then runs
 * once per fixture group, sorts the matching scenes by season and chooses its rules by the table's
 * layout. Badly named types or stages throw instead of being reported.
 */
#include "game/devtools/checker/CheckToolsUtil.h"

#include <algorithm>
#include <map>

#include "game/devtools/checker/CheckTables.h"
#include "game/gamedata/EnumNames.h"
#include "game/gamedata/career/Competition.h"
#include "game/gamedata/career/MatchType.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using namespace checker;
using PZ::GameData::MatchType;

namespace {

/// Kinds of match that draw their opponents from the same places.
struct FixtureGroup {
    // Both ends belong to the group. Membership is tested on enum values, so the table below
    // relies on the order of MatchType, and an enumerator inserted between the two ends joins the
    // group.
    MatchType first, last;
    // Number of places, counted from 0: with 14, the orderIds 0 to 13 have a slot of their own in
    // CheckOrderId.
    int maxCount;
};
constexpr FixtureGroup fixtureGroups[] = {
    {MatchType::friendly_match, MatchType::friendly_match, 14},
    {MatchType::league, MatchType::league_cup_final, 32},
    {MatchType::club_champion_cup, MatchType::club_champion_cup_knockout_final, 20},
    {MatchType::world_cup_qualifier, MatchType::world_cup_qualifier_promoted, 5},
    {MatchType::olympic_games_qualifier, MatchType::olympic_games_qualifier_promoted, 5},
    {MatchType::continental_cup_qualifier, MatchType::continental_cup_qualifier_promoted, 5},
    {MatchType::world_cup_group, MatchType::world_cup_group_promoted, 4},
    {MatchType::olympic_games_group, MatchType::olympic_games_group_promoted, 4},
    {MatchType::continental_cup_group, MatchType::continental_cup_group_promoted, 4},
    {MatchType::world_cup_knockout, MatchType::world_cup_final, 16},
    {MatchType::olympic_games_knockout, MatchType::olympic_games_knockout_final, 16},
    {MatchType::continental_cup_knockout, MatchType::continental_cup_knockout_final, 16},
};

constexpr std::string_view matchTypeNames[] = {MATCH_TYPES(ENUM_TEXT)};
constexpr std::string_view stageNames[] = {
    "None",         "CompName_Qualifier", "CompName_Group_Stage",  "CompName_Round16",
    "CompName_QTR", "CompName_Semi",      "CompName_Bronze_Final", "CompName_Final"};

struct Fixture {
    int Id = 0;
    // Stays as it is when the type cell of a row is empty.
    MatchType Type = MatchType::league;
    int season = 0;
    std::vector<int> OrderId, MyOrderId;
    bool IsHome = false;
    std::string CompId;

    std::string_view TypeName() const {
        // The names start with the type right after prize_goldenboot: that type gives index 0, the
        // next one 1. Read applies the same offset in reverse, so the two have to change together.
        return matchTypeNames[static_cast<int>(Type) - static_cast<int>(MatchType::prize_goldenboot) - 1];
    }
};
using Fixtures = std::vector<const Fixture*>;

// Throws on an unknown name, and nothing here catches it, so one misspelt cell ends the whole
// check. The bounds are tested too because Read turns the result into a MatchType that TypeName
// later uses as an index.
int PlaceIn(std::span<const std::string_view> names, const std::string& text) {
    const auto place = PZ::GameData::FindEnum(names, text);
    if (!place || *place < 0 || *place >= std::ssize(names)) throw rt::Error("unknown name: " + text);
    return *place;
}

std::vector<int> StrictList(const std::string& cell) {
    std::vector<int> numbers;
    for (const std::string& piece : rt::Split(cell, '|')) numbers.push_back(Strict(piece));
    return numbers;
}

// Decides by parts of the type's name. "semi_final" also contains "final", so the final has to
// rule out "semi", and the two early rounds rule out "final": a type with both "knockout" and
// "final" fits CompName_Final but not CompName_Round16.
bool IsStageOf(const std::string& type, const std::string& stage) {
    if (stage == "CompName_Qualifier") return Has(type, "qualifier");
    if (stage == "CompName_Group_Stage") return Has(type, "group");
    if (stage == "CompName_Final") return Has(type, "final") && !Has(type, "semi");
    if (stage == "CompName_Semi") return Has(type, "semi_final");
    return (stage == "CompName_Round16" || stage == "CompName_QTR") &&
           (Has(type, "knockout") || type == "league_cup") && !Has(type, "final");
}

/// One table of scenes. Those of the career name only an opponent's place; those of the events also the
/// player's, and their competition.
class SceneTable {
public:
    // Keeps a reference to competitions, which therefore must outlive the table. Layout findings
    // are added to the caller's section while the rows are read; findings about places wait for
    // CheckOrderId.
    SceneTable(const std::string& table, const std::vector<PZ::GameData::Competition>& competitions,
               Section& layout)
        : variant(VariantOf(table, "scenes")), competitions(competitions) {
        int number = -1;
        isNumbered = variant == "3001" || (rt::TryParse(variant, number) && number >= 0 && number <= 8);
        // Has to be known before the first Read, which picks its columns by it.
        isNewLayout = isNumbered || ShiftOf(variant) > 0;
        // Starting at 1 means that a table opening in season 1 has no change of season on its
        // first row.
        int lastSeason = 1;
        for (const Row& row : RowsOf(table)) {
            // This reference holds only until the next emplace_back. Pointers into scenes are
            // taken in CheckOrderId, when the list no longer grows.
            const Fixture& scene = scenes.emplace_back(Read(row));
            if (!isNewLayout) CheckStage(row, layout);
            if (scene.season != lastSeason && scene.Type == MatchType::training_star)
                layout.Add("first scene in season is training_star! {0} scenes{1}", row[0], variant);
            lastSeason = scene.season;
        }
    }

    // The map puts the seasons in ascending order, while the scenes within a season keep the order
    // of the table, which the check of the stage sequence depends on.
    std::string CheckOrderId(const FixtureGroup& group) const {
        std::map<int, Fixtures> seasons;
        for (const Fixture& scene : scenes)
            if (scene.Type >= group.first && scene.Type <= group.last)
                seasons[scene.season].push_back(&scene);
        Section report;
        for (const auto& [season, fixtures] : seasons) {
            isNewLayout ? CheckInCompetitions(fixtures, report)
                        : CheckPlacesAndStages(fixtures, group.maxCount, report);
            std::vector<Fixtures> meetings(static_cast<size_t>(group.maxCount));
            // Only the first opponent of a scene is counted. A negative orderId becomes a huge
            // size_t, so it fails the same bounds test as one that is too large and is left out.
            for (const Fixture* scene : fixtures)
                if (const auto place = static_cast<size_t>(scene->OrderId[0]); place < meetings.size())
                    meetings[place].push_back(scene);
            // At least one place has to stay unused. With four places, the opponents 0, 1 and 3
            // pass, while 0, 1, 2 and 3 together are reported.
            if (!isNumbered && std::ranges::none_of(meetings, &Fixtures::empty))
                report.Add("there is no displacement orderId in seasonId: {0}, matchType: {1} in scenes{2}\n",
                           season, fixtures[0]->TypeName(), variant);
            for (size_t place = 0; place < meetings.size() && !isNewLayout; ++place)
                CheckMeetings(meetings[place], place, season, report);
        }
        return report.Finish();
    }

private:
    Fixture Read(const Row& row) const {
        const int shift = ShiftOf(variant);
        Fixture scene{
            .Id = Strict(Cell(row, 0)), .season = Strict(Cell(row, 2)), .OrderId = StrictList(Cell(row, 3))};
        if (!row[1].empty())
            scene.Type = MatchType(PlaceIn(matchTypeNames, row[1]) +
                                   static_cast<int>(MatchType::prize_goldenboot) + 1);
        scene.IsHome = rt::ToLower(Cell(row, 4 + shift)) == "true";
        // The result is dropped: the call is there to throw on a stage that is not in stageNames,
        // so CheckStage only has to judge whether a known stage suits the type.
        if (!Cell(row, 8).empty() && !isNewLayout) PlaceIn(stageNames, row[8]);
        if (!isNewLayout) return scene;
        scene.MyOrderId = StrictList(row[4]);
        scene.CompId = Cell(row, 22 + shift);
        return scene;
    }

    void CheckStage(const Row& row, Section& layout) const {
        const std::string &type = row[1], &stage = row[8];
        // Works on the text of the cells, not on the parsed type. A row without "cup" in its type
        // must leave the stage empty; a cup row must name one that fits.
        if (!Has(type, "cup")) {
            if (!stage.empty())
                layout.Add("scene {0} shouldn't have InfoStr in scenes{1}\n", row[0], variant);
        } else if (stage.empty()) {
            layout.Add("scene {0} don't have InfoStr in scenes{1}\n", row[0], variant);
        } else if (!IsStageOf(type, stage)) {
            layout.Add("scene {0} InfoStr is incorrect in scenes{1}\n", row[0], variant);
        }
    }

    void CheckInCompetitions(const Fixtures& fixtures, Section& report) const {
        for (const Fixture* scene : fixtures) {
            const auto competition =
                std::ranges::find(competitions, scene->CompId, &PZ::GameData::Competition::Id);
            if (competition == competitions.end()) {
                report.Add("cant find comp by id {0}\n", scene->CompId);
                // Without the competition there is no number of clubs to hold the places against.
                continue;
            }
            // Only a single opponent can clash with the player's own place here; longer lists may
            // share places.
            if (scene->OrderId.size() == 1 && scene->OrderId == scene->MyOrderId)
                report.Add("orderId is same to myOrderId in:sceneId{0}, scenes{1}\n", scene->Id, variant);
            // Places count from 0, so in a competition of 20 clubs 19 is the highest one accepted.
            for (const auto* places : {&scene->OrderId, &scene->MyOrderId})
                for (const int place : *places)
                    if (place >= std::ssize(competition->Clubs))
                        report.Add("orderId {0} is illegal at: sceneId{1}, scenes{2}\n", place, scene->Id,
                                   variant);
        }
    }

    void CheckPlacesAndStages(const Fixtures& fixtures, int maxCount, Section& report) const {
        MatchType reached{};
        for (const Fixture* scene : fixtures) {
            if (scene->OrderId[0] >= maxCount)
                report.Add(
                    "orderId {0} is illegal at seasonId: {1}, matchType: {2}, sceneId{3}, maxCount is {4}, "
                    "scenes{5}\n",
                    scene->OrderId[0], scene->season, scene->TypeName(), scene->Id, maxCount, variant);
            if (!Has(scene->TypeName(), "cup")) continue;
            if (scene->Type < reached)
                report.Add("sequence of MatchType is incorrect in scene {0} in scenes{1}\n", scene->Id,
                           variant);
            // The mark never falls, so every cup scene behind the furthest stage is reported: for
            // stages in the order 1, 3, 2, 2 both scenes of stage 2 get a line.
            reached = std::max(reached, scene->Type);
        }
    }

    /// An opponent is met once in a knockout; else once at home and once away.
    void CheckMeetings(const Fixtures& meetings, size_t place, int season, Section& report) const {
        // The name of the type decides the list. A type that fits none of them, such as
        // friendly_match, has no limit on its meetings here.
        Fixtures league, groups, knockouts;
        for (const Fixture* scene : meetings) {
            const std::string_view type = scene->TypeName();
            if (scene->Type == MatchType::league) league.push_back(scene);
            if (Has(type, "qualifier") || Has(type, "group")) groups.push_back(scene);
            if (Has(type, "knockout") || Has(type, "final") || scene->Type == MatchType::league_cup)
                knockouts.push_back(scene);
        }
        const auto add = [&](const char* line) { report.Add(line, place, season, variant); };
        if (league.size() > 2)
            add("league orderId {0} appears time more than twice in season {1} in scenes{2}\n");
        // Sides are compared only for exactly two meetings; a third one has already been reported
        // by the count above.
        if (league.size() == 2 && league[0]->IsHome == league[1]->IsHome)
            add("league orderId {0} same side twice in season {1} in scenes{2}\n");
        if (groups.size() > 1 && groups[0]->Type != groups[1]->Type)
            add("group or qualifier orderId {0} appears time more than twice in season {1} in scenes{2}\n");
        else if (groups.size() > 1 && groups[0]->IsHome == groups[1]->IsHome)
            add("group or qualifier orderId {0} same side twice in season {1} in scenes{2}\n");
        if (knockouts.size() > 1)
            add("knockout orderId {0} appears time more than once in season {1} in scenes{2}\n");
    }

    std::string variant;
    bool isNumbered = false, isNewLayout = false;
    const std::vector<PZ::GameData::Competition>& competitions;
    std::vector<Fixture> scenes;
};

}   // namespace

CheckToolsUtil::Report CheckToolsUtil::CheckOrderIds() {
    const auto tables = ListTables(planFolder, "scenes");
    const auto competitions = PZ::GameData::ReadCompetitions(planFolder + "competitions.csv");
    Report sections;
    Section layout;
    for (const std::string& table : tables) {
        const SceneTable scenes(table, competitions, layout);
        // Adds a section for each group of each table, in the order of fixtureGroups. The layout
        // section can be finished only after this loop, because every SceneTable still adds to it.
        for (const FixtureGroup& group : fixtureGroups) sections.push_back(scenes.CheckOrderId(group));
    }
    sections.push_back(layout.Finish());
    rt::Log::Info("finish orderIds checking!");
    return sections;
}
