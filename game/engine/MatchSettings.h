#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

/// What the match engine's configuration takes from the remote flags, the match context and the save.
/// Defaults are those of the flags, outside training, instances and duels.
struct MatchSettings {
    // Flags
    bool aiMarkSupport = false;
    bool aiCurveBall = false;
    bool headingBallDirectionLimit = false;
    bool fixShotDirection = false;
    int newRuntoOffsideTime = 1;
    int aiExtraReactionTimeMs = 0;
    bool aiLessTackle = false;
    bool enableLastDitch = true;
    bool enableNewDeflectDirection = false;
    bool enablePlayerStrolls = true;
    int animationVersion = 0;
    float followupShootRadius = 0;
    float heroTackleRadius = 0;
    bool aiGkmoveNew = false;
    float gkSaveSpeedupMaxRate = 1;
    /// Key and value of each line that only the hero gets; -1 leaves a line out.
    std::vector<std::pair<std::string, float>> heroLines;

    // Match context
    bool isTraining = false;   // a training scene
    bool inInstance = false;
    bool realPvP = false;   // a duel against another player
    /// The shot that the player has to save: across, height, curve, power. Asked only where he does, for no
    /// draw repeats the last one.
    std::function<std::vector<float>(int levelId)> drawPenalty = [](int) { return std::vector<float>(); };

    bool cheated = false;   // developer mode
};

/// As flags, match context and save stand now.
MatchSettings CurrentMatchSettings();
