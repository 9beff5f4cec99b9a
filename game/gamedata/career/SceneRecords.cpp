/*
 * Keeps the results of each scene in the lists of the save. A change works on a copy: fetch the
 * list, grow it if it is too short, alter entries, store the whole list again. Single results are
 * found by scene id, while totals walk the playable scenes and count places from the start. The
 * two agree only as long as the career scenes are numbered from 1 without gaps and listed in that
 * order.
 */
#include "game/gamedata/career/SceneRecords.h"

#include <algorithm>
#include <optional>
#include <span>

#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/match/StarRule.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"

namespace PZ::Utils {
namespace {

using namespace PZ::GameData;

/// One of the lists of the save.
struct Record {
    const std::vector<int> (*get)();
    void (*set)(std::span<const int>);
    const char* oldKey;   // in the settings of old versions, followed by the scene id
};
const Record Stars{LocalDataBase::LevelStarRecords, LocalDataBase::SetLevelStarRecords, "LevelStar"};
const Record Goals{LocalDataBase::HeroGoalRecords, LocalDataBase::SetHeroGoalRecords, "LevelGoal"};
const Record Assists{LocalDataBase::HeroAssistRecords, LocalDataBase::SetHeroAssistRecords, "LevelAssist"};
const Record Legends{LocalDataBase::MeetLegendRecords, LocalDataBase::SetMeetLegendRecords, nullptr};

/// Entry of a scene; the list grows to hold it.
int Read(const Record& record, int sceneId) {
    if (sceneId < 1) return 0;
    auto entries = record.get();
    if (static_cast<int>(entries.size()) < sceneId) {
        // A mere query saves too: asking for scene 5 with three entries stores five, the new ones
        // 0. `Total` then takes them as present and no longer asks the old settings for them.
        entries.resize(sceneId);
        record.set(entries);
    }
    return entries[sceneId - 1];
}

void Write(const Record& record, int sceneId, int value) {
    if (sceneId < 1) {
        rt::Log::Error("No record for scene {0}", sceneId);
        return;
    }
    auto entries = record.get();
    if (static_cast<int>(entries.size()) < sceneId) entries.resize(sceneId);
    entries[sceneId - 1] = value;
    record.set(entries);
}

int MostStars(const Scene& scene) {
    return scene.MatchType == MatchType::training ? 1 : 3;
}

// The pointers are for use at once, since a reload of the tables makes new scenes.
std::vector<const Scene*> PlayableScenes() {
    std::vector<const Scene*> scenes;
    for (const Scene& scene : GetScenes())
        if (scene.Id <= ABTest::MaxSceneId()) scenes.push_back(&scene);
    return scenes;
}

// Needs a record with an `oldKey`, which `Legends` lacks. The walk covers all playable scenes even
// when one season is asked for, because an entry is found by counting and missing ones are
// appended in order.
int Total(const Record& record, std::optional<int> seasonId, bool limited) {
    auto entries = record.get();
    const auto before = entries;
    int total = 0;
    size_t place = 0;
    for (const Scene* scene : PlayableScenes()) {
        if (place >= entries.size())
            entries.push_back(rt::Settings::GetInt(record.oldKey + std::to_string(scene->Id)));
        int& entry = entries[place++];
        // A training scene stored with 3 stars counts as 1, and the lower value goes back into the
        // save.
        if (limited) entry = std::min(entry, MostStars(*scene));
        if (!seasonId || scene->SeasonId == *seasonId) total += entry;
    }
    if (entries != before) record.set(entries);
    return total;
}

}   // namespace

int GetLevelStarRecordCount(int sceneId) {
    return Read(Stars, sceneId);
}
void SetLevelStarRecordCount(int sceneId, int star) {
    Write(Stars, sceneId, star);
}
int GetMeetLegendRecordCount(int sceneId) {
    return Read(Legends, sceneId);
}
void SetMeetLegendRecordCount(int sceneId, int c) {
    Write(Legends, sceneId, c);
}

// Looks without growing the list, so that `Total` can still fill a missing entry from the
// settings.
int GetLevelHeroGoalRecordCount(int sceneId) {
    const auto goals = Goals.get();
    return sceneId < 1 || sceneId > static_cast<int>(goals.size()) ? 0 : goals[sceneId - 1];
}

int GetAllLevelStarRecordCount() {
    // The career part is capped for each scene; the stars of the champion road lie under a key for
    // each chapter and are added as stored.
    int total = Total(Stars, {}, true);
    for (const auto& [chapter, offset] : Features().InstanceUnlockLevel)
        total += EasySave::GetInt(saveKey::championRoadStarRecord + std::to_string(chapter), 0);
    return total;
}

int GetAllLevelStarPerfectCount() {
    const auto stars = Stars.get();
    // The list may be longer or shorter than the playable career: of 40 entries with 30 playable
    // scenes, the first 30 are looked at.
    const auto count = std::min(stars.size(), PlayableScenes().size());
    return static_cast<int>(std::count(stars.begin(), stars.begin() + static_cast<std::ptrdiff_t>(count), 3));
}

bool HasWonWithStars() {
    int sceneId = 0;
    // The increment turns the place into a scene id, so it has to run for each entry, before the
    // test of the stars can end the expression.
    return std::ranges::any_of(Stars.get(),
                               [&](int won) { return HasStarsOnPitch(++sceneId, {}) && won > 0; });
}

int LastSceneWithOpenStar() {
    const std::vector<const Scene*> scenes = PlayableScenes();
    // Goes from the back, so the highest scene is found first. An entry of 0 counts as open as
    // well.
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene)
        if (Read(Stars, (*scene)->Id) < (HasStarsOnPitch((*scene)->Id, {}) ? 3 : 1)) return (*scene)->Id;
    return ABTest::MaxSceneId();
}

int GetSeasonStarRecordCount(int seasonId) {
    int total = 0, place = 0;
    for (const Scene* scene : PlayableScenes()) {
        // Counts scenes of other seasons too, as the list runs through the whole career: after ten
        // scenes of season 1, season 2 starts at 11.
        ++place;
        if (scene->SeasonId == seasonId) total += Read(Stars, place);
    }
    return total;
}

int GetCurrentSeasonStarRecordCount() {
    return GetSeasonStarRecordCount(GameProgress::SeasonID());
}

int GetAllHeroGoalRecordCount() {
    return Total(Goals, {}, false);
}
int GetSeasonHeroGoalRecordCount(int seasonId) {
    return Total(Goals, seasonId, false);
}
int GetAllHeroAssistRecordCount() {
    return Total(Assists, {}, false);
}
int GetSeasonHeroAssistRecordCount(int seasonId) {
    return Total(Assists, seasonId, false);
}

void ClearSeasonHeroRecords(int seasonId) {
    // Zeros are written instead of removing entries, so later scenes keep their places and `Total`
    // does not bring back the old settings.
    for (const Scene* scene : GetScenesBySeason(seasonId))
        for (const Record* record : {&Goals, &Assists}) Write(*record, scene->Id, 0);
}

void RefreshMeetLegendRecord() {
    auto met = Legends.get();
    size_t place = 0;
    for (const Scene* scene : PlayableScenes()) {
        if (place >= met.size()) met.push_back(0);
        // Only zeros are filled in; a count that the list already holds wins over the separate
        // key.
        if (met[place] == 0)
            met[place] = EasySave::GetInt("meet_legend_count" + std::to_string(scene->Id), 0);
        ++place;
    }
    Legends.set(met);
}

void UnlockAllLevelStars() {
    auto stars = Stars.get();
    size_t place = 0;
    for (const Scene* scene : PlayableScenes()) {
        if (place >= stars.size()) stars.push_back(0);
        stars[place++] = MostStars(*scene);
    }
    Stars.set(stars);
}

}   // namespace PZ::Utils
