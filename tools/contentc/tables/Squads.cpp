/*
 * Builds the players of the match engine from the names, roles and squads of one JSON source. A
 * running number stands in for chance: multiplied and reduced by a remainder, it yields each
 * varying trait, so the same source gives the same table.
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "runtime/core/Error.h"
#include "tools/contentc/tables/Tables.h"

namespace content {

/// Eleven squads for the match engine. Names, bodies and looks follow from a player's number, so a squad
/// stays the same when others change.
CsvTexts WriteSquads(Job& job) {
    using nlohmann::json;
    constexpr const char* source = "assets/world/people.json";
    CsvText table(
        "players.csv",
        "databaseid,teamid,nationalteamid,firstname,lastname,role,age,base_stat,skincolor,hairstyle,"
        "haircolor,height,weight,formationorder,nationalteamformationorder");
    try {
        const json all = json::parse(job.Read(source));
        const auto first = all.at("first").get<std::vector<std::string>>();
        const auto last = all.at("last").get<std::vector<std::string>>();
        const auto roles = all.at("roles").get<std::vector<std::string>>();
        int id = 0;
        for (const json& squad : all.at("squads")) {
            const int team = squad.at("team");
            const float strength = squad.at("strength");
            for (int place = 0; place < static_cast<int>(roles.size()); ++place) {
                // The number runs on through all squads. A squad added at the end leaves the
                // others alone, but a new role or a squad in between renumbers those that follow.
                ++id;
                const std::string& role = roles[place];
                const bool isTall = role == "GK" || role == "CB";
                // Adds 0 to 8 cm: player 1 gets 7.
                const float height = (isTall ? 1.86f : 1.76f) + static_cast<float>(id * 7 % 9) * 0.01f;
                // Varies by up to 0.03 around the squad's strength; player 1 gets 0.02 more.
                const float ownStrength =
                    std::clamp(strength + static_cast<float>(id * 5 % 7 - 3) * 0.01f, 0.f, 1.f);
                // Both name lists need at least one entry. The `id / 25` moves the surnames on by
                // one after every 25 players, so first and last names do not repeat in step. Ages
                // run from 18 to 34.
                table.Row(id, team, 0, first[id * 7 % first.size()], last[(id * 11 + id / 25) % last.size()],
                          role, 18 + id * 13 % 17, ownStrength, id % 4 + 1, "short01",
                          id % 3 ? "brown" : "black", height, static_cast<int>(height * 100) - 103, place, 0);
            }
        }
    } catch (const json::exception& error) {
        throw rt::DataError(source, error.what());
    }
    return {table};
}

}   // namespace content
