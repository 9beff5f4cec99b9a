/*
 * Turns the game's level data into CareerLevels and plays them with a bot. ReadLevel converts one
 * level; ReadCareer and ReadSideEvents call it for whole tables, and the results are kept for the
 * life of the program. PlayRound steps one match, asks the bot whenever play halts, and does
 * beside it what the game would do: count score gates and order celebrations. ForEachRound and
 * OnAllCores spread such rounds over threads, each job working on its own Match.
 */
#include "tools/measure/football_bench/Career.h"

#include <sched.h>

#include <atomic>
#include <memory>
#include <thread>

#include "football/link/ReadSetup.h"
#include "football/play/PenaltySave.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/engine/ToolShapes.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/match/stars/HeroStar.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Error.h"
#include "tools/common/ServedFlags.h"
#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/LevelRows.h"

using namespace football;

namespace {

// Ends a round that would go on asking for ever; it then counts as whatever `won` says at that
// moment.
constexpr int MostAnswers = 40;

CareerLevel ReadLevel(int id, bool hasOfficials) {
    static const LevelRows rows;
    // The players are loaded once and must be there before a level is converted.
    if (Common::MatchData::Players().empty()) Common::MatchData::Load();
    LoadLevelData::InitFlatBuffCache();
    const LevelView view = LoadLevelData::LoadLevel(id);
    if (!view || !view.Level()) throw rt::Error("there is no level " + std::to_string(id));
    const PZLevel::LevelData& data = *view.Level();
    MatchSettings settings;
    // Equal scores above zero mark a duel: 1 and 1 do, 0 and 0 or 0 and 1 do not.
    settings.realPvP = data.OriScore() > 0 && data.OriScore() == data.TarScore();   // a duel knows no offside
    // Fixed numbers in place of a draw, so a level reads the same in every run.
    settings.drawPenalty = [](int) { return std::vector{2.5f, -0.5f, 0.f, 0.5f}; };
    auto config = LoadLevelData::LevelConfig2MatchConfig(data, 0, {105, 0}, hasOfficials, id, settings);
    config.set_mode(EngineMessages::PZ);
    AddToolShapes(config);

    CareerLevel level{.id = id, .situation = rows.Situation(id), .setup = ReadSetup(config)};
    // Only a level that starts below its target score has gates, for example 2 with a target of 5.
    if (data.OriScore() < data.TarScore()) level.gates.emplace(data);
    // Stars of other kinds, or without a position, are dropped. The second and third coordinates
    // change places: (10, 1, 3) in the level data becomes (10, 3, 1).
    for (const auto& [type, at] :
         {std::pair(data.Star0Type(), data.Star0Position()), {data.Star1Type(), data.Star1Position()}})
        if (const auto place = static_cast<StarPlace>(type);
            at && (place == StarPlace::Goal || place == StarPlace::Pitch))
            level.stars.push_back({at->X(), at->Z(), at->Y()});
    return level;
}

std::vector<CareerLevel> ReadCareer() {
    using namespace PZ::GameData;
    const LevelTables tables = ReadLevelTables({});
    std::vector<CareerLevel> levels;
    // Counts through the level table in step with the levels of all scenes. It must move on before
    // a keeper level is skipped, or every later level would read its neighbour's row.
    size_t row = 0;
    for (const Scene& scene : tables.Scenes)
        for (const int id : scene.Levels) {
            const bool isShootOut = tables.Levels[row++].IsShootOut(),
                       isTraining = IsTrainingType(scene.MatchType);
            if (IsKeeperLevel(id)) continue;
            // Of the training scenes only trials have officials; all other scenes have them.
            CareerLevel& level =
                levels.emplace_back(ReadLevel(id, !isTraining || scene.MatchType == MatchType::trial));
            level.match = scene.Id;
            level.season = scene.SeasonId;
            level.hard = scene.DifficultyTag;
            level.isTraining = isTraining;
            level.isShootOut = isShootOut;
            // The last trial is played in earnest.
            level.setup.training = scene.MatchType == MatchType::training_star ||
                                   (isTraining && IsTrainingType(tables.Scenes.at(scene.Id).MatchType));
        }
    return levels;
}

/// `stronger`: tenths that the event adds to each property of the opponents.
std::vector<CareerLevel> ReadEvent(const std::vector<PZ::GameData::Scene>& scenes, int stronger = 0) {
    std::vector<CareerLevel> levels;
    for (const PZ::GameData::Scene& scene : scenes)
        for (const int id : scene.Levels) {
            // A level may stand in several scenes of an event, but is read and kept once.
            if (std::ranges::count(levels, id, &CareerLevel::id)) continue;
            levels.push_back(ReadLevel(id, true));
            // A tenth is worth half a point of difficulty, so a value of 2 adds 1.0.
            levels.back().setup.keys.match_difficulty += 0.5f * static_cast<float>(stronger);
        }
    return levels;
}

std::vector<SideEvent> ReadSideEvents() {
    using PZ::ABTest;
    PlayerSetting::setting().mutable_localdata();   // flags live in a save
    // Must come before the ABTest calls below, which read these flags.
    ServeFlags();
    const PZ::GameData::LevelTables tables = PZ::GameData::ReadLevelTables({});
    return {{"daily challenge", ABTest::DailyChallengeLevel(),
             ReadEvent(tables.DailyScenes, ABTest::DailyChallengePKDifficulty())},
            {"champion road", ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::ChampionRoadLevel),
             ReadEvent(tables.InstanceScenes)},
            {"minigame", ABTest::MiniGameLevel(), ReadEvent(tables.MinigameScenes)}};
}

/// Adds the gates that still help to open the goal.
void SeeGates(bots::Sight& sight, const ScoreGates& gates) {
    if (gates.IsGoalOpen()) return;
    for (const ScoreGates::Gate& gate : gates.Gates()) {
        // Gates already passed, and those that would leave the score equal or lower, are no help
        // and stay hidden from the bot.
        if (gate.hasCounted || ScoreAfterGate(gates.Score(), gate.type, gate.value) <= gates.Score())
            continue;
        // A gate without a player is a place on the pitch. One tied to a player is shown at his
        // position, unless he is the one being asked, who cannot pass to himself.
        if (gate.player < 0)
            sight.gates.push_back({gate.area.place.x, gate.area.place.z});
        else if (gate.player != sight.question.player)
            sight.gates.push_back(sight.mates.at(gate.player));
    }
}

/// What the game does for a score level after each frame.
void CountGates(ScoreGates& gates, Match& match) {
    const State& state = match.Now();
    // Remembered before anything is counted, so that the key is set only when the goal opens or
    // closes, not in every frame.
    const bool wasOpen = gates.IsGoalOpen();
    gates.BallMoved({state.ball.position.x, state.ball.position.z, state.ball.position.y});
    // Players of the first team come first in the numbering: with 11 of them, a touch by 0 to 10
    // counts and one by 11 does not.
    if (state.play.lastToucher < state.playerCount[0]) gates.Touched(state.play.lastToucher);
    for (const Report& report : match.Events())
        if (report.op == Op::SoundClosedGoal) gates.GoalTouched();
    if (gates.IsGoalOpen() != wasOpen) match.SetKey("goal_shootable", wasOpen ? "false" : "true");
}

/// What the game says at a goal: how it is celebrated, and who has scored.
void OrderCelebration(Match& match) {
    const int scorer = match.Now().play.scorer;
    const auto isGoal = [](const Report& report) { return report.op == Op::ScoreChanged; };
    // A scorer stays set after the goal, so the score event is needed too, to celebrate only in
    // the frame where it happens.
    if (scorer < 0 || std::ranges::none_of(match.Events(), isGoal)) return;
    match.Celebrate(std::array{0.f, 0.f, 0.f, 0.f, 0.f, static_cast<float>(scorer)});
}

/// Each thread takes the next job until there is none left.
void Share(int threads, int jobs, const std::function<void(int)>& work) {
    // Each `next++` hands out a different number, so no job is done twice and quick threads simply
    // take more.
    std::atomic<int> next = 0;
    const auto workOn = [&] {
        for (int job; (job = next++) < jobs;) work(job);
    };
    // The calling thread works too, hence one fewer is started. The jthreads join when this vector
    // is destroyed, before `next` goes, so Share returns only when all jobs are done.
    std::vector<std::jthread> others;
    for (int other = 1; other < threads; ++other) others.emplace_back(workOn);
    workOn();
}

}   // namespace

CareerLevel ShippedLevel(int id) {
    return ReadLevel(id, true);
}

std::span<const CareerLevel> CareerLevels() {
    // Read at the first call and never changed, so spans and pointers into it stay valid.
    static const std::vector<CareerLevel> levels = ReadCareer();
    return levels;
}

bool SideEvent::Has(const CareerLevel& level) const {
    return std::ranges::count(levels, level.id, &CareerLevel::id) > 0;
}

std::span<const SideEvent> SideEvents() {
    static const std::vector<SideEvent> events = ReadSideEvents();
    return events;
}

// The career comes first, then the side events, whose levels may have raised difficulty. An id
// found in neither is read by itself, without match or season.
CareerLevel LevelAsPlayed(int id) {
    const auto among = [id](std::span<const CareerLevel> levels) {
        const auto found = std::ranges::find(levels, id, &CareerLevel::id);
        return found != levels.end() ? &*found : nullptr;
    };
    if (const CareerLevel* level = among(CareerLevels())) return *level;
    for (const SideEvent& event : SideEvents())
        if (const CareerLevel* level = among(event.levels)) return *level;
    return ShippedLevel(id);
}

bool PlayRound(const CareerLevel& level, int seed, bots::Habit habit, Onlooker* onlooker) {
    return PlayRound(level, seed, std::bind_front(bots::Answer, habit), onlooker);
}

bool PlayRound(const CareerLevel& level, int seed, const Chooser& choose, Onlooker* onlooker) {
    // The level is shared between rounds and threads, so the seed goes into a copy; the gates
    // below are copied for the same reason, as they keep score.
    Setup setup = level.setup;
    setup.seed = seed;
    const auto match = std::make_unique<Match>();
    match->Start(std::move(setup));
    std::optional<ScoreGates> gates = level.gates;
    bots::Dice dice(seed);
    const auto answer = [&] {
        // At a penalty save `choose` is not asked at all: the dive is the same for every habit.
        if (IsPenaltySave(level.setup)) return BotReply(*match);
        bots::Sight sight = bots::SightOf(*match);
        if (gates) SeeGates(sight, *gates);
        return choose(sight, dice);
    };
    const Play& play = match->Now().play;
    // Without an onlooker who wants the aftermath, the round stops as soon as the end is decided,
    // which saves the remaining frames.
    const bool playsOn = onlooker && onlooker->SeesAftermath();
    while (play.phase != Phase::Over && play.answers < MostAnswers && (playsOn || !play.endFrame)) {
        if (play.phase == Phase::Halted) {
            const Reply reply = answer();
            // The onlooker sees the match still halted, before the answer changes it; Booster
            // copies its decision here.
            if (onlooker) onlooker->Asked(*match, reply);
            match->Answer(reply);
        }
        match->Step();
        if (onlooker) onlooker->Stepped(*match);
        if (gates) CountGates(*gates, *match);
        OrderCelebration(*match);
    }
    return play.won;
}

void ForEachRound(std::span<const CareerLevel> levels, int rounds,
                  const std::function<void(const CareerLevel&, int seed)>& play) {
    // Jobs run through all rounds of one level before the next: with 3 rounds, job 4 is the second
    // round of levels[1]. `play` is called from two threads and must guard what it shares.
    Share(2, rounds * static_cast<int>(levels.size()), [&](int job) {
        const CareerLevel& level = levels[job / rounds];
        // Seeds depend on the id and round alone, not on the thread, so results can be repeated:
        // level 2007 gets 701, 702 and 703.
        play(level, 100 * (level.id % 1000) + job % rounds + 1);
    });
}

void OnAllCores(int jobs, const std::function<void(int job)>& work) {
    cpu_set_t allowed;
    // Counts the cores this process may use, which can be fewer than the machine has; if the call
    // fails, one thread does everything.
    Share(sched_getaffinity(0, sizeof allowed, &allowed) == 0 ? CPU_COUNT(&allowed) : 1, jobs, work);
}
