#pragma once

#include <string_view>

#include "game/net/save/LocalDataBase.h"

struct ActivityConfig;
namespace Srv {
class CommonActivityProgress;
}

/// What the save knows of the four activities: "carnival", "legendary_match", "star_tournament" and
/// "team_tournament". Another tag throws.
class ActivitySave : public LocalDataBase {
public:
    /// Whether this round of the activity has been announced.
    static bool HasPrompted(std::string_view tag, int activityId);
    static void SetPrompted(std::string_view tag, int activityId);

    /// On the running round's board as last shown, from 0; -1: not ranked, or not seen yet.
    static int GetLeaderboardRank(std::string_view tag);
    static void SaveLeaderboardRank(std::string_view tag, int position);

    /// The player's totals in this round. A new round replaces the record of the last one. Debug rounds count
    /// apart. Mark the save as changed after a change.
    static Srv::CommonActivityProgress& GetProgressByID(std::string_view tag, int activityId, bool debug);
    static Srv::CommonActivityProgress& GetProgressByID(const ActivityConfig& config);

    static void CollectionChanged(const ActivityConfig& config, int more);
    static void RewardStepChanged(const ActivityConfig& config);
    /// Also tells the server the new totals, so a message that is lost is made good by the next.
    static void ScoreChanged(const ActivityConfig& config, int more);

    /// The reward for his rank in this round. Debug rounds count apart.
    static bool IsRankPaid(std::string_view tag, int activityId);
    static void SetRankPaid(std::string_view tag, int activityId);

    /// Announcements, rank, and the totals of the debug rounds or of the real ones.
    static void Forget(std::string_view tag, bool debug);
};
