#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "runtime/scene/Fields.h"

namespace Srv {
enum OpCode : int;
}

struct CommonReward {
    std::string
        type;   // "medal", "energy" (minutes), "item_feint", "item_targetmate", "item_forceshoot", "avatar"
    int amount = 0;   // of an avatar: its id
    static void Describe(rt::Fields<CommonReward>& saved);
};

/// One step of an activity that collects.
struct ActivityEntry {
    int objective = 0;   // counted from the step before
    std::vector<CommonReward> rewards;
    static void Describe(rt::Fields<ActivityEntry>& saved);
};

struct ActivityEntries {
    std::vector<ActivityEntry> entries;
    static void Describe(rt::Fields<ActivityEntries>& saved);
};

struct ActivityRewards {
    std::vector<CommonReward> rewards;
    static void Describe(rt::Fields<ActivityRewards>& saved);
};

/// One of the four activities: what is fixed for its kind, and the round that the server has told of last.
struct ActivityConfig {
    /// 1: the server's test rounds, with totals of their own. 0 at every start.
    static int& DebugMode();

    std::string Tag;   // names its fields in the save, and its title
    bool Collecting = false;
    bool Ranking = true;
    Srv::OpCode CodeLoad{}, CodeScoreChange{}, CodeLeaderboard{}, CodeUnclaimed{}, CodeClaim{},
        CodeForceSettle{};
    std::string WinIDProgress, WinIDPrompt;

    int id = 0;   // -1: the server has none
    std::chrono::sys_seconds startTime, endTime;
    uint32_t levelLimit = 0;
    ActivityEntries entries;
    ActivityRewards rewards;
};

struct CarnivalConfig : ActivityConfig {
    CarnivalConfig();
};
struct LegendaryMatchConfig : ActivityConfig {
    LegendaryMatchConfig();
};
struct StarTournamentConfig : ActivityConfig {
    StarTournamentConfig();
};
struct TeamTournamentConfig : ActivityConfig {
    TeamTournamentConfig();
};
