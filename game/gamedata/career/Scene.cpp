/*
 * Reads the scenes and levels of the game modes into one LevelTables. ReadLevelTables drives it:
 * for each mode it reads the scenes, then the levels, which add their ids to those scenes and also
 * go into one list shared by all modes. Marks and numbers within seasons are worked out afterwards
 * from the order of the scenes. Duel levels come last, because they only fill in ids that the
 * shared list does not have yet.
 */
#include "game/gamedata/career/Scene.h"

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "runtime/core/Error.h"

namespace PZ::GameData {
namespace {

using Common::Util::FileName;
using Common::Util::TableFile;
using Common::Util::TableRow;

Scene StartScene(const TableRow& row) {
    Scene scene;
    scene.Id = row.Int(0);
    // An empty cell means a league match; anything else must be a known type.
    scene.MatchType = row.Text(1).empty() ? MatchType::league : NeedMatchType(row, 1);
    scene.SeasonId = row.Int(2);
    return scene;
}

/// The sixteen columns that all scene tables share, from the start text on.
void ReadCourse(Scene& scene, const TableRow& row, int column) {
    // The order of the members here is the order of the columns. `column` moves on with each cell,
    // so a member added or moved shifts all that follow.
    for (auto text :
         {&Scene::StartStr, &Scene::CommentStr, &Scene::NewsStr, &Scene::InfoStr, &Scene::TitleStr})
        scene.*text = row.Text(column++);
    for (auto number : {&Scene::SeasonRank, &Scene::MyScore, &Scene::OppoScore})
        scene.*number = row.Int(column++);
    scene.Captain = row.Text(column++) == "1";

    // The cell holds either the stadium alone or stadium, climate and grass. "s2|1|3" sets all
    // three; with any other number of parts, climate and grass keep their defaults.
    const auto dressing = row.List(column++);
    scene.Stadium = dressing[0];
    if (dressing.size() == 3) {
        scene.Climate = Common::IntUS::Parse(dressing[1]);
        scene.Grass = Common::IntUS::Parse(dressing[2]);
    }
    scene.Steps = row.Int(column++);
    for (int& score : scene.StarScore) score = row.Int(column++);
    for (int& step : scene.StarStep) step = row.Int(column++);
}

Scene ReadCareerScene(const TableRow& row) {
    Scene scene = StartScene(row);
    scene.ClubOrderId = row.Int(3);
    scene.IsHome = row.Bool(4);
    ReadCourse(scene, row, 5);
    if (row.Has(21)) scene.DifficultyTag = row.Int(21);
    // Later columns are optional and come in groups: column 22 brings 23 and 24 with it, and
    // column 26 brings 27. Missing groups leave the defaults of Scene.
    if (row.Has(22)) {
        scene.CompId = row.Text(22);
        scene.MyClubOrderId = row.Text(23).empty() ? Scene::Default : row.Int(23);
        scene.StadiumType = row.Text(24);
    }
    if (row.Has(25)) scene.IsNeutral = row.Int(25);
    if (row.Has(26)) {
        scene.MyPenalties = row.Int(26);
        scene.OppoPenalties = row.Int(27);
    }
    return scene;
}

Scene ReadEventScene(const TableRow& row) {
    Scene scene = StartScene(row);
    scene.MyClubOrderIds = row.NeedInts(3);
    scene.ClubOrderIds = row.NeedInts(4);
    // There may be more opponents than own clubs, but not fewer.
    if (scene.MyClubOrderIds.size() > scene.ClubOrderIds.size())
        row.Fail(4, "fewer opponents than own clubs");
    ReadCourse(scene, row, 5);
    scene.Title = row.Text(21);
    scene.CompId = row.Text(22);
    scene.TargetScore = row.Int(23);
    scene.StadiumType = row.Text(24);
    scene.ChooseTeam = row.Int(25);
    if (row.Has(26)) scene.IsNeutral = row.Int(26);
    return scene;
}

Scene ReadInstanceScene(const TableRow& row) {
    Scene scene = StartScene(row);
    scene.MyClubOrderId = row.Int(3);
    scene.ClubOrderId = row.Int(4);
    scene.IsHome = row.Bool(5);
    // Starts one column later than in the other modes, because both clubs and the side take
    // columns 3 to 5. Column 22 is not read.
    ReadCourse(scene, row, 6);
    scene.CompId = row.Text(23);
    scene.StadiumType = row.Text(24);
    return scene;
}

// `read` decides the layout of the columns; the check of the ids is the same for all modes. Scene
// n ends up at index n - 1.
std::vector<Scene> ReadScenes(const std::string& file, Scene (*read)(const TableRow&)) {
    std::vector<Scene> scenes;
    for (const TableRow row : TableFile(file)) {
        scenes.push_back(read(row));
        // Levels and records find their scene by position.
        if (scenes.back().Id != static_cast<int>(scenes.size()))
            row.Fail(0, "scene ids must be 1, 2, 3 and so on");
    }
    return scenes;
}

/// Reads the levels in play order and hangs them on their scenes.
std::vector<Level> ReadLevels(const std::string& file, std::vector<Scene>& scenes) {
    std::vector<Level> levels;
    int sceneId = 1;
    for (const TableRow row : TableFile(file)) {
        int own;
        // A cell without a number continues the scene of the row above: "1", "", "2" gives scenes
        // 1, 1 and 2. Rows before the first number belong to scene 1.
        if (Common::IntUS::TryParse(row.Text(0), own)) sceneId = own;
        // Must come before the scene is used as an index at the end of the loop.
        if (sceneId < 1 || sceneId > static_cast<int>(scenes.size())) row.Fail(0, "there is no such scene");
        Level& level = levels.emplace_back();
        level.SceneId = sceneId;
        level.Id = row.Int(1);
        level.Time = row.Int(2);
        level.MyScore = row.Int(3);
        level.OppoScore = row.Int(4);
        level.PlotStr = row.Text(5);
        if (row.Has(6)) {
            level.MyPenalties = row.Int(6);
            level.OppoPenalties = row.Int(7);
        }
        scenes[sceneId - 1].Levels.push_back(level.Id);
    }
    return levels;
}

// Flags the first matches of each season in one pass. The scenes of a season must stand together,
// since a change of SeasonId clears what was seen. For training, a national match and then a
// league match, the three get the season, national and formal marks in turn. A second national
// match takes the formal mark if no match has it yet.
void MarkFirstMatches(std::vector<Scene>& scenes) {
    int season = -1;
    bool seenHome = false, seenNational = false, seenFormal = false;
    for (Scene& scene : scenes) {
        if (scene.SeasonId != season) {
            season = scene.SeasonId;
            seenHome = seenNational = seenFormal = false;
            scene.IsFirstSeasonMatch = true;
        }
        scene.IsFirstHomeMatch = scene.IsHome && !seenHome;
        seenHome |= scene.IsHome;

        if (IsNationalType(scene.MatchType) && !seenNational) {
            // The first match for the nation is never also the first formal one, nor does it count as that.
            scene.IsFirstSeasonNationalMatch = seenNational = true;
        } else if (!seenFormal && !IsTrainingType(scene.MatchType)) {
            scene.IsFirstFormalSeasonMatch = seenFormal = true;
        }
    }
}

// Compares only with the scene before, so seasons 1, 1, 2 give the numbers 1, 2, 1.
void NumberWithinSeasons(std::vector<Scene>& scenes) {
    for (size_t i = 0; i < scenes.size(); ++i) {
        const bool follows = i > 0 && scenes[i - 1].SeasonId == scenes[i].SeasonId;
        scenes[i].IdInSeason = follows ? scenes[i - 1].IdInSeason + 1 : 1;
    }
}

/// A level that the career has too keeps the career's row.
void AddDuelLevel(int id, LevelTables& tables) {
    // Looks through the levels of all modes read so far, so it must run after them. A duel id that
    // comes twice is also added only once.
    if (std::ranges::count(tables.Levels, id, &Level::Id) == 0)
        tables.Levels.push_back({.Id = id, .SceneId = 1, .Time = 1});
}

/// Those that stand in for a late one need a row as well.
void ReadPvPFallbackLevels(const std::string& file, LevelTables& tables) {
    // This table may be absent. Its rows are read leniently too: one without a positive number in
    // the second column is skipped.
    if (!Common::Util::IsCsvExist(file)) return;
    for (const auto& row : Common::Util::ReadCsv(file, true))
        if (int id = 0; row.size() >= 2 && Common::IntUS::TryParse(row[1], id) && id > 0)
            AddDuelLevel(id, tables);
}

/// All levels of timed duels belong to one scene.
void ReadPvPTimeLevels(const std::string& file, LevelTables& tables) {
    // The reference stays valid through the loop, because AddDuelLevel grows Levels and not
    // PvPTimeScenes.
    Scene& scene = tables.PvPTimeScenes.emplace_back();
    scene.Id = 1;
    int sceneId = 1;
    for (const TableRow row : TableFile(file)) {
        int own;
        if (Common::IntUS::TryParse(row.Text(0), own)) sceneId = own;
        if (sceneId != 1) row.Fail(0, "there is no such scene");
        // The scene lists the id even when the level already had a row.
        AddDuelLevel(scene.Levels.emplace_back(row.Int(1)), tables);
    }
}

}   // namespace

// Works on a copy, so this level stays as it is. An own goal-side score at 1-0 with Time 30 gives
// 2-0 with Time 31; a negative Time is kept. In a shoot-out only the penalties change.
Level Level::AfterGoal(bool isOwn) const {
    Level after = *this;
    if (IsShootOut()) {
        ++(isOwn ? after.MyPenalties : after.OppoPenalties);
    } else {
        ++(isOwn ? after.MyScore : after.OppoScore);
        if (Time >= 0) ++after.Time;
    }
    return after;
}

void ParseCountStepLevels(const std::string& plan, LevelTables& tables) {
    for (const TableRow row : TableFile(FileName("gamedata/{0}/levels-1.csv", plan))) {
        // The last digit of the id serves as the scene: 1234 gives 4, while 1230 gives 0 and is
        // left out.
        const Level level{.Id = row.Int(1), .SceneId = row.Int(1) % 10, .Time = 1};   // the area of the pitch
        if (level.SceneId == 0) continue;
        // Each level goes into the shared list and into its own. ReadLevelTables does not do this
        // step, so the caller has to ask for it.
        tables.Levels.push_back(level);
        tables.CountStepLevels.push_back(level);
    }
}

LevelTables ReadLevelTables(const LevelFiles& files) {
    // With plan "a", table "scenes" and variant "3001" this gives gamedata/a/scenes3001.csv.
    const auto name = [&](const char* table, const std::string& variant) {
        return FileName("gamedata/{0}/{1}{2}.csv", files.plan, table, variant);
    };
    LevelTables tables;
    const auto readMode = [&](std::vector<Scene>& scenes, Scene (*read)(const TableRow&),
                              const std::string& sceneFile, const std::string& levelFile) {
        // Scenes come first, because ReadLevels checks against them and writes into them.
        scenes = ReadScenes(name("scenes", sceneFile), read);
        const auto levels = ReadLevels(name("levels", levelFile), scenes);
        tables.Levels.insert(tables.Levels.end(), levels.begin(), levels.end());
    };

    readMode(tables.Scenes, ReadCareerScene, files.careerScenes, files.careerLevels);
    MarkFirstMatches(tables.Scenes);
    // Levels holds only the career's rows at this point, so the last one belongs to the career.
    // This must stay before the other modes are read.
    const int lastWithLevels = tables.Levels.empty() ? 0 : tables.Levels.back().SceneId;
    // With 300 scenes and a last level in scene 280, the career ends at 280. Without levels it is
    // 0.
    tables.MaxScene = std::min(static_cast<int>(tables.Scenes.size()), lastWithLevels);
    tables.NowLevelVariant = files.careerLevels;

    readMode(tables.DailyScenes, ReadEventScene, files.dailyScenes, files.dailyLevels);
    readMode(tables.MinigameScenes, ReadEventScene, "3001", "3001");
    readMode(tables.InstanceScenes, ReadInstanceScene, "2022", "2022");
    NumberWithinSeasons(tables.InstanceScenes);
    ReadPvPTimeLevels(name("levels_pvp", ""), tables);
    ReadPvPFallbackLevels(name("levels_pvp_fallback", ""), tables);
    return tables;
}

}   // namespace PZ::GameData
