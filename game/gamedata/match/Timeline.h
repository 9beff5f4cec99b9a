#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/gamedata/EnumNames.h"
#include "runtime/math/Vec.h"

namespace PZ::GameData {

#define TIMELINE_TYPES(X) \
    X(Prize)              \
    X(Admission)          \
    X(Celebration_Win)    \
    X(Celebration_Fail)   \
    X(Interact_KeyLose)   \
    X(Leave_Match)        \
    X(FreeKick)           \
    X(TransferPlayer) X(EndLeague) X(PenaltyKick) X(Interact_Win) X(Interact_Lose) X(Interact_Flat)
NAMED_ENUM(TimelineType, TIMELINE_TYPES)

#define TIMELINE_TRIGGER_TYPES(X) \
    X(BeforeSwitchToMainMenu)     \
    X(SceneStart) X(EndMatch) X(EndCelebration) X(EndInteract) X(LevelStart) X(Transfer) X(EndLeaveTimeline)
NAMED_ENUM(TimelineTriggerType, TIMELINE_TRIGGER_TYPES)

/// A cutscene that a career scene triggers.
struct TimelineConfig {
    int SceneId = 0;
    int TimelineId = -1;   // see `TimelineConfigHelper`
    PZ::GameData::TimelineType TimelineType{};
    TimelineTriggerType TriggerType{};
    std::string Parameter;

    /// Asset path, "" when the cutscene has none.
    std::string TimelinePath() const;
};

#define CELEBRATION_NEW_TYPES(X) \
    X(none) X(normal) X(assist) X(goal) X(behind) X(lastgoal) X(super) X(lastwinning) X(sorry)
NAMED_ENUM(CelebrationNewType, CELEBRATION_NEW_TYPES)

struct Celebration {
    std::string Timeline;
    std::string Type;
    rt::Vec3 CelebratePos, CameraPos;
    int PlayerCount = 0;
    rt::Vec3 ahchorE;   // sic
    bool NoFlip = false;
    int Gender = 0;   // 0 any, 1 men, 2 women
    std::vector<CelebrationNewType> NewType;
};

/// Names of cutscenes, their numbers (from 1 in table order) and asset paths.
class TimelineConfigHelper {
public:
    /// Reads timelinepaths.csv. Look-ups read it themselves when they miss a name.
    static void Initialize();
    static int GetIndexByName(const std::string& name);              // -1 and an error line when missing
    static std::string GetFullPathByName(const std::string& name);   // "" and an error line when missing
    static std::string IndexToPath(int index);

    /// For the content build: the text of timelinepaths.csv for these scenes. Those with "unused" in their
    /// path are left out, and of two with one name the second.
    static std::string GenerateTimelinePaths(const std::vector<std::string>& scenePaths);
};

std::vector<TimelineConfig> ReadTimelineConfigs(const std::string& file);
std::vector<Celebration> ReadCelebrations(const std::string& file);

}   // namespace PZ::GameData
