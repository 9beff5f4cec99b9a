#pragma once

#include <string>
#include <vector>

namespace TrainMode {

/// One row of the practice's table. Targets are objects of its scenes, by name.
struct TrainModeLevelInfo {
    int LevelId = 0;
    std::vector<std::string> LevelScenes;   // below "Scenes/TrainMode/Levels/"
    std::vector<std::string> NeedHitObj;
    bool NeedGoal = false;
    bool ShowGoal = false;
    std::vector<std::string> NeedFallIntoObj;   // each has a box called "container"
    int RoundCount = 1;                         // shots
    std::string UserTips;                       // id of a text
};

/// A row that cannot be read is logged and left out.
std::vector<TrainModeLevelInfo> ReadLevelInfos();

}   // namespace TrainMode
