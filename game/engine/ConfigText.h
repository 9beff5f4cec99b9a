#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/engine/MatchSettings.h"

namespace PZLevel {
struct LevelData;
}

/// The engine's settings for a level. Keys may stand twice: the engine takes the last.
struct ConfigText {
    std::string lines;   // `"key" "value"`, one a line
    std::vector<std::pair<std::string, std::string>> delayed;
    bool scoreMode = false;   // the goal stays closed until gates have brought the score to its target
};

struct AiVersion {
    int version = 0;
    int subVersion = 0;
};

ConfigText WriteConfigText(const PZLevel::LevelData& level, AiVersion asked, bool needOfficial,
                           const MatchSettings& settings);
/// Goes before the lines of levels and cutscenes alike, with a line feed between.
std::string WriteConfigPrefix(bool isCinematics, bool cheated);
/// Lines that only the hero gets.
std::string WriteHeroLines(const MatchSettings& settings);
