// The entry list, and what else of a match outlives its controller.
#include <algorithm>
#include <optional>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/LegendaryRun.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/controller/GameView.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace PZ {
namespace {

// Keeps the class-wide record of a match: its entries, the current index, a copy of the current
// level's data and a few running counts. The vectors of the entry list run in parallel, and
// `AppendEntry` grows them together, so one index fits them all. Ids of zero or below mark entries
// that are not playable. Moving the index does not renew the level copy; `LookUpCurrentLevel` does
// that and has to follow each move. The camera functions choose between a remote flag and the
// current level's own value.
struct EntryList {
    std::vector<int> ids;
    std::vector<LevelView> data;
    std::vector<rt::Vec3> lastInputs, goalPlaces;
    std::vector<int> goalTypes, scorers, scoringTeams, goalTimes;
    int firstPlayable = -1, lastPlayable = 0;
};

// Only `entries` is emptied by `ClearEntries`; index, level and counts keep their values until
// they are set anew.
struct MatchRecord {
    EntryList entries;
    int index = 0;
    std::optional<GameData::Level> level;   // a copy: the tables may be read again meanwhile
    int heroScores = 0, heroAssists = 0;
    int tick = -1;
    int lastStarCount = 0;
};
rt::Static<MatchRecord> matchRecord;

// Counts ids above zero from `from` up to, but not including, `to`, with both ends clamped to the
// list. For ids 0, 5, -1, 7 the range 0 to 3 gives 1 and the range 1 to 4 gives 2. An index of -1
// counts as 0.
int CountPlayable(int from, int to) {
    const std::vector<int>& ids = matchRecord->entries.ids;
    const auto at = [&](int index) { return ids.begin() + std::clamp<int>(index, 0, std::ssize(ids)); };
    return static_cast<int>(std::count_if(at(from), at(to), [](int id) { return id > 0; }));
}

/// The tournament tells minute and score of a legendary match, not the level.
GameData::Level LegendaryLevel(int id, int index) {
    GameData::Level level;
    level.Id = id;
    const GameData::LegendaryScene* schedule = GameData::NextLegendaryScene();
    // Without a schedule the level carries its id and default values.
    if (!schedule) return level;
    // Expects an index of zero or more; past the end of a column the value is 0.
    const auto at = [&](const std::vector<int>& values) {
        return index < std::ssize(values) ? values[index] : 0;
    };
    level.Time = at(schedule->Times);
    // His own score is stored one lower than scheduled, so 2 becomes 1; the opponent's is taken as
    // it stands.
    level.MyScore = at(schedule->MyLevelScores) - 1;
    level.OppoScore = at(schedule->OppoLevelScores);
    return level;
}

/// A flag of -1 leaves the camera to the level; so does a penalty that the player has to save.
bool FlagRulesCamera(float flag) {
    return flag != -1 && !GameView::SavePenaltyLevel();
}

}   // namespace

const std::vector<int>& GameView::LevelIds() {
    return matchRecord->entries.ids;
}

const std::vector<LevelView>& GameView::LevelDataList() {
    return matchRecord->entries.data;
}

// This and the lists below are open for writing by entry index. Change elements, never the length,
// or the lists no longer match each other.
std::vector<rt::Vec3>& GameView::LastInputPoses() {
    return matchRecord->entries.lastInputs;
}

std::vector<rt::Vec3>& GameView::GoalPoses() {
    return matchRecord->entries.goalPlaces;
}

std::vector<int>& GameView::ReplayGoalTypes() {
    return matchRecord->entries.goalTypes;
}

std::vector<int>& GameView::ScoredPlayerIds() {
    return matchRecord->entries.scorers;
}

std::vector<int>& GameView::ScoredTeamIds() {
    return matchRecord->entries.scoringTeams;
}

std::vector<int>& GameView::GoalTimes() {
    return matchRecord->entries.goalTimes;
}

// Also puts the first playable index back to -1 and the last to 0. The current index stays, so it
// may point past the end until it is set.
void GameView::ClearEntries() {
    matchRecord->entries = {};
}

// Adds one slot to each list, with zeros as placeholders. If loading throws, no list has grown
// yet. Appending 0, 12, 15 and -1 to an empty list makes 1 the first playable index and 2 the
// last.
void GameView::AppendEntry(int levelId) {
    EntryList& list = matchRecord->entries;
    list.data.push_back(LoadLevelData::LoadLevel(levelId));   // first: it may throw
    const int index = static_cast<int>(list.ids.size());
    list.ids.push_back(levelId);
    for (auto* places : {&list.lastInputs, &list.goalPlaces}) places->emplace_back();
    for (auto* numbers : {&list.goalTypes, &list.scorers, &list.scoringTeams, &list.goalTimes})
        numbers->push_back(0);
    if (levelId <= 0) return;
    if (list.firstPlayable < 0) list.firstPlayable = index;
    list.lastPlayable = index;
}

int& GameView::LevelIndex() {
    return matchRecord->index;
}

// -1 as long as no playable entry has been added.
int GameView::FirstPlayableLevelIndex() {
    return matchRecord->entries.firstPlayable;
}

// 0 can mean the first entry or no playable one at all; `FirstPlayableLevelIndex` tells these
// apart.
int GameView::LastPlayableLevelIndex() {
    return matchRecord->entries.lastPlayable;
}

// Outside the list the id is 0, which counts as not playable.
int GameView::CurrentLevelId() {
    return LevelIndex() >= 0 && LevelIndex() < std::ssize(LevelIds()) ? LevelIds()[LevelIndex()] : 0;
}

LevelView GameView::CurrentLevelData() {
    const bool isInside = LevelIndex() >= 0 && LevelIndex() < std::ssize(LevelDataList());
    return isInside ? LevelDataList()[LevelIndex()] : LevelView{};
}

// Null if the last lookup found nothing. The pointer leads into the record, and the next
// `LookUpCurrentLevel` replaces what it shows.
const GameData::Level* GameView::CurrentLevel() {
    return matchRecord->level ? &*matchRecord->level : nullptr;
}

void GameView::LookUpCurrentLevel() {
    // Emptied first, so that an unknown id leaves no level instead of the previous one. A
    // legendary match always gets one, even without a schedule.
    matchRecord->level.reset();
    if (GameDataEffective::Now().IsLegendaryMatch)
        matchRecord->level = LegendaryLevel(CurrentLevelId(), LevelIndex());
    else if (const GameData::Level* level = GameData::GetLevelById(CurrentLevelId()))
        matchRecord->level = *level;
}

const PZLevel::LevelData* GameView::PlayableLevel() {
    // The level is read from the list's own element, not from the temporary view that was just
    // tested.
    return CurrentLevelData() ? LevelDataList()[LevelIndex()].Level() : nullptr;
}

// The side is told by the ball: a placement penalty with the ball at x = -40 is his to save, one
// at x = 40 is not. No level or no ball position gives false.
bool GameView::SavePenaltyLevel() {
    const PZLevel::LevelData* level = PlayableLevel();
    return level && level->MatchState() == PZLevel::MatchStateEnum::PlacementPenalty &&
           level->BallPosition() && level->BallPosition()->X() < 0;
}

// Playable entries before the current one, which is itself not counted.
int GameView::GetPlayableLevelIndex() {
    return CountPlayable(0, LevelIndex());
}

// Includes the current entry if it is playable.
int GameView::GetRemainPlayableLevelCount() {
    return CountPlayable(LevelIndex(), static_cast<int>(LevelIds().size()));
}

int& GameView::HeroScores() {
    return matchRecord->heroScores;
}

int& GameView::HeroAssists() {
    return matchRecord->heroAssists;
}

int& GameView::Tick() {
    return matchRecord->tick;
}

int& GameView::LastStarCount() {
    return matchRecord->lastStarCount;
}

// Only the flag is clamped: 120 becomes 100 and 20 becomes 35, while the level's own value passes
// unchanged. Without a level it is 40.
float GameView::CameraFovInMatch() {
    const auto flag = static_cast<float>(ABTest::CameraFovInMatch());
    if (FlagRulesCamera(flag)) return std::clamp(flag, 35.f, 100.f);
    return PlayableLevel() ? PlayableLevel()->CameraFOV() : 40;
}

float GameView::CameraTanInMatch() {
    const auto flag = static_cast<float>(ABTest::CameraTanInMatch());
    if (FlagRulesCamera(flag)) return std::clamp(flag, 0.f, 40.f);
    return PlayableLevel() ? PlayableLevel()->CameraTan() : 25;
}

float GameView::CameraYInMatch() {
    float height = static_cast<float>(ABTest::CameraYInMatch());
    if (!FlagRulesCamera(height)) height = PlayableLevel() ? PlayableLevel()->CameraY() : 3;
    // The factor applies to whichever height was chosen, and the clamp comes last, so it also
    // bounds the level's own value: a height of 3 with a factor of 2 gives 6 and is cut to 5.
    if (ABTest::CameraAutoModified()) height *= GameData::CYMAct();
    return std::clamp(height, 0.f, 5.f);
}

}   // namespace PZ
