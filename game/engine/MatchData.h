#pragma once

#include <string>
#include <vector>

#include "game/engine/Formation.h"

namespace Common {

/// One man of "players.csv".
struct PlayerData {
    int Id = 0;
    int TeamId = 0;           // 1 to 11
    int NationalTeamId = 0;   // he also plays for this one
    std::string FirstName;
    std::string LastName;
    std::string Role;
    int Age = 0;
    float BaseStat = 0;   // 0 to 1
    int SkinColor = 0;
    std::string HairStyle;
    std::string HairColor;
    float Height = 0;   // m
    float Weight = 0;
    int FormationOrder = 0;
    int NationalTeamFormationOrder = 0;
};

/// The squads that play the levels. Not the clubs that the menus show: a level names a team by its strength.
class MatchData {
public:
    /// Replaces the squads once the whole table has been read; throws `rt::DataError` on a bad one.
    static void Load();
    static std::vector<PlayerData>& Players();   // in the order of the table

    static std::string ConstructFormationXml(const Formation& formation) { return formation.ToString(); }
};

}   // namespace Common
