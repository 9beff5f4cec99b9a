#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/contentc/frame/Job.h"

namespace content {

struct Place {
    float latitude = 0, longitude = 0;
};

/// Shirt, shorts and socks. Colours are "r,g,b".
struct Kit {
    std::string texture;   // pattern of the shirt
    bool isBusy = false;   // it needs outlined digits
    std::string first, second, shorts, socks;
};

/// "shield slash light Chalk Flare", with its inks as "#RRGGBB".
struct Crest {
    std::string outline, division, charge;
    std::string field, second;
};

/// A club, a reserve side or a national team.
struct Team {
    std::string id;          // "Club_EnglishA_HarwickTown", "National_England"
    std::string nameId;      // text id
    std::string name;        // empty for nations, whose names come from the language library
    std::string shortName;   // nations only
    int index = 0;           // names it in saves
    std::string nation, continent;
    std::string league;   // competition id
    std::string city;
    Place at;
    int strength = 0;   // 0 to 100
    std::string ground = "s2";
    Kit home, away;
    std::optional<Kit> third;   // worn where neither differs enough from the hosts
    Crest crest;                // of clubs
    std::string slogan;
    std::vector<int> legends{10};
    std::vector<std::string> heroNames;
    bool snow = true;   // else a match that is set in snow is played dry there
    bool isWomens = false;
    const Team* mother = nullptr;   // of a reserve side

    int KitId() const { return 1000 + index; }
    /// Its sprite; a reserve side wears its mother's.
    std::string CrestName() const { return "crest_" + (mother ? mother->id : id).substr(5); }
    bool IsNation() const { return id.starts_with("National_"); }
};

struct Competition {
    std::string id;                 // "Comp_EnglishLeagueA"
    std::string nameId, name;       // no name: a stage, which is called like its cup
    bool isNameInWords = false;     // says what it is, and is translated
    std::string cup, championCup;   // competition ids
    std::string first, second;      // colours
    std::vector<const Team*> teams;
    int rank = 0;   // of a league
};

struct Nation {
    std::string id, iso, continent;
    std::string skin;   // what its players look like
    Place at;
    const Team* team = nullptr;
    /// Qualifiers, group and knockout of the continent's cup, then of each cup of the whole world.
    std::vector<const Competition*> stages;
};

/// Everything in `assets/world/clubs.json` and `nations.json`, linked. Throws `rt::DataError`, which names
/// the file and the entry.
struct World {
    explicit World(Job& job);
    World(const World&) = delete;

    std::vector<Team> teams;
    std::vector<Competition> competitions;
    std::vector<Nation> nations;
    std::map<std::string, std::vector<std::string>> writtenNames;   // of nations that no library knows

    const Team& TeamOf(const std::string& id) const;
    const Competition& CompetitionOf(const std::string& id) const;
    /// Club teams of leagues, strongest first.
    std::vector<const Team*> Clubs() const;
    std::vector<const Team*> Reserves() const;

private:
    class Reader;
};

/// Rough distance in degrees.
float Distance(Place a, Place b);

}   // namespace content
