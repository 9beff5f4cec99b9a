#pragma once

#include <string>
#include <string_view>

#include "game/net/save/SyncDataBase.h"

// Numbers that stand side by side in some calls and must not be swapped.
enum class SeasonId : int {};     // from 1
enum class ClubChoice : int {};   // place in the season's list of clubs

/// Where the player stands in the career.
class GameProgress : public SyncDataBase {
public:
    /// Next scene to play, at most the last one of the career.
    static int Progress();
    static void SetProgress(int scene);
    static int RawProgress();   // may lie beyond the career; at least 1

    static int SeasonID();
    static void SetSeasonID(int season);
    static int Medal();
    static void SetMedal(int medals);
    static int LevelChestRewarded();
    static void SetLevelChestRewarded(int chest);
    static int NationalCompetitionRand();
    static void SetNationalCompetitionRand(int value);
    static bool NationalCompetitionRandReset();
    static void SetNationalCompetitionRandReset(bool value);
    static std::string LocalizedClubId();
    static void SetLocalizedClubId(std::string_view id);

    static int GetClubChoice(int season);   // 0 when none was made
    static void SetClubChoice(ClubChoice choice, SeasonId season);
    static bool HasChosenSeasonClub(int season);

    /// The next match is a real one, and the hero has no name yet.
    static bool NeedEnterName();
};
