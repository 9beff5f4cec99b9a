/*
 * Works out the hero's titles, prizes and clubs from the saved progress and the season tables, and
 * writes them to the save as plain counters. Title and club counts start from zero at each run and
 * overwrite the old numbers, so repeating a run adds nothing twice. The achievement check renews
 * the title counters first, then raises flags and logs an event for each new step. The glory room
 * mark reads one of those flags back from the save.
 */
#include "game/career/map/Titles.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "game/career/entries/MapFeatures.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"

namespace Titles {

namespace {

using PZ::GameData::MatchType;

// A type earns its title only on a passed scene with SeasonRank 1, so an ordinary league match
// adds nothing. The counting loops take both type and key from this table.
constexpr std::pair<MatchType, const char*> championships[] = {
    {MatchType::league, "champion_league"},
    {MatchType::league_cup_final, "champion_league_cup"},
    {MatchType::club_champion_cup_knockout_final, "champion_club_champion_cup"},
    {MatchType::continental_cup_knockout_final, "champion_continental"},
    {MatchType::world_cup_final, "champion_worldcup"}};

// Gives 0 when no season fits the progress; the counting loops then take no season and zeros are
// written.
int LatestSeason() {
    const PZ::GameData::Season* season = PZ::GameData::GetSeasonByProgress(GameProgress::Progress(), {});
    return season ? season->Id : 0;
}

}   // namespace

bool HasNewHonour() {
    return PlayerSeasonDataSave::HasTrophy() &&
           std::ranges::any_of(std::array{saveKey::newBadgeCollected, saveKey::newTrophyCollected,
                                          "new_achievement_collected"},
                               [](const char* key) { return EasySave::GetInt(key, 0) == 1; });
}

// The ceremony belongs to the next scene: for match 20 the cutscenes of scene 21 are searched, and
// the first prize found wins. The lower case matters to countPrize, which looks for "goldenglobe".
std::string PrizeAfter(int sceneId) {
    for (const PZ::GameData::TimelineConfig& cutscene : PZ::GameData::GetTimelineConfigs(sceneId + 1))
        if (cutscene.TimelineType == PZ::GameData::TimelineType::Prize)
            return rt::ToLower(cutscene.Parameter);
    return "goldenglobe";
}

// Goes through the scenes once and saves the sums at the end. Stars are added up on the way, so
// the table must list the scenes season by season, each closed by an id that is a multiple of 20.
void CheckChampionAchievement() {
    if (!PZ::ABTest::Achivement()) return;
    std::map<std::string, int> counts{
        {"golden_globe_count", 0}, {"golden_boy_count", 0}, {"golden_boot_count", 0}};
    for (const auto& [type, key] : championships) counts[key] = 0;
    // Whatever is not a golden globe counts as a golden boy. The golden boot is counted only from
    // the season awards below.
    const auto countPrize = [&](int scene) {
        ++counts[PrizeAfter(scene).find("goldenglobe") != std::string::npos ? "golden_globe_count"
                                                                            : "golden_boy_count"];
    };

    const std::vector<int> stars = LocalDataBase::LevelStarRecords();
    const int latest = LatestSeason(), next = GameProgress::RawProgress();
    int seasonStars = 0;
    for (const PZ::GameData::Scene& scene : PZ::GameData::GetScenes()) {
        if (scene.SeasonId < 1 || scene.SeasonId > latest) continue;
        // With a raw progress of 41, scenes 1 to 40 are passed.
        const bool isPassed = scene.Id < next;
        // Scene 1 has its stars at index 0. The records may be shorter than the table; scenes
        // beyond their end add none.
        if (scene.Id <= std::ssize(stars)) seasonStars += stars[static_cast<size_t>(scene.Id - 1)];
        // A match with a prize ceremony behind it counts as that prize alone; titles are looked
        // for only in the others.
        if (isPassed && PZ::GameData::HavePrize(scene.Id + 1)) {
            countPrize(scene.Id);
        } else if (isPassed && scene.SeasonRank == 1) {
            for (const auto& [type, key] : championships) counts[key] += type == scene.MatchType;
        }
        if (scene.Id % 20 != 0) continue;

        const int needed = PZ::GameData::GetGoldenGlobeConfig(scene.SeasonId);
        const auto holds = [&](MatchType type) {
            return PlayerSeasonDataSave::HasSeasonTrophy(scene.SeasonId, static_cast<int>(type));
        };
        // With activated awards the saved trophies decide, otherwise the stars do: if 30 are
        // needed, 30 are enough and 29 are not. A need of 0 gives no prize.
        if (PZ::SeasonAwardManager::IsActivated(scene.SeasonId)) {
            counts["golden_globe_count"] += holds(MatchType::prize_goldenglobe);
            counts["golden_boot_count"] += holds(MatchType::prize_goldenboot);
        } else if (isPassed && needed > 0 && seasonStars >= needed) {
            countPrize(scene.Id);
        }
        seasonStars = 0;
    }
    for (const auto& [key, count] : counts) EasySave::SetInt(key, count);
}

// Counts seasons in total, not in a row: a club chosen for seasons 1, 2 and 4 gets 3, even with
// another club in season 3. Seasons without a known club are passed over.
void CheckClubAchievement() {
    if (!PZ::ABTest::Achivement()) return;
    std::map<std::string, int> seasons;   // by club
    std::set<std::string> leagues;
    int longest = 0;
    for (int season = LatestSeason(); season >= 1; --season) {
        const PZ::GameData::Club* club = PZ::GameData::GetClubByIndex(GameProgress::GetClubChoice(season));
        if (!club) continue;
        longest = std::max(longest, ++seasons[club->Id]);
        leagues.insert(club->CompId);
    }
    EasySave::SetInt(saveKey::sameClubCount, longest);
    EasySave::SetInt(saveKey::differentClubCount, static_cast<int>(seasons.size()));
    const std::set<std::string> top5 = {"Comp_GermanLeagueA", "Comp_EnglishLeagueA", "Comp_FrenchLeagueA",
                                        "Comp_SpanishLeagueA", "Comp_ItalianLeagueA"};
    // std::ranges::includes needs both sides sorted, which std::set ensures. All five leagues must
    // be there, and further ones do no harm.
    if (std::ranges::includes(leagues, top5)) EasySave::SetInt(saveKey::differentTop5Club, 1);
}

void CheckAchievement() {
    if (!PZ::ABTest::Achivement()) return;
    CheckChampionAchievement();
    const MapFeatures::Honours& honours = MapFeatures::Now().honours;
    const std::vector<MapFeatures::Achievement> achievements = honours.achievements();
    for (const MapFeatures::Achievement& item : achievements) {
        // Several steps reached at once are told as one: stored 1 and reached 3 give a single
        // event with level 3.
        if (item.stored >= item.reached) continue;
        // The first flag is common to all achievements and is the one HasNewHonour reads. The
        // second is kept for each: id 7 sets "new_achievement_collected7".
        EasySave::SetInt("new_achievement_collected", 1);
        rt::Settings::SetInt("new_achievement_collected" + std::to_string(item.id), 1);
        EventLog::LogEvent("achievement_done", {{"level", PZ::GameDataEffective::Now().MatchSceneId},
                                                {"progress", GameProgress::Progress()},
                                                {"achievement_id", item.id},
                                                {"achievement_level", item.reached}});
    }
    honours.store(achievements);
}

}   // namespace Titles
