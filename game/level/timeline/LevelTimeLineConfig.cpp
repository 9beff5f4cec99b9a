/*
 * Turns a situation in the match or the menu into the path of a scene. A name is taken from a
 * constant list at random, in turn or by a rule, and `FullPath` looks up its path. The turns are
 * kept in the save, so asking for such a cutscene already moves on to the next. The menu's
 * cutscenes come from a table instead, which is kept after reading, together with one options
 * object for each row.
 */
#include "game/level/timeline/LevelTimeLineConfig.h"

#include <algorithm>
#include <map>

#include "game/foundation/Extentions.h"
#include "game/foundation/Util.h"
#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

// The turn keys below name entries in the save; under a changed key the turns begin at the first
// name again.
constexpr const char* vestPlanKey = "TeamVestPlan";
constexpr const char* penaltyTurnKey = "penalty_tl_index";
constexpr const char* trainingTurnKey = "training_tl_index";
constexpr const char* kickOffTurnKey = "kickoff_tl_index";
constexpr const char* winTurnKey = "win_tl_index";
// Table rows for seasons count from 1, so this key cannot collide with them; it also sorts before
// them all.
constexpr int legendarySeasonKey = -1;

using MenuTimelines = std::map<int, LevelTimeLineConfig::MenuTimeline>;
rt::Static<MenuTimelines> seasonMainTimeline;

/// Read at the first use, and again for as long as the paths are not loaded.
const MenuTimelines& SeasonTimelines() {
    MenuTimelines& seasons = *seasonMainTimeline;
    if (!seasons.empty()) return seasons;
    int place = 0;
    for (const auto& row : Common::Util::ReadCsv("mainmeu_timeline.csv", true)) {   // sic
        // Row 0 is the legendary one, row 1 is season 1, and so on. Skipped rows are counted too:
        // if row 2 is commented out, row 3 still belongs to season 3.
        const int key = place == 0 ? legendarySeasonKey : place;
        ++place;
        if (row.size() < 4 || row[0].starts_with("//")) continue;
        std::string path = LevelTimeLineConfig::FullPath(row[0]);
        if (path.empty()) continue;
        // The fourth column turns `AutoUnLoad` off only if it reads "false", in upper or lower
        // case; an empty cell leaves it on. The options are shared, so a change made by one user
        // is seen by the next.
        seasons[key] = {std::move(path), std::make_shared<TimeLineLoadParameter>(TimeLineLoadParameter{
                                             .enableLod = false,
                                             .enablePlaneShadow = false,
                                             .canSKip = false,
                                             .AutoUnLoad = rt::ToLower(row[3]) != "false",
                                             .DirectorWrapMode = rt::Director::Wrap::Loop,
                                             .AutoUnLoadPrevious = false,
                                         })};
    }
    return seasons;
}

/// The last row stands in for a season that has none.
LevelTimeLineConfig::MenuTimeline SeasonTimeline(int key) {
    const MenuTimelines& seasons = SeasonTimelines();
    if (seasons.empty()) return {};
    const auto found = seasons.find(key);
    // The map is sorted, so its last entry has the highest key: with -1, 1, 2 and 3 present,
    // season 7 gets the one of season 3.
    return found != seasons.end() ? found->second : seasons.rbegin()->second;
}

template <size_t Count>
std::string AnyTimelineOf(const LevelTimeLineConfig::Names<Count>& names) {
    return LevelTimeLineConfig::FullPath(Common::Extentions::RandomGet(names));
}

/// `turnKey` keeps in the save whose turn it is.
template <size_t Count>
std::string NextTimelineOf(const LevelTimeLineConfig::Names<Count>& names, const char* turnKey) {
    constexpr int count = Count;
    // A negative saved value counts as 0, and one too large for the list is wrapped. With three
    // names and a saved 2, the third is returned and 0 is stored.
    const int turn = std::max(EasySave::GetInt(turnKey, 0), 0) % count;
    EasySave::SetInt(turnKey, (turn + 1) % count);
    return LevelTimeLineConfig::FullPath(names[turn]);
}

}   // namespace

std::string LevelTimeLineConfig::FullPath(std::string_view name) {
    return PZ::GameData::TimelineConfigHelper::GetFullPathByName(std::string(name));
}

// The checks run from the special to the general. Scene 2 shows the coach only while the progress
// is also 2, and daily levels leave out the coach altogether. The "trial" cutscene belongs to
// trainings that are not trials; a trial gets an ordinary admission.
std::string LevelTimeLineConfig::GetAdmissionTimeLine(int sceneId) {
    if (!PZ::CurrentMode().DailyLevels()) {
        if (sceneId == 2 && GameProgress::Progress() == 2) return FullPath("coach_teaching");
        if (sceneId == 3 || sceneId == 4) return FullPath("coach_teaching_2");
    }
    if (PZ::GameData::IsTraining(sceneId) && !PZ::GameData::IsTrial(sceneId)) return FullPath("trial");
    return AnyTimelineOf(admissionTimelines);
}

std::string LevelTimeLineConfig::GetKickOffTimeline() {
    return NextTimelineOf(kickOffTimelines, kickOffTurnKey);
}

std::string LevelTimeLineConfig::GetNationalTimeline() {
    return AnyTimelineOf(nationalTimeline);
}

std::string LevelTimeLineConfig::GetFreekickTimeline(float angle) {
    // An angle of 45 gives "freekick_gk", -45 gives "freekick_gk_left", and everything from -30 to
    // 30, both included, gives "freekick_gk_middle".
    return FullPath(freeKickTimeline[angle > 30 ? 0 : angle < -30 ? 1 : 2]);
}

std::string LevelTimeLineConfig::GetPenaltyKickTimeLine() {
    return NextTimelineOf(penaltyKickTimeLine, penaltyTurnKey);
}
std::string LevelTimeLineConfig::GetTrainingEndTimeline() {
    return NextTimelineOf(trainingEndTimelines, trainingTurnKey);
}

std::string LevelTimeLineConfig::GetLevelWinTimeLine() {
    // Home and away share one turn, which works because both lists have four names. After
    // "win_fans" at home, the next win away shows "win2".
    return NextTimelineOf(MatchDay::IsHome() ? endMatchWinTimelines : awayWinTimelines, winTurnKey);
}
std::string LevelTimeLineConfig::GetLevelFlatTimeLine() {
    return AnyTimelineOf(endMatchFlatTimelines);
}
std::string LevelTimeLineConfig::GetLevelLoseTimeLine() {
    return AnyTimelineOf(endMatchLoseTimelines);
}
std::string LevelTimeLineConfig::GetEndLeagueTimeline() {
    return AnyTimelineOf(endLeagueTimeline);
}
std::string LevelTimeLineConfig::GetLevelLeaveTimeline() {
    return AnyTimelineOf(MatchDay::IsHome() ? leaveMatchTimelines : leaveAwayTimelines);
}

std::string LevelTimeLineConfig::GetOppoLegendTimeline() {
    const int pick = Common::Util::RandomGet(PZ::CurrentMode().MatchSceneId, meetTimelines.size());
    // A negative pick would be no valid index and falls back to the first name.
    return FullPath(meetTimelines[std::max(pick, 0)]);
}

std::string LevelTimeLineConfig::GetOlympicMedalTimeline(int rank) {
    // Other ranks have no ceremony here and get the empty path.
    return rank == 0 || rank == 1 ? FullPath(olympicGoldMedalTimelines[rank]) : "";
}

LevelTimeLineConfig::MenuTimeline LevelTimeLineConfig::GetMainMenuTimelineBySeason(int seasonId) {
    // Seasons after the one that contains the highest scene use the legendary row. If that one has
    // the id 12, season 12 still looks for its own row and season 13 takes the legendary one.
    const auto* last = PZ::GameData::GetSeasonByProgress(PZ::ABTest::MaxSceneId(), {});
    return SeasonTimeline(last && seasonId > last->Id ? legendarySeasonKey : seasonId);
}

LevelTimeLineConfig::MenuTimeline LevelTimeLineConfig::GetCurrentMainMenuTimeline() {
    const auto* season = PZ::GameData::GetSeasonByProgress(GameProgress::Progress(), {});
    // Progress that belongs to no season also leads to the legendary row.
    return season ? GetMainMenuTimelineBySeason(season->Id) : GetLegendaryMatchMainMenuTimeline();
}

LevelTimeLineConfig::MenuTimeline LevelTimeLineConfig::GetLegendaryMatchMainMenuTimeline() {
    return SeasonTimeline(legendarySeasonKey);
}

// The paths are looked up anew at each call, so the result should be kept by whoever needs it
// often.
std::vector<std::string> LevelTimeLineConfig::EnableHeroHeightTimelines() {
    std::vector<std::string> paths;
    for (const char* name : {"admission_1",
                             "admission_2",
                             "kickoff_word",
                             "kickoff_face",
                             "kickoff_whistle",
                             "w1",
                             "cup_2nd",
                             "cup_2nd_medal",
                             "olympic_gold_medal",
                             "l1",
                             "l2",
                             "l1_away",
                             "l2_away",
                             "d1",
                             "coach_teaching",
                             "trial",
                             "cup_enter_field_open_scene",
                             "national_anthem",
                             "tifo",
                             "national_show_flag"})
        paths.push_back(FullPath(name));
    return paths;
}

bool LevelTimeLineConfig::KeepsHeroHeight(std::string_view path) {
    // Whole paths are compared, so a bare name such as "w1" is not recognised unless it is its own
    // path.
    return std::ranges::count(EnableHeroHeightTimelines(), path) > 0;
}

int LevelTimeLineConfig::TeamVestPlan() {
    // The plan is an index into the two entries of `TeamVestColors`, so a stored 5 is read as 1.
    return std::clamp(rt::Settings::GetInt(vestPlanKey), 0, 1);
}

void LevelTimeLineConfig::SetTeamVestPlan(int plan) {
    rt::Settings::SetInt(vestPlanKey, std::clamp(plan, 0, 1));
}
