#pragma once

#include <optional>
#include <vector>

#include "game/avatar/collection/ChestRecords.h"

namespace PZ::GameData {
struct Club;
struct Scene;
}   // namespace PZ::GameData

/// The champion road in the save: chapters of a few matches that must be won in one run. Map, match and the
/// road's windows all go through here. It keeps nothing itself.
///
/// Main chapters open one after the other; those of the rotation are offered by the day. Each kind has its
/// own rewards, and its own lists of what is finished and collected.
struct ChampionRoad {
    // Chapters

    static int MainChapterCount();   // those of the rotation have the higher numbers
    static bool IsRotation(int season);
    static std::vector<const PZ::GameData::Scene*> ScenesOf(int season);
    /// `place`: the scene's `MyClubOrderId` or `ClubOrderId`. None when the tables lack it.
    static const PZ::GameData::Club* ClubOf(const PZ::GameData::Scene& scene, int place);
    /// The next main chapter in their order. Side chapters stand outside it.
    static int GetInstanceChapterProgress();
    static bool IsSideChapter(int season);

    static bool IsFinished(int season);
    static bool IsCollected(int season);
    static std::vector<int> GetInstanceFinishRotation(bool rotation);
    static void SetInstanceFinishRotation(int season, bool rotation);
    static std::vector<int> GetInstanceCollectedRotation(bool rotation);
    static void SetInstanceCollectedRotation(int season, bool rotation);
    /// The first reward of that kind that is earned and not taken.
    static std::optional<DailyChallengeBonus> PendingReward(bool rotation);
    static bool HasUncollectedRotation(bool rotation) { return PendingReward(rotation).has_value(); }

    // Today's offer: the chapter of the calendar, then two drawn ones that a video unlocks

    /// On a new day yesterday's offer and its videos are forgotten. True on a new day.
    static bool RenewOffer();
    static std::vector<int> Offer();                     // 0: an empty place
    static void SetInstanceRandomRotation(int season);   // it was shown, and is not drawn again
    static bool IsUnlocked(int place);
    static void Unlock(int place);
    /// Chapters of the rotation that outlast their day: with a run that is neither won nor lost, or that was
    /// lost today and may start again.
    static std::vector<int> BegunRotation();

    // The run through a chapter

    static int NextMatch(int season);   // from 1; beyond its matches when the run is complete
    static int Goals(int season);       // of the heroine, in the won matches of this run
    static int Assists(int season);
    static void ResetRun(int season);
    /// Seconds for which a run that is lost now locks the whole road; 0 while the day's free reset is left.
    static int LockOfLostRun();
    static void FailRun(int season);
    /// Seconds until a match can be started without a video; below 0 it can.
    static int Cooldown();
    /// The context of its first match, for the figures of its picture.
    static bool PreparePicture(int season);
    /// Ends the cooldown and sets the next match up. False: there is none, and nothing has changed.
    [[nodiscard]] static bool PrepareMatch(int season);
};
