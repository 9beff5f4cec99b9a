/*
 * Writes out the career's texts that contain a placeholder for a team, a nation or the hero,
 * filled with sample names, so that a reader can judge the grammar. Print sets the hero's name and
 * the two teams in the shared GameDataEffective and lets the game format each text from there.
 * Which samples a text gets depends on its placeholders and, for a match's story, on the kind of
 * match. The window texts follow at the end, through the StringLoader.
 */
#include "tools/check/checks/TextsWithNames.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Error.h"

namespace textswithnames {
namespace {

using PZ::GameDataEffective;

bool TakesOneOf(const std::string& text, std::initializer_list<const char*> names) {
    return std::any_of(names.begin(), names.end(),
                       [&](const char* name) { return text.find(name) != text.npos; });
}

/// Those of the windows; what else has a {0} takes a number, a date or an address.
constexpr const char* inWindows[] = {"transfer_congrat",   "guild_removed",     "guild_news_joined",
                                     "guild_news_left",    "guild_news_leader", "send_energy_to",
                                     "info_sb_send_energy"};

constexpr const char* heroName = "Alvaro";

// Takes a copy, as line breaks become spaces to keep each reading on one line of output.
void PrintLine(std::string text) {
    std::replace(text.begin(), text.end(), '\n', ' ');
    std::printf("    %s\n", text.c_str());
}

/// As the game tells it before the first transfer, which gives him his name.
void PrintUnnamed(const std::string& id, int sceneId) {
    PlayerSetting::SetHeroName("");
    if (!GameDataEffective::SetupForSeason(sceneId)) throw rt::Error("no match to tell of");
    PrintLine(GameDataEffective::Now().FormatStringById(id));
    // Put back at once, because the texts after this one are told with the name.
    PlayerSetting::SetHeroName(heroName);
}

}   // namespace

void Print() {
    GameDataEffective& match = GameDataEffective::Now();
    PlayerSetting::SetHeroName(heroName);
    const auto clubs = PZ::GameData::GetClubsByNation("France");
    if (clubs.size() < 2) throw rt::Error("no clubs to put into the texts");
    // The club must stay first: the loop below tells clubs from nations by index, 0 for the club
    // and 1 to 3 for the nations.
    std::vector<const PZ::GameData::Club*> teams{clubs.front()};
    for (const char* nation : {"Portugal", "United_States", "Italy"})
        teams.push_back(PZ::GameData::GetNationalTeam(nation, false));

    // Copied into a map to print the texts sorted by id.
    const std::map<std::string, PZ::GameData::String> inOrder(PZ::GameData::Loaded().Strings.begin(),
                                                              PZ::GameData::Loaded().Strings.end());
    for (const auto& [id, string] : inOrder) {
        // The raw text, with its placeholders still in it, decides which samples fit.
        const std::string text = PZ::GameData::GetString(id);
        const bool takesTeam = TakesOneOf(text, {"{mt}", "{ot}"});
        const bool takesNation = TakesOneOf(text, {"{mn}", "{on}"});
        if (!takesTeam && !takesNation && !TakesOneOf(text, {"{h}", "{you}"})) continue;
        std::printf("%s\n", id.c_str());
        // A match's own story is told with its kind of team.
        const PZ::GameData::Scene* scene =
            id.starts_with("Scene_") ? PZ::GameData::GetSceneById(std::atoi(id.c_str() + 6), {}) : nullptr;
        if (scene && PZ::GameData::IsRecruit(scene->Id)) {
            PrintUnnamed(id, scene->Id);
            continue;
        }
        // {mn} and {on} are enough to tell a nation's text. {mt} and {ot} stand for either kind,
        // so there the match decides.
        const bool isNational =
            takesNation || (takesTeam && scene && PZ::GameData::IsNationalMatch(*scene, {}));
        const bool fitsClubs = !isNational, fitsNations = isNational || (takesTeam && !scene);
        // A text with {mt} that belongs to no match runs from 0 to 4, through the club and all
        // nations. One of a national match runs from 1 to 4, and one of a club match, or with the
        // hero alone, takes just the club.
        const size_t first = fitsClubs ? 0 : 1, last = fitsNations ? teams.size() : 1;
        for (size_t team = first; team < last; ++team) {
            match.MyClub = teams[team];
            // A nation meets itself, so that both placeholders are read with the same kind of
            // name. The club has a second club as its opponent.
            match.OppoClub = team == 0 ? clubs[1] : teams[team];
            PrintLine(match.FormatStringById(id, std::array{2, 1}));
        }
    }
    // These take the name by position and not by a named placeholder, so they don't go through
    // FormatStringById.
    for (const char* id : inWindows) {
        std::printf("%s\n", id);
        PrintLine(StringLoader::Instance().GetString(id, {heroName}));
    }
}

}   // namespace textswithnames
