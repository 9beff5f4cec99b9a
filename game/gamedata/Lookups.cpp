/*
 * Answers questions about the loaded design tables: scenes, levels, seasons, clubs, texts and
 * timeline entries. Single lookups lead into the tables themselves, while the filtering ones build
 * a new list. A `MatchMode` decides which scene table an id belongs to, so one id can mean
 * different scenes. Save, flags and the reported place of the player steer the choice of local
 * clubs. A lookup that misses gives null, an empty result or a fallback, and some misses are
 * logged.
 */
#include <algorithm>
#include <set>

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/Items.h"
#include "game/gamedata/State.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/Cinematics.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

// An unknown competition lists no club, so the filters built on this give an empty list for a
// wrong competition id.
bool ListsClub(const Competition* competition, const Club& club) {
    return competition && std::find(competition->Clubs.begin(), competition->Clubs.end(), club.Id) !=
                              competition->Clubs.end();
}

template <class Fits>
std::vector<const Club*> ClubsThat(Fits fits) {
    std::vector<const Club*> found;
    for (const Club& club : Loaded().Clubs)
        if (fits(club)) found.push_back(&club);
    return found;
}

template <class Fits>
const Club* FirstClubThat(Fits fits) {
    const auto& clubs = Loaded().Clubs;
    const auto found = std::find_if(clubs.begin(), clubs.end(), fits);
    return found == clubs.end() ? nullptr : &*found;
}

}   // namespace

// The order of the tests matters when several flags are set: minigame wins over instance, instance
// over daily challenge, and the career table is what remains. A miss gives null, so callers have
// to check.
const Scene* GetSceneById(int id, const MatchMode& mode) {
    const Tables& all = Loaded();
    const auto& scenes = mode.Minigame         ? all.MinigameScenes
                         : mode.InInstance     ? all.InstanceScenes
                         : mode.DailyChallenge ? all.DailyScenes
                                               : all.Scenes;
    const Scene* scene = FindById(scenes, id);
    if (!scene) rt::Log::Error("Missing scene id {0}", id);
    return scene;
}

const std::vector<Scene>& GetScenes() {
    return Loaded().Scenes;
}
const std::vector<Scene>& GetDailyScenes() {
    return Loaded().DailyScenes;
}
const std::vector<Scene>& GetMinigameScenes() {
    return Loaded().MinigameScenes;
}
const std::vector<Scene>& GetInstanceScenes() {
    return Loaded().InstanceScenes;
}
const Scene* GetPvPTimeScene() {
    return FindById(Loaded().PvPTimeScenes, 1);
}

const Scene* GetSceneByLevelId(int levelId) {
    for (const Scene& scene : GetScenes())
        if (std::find(scene.Levels.begin(), scene.Levels.end(), levelId) != scene.Levels.end()) return &scene;
    return nullptr;
}

std::vector<const Scene*> GetScenesBySeason(int seasonId) {
    std::vector<const Scene*> scenes;
    for (const Scene& scene : GetScenes())
        if (scene.SeasonId == seasonId) scenes.push_back(&scene);
    return scenes;
}

// Steps over training scenes, beginning with `id` itself: with 10 scenes, of which 4 and 5 are
// training, id 4 gives scene 6. The number of career scenes serves as the highest id, so their ids
// have to run from 1 without gaps. The last scene is returned even if it is a training one.
const Scene* GetNextNonTrainingScene(int id, const MatchMode& mode) {
    const int last = static_cast<int>(GetScenes().size());
    while (id < last && IsTrainingStar(id, mode)) ++id;
    return GetSceneById(std::min(id, last), mode);
}

bool IsTrainingStar(int sceneId, const MatchMode& mode) {
    if (mode.DailyLevels()) return false;
    const Scene* scene = GetSceneById(sceneId, mode);
    return scene && scene->MatchType == MatchType::training_star;
}

int GetMaxSceneId() {
    return Loaded().MaxScene;
}

const std::vector<Level>& GetLevels() {
    return Loaded().Levels;
}

// The level table may hold an id several times. A unique id is returned whatever its scene; a
// repeated one needs a row of `mode.MatchSceneId`. With id 7 in scenes 3 and 9, match scene 9
// gives the second row, while match scene 5 gives null and a logged error.
const Level* GetLevelById(int id, const MatchMode& mode) {
    // Negative ids are tried as cinematic levels first while the flag is on; a miss there falls
    // through to the ordinary table.
    if (id < 0 && ABTest::RandomCinematics())
        if (const auto cine = LoadedCinematics().CineLevels.find(id);
            cine != LoadedCinematics().CineLevels.end())
            return &cine->second;
    const Level* first = nullptr;
    const Level* ofScene = nullptr;
    int count = 0;
    // The loop cannot stop at the first hit, because only the full count tells whether the id is
    // unique.
    for (const Level& level : GetLevels()) {
        if (level.Id != id) continue;
        if (++count == 1) first = &level;
        if (!ofScene && level.SceneId == mode.MatchSceneId) ofScene = &level;
    }
    const Level* level = count > 1 ? ofScene : first;
    if (!level) rt::Log::Error("Missing level id {0}", id);
    return level;
}

std::vector<int> GetCountStepLevelIds(int area) {
    std::vector<int> ids;
    // In this table `SceneId` is matched against the area.
    for (const Level& level : Loaded().CountStepLevels)
        if (level.SceneId == area) ids.push_back(level.Id);
    return ids;
}

// Sums the goals, own and opponent's, that fall outside the levels in all scenes before the given
// one. Each level counts as one own goal, so a scene with `MyScore` 4 and three levels adds 1.
// Scenes are taken by position, which needs id n at place n - 1: for scene 3 places 0 and 1 count,
// for scene 1 none.
std::pair<int, int> GetCineCountBeforeScene(int matchSceneId) {
    std::pair<int, int> goals;
    const auto& scenes = GetScenes();
    for (int i = 0; i < std::min<int>(matchSceneId - 1, static_cast<int>(scenes.size())); ++i) {
        goals.first += scenes[i].MyScore - static_cast<int>(scenes[i].Levels.size());
        goals.second += scenes[i].OppoScore;
    }
    return goals;
}

const Season* GetSeasonById(int seasonId) {
    return FindById(Loaded().Seasons, seasonId);
}

const Season* GetSeasonByProgress(int progress, const MatchMode& mode) {
    rt::Log::Info("GetSeasonByProgress: {0}", progress);
    const Scene* scene = GetSceneById(progress, mode);
    return scene ? GetSeasonById(scene->SeasonId) : nullptr;
}

const Competition* GetCompetitionById(std::string_view compId) {
    return FindById(Loaded().Competitions, compId);
}

const Club* GetClubById(std::string_view clubId) {
    return FindById(Loaded().Clubs, clubId);
}

const Club* GetClubByIndex(int index) {
    return FirstClubThat([&](const Club& club) { return club.EnumIndex == index; });
}

// The fallback keeps callers going when a nation has no such team, but the result is still null if
// the club table lacks that id too.
const Club* GetNationalTeam(std::string_view nation, bool female) {
    const Club* team = FirstClubThat([&](const Club& club) {
        return club.IsNationalTeam() && club.IsWomens() == female && club.Nation == nation;
    });
    if (team) return team;
    rt::Log::Warning("National Team {0} not found!", nation);
    return GetClubById("National_England");
}

const Club* GetNationalTeamByAvatarId(int avatarId, bool female) {
    if (avatarId < 1) return nullptr;
    return FirstClubThat([&](const Club& club) {
        return club.IsNationalTeam() && club.IsWomens() == female && club.AvatarId == avatarId;
    });
}

std::vector<const Club*> GetClubsByNation(std::string_view nation, std::string_view compId) {
    const Competition* competition = GetCompetitionById(compId);
    return ClubsThat([&](const Club& club) { return club.Nation == nation && ListsClub(competition, club); });
}

// Without a competition to narrow the list, women's clubs are left out by the "_Women" in their
// id, not by `IsWomens()`.
std::vector<const Club*> GetClubsByNation(std::string_view nation) {
    return ClubsThat(
        [&](const Club& club) { return club.Nation == nation && club.Id.find("_Women") == club.Id.npos; });
}

std::vector<std::string> GetClubsNation() {
    std::set<std::string> nations;
    for (const Club& club : Loaded().Clubs) nations.insert(club.Nation);
    return {nations.begin(), nations.end()};
}

bool IsValidNation(std::string_view n) {
    return FindById(Loaded().Nations, n);
}

std::vector<const Club*> GetMotherLeagueClubs(std::string_view compId) {
    const Competition* competition = GetCompetitionById(compId);
    return ClubsThat([&](const Club& club) { return ListsClub(competition, club); });
}

// Reads club indices from the save, separated by bars: "12||40" gives clubs 12 and 40. `exclude`
// is compared with the saved club, before its mother club takes its place in the result.
std::vector<const Club*> GetLocalizedTeam(const std::vector<const Club*>& exclude) {
    std::vector<const Club*> clubs;
    for (const auto& index : rt::Split(EasySave::GetString(saveKey::ipClub, ""), '|')) {
        const Club* club = index.empty() ? nullptr : GetClubByIndex(Common::IntUS::Parse(index));
        if (!club || std::find(exclude.begin(), exclude.end(), club) != exclude.end()) continue;
        const Club* mother = club->MotherClubId.empty() ? nullptr : GetClubById(club->MotherClubId);
        clubs.push_back(mother ? mother : club);
    }
    return clubs;
}

// Finds the competition's clubs in the listed city nearest to the player. `cityInfo` holds the
// country at 0 and the coordinates at 2 and 3, hence the need for four entries. Unless the flag is
// on, the country must also equal the player's nationality.
std::vector<const Club*> GetLocalizedTeam(const std::vector<std::string>& cityInfo, std::string_view compId) {
    if (cityInfo.size() <= 3) return {};
    if (cityInfo[0] != PlayerSetting::Nationality() && !ABTest::TransferFirstSeasonNew()) return {};
    const auto country = Loaded().LocalizedCityInfos.find(cityInfo[0]);
    rt::Vec2 here;
    // What a web service says of the place may be anything.
    if (country == Loaded().LocalizedCityInfos.end() || !Common::FloatUS::TryParse(cityInfo[2], here.x) ||
        !Common::FloatUS::TryParse(cityInfo[3], here.y))
        return {};

    const LocalizedCityInfo* nearest = nullptr;
    // The start value is also the limit: a city at 10000 or farther is not taken. At equal
    // distance the earlier city stays.
    float shortest = 10000;
    for (const auto& city : country->second) {
        const float distance = DistanceOnEarth(here, city.position);
        if (distance >= shortest) continue;
        shortest = distance;
        nearest = &city;
    }
    if (!nearest) return {};
    const Competition* competition = GetCompetitionById(compId);
    return ClubsThat(
        [&](const Club& club) { return club.city == nearest->city && ListsClub(competition, club); });
}

std::vector<std::string> GetNearestCountries(const std::vector<std::string>& cityInfo, bool& hasLocal) {
    hasLocal = false;
    if (cityInfo.size() <= 3) return {};
    rt::Vec2 here;
    Common::FloatUS::TryParse(cityInfo[2], here.x);
    Common::FloatUS::TryParse(cityInfo[3], here.y);

    auto countries = ReadCountryPositions();
    std::stable_sort(countries.begin(), countries.end(), [&](const auto& a, const auto& b) {
        return DistanceOnEarth(here, a.second) < DistanceOnEarth(here, b.second);
    });
    std::vector<std::string> names;
    for (const auto& [name, position] : countries) names.push_back(name);
    const auto own = std::find(names.begin(), names.end(), cityInfo[0]);
    hasLocal = own != names.end();
    // Only the player's own country moves to the front; the others stay sorted by distance. A, B,
    // C, D with own country C becomes C, A, B, D.
    if (hasLocal) std::rotate(names.begin(), own, own + 1);
    return names;
}

// A missing text comes back as its id, so the gap shows on screen instead of a blank.
std::string GetString(const std::string& id) {
    if (id.empty()) return {};
    const auto& strings = Loaded().Strings;
    const auto found = strings.find(id);
    if (found != strings.end()) return found->second.Contents[LanguageSetting::Language()];
    rt::Log::Warning("Missing string {0}", id);
    return id;
}

std::string GetNationName(std::string_view id) {
    return GetString("Str_National_" + std::string(id));
}

int GetItemUnlockLevel(ItemID id) {
    const ItemConfig* item = FindById(Loaded().ItemConfigs, id);
    return item ? item->UnlockLevel : INT_MAX;
}

std::vector<TimelineConfig> GetTimelineConfigs(int sceneId) {
    std::vector<TimelineConfig> configs;
    for (const TimelineConfig& config : Loaded().TimelineConfigs) {
        if (config.SceneId != sceneId) continue;
        // The new golden globe is given elsewhere.
        const bool isOldAward = !Features().goldenGlobeConfig.Empty() &&
                                rt::ToLower(config.Parameter).find("goldenglobe") != std::string::npos;
        if (!isOldAward) configs.push_back(config);
    }
    return configs;
}

// Works on the filtered list, so an old golden globe entry dropped there does not count as a
// prize.
bool HavePrize(int sceneId) {
    const auto configs = GetTimelineConfigs(sceneId);
    return std::any_of(configs.begin(), configs.end(), [](const TimelineConfig& config) {
        return config.TimelineType == TimelineType::Prize;
    });
}

const std::string& Club::ActuallyHomeStadium() const {
    return ABTest::StadiumStyleNew() == 1 && !HomeStadiumNew.empty() ? HomeStadiumNew : HomeStadium;
}

// Only season 1 can differ from the season's own `ClubIds`. The localized choice looks for the row
// of the player's country when `ip` is set and that country is known, otherwise for the row of the
// nationality. The other choice goes by the country alone and then by the "Other" row. Without a
// row, `ClubIds` decides.
std::string Season::GetClubId(int index, bool localized, bool ip) const {
    const auto& cityInfo = CityInfo();
    std::string here = cityInfo.empty() ? "" : cityInfo[0];
    std::replace(here.begin(), here.end(), ' ', '_');
    const bool knowsHere = IsValidNation(here);
    // An index outside the list gives an empty id. That is final: once a row is found, a short row
    // does not fall back to `ClubIds`.
    const auto choice = [index](const auto& clubs) {
        return index >= 0 && index < static_cast<int>(clubs.size()) ? clubs[index] : std::string();
    };
    const auto ofNation = [](const std::vector<Season1>& all, std::string_view nation) {
        const auto found =
            std::find_if(all.begin(), all.end(), [&](const Season1& row) { return row.Nation == nation; });
        return found == all.end() ? nullptr : &*found;
    };

    const std::string nationality = PlayerSetting::Nationality();
    if (localized && ABTest::Localized1stSeason() && Id == 1 && !nationality.empty())
        if (const Season1* row = ofNation(Loaded().Season1s, ip && knowsHere ? here : nationality))
            return choice(row->ClubIds);

    if (!localized && ABTest::Localized1stSeasonClub() && Id == 1) {
        const Season1* row = ofNation(Loaded().NewSeason1s, knowsHere ? here : "");
        if (!row) row = ofNation(Loaded().NewSeason1s, "Other");
        if (row) return choice(row->ClubIds);
    }
    return choice(ClubIds);
}

}   // namespace PZ::GameData
