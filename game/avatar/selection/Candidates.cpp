/*
 * Reads the looks a new hero can be chosen from, writes the chosen one into the save, and sorts
 * the nations on offer. `ParseCadinate` picks a table and turns each row into an `AvatarMap`,
 * checked against the catalogue; `Adopt` later takes one of these maps. `ListNations` works apart
 * from them and splits the nations into recommended ones and the rest. The player's country steers
 * both the choice of table and the order of nations.
 */
#include "game/avatar/selection/Candidates.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/foundation/data/TableRow.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace {

using namespace Common::Util;
using NationIds = std::vector<std::string>;

std::string CandidatesFile(std::string_view suffix) {
    return FileName("heroAvatar/selectRoleCandidates{0}.csv", suffix);
}

std::string TableOfCareer() {
    // The suffix starts as the plan's number, and a row for the player's country may replace it if
    // the table it names exists. The loop does not stop at a match, so the last fitting row wins.
    // If the final table is missing, the one without a suffix is used.
    std::string suffix = rt::ToText(PZ::ABTest::SelectRolePlan());
    const std::string country = Candidates::PlayersCountry();
    const int config = PZ::ABTest::LocalizedSelectRolePlanConfig();
    const std::string plans =
        FileName("heroAvatar/selectRoleLocalizedConfig{0}.csv", config == -1 ? "" : rt::ToText(config));
    if (PZ::ABTest::LocalizedSelectRolePlan() && PZ::GameData::IsValidNation(country) && IsCsvExist(plans))
        for (const TableRow row : TableFile(plans))
            if (row.Text(0) == country && IsCsvExist(CandidatesFile(row.Text(1)))) suffix = row.Text(1);
    return CandidatesFile(IsCsvExist(CandidatesFile(suffix)) ? suffix : "");
}

template <class Item>
const Item& NeedItem(const Item* item, const TableRow& row, int column) {
    // Relies on `Fail` not returning, since the next line follows the pointer.
    if (!item) row.Fail(column, "the catalogue has no such item");
    return *item;
}

AvatarMap ReadCandidate(const TableRow& row) {
    const AvatarManager& items = AvatarManager::Instance();
    const HairInfo& hair = NeedItem(items.GetHairInfo(row.NeedInt(0)), row, 0);
    const HeadInfo& head = NeedItem(items.GetHeadInfo(row.NeedInt(5)), row, 5);
    // As an unsigned number, -1 becomes huge, so the one comparison below turns away negative
    // indices too. It takes the shorter list because the same index is used in both.
    const auto colour = static_cast<size_t>(row.NeedInt(1));
    if (colour >= std::min(hair.MaleHairColors.size(), hair.MaleSpecHairColors.size()))
        row.Fail(1, "the cut has no such colour");
    AvatarMap look{{Srv::hair, hair.Id},
                   {Srv::haircolor_index, hair.MaleHairColors[colour]},
                   {Srv::hairspeccolor_index, hair.MaleSpecHairColors[colour]},
                   {Srv::hero_height, row.NeedInt(4)},
                   {Srv::head, head.Id},
                   {Srv::skin, head.SkinInfo->Id},
                   {Srv::shoe, NeedItem(items.GetShoeInfo(row.NeedInt(7)), row, 7).Id},
                   {Srv::body_type, static_cast<int>(BodyType::Normal)},
                   {Srv::glove, items.First<GloveInfo>().Id}};
    // An empty cell leaves the key out of the map altogether, so the look has no face or beard
    // entry; the other columns read here must be filled.
    if (!row.Text(2).empty()) look[Srv::face] = NeedItem(items.GetFaceInfoByName(row.Text(2)), row, 2).Id;
    if (!row.Text(6).empty()) look[Srv::beard] = NeedItem(items.GetBeardInfo(row.NeedInt(6)), row, 6).Id;
    return look;
}

NationIds NationsInColumn(std::string_view file, bool hasHeader, size_t column) {
    NationIds nations;
    // Rows too short for the column are passed over, just like empty cells.
    for (const CsvRow& row : ReadCsv(file, hasHeader))
        if (column < row.size() && !row[column].empty()) nations.push_back(row[column]);
    return nations;
}

NationIds PushedNations(const std::string& country) {
    for (CsvRow row : ReadCsv("push_nations.csv", true)) {
        // The first fitting row is taken, so a row "Other" has to stand below the rows of single
        // countries, or it would hide them.
        if (row.at(0) != country && row[0] != "Other") continue;
        // Puts the player's country at the head in place of the row's key. For France, the row
        // "Other, Spain, Club_7" yields France and Spain; an unknown country is empty and drops
        // out below.
        row[0] = country;
        std::erase_if(row, [](const std::string& cell) {
            return cell.empty() || cell == "Other" || cell.starts_with("Club_");
        });
        return row;
    }
    return {};
}

}   // namespace

std::vector<AvatarMap> Candidates::ParseCadinate(bool instance) {
    const TableFile table(instance ? CandidatesFile("_instance") : TableOfCareer());
    std::vector<AvatarMap> looks;
    for (const TableRow row : table) looks.push_back(ReadCandidate(row));
    if (looks.size() < GroupSize) throw rt::DataError(table.Name(), "a group needs five candidates");
    return looks;
}

void Candidates::Adopt(const AvatarMap& look, bool instance) {
    AvatarManager& items = AvatarManager::Instance();
    // Must come before the loop: a look without a beard sets none, and an old one would otherwise
    // remain.
    items.ClearAllAvatar(instance);
    for (const auto& [key, id] : look) {
        const auto part = static_cast<Srv::AvatarParts>(key);
        AvatarSave::SetAvatar(part, id, instance);
        // Only these four kinds are recorded as owned here; the other parts are merely put on.
        if (part == Srv::head || part == Srv::hair || part == Srv::beard || part == Srv::shoe)
            items.AddUnlockedItem(id, instance, false);
        if (part == Srv::shoe && !instance) EasySave::SetInt(saveKey::defaultShoe, id);
    }
    items.WearFirstBeardColors(instance);   // as the candidate wore it
    items.CheckHeroSkin(instance);
    items.UnlockIfNotEnough(2, true, instance);
    items.CheckCurrentAvatarValid(instance);   // no candidate has a shirt number
}

std::string Candidates::PlayersCountry() {
    const auto& place = PZ::GameData::CityInfo();
    return place.empty() ? "" : rt::Replace(place[0], " ", "_");
}

Candidates::Nations Candidates::ListNations(bool instance) {
    std::string country = PlayersCountry();
    if (!country.empty() && !PZ::GameData::IsValidNation(country))
        EventLog::LogEvent("wrong_geoip", "nation", std::exchange(country, ""));
    rt::Log::Info("client country:{0}", country);

    // `instance` serves as the column number here: 0 for the usual hero, 1 for the champion road.
    Nations list{.others = NationsInColumn("countries.csv", false, instance), .hasLocal = !country.empty()};
    const auto recommend = [&list](const std::string& nation) {
        // Keeps the first place of a nation that several sources name. Each one taken also leaves
        // `others`, so no nation recommended here shows up in both lists.
        if (std::ranges::count(list.recommended, nation) > 0) return;
        list.recommended.push_back(nation);
        std::erase(list.others, nation);
    };
    const bool isPushed = PZ::ABTest::SelectCountryNew();
    if (!isPushed) {
        const NationIds nearest = PZ::GameData::GetNearestCountries(PZ::GameData::CityInfo(), list.hasLocal);
        for (size_t place = 0; !instance && place < std::min<size_t>(6, nearest.size()); ++place)
            recommend(nearest[place]);
        // Counted before the next source adds its nations, because `hotCount` is the remainder.
        // With 6 near ones and 5 preset ones of which 2 are repeats, the list has 9 and `hotCount`
        // is 3.
        list.nearbyCount = static_cast<int>(list.recommended.size());
    }
    std::ranges::for_each(
        isPushed ? PushedNations(country) : NationsInColumn("preset_nations.csv", true, instance), recommend);
    list.hotCount = instance ? 0 : static_cast<int>(list.recommended.size()) - list.nearbyCount;
    // Sorts by the displayed names, not the ids, and only after the recommended ones have been
    // taken out.
    std::ranges::stable_sort(list.others, [](const std::string& a, const std::string& b) {
        return rt::CompareNames(PZ::GameData::GetNationName(a), PZ::GameData::GetNationName(b)) < 0;
    });
    return list;
}
