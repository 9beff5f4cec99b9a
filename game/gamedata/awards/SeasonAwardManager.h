#pragma once

#include <string>
#include <vector>

namespace PZ {

/// Runs the golden boot (the hero's goals) and the golden globe (a score) through the career.
///
/// The order around a match is the whole point: `BeginAttempt`; after a win `OnSceneFinished` and
/// `OnSceneCompleted` **before** the progress moves; `SettleSeasonAndCheckPrize` **after** it. The attempt
/// and both queues live in memory only.
class SeasonAwardManager {
public:
    // As the prize cutscene names them.
    static constexpr const char* CupGoldenGlobe = "GoldenGlobe";
    static constexpr const char* CupGoldenBoot = "cup_goldenboot";

    struct SeasonAwardResult {
        bool isNewRule = false;   // false: nothing was settled
        bool goldenBoot = false, goldenGlobe = false;
        bool goldenBootNew = false, goldenGlobeNew = false;   // claimed by this settlement
        int goalCount = 0, globeScore = 0;
        int goldenBootTarget = 0, goldenGlobeTarget = 0, goldenGlobeStandard = 0;
    };

    struct SeasonAwardProgress {
        bool valid = false;
        int bootCount = 0, bootTarget = 0;
        int globeScore = 0, globeTarget = 0;

        float BootRatio() const { return Ratio(bootCount, bootTarget); }
        float GlobeRatio() const { return Ratio(globeScore, globeTarget); }
        static float Ratio(int value, int target);   // 0 to 1
    };

    // A season

    static bool CanInit(int seasonId);
    /// The awards are switched on and the season has got its targets.
    static bool IsActivated(int seasonId);
    /// Fixes the targets, once. The season's club must be chosen: it may lower one.
    static void InitSeasonAward(int seasonId);
    static SeasonAwardProgress GetProgress(int seasonId);

    // A match

    static void BeginAttempt(int sceneId);
    /// The player has given up: it is no longer a win in one go.
    static void InvalidateAttempt();
    static bool CanPreserveFirstClear();
    /// Giving up now would also end a run of first plays.
    static bool ShouldPromptFirstClearLoss();
    /// For reports: 1 in one go, 0 not, -1 no awards.
    static int GetFirstClearFlag();
    static int GetPlayedSceneId();
    static bool IsPlayedSceneMainLine();
    static bool IsPlayedSceneReplay();
    static bool IsPlayedSeasonActivated();
    static void OnSceneFinished();
    /// Stores the streak; false when the attempt did not count.
    static bool OnSceneCompleted();

    // The end of a season

    /// After the win of a season's last match, and after any won replay; else 0.
    static int GetJustFinishedSeasonId();
    static SeasonAwardResult SettleSeason(int seasonId);
    /// True when an award is new; then its cup and its drop are queued.
    static bool SettleSeasonAndCheckPrize();
    /// For the prize cutscene. Replaces what `cups` held.
    static void TakePendingPrizeCups(std::vector<std::string>& cups);
    /// For the career map: true, once, for a trophy that has yet to drop there.
    static bool TakePendingTrophyDrop(int seasonId, int matchType);
};

}   // namespace PZ
