/*
 * Reads the design tables into one shared state and keeps that state in step with the save and the
 * flags. Init sets up the rank and daily plan, lets Load read and check the tables, then brings
 * old saves up to date and fills the small feature tables. Later, a changed flag either reruns a
 * small loader or marks the levels dirty, and ReloadLevels then swaps in a new set of scenes,
 * levels and seasons. Both ways build and check the new set in locals first, so bad data does not
 * replace what is loaded, then tell the save and raise levelsParsed.
 */
#include "game/gamedata/GameData.h"

#include "game/foundation/data/LimitedText.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/Items.h"
#include "game/gamedata/State.h"
#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/gamedata/match/CameraTables.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/CareerTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace PZ::GameData {
namespace {

using Common::Util::FileName;
using Common::Util::IsCsvExist;
using Common::Util::TableFile;
using Common::Util::TableRow;

constexpr std::string_view PlanName = "B";   // the only plan
// Applied when a name is read back, not when it is set.
constexpr int MaxNameLength = 14;
constexpr size_t MostReplaced = 8;   // a reload comes before every match whose difficulty has changed

rt::Static<State> state;

std::string PlanFile(const char* table) {
    return FileName("gamedata/{0}/{1}.csv", PlanName, table);
}

/// The variant of a table that flags ask for by number, or the general one.
std::string VariantFile(const char* table, int variant) {
    // The number is appended as it is: variant 9 of timeline_config asks for
    // gamedata/B/timeline_config9.csv, and -1 for timeline_config-1.csv. A file that does not
    // exist leads to the table without a number.
    const std::string file = FileName("gamedata/{0}/{1}{2}.csv", PlanName, table, variant);
    return IsCsvExist(file) ? file : PlanFile(table);
}

std::vector<ItemConfig> ReadItemConfigs(const std::string& file) {
    std::vector<ItemConfig> items;
    for (const TableRow row : TableFile(file)) items.push_back({NeedEnum<ItemID>(row, 0), row.NeedInt(1)});
    return items;
}

// Career tables get their suffix from GetVariant, where an empty one means the normal table. Daily
// tables try the daily plan first, then the flag, then 0.
LevelFiles ChooseLevelFiles() {
    const auto exists = [](const char* table, int variant) {
        return IsCsvExist(FileName("gamedata/{0}/{1}{2}.csv", PlanName, table, variant));
    };
    LevelFiles files;
    files.plan = PlanName;
    files.careerScenes = GetVariant("scenes", ABTest::LevelsVariant(), PlanName);
    files.careerLevels = GetVariant("levels", ABTest::LevelsVariant(), PlanName);
    int daily = GetDailyChallengeLevelPlanConfig();
    // The scenes file alone decides whether the daily plan's number is kept.
    if (!exists("scenes", daily)) daily = ABTest::DailyChallengeVariant();
    files.dailyScenes = std::to_string(exists("scenes", daily) ? daily : 0);
    // Scenes and levels are tested apart. If 12 is chosen and scenes12.csv exists but levels12.csv
    // does not, the scenes come from 12 and the levels from 0.
    files.dailyLevels = std::to_string(exists("levels", daily) ? daily : 0);
    return files;
}

/// What may be read again while the game runs.
struct LevelSet {
    LevelTables levels;
    std::vector<Season> seasons;
    std::vector<InstanceSeason> instanceSeasons;
};

// Collects everything in a local set, so an error on the way leaves the loaded tables alone. Start
// and reload share it and so pick their files by the same rules.
LevelSet ReadLevelSet() {
    const std::string chapters = FileName("women_instance_season{0}.csv", ABTest::WomenInstanceSeasonPlan());
    LevelSet set;
    set.seasons =
        ReadSeasons(PlanFile(("seasons" + GetVariant("seasons", ABTest::LevelsVariant(), PlanName)).c_str()));
    // Neither of these names has the plan's folder in it, unlike those made by PlanFile.
    set.instanceSeasons = ReadInstanceSeasons(IsCsvExist(chapters) ? chapters : "women_instance_season.csv");
    set.levels = ReadLevelTables(ChooseLevelFiles());
    return set;
}

void Use(Tables& tables, LevelSet set) {
    // Assigning through the base class replaces the scene and level part and leaves clubs, texts
    // and the other tables of the derived struct as they are.
    static_cast<LevelTables&>(tables) = std::move(set.levels);
    tables.Seasons = std::move(set.seasons);
    tables.InstanceSeasons = std::move(set.instanceSeasons);
}

// Timeline, nation league, new season and celebration tables are not read here. They stay empty in
// the result until their own loaders run.
Tables ReadTables() {
    Tables tables;
    tables.Clubs = ReadClubs(PlanFile("clubs"));
    tables.LocalizedCityInfos = ReadCities(PlanFile("city_position"));
    Use(tables, ReadLevelSet());
    tables.Strings = ReadStrings(PlanFile("strings"));
    tables.Competitions = ReadCompetitions(PlanFile("competitions"));
    tables.CompetitionsColor = ReadCompetitionColors(PlanFile("competitions_color"));
    tables.CompetitionsColorB = ReadCompetitionColors(PlanFile("competitions_colorB"));
    tables.LegendaryCompetitions = ReadLegendaryCompetitions(PlanFile("legendary_competitions"));
    tables.LegendarySeasons = ReadLegendarySeasons(PlanFile("legendary_seasons"));
    tables.Nations = ReadNations(PlanFile("nations"));
    tables.ItemConfigs = ReadItemConfigs(PlanFile("item_config"));
    tables.PlotConditions = ReadPlotConditions(PlanFile("plot_condition"));
    // Needs the conditions read on the line before, so these two must keep their order.
    tables.PlotStrings = ReadPlotStrings(PlanFile("plot_strings"), tables.PlotConditions);
    tables.InstanceSeasonImgConfigs = ReadInstanceSeasonImages();
    tables.TransferTargetsConfig = ReadTransferTargets(PlanFile("season_transfer_stars"));
    return tables;
}

/// Tells the save and the flags, which are loaded before the tables, what these know.
void TellSave() {
    // The highest scene is handed over as a plain number, so this must run again after each swap
    // of the levels. The two functions look into the tables when they are called. Both pass a
    // default mode, so the answer does not hang on the match that is set up at the moment.
    CareerTables::Supply({
        .highestScene = GetMaxSceneId(),
        .seasonOfScene =
            [](int scene) {
                const Season* season = GetSeasonByProgress(scene, {});
                return season ? season->Id : 0;
            },
        .isFormalMatch = [](int scene) { return IsFormalMatch(scene, {}); },
    });
}

/// Changed flags may name other files. Levels wait for a moment at which a new set may begin.
void FollowFlags() {
    using Flag = ABTest::CONFIG_NAME;
    // A flag may stand here several times, once for each effect. MarkLevelsDirty just sets a mark,
    // so the daily plan, for one, is renewed well before ReloadLevels asks it for file names.
    const std::pair<Flag, void (*)()> effects[] = {
        {Flag::LevelsVariant, MarkLevelsDirty},
        {Flag::LevelsVariant, LoadTimelineConfig},
        {Flag::LevelsVariant, LoadNationLeague},
        {Flag::DailyChallengeVariant, MarkLevelsDirty},
        {Flag::WomenInstanceSeasonPlan, MarkLevelsDirty},
        {Flag::CelebrationPlan, LoadCelebrations},
        {Flag::CameraAutoModifiedPlan, [] { ReloadCameraAutoLength() = true; }},
        {Flag::AutoDifficultySublevelPlan, InitSublevelDiffByRank},
        {Flag::AutoDifficultySublevelPlan, InitSublevelFRByRank},
        {Flag::AutoDifficultySublevelPlan, InitSublevelFormationByRank},
        {Flag::DailyChallengeLevelPlan, InitDailyChallengeLevelPlanConfig},
        {Flag::DailyChallengeLevelPlan, MarkLevelsDirty},
        {Flag::GoldenGlobeNew, InitGoldenGlobeConfig},
        {Flag::AwardConfigVariant, SeasonAwardConfig::Init},
        {Flag::UserTagAutoDifficultyPlan, InitUserTagConfig},
        {Flag::IAPRemoveAdPlan, InitIAPRemoveAdConfig},
        {Flag::VideoRewindPlan, InitVideoRewindConfig},
        {Flag::VideoBuff, InitVideoBuffPlan},
        {Flag::TeamRankTagsPlan, InitTeamRankTags},
        {Flag::ChampionRoadDifficulty, InitInstanceAutoDiffConfig},
        {Flag::AutoDifficultyDeflectDirection, InitAutoDifficultyDeflectDirection},
    };
    for (const auto& [flag, effect] : effects) ABTest::OnChanged(flag, effect);
}

/// Stars were laid out for the levels that are gone.
void ForgetHeroStars() {
    // Ids, types and positions belong together, so the main stars and both extra ones are cleared
    // in one go.
    LocalDataBase::SetHeroStarSceneId(0);
    LocalDataBase::SetHeroStarLevelIds({});
    LocalDataBase::SetHeroStarTypes({});
    LocalDataBase::SetHeroStarPositions({});
    LocalDataBase::SetHeroStarLevelIdExtra(0);
    LocalDataBase::SetHeroStarTypeExtra(0);
    LocalDataBase::SetHeroStarPositionsExtra({});
    LocalDataBase::SetHeroStarLevelIdExtra1(0);
    LocalDataBase::SetHeroStarTypeExtra1(0);
    LocalDataBase::SetHeroStarPositionsExtra1({});
}

/// Old saves counted the chapters they had finished; today's hold a list of them.
void MigrateSave() {
    // The old key stays in the save. The test for the new key keeps a later start from overwriting
    // a count that has moved on since.
    if (EasySave::HasInt(saveKey::videoRewindCount) && !EasySave::HasInt(saveKey::rewindCount))
        EasySave::SetInt(saveKey::rewindCount, EasySave::GetInt(saveKey::videoRewindCount, 0));

    // Read before either key is deleted, because both lists below are built from it.
    const int collected = EasySave::GetInt("champion_road_coins", 0);
    if (EasySave::HasInt("champion_road_uncollect_coin")) {
        // Finished chapters are the collected ones plus those still waiting. With 3 coins and 2
        // uncollected, the finished list gets chapters 1 to 5 and the collected list 1 to 3.
        const int finished = EasySave::GetInt("champion_road_uncollect_coin", 0) + collected;
        for (int season = 1; season <= finished; ++season)
            ChampionRoadLists::Add("champion_road_finish", season);
        // Deleting the key marks this half as done. The coins key must outlive it, since the sum
        // above needs both.
        EasySave::DeleteInt("champion_road_uncollect_coin");
    }
    if (EasySave::HasInt("champion_road_coins")) {
        for (int season = 1; season <= collected; ++season)
            ChampionRoadLists::Add("champion_road_collected", season);
        EasySave::DeleteInt("champion_road_coins");
    }
}

std::string ShortName(const std::string& name) {
    return Utils::GetLimitedLengthText(name, Utils::StringCheckType::UTF8, MaxNameLength);
}

}   // namespace

State& Own() {
    return *state;
}
const Tables& Loaded() {
    return state->tables;
}
rt::Callbacks<>& LevelsParsed() {
    return state->levelsParsed;
}
rt::Callbacks<std::string>& OnHeroNameChanged() {
    return state->heroNameChanged;
}

// The order matters: file names depend on rank and daily plan, the save's migration follows the
// loaded tables, and the season's club is chosen after the migration.
void Init() {
    TimelineConfigHelper::Initialize();
    // The rank decides which variant of the levels is read, the daily plan which daily scenes.
    InitSublevelDiffByRank();
    InitSublevelFRByRank();
    InitSublevelFormationByRank();
    InitUserTagConfig();
    InitDailyChallengeLevelPlanConfig();

    Load(true);
    // Must follow Load, which replaces the whole table struct and with it any celebrations read
    // before.
    LoadCelebrations();
    RenameClubs();
    ConvertSeasonChoice();
    MigrateSeasonClub();
    MigrateSave();
    const int seasonId = GameProgress::SeasonID();
    const Season* season = GetSeasonById(seasonId);
    // A season id that the tables do not hold falls back to the season of the player's progress.
    ChooseSeasonClub(season ? season : GetSeasonByProgress(GameProgress::Progress()),
                     PlayerSeasonDataSave::GetStayedSeason(seasonId), GameProgress::GetClubChoice(seasonId));
    InitHistoryClub();

    // Several of the tables from here on are filled again by FollowFlags when their flag changes,
    // so a new loader that reads a flag needs an entry there too.
    InitAdjustDiffData();
    InitChallengeDiff();
    InitCameraAutoLength();
    InitJerseyUpCompareWeight();
    InitIVFrequencyFactorConfig();
    InitIAPRemoveAdConfig();
    InitPenaltyLevelConfig();
    InitGoldenGlobeConfig();
    SeasonAwardConfig::Init();
    InitVideoRewindConfig();
    InitTransferNumbers();
    InitAvatarNewPlan();
    InitTeamRankTags();
    InitInstanceUnlockLevel();
    InitInstanceRotation();
    InitInstanceAutoDiffConfig();
    InitLeagueRank();
    InitForColorClash();
    InitPvPKicksAIStepsChance();
    InitPvPAIStepTimeChance();
    InitAutoDifficultyDeflectDirection();
    InitVideoBuffPlan();
}

/// The variant is stored in the save: one that does not fit would spoil every later start.
static Tables ReadSoundTables() {
    try {
        Tables read = ReadTables();
        CheckTogether(read);
        return read;
    } catch (const rt::DataError& error) {
        // At -1 there is no variant left to give up, so the error goes on to the caller.
        if (ABTest::LevelsVariant() == -1) throw;
        rt::Log::Error("levels_variant {0} is not used: {1}", ABTest::LevelsVariant(), error.what());
        // The retry relies on LevelsVariant giving -1 from here on. A second failure then leaves
        // through the throw above instead of recursing again.
        ABTestSave::SetString("levels_variant", "-1");
        return ReadSoundTables();
    }
}

void Load(bool init) {
    // Before the first full load there is nothing to refresh. Later calls with false reread just
    // the three tables at the end, not the levels.
    if (!init && !state->isLoaded) return;
    if (ABTest::ABPlan() != PlanName) ABTestSave::SetString("plot_plan", PlanName);
    if (init) {
        state->tables = ReadSoundTables();
        // The flags are followed once, even if Load(true) is called again, and not before the
        // first tables are in place, since the effects write into them.
        if (!std::exchange(state->isLoaded, true)) FollowFlags();
        TellSave();
        // Raised before the three loaders below have run, so a listener must not count on timeline
        // or nation league tables here.
        state->levelsParsed.RaiseGuarded();
    }
    LoadTimelineConfig();
    LoadNationLeague();
    LoadNewSeason1s();
}

// Can be called any number of times: several changed flags still lead to one reload.
void MarkLevelsDirty() {
    state->levelDirty = true;
}

void ReloadLevels() {
    if (!state->levelDirty) return;
    state->levelDirty = false;   // also after a bad file, which would not get better
    try {
        LevelSet set = ReadLevelSet();
        // Reading and checking come before the first move, so a DataError up to here finds the old
        // set whole.
        CheckCareer(set.levels, set.seasons);
        // Parks the old set instead of destroying it, because pointers to its records may still be
        // held. Moving a vector hands over its storage, so its elements keep their addresses.
        Tables& old = state->replaced.emplace_back();
        // The first move takes just the base part of the tables. Seasons and chapters lie outside
        // it and are moved one by one.
        Use(old, {std::move(state->tables), std::move(state->tables.Seasons),
                  std::move(state->tables.InstanceSeasons)});
        Use(state->tables, std::move(set));
        // A set parked by the first reload is freed by the ninth, when the ninth entry exceeds the
        // limit of 8.
        if (state->replaced.size() > MostReplaced) state->replaced.pop_front();
    } catch (const rt::DataError& error) {
        rt::Log::Error("The levels stay as they were: {0}", error.what());
        return;
    }
    // Reached only after a successful swap. The save learns the new highest scene before listeners
    // are told.
    ForgetHeroStars();
    TellSave();
    state->levelsParsed.RaiseGuarded();
}

void LoadCelebrations() {
    const int plan = ABTest::CelebrationPlan();
    // Plan 2 asks for celebrations2.csv. Plan -1, or a plan without a file, reads
    // celebrations.csv.
    const std::string file = plan == -1 ? "" : FileName("celebrations{0}.csv", plan);
    state->tables.Celebrations = ReadCelebrations(IsCsvExist(file) ? file : "celebrations.csv");
}

// Takes the flag's number directly. The threshold and the player's rank, which count in
// GetVariant, play no part here.
void LoadTimelineConfig() {
    state->tables.TimelineConfigs =
        ReadTimelineConfigs(VariantFile("timeline_config", ABTest::LevelsVariant()));
}

void LoadNationLeague() {
    state->tables.Season1s = ReadNationLeague(VariantFile("nation_league", ABTest::LevelsVariant()));
}

void LoadNewSeason1s() {
    state->tables.NewSeason1s = ReadNewSeason1s();
}

std::string GetVariant(std::string_view csv, int variant, std::string_view planName) {
    if (planName != "B") return {};
    // Numbers below 8 are treated as no variant: a flag of 5 becomes -1 here.
    int chosen = variant < 8 ? -1 : variant;
    if (ABTest::AutoDifficultyRangeEnable()) {
        const int ofRank = GetCurrentPlayerRankConfig(false).levelsVariant;
        // The variant of the player's rank beats the flag. With flag 9 and rank variant 12,
        // levels12.csv is asked for.
        if (ofRank > 0) chosen = ofRank;
    }
    // If the chosen file is missing, the normal table is used, not the flag's variant that the
    // rank has pushed aside.
    return IsCsvExist(FileName("gamedata/{0}/{1}{2}.csv", planName, csv, chosen)) ? std::to_string(chosen)
                                                                                  : "";
}

std::string HeroName() {
    const std::string name = PlayerSetting::HeroName();
    // The default is not stored, so the saved name stays empty and others can still tell that the
    // player has not chosen one.
    if (name.empty()) return DefaultName;
    const std::string cut = ShortName(name);
    // Writes the shortened name back without raising heroNameChanged. The next read finds nothing
    // to cut.
    if (cut != name) PlayerSetting::SetHeroName(cut);
    return cut;
}

void SetHeroName(std::string_view name) {
    PlayerSetting::SetHeroName(name);
    // Listeners get the name as it was given, before HeroName applies the limit.
    state->heroNameChanged.Raise(std::string(name));
}

// The hero of the champion road has a key of her own, and a change to it raises no event.
std::string InstanceHeroName() {
    const std::string name = EasySave::GetString("instance_hero_name", "");
    if (name.empty()) return DefaultName;
    const std::string cut = ShortName(name);
    if (cut != name) SetInstanceHeroName(cut);
    return cut;
}

void SetInstanceHeroName(std::string_view name) {
    EasySave::SetString("instance_hero_name", name);
}

}   // namespace PZ::GameData
