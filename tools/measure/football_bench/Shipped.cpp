#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "tools/measure/football_bench/Levels.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;
using nlohmann::json;

namespace {

/// Scene axes have y up.
Vec3 Place(const json& place, float mirror) {
    return {place.at("x"), place.at("z").get<float>() * mirror, place.at("y")};
}

Setup::Start StartOf(const std::string& state) {
    constexpr std::pair<std::string_view, Setup::Start> starts[] = {
        {"PlacementMatchKickoff", Setup::Start::KickOff},
        {"PlacementThrowin", Setup::Start::ThrowIn},
        {"PlacementFreeKick", Setup::Start::FreeKick},
        {"PlacementCornor", Setup::Start::Corner},
        {"PlacementGoalKick", Setup::Start::GoalKick},
        {"PlacementPenalty", Setup::Start::Penalty},
        {"PlacementFreeKickNoWall", Setup::Start::FreeKickNoWall},
    };
    for (const auto& [name, start] : starts)
        if (state == name) return start;
    return Setup::Start::OpenPlay;
}

}   // namespace

Setup ReadSituation(const std::string& name, bool mirrored, uint32_t seed) {
    std::ifstream stream(SOURCE_DIR "/assets/situations/" + name + ".json");
    const json level = json::parse(stream);
    const float mirror = mirrored ? -1.0f : 1.0f;
    Setup setup;
    setup.seed = seed;
    setup.start = StartOf(level.value("MatchState", ""));
    setup.startTeam = level.value("StartTeamId", 0);
    setup.ballPosition = Place(level.at("BallPosition"), mirror);
    setup.shot = {2.5f, -0.5f, 0, 0.5f};
    for (int team = 0; team < 2; ++team)
        for (const json& man : level.at(team == 0 ? "Team1Players" : "Team2Players")) {
            PlayerSetup& player = setup.players.emplace_back();
            ++setup.playerCount[team];
            player.id = static_cast<int>(setup.players.size());
            player.role = man.at("Role");
            player.start = Place(man.at("StartPosition"), mirror);
            player.formation =
                man.contains("FormationPosition") ? Place(man["FormationPosition"], mirror) : player.start;
            player.facing = mirrored ? 180 - man.at("Angle").get<float>() : man.at("Angle").get<float>();
            player.properties.fill(0.6f);
        }
    return setup;
}

void PrintShipped(int number) {
    std::ifstream list(SOURCE_DIR "/assets/situations/levels.csv");
    std::string line;
    std::getline(list, line);   // names of the columns
    std::printf("\nShipped levels, %d times each\n%-6s %-18s %6s %10s %14s %10s\n", number, "id", "situation",
                "won %", "decisions", "first question", "too long");
    while (std::getline(list, line)) {
        std::istringstream cells(line);
        std::string id, situation, variant;
        std::getline(cells, id, ',');
        std::getline(cells, situation, ',');
        std::getline(cells, variant, ',');
        if (id.starts_with('-') || id == "0") continue;   // a cutscene
        if (std::atoi(id.c_str()) < 1) continue;          // a cutscene
        LevelCounts counts;
        for (int seed = 1; seed <= number; ++seed)
            counts.Add(PlayLevel(ReadSituation(situation, variant == "mirror", seed)));
        std::sort(counts.decisions.begin(), counts.decisions.end());
        const int latest = counts.firstQuestion.empty()
                               ? -1
                               : *std::max_element(counts.firstQuestion.begin(), counts.firstQuestion.end());
        std::printf("%-6s %-18s %6.1f %10d %14d %10d\n", id.c_str(), situation.c_str(),
                    100.0 * counts.won / counts.levels,
                    counts.decisions.empty() ? 0 : counts.decisions[counts.decisions.size() / 2], latest,
                    counts.tooLong);
    }
}
