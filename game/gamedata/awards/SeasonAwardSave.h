#pragma once

#include <optional>
#include <string>

namespace PZ {

/// What the season awards keep on this device. The awards themselves are trophies of `PlayerSeasonDataSave`.
class SeasonAwardSave {
public:
    struct Target {
        int boot = 0;
        int globe = 0;           // what the score must reach
        int globeStandard = 0;   // the same before the club lowered it; the next season builds on this one
    };

    static bool HasTarget(int seasonId);   // readable or not
    static std::optional<Target> TryGetTarget(int seasonId);
    static void SetTarget(int seasonId, const Target& target);
    static std::string GetTargetRaw(int seasonId);

    /// A stored 0: the match was entered and is not yet won in one go. More: the length of the run it is in.
    static bool HasStreak(int sceneId);
    static int GetStreak(int sceneId);
    static void SetStreak(int sceneId, int streak);
    static void MarkAttemptStarted(int sceneId) { SetStreak(sceneId, 0); }

    static void MarkEverActivated();
    /// Looked up once; call `ResetEverActivatedCache` when the save is replaced.
    static bool HasEverActivated();
    static void ResetEverActivatedCache();
    /// Saves from before the mark get it when they hold any target.
    static bool MigrateAnyTarget();
};

}   // namespace PZ
