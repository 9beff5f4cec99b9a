/*
 * Name proposals are read from a CSV table on first use and then handed out in list order, without
 * chance. GetRandomName and GetNameIndex both go through ReadProposals, which calls Refresh while
 * nothing has been read. Refresh rebuilds the lists and starts the counting over. Lists and
 * counters are shared by all callers.
 */
#include "game/avatar/name/RegisterNameHelper.h"

#include <algorithm>
#include <vector>

#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Statics.h"

namespace {

using NameList = std::vector<std::string>;

struct Proposals {
    NameList allName, allFemaleName;
    NameList seasonClubNames, nationClubNames;   // outlast a refresh
    size_t index = 0, femaleIndex = 0;
    bool wasRead = false;
};
rt::Static<Proposals> proposals;

Proposals& ReadProposals() {
    if (!proposals->wasRead) RegisterNameHelper::Refresh();
    return *proposals;
}

/// From 1; 0 when it is not there.
int PlaceIn(const NameList& names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? 0 : static_cast<int>(found - names.begin()) + 1;
}

void AddNewName(NameList& names, const std::string& name) {
    if (!name.empty() && !PlaceIn(names, name)) names.push_back(name);
}

std::string NamesTable() {
    // Indexed by the language's number, so the order must follow LanguageSetting; the assertion
    // below checks the count, not the order.
    constexpr const char* languages[] = {"EN",    "FR",    "IT",    "DE", "ES", "JA", "PT", "RU",
                                         "ZH_CN", "ZH_TW", "ZH_HK", "KO", "AR", "NL", "TR", "ID",
                                         "TH",    "VI",    "EN_GB", "FA", "PL", "SV", "HI"};
    static_assert(std::size(languages) == LanguageSetting::TOTAL_COUNT);
    if (PZ::ABTest::LocalizedHeadlinerName()) return "names_hero.csv";
    const auto language = LanguageSetting::TableOf(LanguageSetting::Language());
    const std::string own = rt::Format("names_{0}.csv", languages[language]);
    const bool wantsOwn = PZ::ABTest::LocalizedRandomName() || language == LanguageSetting::ZH_CN;
    return wantsOwn && Common::Util::IsCsvExist(own) ? own : "names_EN.csv";
}

void LeadWithLocalNames(Proposals& names) {
    const std::string nation = PlayerSetting::Nationality();
    if (const auto* club = PZ::GameData::GetCurrentSeasonClub(); club && club->Nation == nation)
        names.seasonClubNames = club->LocalNames;
    if (const auto* national = PZ::GameData::GetNationalTeam(nation, false))
        names.nationClubNames = national->LocalNames;
    // The place runs outside, so the lists alternate: first of the club, first of the nation,
    // second of the club, second of the nation.
    for (const size_t place : {0u, 1u})
        for (const NameList* local : {&names.seasonClubNames, &names.nationClubNames})
            if (place < local->size()) AddNewName(names.allName, (*local)[place]);
}

}   // namespace

void RegisterNameHelper::Refresh() {
    const auto rows = Common::Util::ReadCsv(NamesTable(), false);
    // Not through ReadProposals, which would call Refresh again while wasRead is false.
    Proposals& names = *proposals;
    names.allName.clear();
    names.allFemaleName.clear();
    // Local names go in first, so they lead the list and a row with the same name adds nothing.
    if (PZ::ABTest::LocalizedHeadlinerName() && !PlayerSetting::HeroNameInputted()) LeadWithLocalNames(names);
    for (const auto& row : rows) {
        AddNewName(names.allName, row.at(0));
        // allName is checked as filled so far, including the first column of this row.
        if (row.size() > 1 && !row[1].empty() && !PlaceIn(names.allName, row[1]))
            names.allFemaleName.push_back(row[1]);
    }
    names.index = names.femaleIndex = 0;
    names.wasRead = true;
}

std::string RegisterNameHelper::GetRandomName(bool female) {
    Proposals& names = ReadProposals();
    const NameList& list = female ? names.allFemaleName : names.allName;
    size_t& next = female ? names.femaleIndex : names.index;
    // The counter keeps growing and the remainder wraps it: with three names the calls give places
    // 0, 1, 2, 0.
    return list.empty() ? PZ::GameData::DefaultName : list[next++ % list.size()];
}

int RegisterNameHelper::GetNameIndex(std::string_view name, bool female) {
    const Proposals& names = ReadProposals();
    // The second club name gives 102, the second national one 202, others their place from 1, or 0
    // if absent. A name in both local lists counts as the club's.
    if (const int place = PlaceIn(names.seasonClubNames, name)) return 100 + place;
    if (const int place = PlaceIn(names.nationClubNames, name)) return 200 + place;
    return PlaceIn(female ? names.allFemaleName : names.allName, name);
}
