/*
 * Builds the linked world of clubs, national teams and competitions from JSON sources and a table
 * of shirt patterns. The World constructor runs a Reader, which fills the vectors in an order
 * where each entry finds what it refers to: patterns, leagues, reserves, academy, club cups,
 * nations, nation cups. The links are plain pointers into these vectors, so elements must stay
 * where they are. The reader keeps the current file and entry, so that a failure deep in the JSON
 * can say where it happened. The queries at the end search or filter the finished lists.
 */
#include "tools/contentc/tables/World.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>
#include <set>

#include "game/foundation/data/Csv.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

using nlohmann::json;

constexpr const char* clubFile = "assets/world/clubs.json";
constexpr const char* nationFile = "assets/world/nations.json";
constexpr const char* coatFile = "assets/tables/jersey_up_compare_weight.csv";

}   // namespace

/// Reads the sources in the order in which one entry may name another.
class World::Reader {
public:
    Reader(World& world, Job& job) : world(world) {
        clubs = Parse(job, clubFile);
        nations = Parse(job, nationFile);
        inks = Parse(job, "assets/ui/inks.json");
        coats = Common::Util::ConvertStringToLLS(job.Read(coatFile), true);
        // Competitions point to teams and nations to both, so nothing may move any more.
        world.teams.reserve(1000);
        // These capacities are limits. One element more would reallocate the vector and leave
        // dangling the pointers in teams, competitions and nations, and also the references that
        // AddChampionCups, ReadReserves and AddStages hold while they add further elements.
        world.competitions.reserve(100);
    }

    // Patterns come first because ReadKit looks them up, and reserves follow the leagues because
    // each copies its mother club. The cups and friendlies choose among clubs already read. All
    // nations must be present before a cup invites them. The order of "cups" in the file becomes
    // the order of each nation's stages, and women's cups add none.
    void Read() {
        file = clubFile;
        for (const auto& [name, texture] : clubs.at("patterns").items()) ReadPattern(name, texture);
        for (const json& league : clubs.at("leagues")) ReadLeague(league);
        ReadReserves(clubs.at("reserves"));
        ReadAcademy(clubs.at("academy"));
        AddChampionCups(clubs.at("championCup"));
        AddFriendlies(clubs.at("friendlies"));

        file = nationFile;
        for (const json& nation : nations.at("nations")) ReadNation(nation);
        for (const json& cup : nations.at("cups"))
            AddStages(AddNationsCup(cup, false), cup.value("continent", ""));
        for (const json& cup : nations.at("womensCups")) AddNationsCup(cup, true);
        world.writtenNames = nations.at("names").get<std::map<std::string, std::vector<std::string>>>();
        CheckIndexes();
    }

    /// The entry that was being read, for messages.
    std::string Where() const { return entry; }
    const char* File() const { return file; }

private:
    // Wraps its own errors because it runs in the Reader's constructor, which World calls before
    // its try block.
    static json Parse(Job& job, const char* file) {
        try {
            return json::parse(job.Read(file));
        } catch (const json::parse_error& error) {
            throw rt::DataError(file, error.what());
        }
    }

    [[noreturn]] void Fail(const std::string& why) const { throw rt::DataError(file, entry + ": " + why); }

    /// "#RRGGBB"
    std::string Ink(const std::string& name) const {
        // The check has to come first: on a const json object, operator[] with a missing key is
        // undefined behaviour.
        if (!inks.contains(name)) Fail("no ink " + name);
        return "#" + inks[name].get<std::string>();
    }
    /// The same as "r,g,b", for tables.
    std::string Colour(const std::string& name) const {
        // Skips the "#" and reads the rest as one hexadecimal number. "#FF8000" gives 255 from the
        // top byte, 128 from the middle and 0 from the lowest, so "255,128,0".
        const long rgb = std::strtol(Ink(name).c_str() + 1, nullptr, 16);
        return rt::Format("{0},{1},{2}", rgb >> 16 & 255, rgb >> 8 & 255, rgb & 255);
    }

    /// The game compares shirts by the weight of their patterns, and chooses their digits by the kind.
    void ReadPattern(const std::string& name, const std::string& texture) {
        entry = name;
        const auto row = std::ranges::find(coats, texture, [](const auto& cells) { return cells[0]; });
        float weight = 0;
        // The size is tested before the cells are read. The weight is only checked to be a number
        // and is not kept; the kind must be exactly "true" or "false", as anything else would
        // silently count as not busy.
        if (row == coats.end() || row->size() < 3 || !rt::TryParse((*row)[1], weight) ||
            ((*row)[2] != "true" && (*row)[2] != "false"))
            Fail(rt::Format("{0} needs a row with its weight and its kind in {1}", texture, coatFile));
        patterns[name] = {texture, (*row)[2] == "true"};
    }

    /// "slash Chalk Flare, Night, Chalk"
    Kit ReadKit(const std::string& text) const {
        // In "slash Chalk Flare, Night, Chalk" the commas give three parts, and the first of them
        // splits into the pattern and two shirt inks. Shorts and socks are trimmed before the
        // lookup, because the space after a comma would otherwise belong to the ink's name.
        const auto parts = rt::Split(text, ',');
        const auto coat = rt::Split(rt::Trim(parts[0]), ' ');
        if (parts.size() != 3 || coat.size() != 3)
            Fail("a kit is 'pattern shirt second, shorts, socks': " + text);
        if (!patterns.contains(coat[0])) Fail("no pattern " + coat[0]);
        const auto& [texture, isBusy] = patterns.at(coat[0]);
        return {texture,
                isBusy,
                Colour(coat[1]),
                Colour(coat[2]),
                Colour(std::string(rt::Trim(parts[1]))),
                Colour(std::string(rt::Trim(parts[2])))};
    }

    Crest ReadCrest(const std::string& text) const {
        // Words are separated by single spaces. The three shape words are taken as they are, while
        // both inks must exist. Unlike the colours of a kit, these stay in the "#RRGGBB" form.
        const auto parts = rt::Split(text, ' ');
        if (parts.size() != 5) Fail("a crest is 'outline division charge field second': " + text);
        return {parts[0], parts[1], parts[2], Ink(parts[3]), Ink(parts[4])};
    }

    static Place ReadPlace(const json& at) { return {at[0], at[1]}; }

    /// What every team has.
    Team& AddTeam(const json& source, std::string id) {
        // Set before anything is read, so that a missing field or a bad kit is reported under this
        // team. Fields read with at() are required and throw a json exception, which World's
        // constructor translates; those read with value() fall back to a default.
        entry = id;
        Team& team = world.teams.emplace_back();
        team.id = std::move(id);
        team.nameId = "Str_" + team.id;
        team.name = source.value("name", "");
        team.shortName = source.value("short", "");
        team.index = source.at("index");
        team.home = ReadKit(source.at("home"));
        team.away = ReadKit(source.at("away"));
        if (source.contains("third")) team.third = ReadKit(source["third"]);
        return team;
    }

    // Adds what a club has beyond a common team. City, place and league are left to the callers,
    // as an academy shares one city while league clubs each have their own.
    Team& AddClub(const json& source, const std::string& nation) {
        Team& team = AddTeam(source, "Club_" + source.at("id").get<std::string>());
        team.nation = nation;
        team.continent = "Europe";
        team.strength = source.at("strength");
        team.ground = source.at("ground");
        team.crest = ReadCrest(source.at("crest"));
        team.slogan = source.at("slogan");
        team.legends = source.at("legends").get<std::vector<int>>();
        team.snow = source.value("snow", true);
        return team;
    }

    Competition& AddCompetition(const json& source) {
        const std::string id = source.at("id");
        entry = id;
        // The returned reference stays valid while further competitions are added, thanks to the
        // reserved capacity.
        Competition& competition = world.competitions.emplace_back();
        competition.id = "Comp_" + id;
        competition.nameId = "CompName_" + id;
        competition.name = source.at("name");
        competition.isNameInWords = source.value("translated", false);
        // Two ink names, separated by one space, stored as "r,g,b".
        const auto look = rt::Split(source.at("look").get<std::string>(), ' ');
        if (look.size() != 2) Fail("a look is two colours");
        competition.first = Colour(look[0]);
        competition.second = Colour(look[1]);
        return competition;
    }

    /// A league and its cup, with the teams from `first` on.
    Competition& AddLeague(const json& source, size_t first) {
        // The cup is added just before its league, and the line that shares out the teams relies
        // on this: it finds the cup as the last competition but one.
        const std::string cup = AddCompetition(source.at("cup")).id;
        Competition& league = AddCompetition(source);
        league.cup = cup;
        // Takes everything from `first` to the end of the list, so the league's teams must have
        // been added in one run with nothing after them. For reserves this also replaces the
        // league copied from the mother club.
        for (size_t place = first; place < world.teams.size(); ++place) {
            world.teams[place].league = league.id;
            league.teams.push_back(&world.teams[place]);
        }
        world.competitions[world.competitions.size() - 2].teams = league.teams;
        return league;
    }

    void ReadLeague(const json& source) {
        const size_t first = world.teams.size();
        for (const json& club : source.at("clubs")) {
            Team& team = AddClub(club, source.at("nation"));
            team.city = club.at("city");
            team.at = ReadPlace(club.at("at"));
        }
        Competition& league = AddLeague(source, first);
        // Only an id is stored, so the cup need not exist yet. Clubs that end up in the twin cup
        // still have a league that names the first one.
        league.championCup = "Comp_" + clubs.at("championCup").at("id").get<std::string>();
        league.rank = source.at("rank");
    }

    void ReadReserves(const json& source) {
        const size_t first = world.teams.size();
        for (const json& side : source.at("clubs")) {
            const std::string motherId = side.at("of");
            // Throws when the mother club is unknown, so leagues have to be read before. The
            // reference survives the next addition because of the reserved capacity.
            const Team& mother = world.TeamOf("Club_" + motherId);
            Team& team = AddTeam(side, "Club_Reserve_" + motherId);
            const Team own = team;
            // The side takes over everything from its mother, such as nation, city, place, crest
            // and legends. Then its own id, name, index and kits are put back from the copy made
            // above, which is why that copy must come first.
            team = mother;
            team.id = own.id;
            team.nameId = own.nameId;
            team.name = own.name;
            team.index = own.index;
            team.home = own.home;
            team.away = own.away;
            team.third = own.third;
            team.ground = side.value("ground", "s2");
            // Integer division, so a mother of 81 gives a side of 40.
            team.strength = mother.strength / 2;
            team.mother = &mother;
        }
        AddLeague(source, first);
    }

    // These clubs have no league of their own. They carry the id of the friendlies instead, by
    // which AddFriendlies finds them later. A strength below 50 keeps them out of Clubs(), and so
    // out of the champion cups, which group clubs by league.
    void ReadAcademy(const json& source) {
        for (const json& club : source.at("clubs")) {
            Team& team = AddClub(club, source.at("nation"));
            team.city = source.at("city");
            team.at = ReadPlace(source.at("at"));
            team.league = "Comp_" + clubs.at("friendlies").at("id").get<std::string>();
        }
    }

    /// The best of each league meet in the first cup, the others in its twin. Clubs of one league stand
    /// apart, so that a group has opponents of several nations.
    void AddChampionCups(const json& source) {
        const size_t ofEach = source.at("clubsOfEachLeague");
        // The twin is the same entry with "2" after its id and " II" after its name, so it shares
        // the look and other settings.
        json twin = source;
        twin["id"] = source.at("id").get<std::string>() + "2";
        twin["name"] = source.at("name").get<std::string>() + " II";
        Competition& first = AddCompetition(source);
        Competition& second = AddCompetition(twin);
        std::map<std::string, std::vector<const Team*>> leagues;
        // Clubs() is sorted by strength, so each league's list is too, and a position in it is a
        // rank.
        for (const Team* club : world.Clubs()) leagues[club->league].push_back(club);
        // With 4 clubs of each league, ranks 0 to 3 go to the first cup and 4 to 7 to the twin.
        // Each rank is dealt across all leagues before the next, so with five leagues two clubs of
        // the same one stand five places apart. A league with fewer than twice `ofEach` clubs
        // makes at() throw.
        for (size_t rank = 0; rank < 2 * ofEach; ++rank)
            for (const auto& [league, clubs] : leagues)
                (rank < ofEach ? first : second).teams.push_back(clubs.at(rank));
    }

    void AddFriendlies(const json& source) {
        Competition& friendlies = AddCompetition(source);
        for (const Team& team : world.teams)
            if (team.league == friendlies.id) friendlies.teams.push_back(&team);
        const auto clubs = world.Clubs();
        // Every third club by strength joins the academy's: of 11 clubs, those at places 2, 5 and
        // 8, counted from 0.
        for (size_t place = 2; place < clubs.size(); place += 3) friendlies.teams.push_back(clubs[place]);
    }

    void ReadNation(const json& source) {
        const std::string id = source.at("id");
        entry = id;
        Nation& nation = world.nations.emplace_back();
        nation.id = id;
        nation.iso = source.at("iso");
        nation.continent = source.at("continent");
        nation.skin = source.at("look");
        nation.at = ReadPlace(source.at("at"));
        // The women's team is read from a copy of the entry in which only the index differs, so it
        // gets the same kits, strength and slogan, yet keeps its own number in saves.
        json womens = source;
        womens["index"] = source.at("women");
        for (const bool isWomens : {false, true}) {
            Team& team = AddTeam(isWomens ? womens : source, "National_" + id + (isWomens ? "_Women" : ""));
            team.nation = id;
            team.continent = nation.continent;
            team.at = nation.at;
            team.strength = source.at("strength");
            team.heroNames = source.at("names").get<std::vector<std::string>>();
            team.isWomens = isWomens;
            team.slogan = source.at("slogan");
            // Both limits belong to the higher ground: 88 gives "s1_new", 87 and 76 give "s3", and
            // 75 gives "s2".
            team.ground = team.strength >= 88 ? "s1_new" : team.strength >= 76 ? "s3" : "s2";
            if (!isWomens) nation.team = &team;
        }
    }

    /// All nations of its continent, or of the world, and guests where a continent has too few.
    Competition& AddNationsCup(const json& source, bool isWomens) {
        Competition& cup = AddCompetition(source);
        const std::string continent = source.value("continent", "");
        const auto guests = source.value("guests", std::vector<std::string>());
        for (const Team& team : world.teams) {
            const bool isGuest = std::find(guests.begin(), guests.end(), team.nation) != guests.end();
            const bool isInvited = continent.empty() || team.continent == continent || isGuest;
            // Clubs carry a nation and a continent as well, so IsNation() is needed to keep them
            // out. Teams are added in the order of the file; AddStages sorts them where strength
            // matters.
            if (team.IsNation() && team.isWomens == isWomens && isInvited) cup.teams.push_back(&team);
        }
        return cup;
    }

    /// The cup itself is the knockout, strongest first. Before it, the nations of a continent meet their
    /// weaker neighbours in the qualifiers, and in the group those that the knockout spares: at a cup of the
    /// whole world only strangers.
    void AddStages(Competition& cup, const std::string& onlyContinent) {
        // The later steps read a place in this list as a rank, and AddStage expects its teams
        // strongest first. The sort is stable, so equally strong nations keep the order of the
        // file and the result does not change between runs.
        std::ranges::stable_sort(cup.teams, std::greater(), &Team::strength);
        // So many of the strongest are kept out of the group stage, to be met in the knockout.
        const size_t favourites = onlyContinent.empty() ? 8 : 4;
        std::set<std::string> continents;
        // A cup of one continent gets one pair of stages; a cup of the whole world gets a pair for
        // each continent that has a nation.
        for (const Nation& nation : world.nations)
            if (onlyContinent.empty() || nation.continent == onlyContinent)
                continents.insert(nation.continent);
        for (const std::string& continent : continents) {
            std::vector<const Team*> neighbours, outsiders;
            for (size_t place = 0; place < cup.teams.size(); ++place) {
                const Team* team = cup.teams[place];
                if (team->continent == continent) neighbours.push_back(team);
                // In a continent's cup with 12 teams, places 4 to 11 can be group opponents,
                // guests included. In a world cup the places from 8 on can, except those of the
                // continent itself, which already meet in the qualifiers.
                if (place >= favourites && (team->continent != continent || !onlyContinent.empty()))
                    outsiders.push_back(team);
            }
            const Competition& qualifiers = AddStage(cup, "Qualifier" + continent, neighbours, 5);
            const Competition& group = AddStage(cup, "Group" + continent, outsiders, 4);
            // Each nation of the continent gets these three stages, whether or not it is among the
            // teams picked for them. They are appended in playing order, after those of cups
            // handled earlier.
            for (Nation& nation : world.nations)
                if (nation.continent == continent)
                    nation.stages.insert(nation.stages.end(), {&qualifiers, &group, &cup});
        }
    }

    /// So many of the teams, evenly from the weakest up; the strongest of them stands first.
    const Competition& AddStage(const Competition& cup, const std::string& stage,
                                const std::vector<const Team*>& teams, size_t count) {
        // With at least `count` teams, the formula below starts at index 0 or later and picks no
        // team twice.
        if (teams.size() < count) Fail("too few nations for " + stage);
        // A copy of the cup, so text id and colours carry over. The longer id sets it apart, and
        // the empty name marks it as a stage.
        Competition& added = world.competitions.emplace_back(cup);
        added.id += "_" + stage;
        added.name.clear();
        added.teams.clear();
        // For 5 of 12 teams the integer divisions give 2, 4, 7, 9 and 12, thus indexes 1, 3, 6, 8
        // and 11. The last pick is always the weakest team, while the strongest is taken only when
        // there are fewer than twice `count`.
        for (size_t place = 1; place <= count; ++place)
            added.teams.push_back(teams[place * teams.size() / count - 1]);
        return added;
    }

    // Indexes must differ across clubs, reserves, men's and women's teams alike, since they name
    // teams in saves and KitId() is derived from them. This runs last, when all teams are in the
    // list.
    void CheckIndexes() {
        std::set<int> indexes;
        for (const Team& team : world.teams) {
            entry = team.id;
            if (!indexes.insert(team.index).second)
                Fail("another team has index " + std::to_string(team.index));
        }
    }

    World& world;
    json clubs, nations, inks;
    Common::Util::CsvRows coats;
    std::map<std::string, std::pair<std::string, bool>> patterns;   // texture, whether it is busy
    const char* file = clubFile;
    std::string entry;
};

World::World(Job& job) {
    Reader reader(*this, job);
    try {
        reader.Read();
    } catch (const json::exception& error) {
        throw rt::DataError(reader.File(), reader.Where() + ": " + error.what());
    }
}

// A linear search. The result refers into `teams`, so it lives as long as the World; an unknown id
// throws, and callers need not test for absence.
const Team& World::TeamOf(const std::string& id) const {
    for (const Team& team : teams)
        if (team.id == id) return team;
    throw rt::DataError(clubFile, "there is no " + id);
}

const Competition& World::CompetitionOf(const std::string& id) const {
    for (const Competition& competition : competitions)
        if (competition.id == id) return competition;
    throw rt::DataError(clubFile, "there is no " + id);
}

std::vector<const Team*> World::Clubs() const {
    std::vector<const Team*> clubs;
    // A strength of exactly 50 still counts. Reserve sides are left out by their mother, not by
    // strength. The stable sort below keeps equal clubs in reading order, so the cups drawn from
    // this list stay the same.
    for (const Team& team : teams)
        if (!team.IsNation() && !team.mother && team.strength >= 50) clubs.push_back(&team);
    std::stable_sort(clubs.begin(), clubs.end(),
                     [](const Team* a, const Team* b) { return a->strength > b->strength; });
    return clubs;
}

std::vector<const Team*> World::Reserves() const {
    std::vector<const Team*> sides;
    for (const Team& team : teams)
        if (team.mother) sides.push_back(&team);
    return sides;
}

float Distance(Place a, Place b) {
    // A degree of longitude shrinks with the cosine of the latitude, taken midway between the
    // places; the factor turns degrees into radians. Around latitude 60 the cosine is 0.5, so 10
    // degrees of longitude count as 5.
    const float width = std::cos((a.latitude + b.latitude) / 2 * 0.0174533f);
    return std::hypot(a.latitude - b.latitude, (a.longitude - b.longitude) * width);
}

}   // namespace content
