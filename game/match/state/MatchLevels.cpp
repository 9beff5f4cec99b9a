/*
 * Keeps the record of one match in a single static value that the static methods of MatchLevels
 * share: the list of levels, the index of the current one, a copied table row for it and a few
 * counters. ClearEntries and AppendEntry build the list, GoToEntry moves the index, and
 * LookUpCurrentLevel must follow a move, since moving alone leaves the copied row as it was. The
 * camera getters at the end weigh a flag of the A/B test against the current level's own value.
 */
#include "game/match/state/MatchLevels.h"

#include <algorithm>
#include <optional>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/LegendaryRun.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace PZ {
namespace {

struct MatchRecord {
    std::vector<MatchLevels::Entry> entries;
    // A lastPlayable of 0 can mean an empty list or a playable level at 0; only firstPlayable, at
    // -1, tells them apart.
    int firstPlayable = -1, lastPlayable = 0;
    int index = 0;
    std::optional<GameData::Level> level;   // a copy: the tables may be read again meanwhile
    int heroScores = 0, heroAssists = 0;
    int tick = -1;
};
rt::Static<MatchRecord> matchRecord;

bool IsInside(int index) {
    return index >= 0 && index < std::ssize(matchRecord->entries);
}

// Counts in the half-open range from `from` up to but without `to`. Both ends are clamped into the
// list, so an index outside it never yields an iterator outside the vector.
int CountPlayable(int from, int to) {
    const auto& all = matchRecord->entries;
    const auto at = [&](int index) { return all.begin() + std::clamp<int>(index, 0, std::ssize(all)); };
    return static_cast<int>(
        std::count_if(at(from), at(to), [](const MatchLevels::Entry& entry) { return entry.LevelId() > 0; }));
}

/// The tournament tells minute and score of a legendary match, not the level.
GameData::Level LegendaryLevel(int id, int index) {
    GameData::Level level;
    level.Id = id;
    const GameData::LegendaryScene* schedule = GameData::NextLegendaryScene();
    if (!schedule) return level;
    const auto at = [&](const std::vector<int>& values) {
        return index < std::ssize(values) ? values[index] : 0;
    };
    level.Time = at(schedule->Times);
    // The own score is taken one lower than the table has it: a listed 2 gives 1, while the
    // opponent's stays as listed.
    level.MyScore = at(schedule->MyLevelScores) - 1;
    level.OppoScore = at(schedule->OppoLevelScores);
    return level;
}

/// A flag of -1 leaves the camera to the level; so does a penalty that the player has to save.
bool FlagRulesCamera(float flag) {
    return flag != -1 && !MatchLevels::SavePenaltyLevel();
}

}   // namespace

const std::vector<MatchLevels::Entry>& MatchLevels::Entries() {
    return matchRecord->entries;
}

MatchLevels::Entry& MatchLevels::CurrentEntry() {
    return matchRecord->entries.at(LevelIndex());
}

std::vector<LevelView> MatchLevels::LevelDataList() {
    std::vector<LevelView> levels;
    for (const Entry& entry : Entries()) levels.push_back(entry.Data);
    return levels;
}

// Leaves the index, the copied level, the hero counts and the tick alone, so CurrentLevel still
// answers for the earlier list until LookUpCurrentLevel runs again.
void MatchLevels::ClearEntries() {
    matchRecord->entries.clear();
    matchRecord->firstPlayable = -1;
    matchRecord->lastPlayable = 0;
}

void MatchLevels::AppendEntry(int levelId) {
    MatchRecord& record = *matchRecord;
    // The level is loaded before the vector is touched, so a throw here changes neither the list
    // nor the two bounds below. For ids 0, 8, 0, 9 the bounds end as 1 and 3.
    record.entries.push_back({LoadLevelData::LoadLevel(levelId)});
    if (levelId <= 0) return;
    record.lastPlayable = static_cast<int>(record.entries.size()) - 1;
    if (record.firstPlayable < 0) record.firstPlayable = record.lastPlayable;
}

int MatchLevels::LevelIndex() {
    return matchRecord->index;
}

// Takes any index unchecked; the readers test it with IsInside and CurrentEntry throws.
void MatchLevels::GoToEntry(int index) {
    matchRecord->index = index;
}

int MatchLevels::FirstPlayableLevelIndex() {
    return matchRecord->firstPlayable;
}

int MatchLevels::LastPlayableLevelIndex() {
    return matchRecord->lastPlayable;
}

int MatchLevels::CurrentLevelId() {
    return IsInside(LevelIndex()) ? Entries()[LevelIndex()].LevelId() : 0;
}

LevelView MatchLevels::CurrentLevelData() {
    return IsInside(LevelIndex()) ? Entries()[LevelIndex()].Data : LevelView{};
}

// Points into the record, so the next LookUpCurrentLevel ends its validity.
const GameData::Level* MatchLevels::CurrentLevel() {
    return matchRecord->level ? &*matchRecord->level : nullptr;
}

void MatchLevels::LookUpCurrentLevel() {
    // Emptied first, so that an id without a row leaves no level instead of the previous one.
    matchRecord->level.reset();
    if (GameDataEffective::Now().IsLegendaryMatch)
        matchRecord->level = LegendaryLevel(CurrentLevelId(), LevelIndex());
    else if (const GameData::Level* level = GameData::GetLevelById(CurrentLevelId()))
        matchRecord->level = *level;
}

const PZLevel::LevelData* MatchLevels::PlayableLevel() {
    return CurrentLevelData() ? Entries()[LevelIndex()].Data.Level() : nullptr;
}

bool MatchLevels::SavePenaltyLevel() {
    const PZLevel::LevelData* level = PlayableLevel();
    return level && level->MatchState() == PZLevel::MatchStateEnum::PlacementPenalty &&
           level->BallPosition() && level->BallPosition()->X() < 0;
}

// For ids 5, 0, 7 at index 2 this gives 1, since the cinematic is not counted.
int MatchLevels::GetPlayableLevelIndex() {
    return CountPlayable(0, LevelIndex());
}

int MatchLevels::GetRemainPlayableLevelCount() {
    return CountPlayable(LevelIndex(), static_cast<int>(Entries().size()));
}

bool MatchLevels::IsEqualOrOvertakeFinally() {
    const auto& scene = GameDataEffective::Now().Scene;
    if (!scene || LevelIndex() + 1 != std::ssize(Entries())) return false;
    const int lead = scene->MyScore - scene->OppoScore;
    // 2:1 and 1:1 pass; 3:1 and 0:0 do not.
    return lead == 1 || (lead == 0 && scene->MyScore != 0);
}

int MatchLevels::HeroScores() {
    return matchRecord->heroScores;
}

int MatchLevels::HeroAssists() {
    return matchRecord->heroAssists;
}

void MatchLevels::CountForHero(int goals, int assists) {
    matchRecord->heroScores += goals;
    matchRecord->heroAssists += assists;
}

void MatchLevels::ForgetHeroCounts() {
    matchRecord->heroScores = matchRecord->heroAssists = 0;
}

int MatchLevels::Tick() {
    return matchRecord->tick;
}

void MatchLevels::NoteTick(int frame) {
    matchRecord->tick = frame;
}

float MatchLevels::CameraFovInMatch() {
    const auto flag = static_cast<float>(ABTest::CameraFovInMatch());
    // Only the flag is held to the range; the level's own value is returned as it is.
    if (FlagRulesCamera(flag)) return std::clamp(flag, 35.f, 100.f);
    return PlayableLevel() ? PlayableLevel()->CameraFOV() : 40;
}

float MatchLevels::CameraTanInMatch() {
    const auto flag = static_cast<float>(ABTest::CameraTanInMatch());
    if (FlagRulesCamera(flag)) return std::clamp(flag, 0.f, 40.f);
    return PlayableLevel() ? PlayableLevel()->CameraTan() : 25;
}

float MatchLevels::CameraYInMatch() {
    float height = static_cast<float>(ABTest::CameraYInMatch());
    // The flag is tested for -1 before the factor below could change it. The clamp comes last and
    // covers both sources: a height of 4 with a factor of 1.5 makes 6 and is cut to 5.
    if (!FlagRulesCamera(height)) height = PlayableLevel() ? PlayableLevel()->CameraY() : 3;
    if (ABTest::CameraAutoModified()) height *= GameData::CYMAct();
    return std::clamp(height, 0.f, 5.f);
}

}   // namespace PZ
