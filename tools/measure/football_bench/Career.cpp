#include "tools/measure/football_bench/Career.h"

#include <atomic>
#include <fstream>
#include <memory>
#include <thread>

#include "football/link/ReadSetup.h"
#include "football/play/PenaltySave.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/engine/ToolShapes.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "tools/measure/football_bench/Bot.h"

using namespace football;

namespace {

constexpr int MostAnswers = 40;

std::vector<CareerLevel> ReadCareer() {
    std::vector<CareerLevel> levels;
    std::ifstream list(SOURCE_DIR "/assets/situations/levels.csv");
    for (std::string id, match, name, rest; getline(list, id, ',') && getline(list, match, ',') &&
                                            getline(list, name, ',') && getline(list, rest);) {
        const int number = std::atoi(id.c_str()), scene = std::atoi(match.c_str());
        if (scene > 0) levels.push_back({number, scene, name, ShippedLevel(number)});
    }
    return levels;
}

}   // namespace

Setup ShippedLevel(int id) {
    if (Common::MatchData::Players().empty()) Common::MatchData::Load();
    LoadLevelData::InitFlatBuffCache();
    const LevelView view = LoadLevelData::LoadLevel(id);
    MatchSettings settings;
    settings.penaltyShot = {2.5f, -0.5f, 0, 0.5f};
    auto config = LoadLevelData::LevelConfig2MatchConfig(*view.Level(), 0, {105, 0}, true, id, settings);
    config.set_mode(EngineMessages::PZ);
    AddToolShapes(config);
    return ReadSetup(config);
}

std::span<const CareerLevel> CareerLevels() {
    static const std::vector<CareerLevel> levels = ReadCareer();
    return levels;
}

bool PlayRound(Setup setup, int seed, bots::Habit habit, Onlooker* onlooker) {
    setup.seed = seed;
    const bool keepsGoal = IsPenaltySave(setup);
    const auto match = std::make_unique<Match>();
    match->Start(std::move(setup));
    bots::Dice dice(seed);
    const Play& play = match->Now().play;
    while (play.phase != Phase::Over && play.answers < MostAnswers && (onlooker || !play.endFrame)) {
        if (play.phase == Phase::Halted) {
            const Reply reply =
                keepsGoal ? BotReply(*match) : bots::Answer(habit, bots::SightOf(*match), dice);
            if (onlooker) onlooker->Asked(*match, reply);
            match->Answer(reply);
        }
        match->Step();
        if (onlooker) onlooker->Stepped(*match);
    }
    return play.won;
}

void ForEachRound(int rounds, const std::function<void(const CareerLevel&, int seed)>& play) {
    const std::span<const CareerLevel> levels = CareerLevels();
    std::atomic<int> next = 0;
    const auto work = [&] {
        for (int job; (job = next++) < rounds * static_cast<int>(levels.size());)
            play(levels[job / rounds], 100 * (job / rounds) + job % rounds + 1);
    };
    const std::jthread other(work);
    work();
}
