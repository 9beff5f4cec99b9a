#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/gamedata/EnumNames.h"
#include "runtime/math/Vec.h"

namespace PZ::GameData {

/// A league or cup. Scenes name a club by its place in `Clubs`.
struct Competition {
    std::string Id;
    std::string NameStr;
    std::string LeagueCupCompetitionId;     // the cup of this league
    std::string ChampionCupCompetitionId;   // empty when the league feeds none
    std::vector<std::string> Clubs;
};

enum class eCompetitionColor : int {
    MatchInfoLevelSide,
    MatchInfoLevelBg,
    MatchInfoLevelText,
    OpeningMatchBg,
    OpeningMatchText,
    OpeningBgMain,
    OpeningTeamText,
    OpeningVSBg,
    OpeningVSText,
    ScoreBoardTimeBg,
    ScoreBoardTimeText,
    ScoreBoardBgMain,
    ScoreBoardBar,
    HeroGoalTimeBg,
    HeroGoalTimeText,
    HeroGoalNameBg,
    HeroGoalNameText,
    TransferMain,
    TransferSecond,
    Count,
};

struct CompetitionColor {
    std::string CompId;
    std::array<rt::Color, static_cast<size_t>(eCompetitionColor::Count)> Colors{};
    std::vector<rt::Color> StadiumColors;   // up to 4
};

/// A recorded match of a legendary tournament, with one entry for each goal of the player's side.
struct LegendaryScene {
    std::string Club;   // opponent
    std::string Date;
    std::vector<int> Times;   // minutes
    std::vector<int> MyLevelScores, OppoLevelScores;
    int MyScore = 0, OppoScore = 0;
};

struct LegendarySchedule {
    enum { Group0, Group1, Group2, EightFinal, QuaterFinal, SemiFinal, Final, Count };   // sic
};

/// How one club went through a legendary tournament.
struct LegendaryCompetition {
    std::string CompId;
    std::string NameStr;
    std::string ClubId;
    std::vector<LegendaryScene> Schedules;
};

#define LEGENDARY_TYPES(X) X(ChampionLeague) X(WorldCup) X(EuropeanCup)
NAMED_ENUM(LegendaryType, LEGENDARY_TYPES)

struct LegendarySeason {
    int Id = 0;
    std::string CompId;
    LegendaryType Type = LegendaryType::ChampionLeague;
    std::array<std::string, 4> ClubChoices;
};

std::vector<Competition> ReadCompetitions(const std::string& file);
std::vector<CompetitionColor> ReadCompetitionColors(const std::string& file);
std::vector<LegendaryCompetition> ReadLegendaryCompetitions(const std::string& file);
std::vector<LegendarySeason> ReadLegendarySeasons(const std::string& file);

}   // namespace PZ::GameData
