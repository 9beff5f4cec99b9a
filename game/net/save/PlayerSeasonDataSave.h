#pragma once

#include "game/net/save/GameProgress.h"

namespace Srv {
class AvatarData;
class SeasonPlayerData;
}   // namespace Srv

/// What is remembered of each season of the career. Saves from before there were such records are completed
/// at the first look.
///
/// Only `ClaimSeasonTrophy` marks the save as changed: the others run when a new season begins, which does.
class PlayerSeasonDataSave : public SyncDataBase {
public:
    /// `total`: of the whole career, at the end of that season.
    static void RecordSeasonStar(int season, int total);

    static int GetSeasonClubChoice(int season);
    static void RecordSeasonClubChoice(SeasonId season, ClubChoice choice);
    /// The season whose club the player stayed with; 0 for none.
    static int GetStayedSeason(int season);
    static void RecordStayedSeason(int season, int stayedSeason);

    /// What the hero wore. False when nothing is known of that season.
    [[nodiscard]] static bool GetAvatarDataBySeason(int season, Srv::AvatarData& worn);
    static void RecordSeasonAvatar(int season, const Srv::AvatarData& worn);

    static int GetNationNumberInSeason(int season);   // shirt numbers; 0 for none
    static void SetNationNumberInSeason(int season, int number);
    static bool HasChosenNationNumberInSeason(int season);
    static int GetClubNumberInSeason(int season);
    static void SetClubNumberInSeason(int season, int number);

    static bool HasSeasonTrophy(int season, int matchType);
    static void ClaimSeasonTrophy(int season, int matchType);
    static bool HasTrophy();

private:
    static Srv::SeasonPlayerData& Seasons();
};
