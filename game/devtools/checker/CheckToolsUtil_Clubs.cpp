/*
 * Cross-checks the club, competition and nation tables of the plan folder with each other, and
 * with the flag sprites and kit tables. A ClubCheck loads clubs and competitions once, when it is
 * built; its checks then look ids up in those two lists and append what they find to one shared
 * report, so the order of the calls only decides the order of the lines. Flags worn by two clubs
 * of a league go to separate warnings, which are logged and are not part of the returned report.
 */
#include "game/devtools/checker/CheckToolsUtil.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/devtools/checker/CheckTables.h"
#include "game/gamedata/career/Club.h"
#include "game/gamedata/career/Competition.h"
#include "game/gamedata/career/Season.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Log.h"

using namespace checker;
using PZ::GameData::Club;
using PZ::GameData::Competition;

namespace {

// Linear search: the first record with the id wins, and null means there is none. The pointer
// leads into the given vector, so it holds only while that vector lives unchanged.
template <class Record>
const Record* WithId(const std::vector<Record>& records, const std::string& id) {
    const auto found = std::ranges::find(records, id, &Record::Id);
    return found == records.end() ? nullptr : &*found;
}

struct ClubCheck {
    // Both lists stay unchanged for the life of the check, which keeps the pointers from WithId
    // valid.
    const std::vector<Club> clubs = PZ::GameData::ReadClubs(planFolder + "clubs.csv");
    const std::vector<Competition> competitions =
        PZ::GameData::ReadCompetitions(planFolder + "competitions.csv");
    Section report, warnings;

    void CheckMembers() {
        for (const Competition& competition : competitions)
            for (const std::string& id : competition.Clubs)
                if (!WithId(clubs, id))
                    report.Add("club missing in competitions {0},{1}\n", competition.Id, id);
    }

    // For the nation "Brazil" the id has to be "National_Brazil" and the name
    // "Str_National_Brazil". Ids with "U23" and women's teams may differ, and women's teams may
    // also be absent from nations.csv, but no team is excused from having a flag sprite.
    void CheckNationalTeam(const Club& team, const std::vector<PZ::GameData::Nation>& nations) {
        const bool isNamedRight = team.Id == "National_" + team.Nation && team.NameStr == "Str_" + team.Id;
        if (!isNamedRight && !Has(team.Id, "U23") && !team.IsWomens())
            report.Add("nation id/str/name wrong {0},{1},{2}\n", team.Id, team.NameStr, team.Nation);
        if (!WithId(nations, team.Nation) && !team.IsWomens())
            report.Add("nation not found in nations.csv {0}\n", team.Nation);
        if (!IsSpriteOnDisk(FlagHelper::nationAltasName, team.Nation))
            report.Add("nation flag not found {0}\n", team.Nation);
    }

    void CheckCity(const Club& club, const PZ::GameData::CitiesByCountry& cities) {
        const auto own = cities.find(club.Nation);
        // Without the country there is no list of cities to search, so at most one of the two
        // lines appears for a club. An empty city passes.
        if (own == cities.end())
            report.Add("club.nation not found in city_position.csv {0} {1}\n", club.Id, club.Nation);
        else if (!club.city.empty() &&
                 std::ranges::count(own->second, club.city, &PZ::GameData::LocalizedCityInfo::city) == 0)
            report.Add("club.city not found in city_position.csv {0} {1}\n", club.Id, club.city);
    }

    void CheckClubs() {
        const auto cities = PZ::GameData::ReadCities(planFolder + "city_position.csv");
        const auto nations = PZ::GameData::ReadNations(planFolder + "nations.csv");
        std::set<int> indexes;
        for (const Club& club : clubs) {
            if (club.Id.starts_with("National_")) CheckNationalTeam(club, nations);
            if (club.Id.starts_with("Club_")) CheckCity(club, cities);
            // insert refuses a number that is already in the set, so three clubs with EnumIndex 12
            // give two lines. Clubs with neither prefix take part as well.
            if (!indexes.insert(club.EnumIndex).second)
                report.Add("repeated EnumIndex {0}\n", club.EnumIndex);
        }
    }

    // Reports an unknown CompId itself, so callers only have to skip on null. Each failing call
    // adds its own line.
    const Competition* LeagueOf(const Club& club) {
        const Competition* league = WithId(competitions, club.CompId);
        if (!league) report.Add("cannot find competition:{0}\n", club.CompId);
        return league;
    }

    void CheckFirstClub(const std::string& id) {
        const Club* club = WithId(clubs, id);
        if (!club) return report.Add("nation_league club not presented in club.csv {0},{1}\n", "", id);
        if (const Competition* league = LeagueOf(*club); league && std::ranges::count(league->Clubs, id) == 0)
            report.Add("nation_league club {1} not found in competitions {0}\n", league->Id, id);
    }

    void CheckFlags(const Competition& league) {
        std::map<std::string, std::string> wornBy;
        for (const std::string& id : league.Clubs) {
            const Club* club = WithId(clubs, id);
            // The 0 only fills in for an unknown club; that table is not opened, because the null
            // case is handled first below.
            const std::string kit = rt::Format("teamAvatar/{0}.csv", club ? club->AvatarId : 0);
            if (!club) {
                report.Add("cannot find club:{0}\n", id);
            } else if (!Common::Util::IsCsvExist(kit)) {
                report.Add("not found data {0}\n", kit);
            } else {
                const std::string flag = Cell(RowsOf(kit).at(1), 15);
                // emplace keeps the first club of a flag: if A, B and C wear the same one, B and C
                // are each paired with A. Empty flags are not compared.
                if (const auto [first, isNew] = wornBy.emplace(flag, id); !isNew && !flag.empty())
                    warnings.Add("flag is same in club:{0} and {1}, competition: {2}\n", first->second, id,
                                 league.Id);
            }
        }
    }

    void CheckNationLeagues() {
        const auto choices = PZ::GameData::ReadNationLeague(planFolder + "nation_league.csv");
        for (const auto& choice : choices)
            for (const std::string& id : choice.ClubIds)
                if (!id.empty()) CheckFirstClub(id);
        // This pass looks only at the first club of each choice: its league stands for the choice,
        // and the clubs of that league are compared by flag.
        for (const auto& choice : choices)
            if (const Club* first = WithId(clubs, choice.ClubIds[0]))
                if (const Competition* league = LeagueOf(*first)) CheckFlags(*league);
    }

    void CheckCompetitionColor(const std::string& fileName) {
        // These two count as coloured even without a row in the file.
        std::set<std::string> coloured{"Comp_ChampionLeague1", "Comp_ChampionLeague2"};
        for (const Row& row : RowsOf(planFolder + fileName + ".csv")) coloured.insert(Cell(row, 0));
        for (const Competition& competition : competitions)
            if (!coloured.contains(competition.Id))
                report.Add("didn't set color in competition: {0}, file: {1}\n", competition.Id, fileName);
    }
};

}   // namespace

CheckToolsUtil::Report CheckToolsUtil::CheckCompititionClub() {
    ClubCheck check;
    check.CheckMembers();
    PZ::GameData::ReadLegendaryCompetitions(planFolder +
                                            "legendary_competitions.csv");   // they only have to be readable
    PZ::GameData::ReadLegendarySeasons(planFolder + "legendary_seasons.csv");
    check.CheckClubs();
    check.CheckNationLeagues();
    check.CheckCompetitionColor("competitions_color");
    check.CheckCompetitionColor("competitions_colorB");
    const Report sections{check.report.Finish()};
    if (!check.warnings.Text().empty()) rt::Log::Warning("{0}", check.warnings.Text());
    rt::Log::Info("finish club checking!");
    return sections;
}
