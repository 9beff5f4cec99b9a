#pragma once

#include <string>
#include <string_view>

namespace PZ {

/// The design tables behind the golden boot and the golden globe.
///
/// No fault in them is fatal: a bad row is logged and skipped or repaired, a bad file leaves its table empty.
class SeasonAwardConfig {
public:
    enum class ScoreType : int {
        HeroGoal,
        HeroAssist,
        Star1,
        Star2,
        Star3,
        FirstClear,
        FirstClearStreak3,
        FirstClearStreak5,
        FirstClearStreak7,
        Count,
    };

    struct TargetRow {
        int SeasonId = 0;
        int GoldenBootBaseTarget = 0, GoldenBootMinTarget = 0, GoldenBootMaxTarget = 0;      // hero's goals
        int GoldenGlobeBaseTarget = 0, GoldenGlobeMinTarget = 0, GoldenGlobeMaxTarget = 0;   // season score
    };

    /// What next season's target gains when "achieved minus target" lay in this band, both ends included.
    struct DynamicAdjustRow {
        int GapMin = 0, GapMax = 0;
        int TargetAdjust = 0;
    };

    /// Reads all six tables anew.
    static void Init();
    /// The file of the variant that the flag names, where there is one.
    static std::string ResolveFile(std::string_view baseName);

    static bool IsEnabled(int seasonId);
    /// Seasons beyond the table repeat its last row; none for a gap inside it. Good until the next `Init`.
    static const TargetRow* GetTargetRow(int seasonId);
    static int GetScore(ScoreType type);
    static int GetTeamHonor(std::string_view competitionId);
    /// By how much the club lowers the golden globe's target.
    static int GetClubAdjust(std::string_view clubId);
    /// The outermost bands cover everything beyond them.
    static int GetDynamicAdjust(bool isGoldenBoot, int gap);
};

}   // namespace PZ
