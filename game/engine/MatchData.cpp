/*
 * Reads the squads from a table into one shared list that Players hands out by reference. Load
 * fills a separate list first, so a row that throws leaves the old squads as they were.
 */
#include "game/engine/MatchData.h"

#include "game/foundation/data/TableRow.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace Common {

std::vector<PlayerData>& MatchData::Players() {
    static rt::Static<std::vector<PlayerData>> players;
    return *players;
}

void MatchData::Load() {
    std::vector<PlayerData> players;
    for (const Util::TableRow row : Util::TableFile("players.csv")) {
        PlayerData& player = players.emplace_back();
        player.Id = row.Int(0);
        player.TeamId = row.Int(1);
        player.NationalTeamId = row.Int(2);
        player.FirstName = row.Text(3);
        player.LastName = row.Text(4);
        player.Role = row.Text(5);
        player.Age = row.Int(6);
        player.BaseStat = row.NeedFloat(7);
        player.SkinColor = row.Int(8);
        player.HairStyle = row.Text(9);
        player.HairColor = row.Text(10);
        player.Height = row.NeedFloat(11);
        player.Weight = row.NeedFloat(12);
        player.FormationOrder = row.Int(13);
        player.NationalTeamFormationOrder = row.Int(14);
    }
    // The list keeps its address, but references to single players taken before this line don't
    // survive it: the old elements are gone.
    Players() = std::move(players);
    rt::Log::Info("load matchdata sucess");   // sic
}

}   // namespace Common
