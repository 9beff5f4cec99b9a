/*
 * Decides which clubs call the hero before a season. InitClub turns the season's entries into club
 * ids through Resolve, adds clubs near the player, and then settles the legend's offer and the
 * stay. Show puts a club into the slots, the exclusions and the list of displayed clubs; the
 * exclusions outlive a build, so a refresh brings other clubs from the rotations. What a build
 * uses up, such as places in rotations and history priorities, stays in memory until Store writes
 * it at the signature.
 */
#include "game/career/transfer/ClubOffer.h"

#include <algorithm>
#include <climits>

#include "game/career/transfer/TransferFlags.h"
#include "game/foundation/Util.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/FeatureTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace {

namespace GameData = PZ::GameData;
using PZ::ABTest;

constexpr const char* MotherClubEntry = "Mother_Club";
// A place follows the prefix, counted from 0: "Mother_League_2" is the third club of the league.
constexpr std::string_view MotherLeaguePlaceEntry = "Mother_League_";
constexpr const char* ExcludedKey = "exclude_transfer_team_list";
constexpr size_t TransfersRemembered = 4;
// Indexed by GetClubTier: 0 is "L4T4" and 6 is "L1T3". The order must therefore follow the numbers
// of the tiers.
constexpr const char* TierNames[] = {"L4T4", "L4T3", "L4T2", "L3T3", "L3T2", "L2T3", "L1T3"};

std::string RefreshedTier(const std::string& tier) {
    // One step per refresh: "L4T2" becomes "L4T3", not "L4T4". A tier that isn't listed stays as
    // it is.
    static const std::map<std::string, std::string> better = {
        {"L4T3", "L4T4"}, {"L4T2", "L4T3"}, {"L3T2", "L3T3"}, {"L2T3", "L4T3"}};
    return better.contains(tier) ? better.at(tier) : tier;
}

/// A row of the tiers' table takes the place of a competition's own list.
std::vector<std::string> RotationOf(const std::string& key) {
    if (const auto* curated = GameData::Features().TeamRankTags.Find(key)) return *curated;
    const GameData::Competition* competition = GameData::GetCompetitionById(key);
    return competition ? competition->Clubs : std::vector<std::string>();
}

/// The first offer of season 1 for the player's nation.
const GameData::Club* FirstHomeOffer(bool ip = false) {
    // Season 1 must be in the tables, as it is used without a check.
    return GameData::GetClubById(GameData::GetSeasonById(1)->GetClubId(0, true, ip));
}

std::string LeagueOf(const GameData::Club* club) {
    return club ? club->CompId : "";
}

// The senior side of the hero's present club counts as his own too, so it doesn't call him like a
// stranger.
bool IsOwnClub(const GameData::Club& club) {
    const GameData::Club* own = GameData::MySeasonClub();
    return own && (club.Id == own->Id || club.Id == own->MotherClubId);
}

}   // namespace

/// What one call of `InitClub` has been asked for, and what it has found out.
struct ClubOffer::Build {
    bool refresh = false, add = false;
    bool mustOfferStay = false;
    size_t nextLocalized = 0;
    int extra = 0;   // clubs still to be drawn from `nationPool`
    std::vector<const Club*> nationPool;
};

// The season goes into the upper 32 bits and the last choice into the lower ones, so the random
// picks depend on both. The cast to uint32_t matters for a negative choice: its sign would
// otherwise fill the season's half. There is no legend in season 1.
ClubOffer::ClubOffer(const GameData::Season& season, bool hasLegend)
    : season(season),
      hasLegend(hasLegend && season.Id != 1),
      chance(static_cast<uint64_t>(season.Id) << 32 |
             static_cast<uint32_t>(GameProgress::GetClubChoice(season.Id - 1))),
      history(GameData::HistoryClubs()) {
    // The stored text looks like "12,7|3": a bar between transfers, a comma between clubs. Here
    // the transfers don't matter, so both are split alike. A reserve side is excluded by its
    // senior club.
    for (const std::string& index :
         rt::Split(rt::Replace(EasySave::GetString(ExcludedKey, ""), "|", ","), ','))
        if (const Club* club =
                index.empty() ? nullptr : GameData::GetClubByIndex(Common::IntUS::Parse(index)))
            excludeTeams.push_back(SeniorOf(club));
}

const ClubOffer::Club* ClubOffer::FirstClub() {
    return GameData::GetClubBySeasonChoice(*GameData::GetSeasonById(1), GameProgress::GetClubChoice(1),
                                           false);
}

// A club without a mother club is its own senior, and null stays null.
const ClubOffer::Club* ClubOffer::SeniorOf(const Club* club) {
    const Club* mother = club ? GameData::GetClubById(club->MotherClubId) : nullptr;
    return mother ? mother : club;
}

bool ClubOffer::Holds(std::string_view clubId) const {
    return std::ranges::any_of(slots, [&](const Slot& slot) { return slot.club->Id == clubId; });
}
bool ClubOffer::IsExcluded(std::string_view clubId) const {
    return std::ranges::any_of(excludeTeams, [&](const Club* club) { return club->Id == clubId; });
}
// Compares addresses, not ids, so both clubs have to come from the same tables.
bool ClubOffer::IsLocalized(const Club& club) const {
    return std::ranges::count(localizedTeams, &club) > 0;
}
bool ClubOffer::IsLocalizedFirstSeason() const {
    return season.Id == 1 && ABTest::LocalizedClub();
}
bool ClubOffer::IsLocated() const {
    return IsLocalizedFirstSeason() || season.IpClub;
}

// --- A build

void ClubOffer::InitClub(bool refresh, bool add) {
    // The old slots are kept aside for `add`. The exclusions and displayed clubs aren't cleared,
    // which is how a later build knows what has been shown.
    const std::vector<Slot> previous = std::exchange(slots, {});
    returnClub = stayedClub = nullptr;
    Build build{.refresh = refresh, .add = add, .mustOfferStay = refresh};
    const int nearby = IsLocated() ? FindLocationCandidates(build) : 0;
    // The order is that of the list: entries, nearby clubs, then the earlier offers behind the
    // added ones. The way back to the first club breaks the chain, so nothing follows it. An
    // earlier offer that has come up again isn't shown twice.
    if (OfferEntries(build) && OfferNearby(build, nearby) && add)
        for (const Slot& slot : previous) Show(*slot.club, false);

    // Has to wait until the slots are complete, as it stores a position in them.
    FindLegend();
    rt::Log::Info("stayed season id: {0}", PlayerSeasonDataSave::GetStayedSeason(GameProgress::SeasonID()));
    // OfferReturn may have set `mustOfferStay`, so this can't be decided before the entries are
    // done.
    if (season.Id != 1 && (season.CanStay || build.mustOfferStay || hasLegend)) OfferStay();
}

/// Of the season itself.
bool ClubOffer::OfferEntries(Build& build) {
    for (int place = 0; place < DEFAULT_COUNT; ++place) {
        const std::string entry = season.GetClubId(place, false, false);
        std::string id;
        if (!entry.empty())
            id = Resolve(entry, build.refresh);
        else if (!build.add && !IsLocated())
            id = RecommendedMotherClub();
        if (!Offer(build, id)) return false;
    }
    return true;
}

/// Where the season names no club of his country, one near the player.
bool ClubOffer::OfferNearby(Build& build, int count) {
    // The places cover the season's home entries and the candidates together. An entry that is
    // already held leaves its place unused, and when the candidates run out the loop ends early.
    for (int place = 0; place < count; ++place) {
        const std::string entry = season.GetClubId(place, true, false);
        std::string id;
        if (entry.empty()) {
            id = NextLocationCandidate(build);
            if (id.empty()) break;
        } else if (!Holds(entry)) {
            id = Resolve(entry, build.refresh);
        }
        if (!Offer(build, id)) return false;
    }
    return true;
}

/// False: it is the way back to the first club, and nobody calls after that one.
bool ClubOffer::Offer(Build& build, const std::string& id) {
    // Checked before the lookup, because this is a rule and not a club's id. An empty or unknown
    // id shows nothing, but the build goes on.
    if (id == MotherClubEntry) {
        OfferReturn(build);
        return false;
    }
    const Club* club = GameData::GetClubById(id);
    if (club && IsOwnClub(*club)) {
        // Remembers where the hero's own club would have stood; RecommendedMotherClub then looks
        // at one entry more, the one that the replacement comes from.
        displacedChoiceIndex = static_cast<int>(slots.size());
        club = Replacement(build.refresh);
    }
    if (club) Show(*club, build.add);
    return true;
}

void ClubOffer::Show(const Club& club, bool isAdded) {
    // Keeps a club from standing twice in the slots, whatever path it came by.
    if (Holds(club.Id)) return;
    slots.push_back({&club, isAdded});
    excludeTeams.push_back(&club);
    currentDisplayed.push_back(club.EnumIndex);
}

/// Gives the number of places for `OfferNearby`.
int ClubOffer::FindLocationCandidates(Build& build) {
    if (!IsLocalizedFirstSeason()) {
        localizedTeams = GameData::GetLocalizedTeam(excludeTeams);
        return static_cast<int>(localizedTeams.size()) + DEFAULT_COUNT;
    }
    localizedTeams = GameData::GetLocalizedTeam(GameData::CityInfo(),
                                                LeagueOf(FirstHomeOffer(ABTest::TransferFirstSeasonNew())));
    // Clubs that will be offered anyway, from the neighbourhood or the season's home entries. They
    // are taken out of the nation's pool, so that a draw can't repeat them.
    std::vector<const Club*> known = localizedTeams;
    for (int entry = 0; entry < DEFAULT_COUNT; ++entry)
        if (const Club* club = GameData::GetClubById(season.GetClubId(entry, true, false));
            club && std::ranges::count(known, club) == 0)
            known.push_back(club);
    // Fills up to the total of the test: with 8 wanted and 5 known, 3 are drawn. The limit below
    // cuts this to the size of the pool, so a pool of 1 gives 1.
    build.extra = std::max(0, ABTest::LocalizedClubTotalCount() - static_cast<int>(known.size()));
    build.nationPool = GameData::GetClubsByNation(PlayerSetting::Nationality(), LeagueOf(FirstHomeOffer()));
    std::erase_if(build.nationPool, [&](const Club* club) { return std::ranges::count(known, club) > 0; });
    build.extra = std::min(build.extra, static_cast<int>(build.nationPool.size()));
    return static_cast<int>(localizedTeams.size()) + DEFAULT_COUNT + build.extra;
}

std::string ClubOffer::NextLocationCandidate(Build& build) {
    // Nearby clubs go first, in their order; the draws from the nation follow.
    if (build.nextLocalized < localizedTeams.size()) return localizedTeams[build.nextLocalized++]->Id;
    if (build.extra < 1) return {};
    // `extra` is never larger than the pool, and both shrink by one here, so a draw doesn't meet
    // an empty pool.
    --build.extra;
    const auto drawn =
        build.nationPool.begin() +
        Common::Util::RandomGet(GameProgress::Progress(), static_cast<int>(build.nationPool.size()));
    // Copied before the erase, which makes `drawn` invalid.
    const std::string id = (*drawn)->Id;
    build.nationPool.erase(drawn);
    return id;
}

/// The first club calls when a rival of its league does.
std::string ClubOffer::RecommendedMotherClub() const {
    const Club* mother = season.Id > 1 && TransferFlags::RecommendMotherClub() ? MotherClub() : nullptr;
    if (!mother || Holds(mother->Id)) return {};
    // After a displaced own club the replacement's entry counts too, hence one more round. In
    // season 2, when the hero began at another club than the mother club, her id is given and she
    // calls like any other; otherwise the rule's name is given, which ends the list as a way back.
    for (int entry = 0; entry < DEFAULT_COUNT + displacedChoiceIndex.has_value(); ++entry)
        if (LeagueOf(GameData::GetClubById(season.GetClubId(entry, true, false))) == mother->CompId)
            return season.Id == 2 && FirstClub() != mother ? mother->Id : MotherClubEntry;
    return {};
}

void ClubOffer::OfferReturn(Build& build) {
    const Club* mother = MotherClub();
    if (!mother || Holds(mother->Id)) return;
    // Whoever is already at his first club can't return to it, so the stay is offered instead. The
    // club is excluded in both cases.
    if (mother == GameData::MySeasonClub())
        build.mustOfferStay = true;
    else
        returnClub = mother;
    excludeTeams.push_back(mother);
}

/// The season's last entry. It may be a rule too, which must not come back with the player's own club.
const ClubOffer::Club* ClubOffer::Replacement(bool refresh) {
    // The regular places are 0 to DEFAULT_COUNT - 1, so this is the entry after them.
    const std::string entry = season.GetClubId(DEFAULT_COUNT, true, false);
    const Club* club = GameData::GetClubById(entry);
    if (!club) {
        // Excluded before the rule is resolved, so that the rotation passes over his club. The
        // check at the end remains, as a named club doesn't go through the exclusions.
        excludeTeams.push_back(SeniorOf(GameData::MySeasonClub()));
        club = GameData::GetClubById(Resolve(entry, refresh));
    }
    return club && !IsOwnClub(*club) ? club : nullptr;
}

void ClubOffer::FindLegend() {
    legendSlot.reset();
    if (!hasLegend || slots.empty()) return;
    // The smallest tier number wins, and among equals the first slot.
    const auto best = std::ranges::min_element(
        slots, {}, [](const Slot& slot) { return GameData::GetClubTier(slot.club->Id); });
    legendSlot = static_cast<int>(best - slots.begin());
}

void ClubOffer::OfferStay() {
    stayedClub = GameData::GetSeasonClub(GameProgress::SeasonID(), false);
}

std::vector<int> ClubOffer::ListOrder() const {
    // Holds positions in `slots` and leaves the slots alone, so `legendSlot` keeps pointing at the
    // same club.
    std::vector<int> order;
    for (int place = 0; place < std::ssize(slots); ++place) order.push_back(place);
    if (!IsLocalizedFirstSeason()) return order;

    // Stable, so that both the home clubs and the others keep their order among themselves.
    if (const int plan = ABTest::TransferDisplayPlan(); plan == 1 || plan == 2)
        std::ranges::stable_partition(
            order, [this](int place) { return slots[place].club->Nation == PlayerSetting::Nationality(); });
    const auto& cityInfo = GameData::CityInfo();
    if (!ABTest::LocalizedClubPrior() || cityInfo.size() < 2) return order;
    for (int place = 0; place < std::ssize(slots); ++place)
        if (slots[place].club->city == cityInfo[1]) {
            const auto found = std::ranges::find(order, place);
            // Moves one club to the front and the ones before it back by one. A later match thus
            // ends up ahead of an earlier one: with 1 and 3 in the city, 0 1 2 3 becomes 1 0 2 3
            // and then 3 1 0 2.
            std::rotate(order.begin(), found, found + 1);
        }
    return order;
}

// --- From an entry to a club's id; empty for none

std::string ClubOffer::Resolve(const std::string& entry, bool refresh) {
    // Without a refresh the first club's rule isn't resolved: it falls through and is returned
    // unchanged, and Offer recognises it by its name.
    if (entry == "Mother_League" || entry == "Current_League" || (entry == MotherClubEntry && refresh))
        return PickInLeague(entry);
    if (const size_t rule = entry.find(MotherLeaguePlaceEntry); rule != entry.npos)
        return PickInMotherLeague(Common::IntUS::Parse(entry.substr(rule + MotherLeaguePlaceEntry.size())));
    if (entry == "History_Club") return PickHistoryClub();
    if (entry.size() == 4 && GameData::Features().TeamRankTags.Has(entry))
        return PickNextInTag(refresh ? RefreshedTier(entry) : entry);

    // A club named by its id is offered as it is in a first build. On a refresh another takes its
    // place: from its competition if it is a nearby club or its tier has no name, otherwise from
    // the clubs of its tier.
    const Club* club = refresh ? GameData::GetClubById(entry) : nullptr;
    if (!club) return entry;
    const int tier = GameData::GetClubTier(entry);
    return IsLocalized(*club) || tier >= std::ssize(TierNames) ? PickNextInCompetition(entry)
                                                               : PickNextInTag(TierNames[tier]);
}

std::string ClubOffer::PickInLeague(const std::string& entry) {
    // The mother club's league is the starting point and stays for the first club's rule. The
    // current club replaces it for "Current_League"; in the remaining cases the home offer does,
    // provided that it is from the player's nation.
    const Club* member = MotherClub();
    if (entry == "Current_League" && season.Id != 2) {   // in season 2 that would be the reserves' league
        member = GameData::MySeasonClub();
    } else if (entry != MotherClubEntry) {
        const Club* home = SeniorOf(FirstHomeOffer());
        if (home && home->Nation == PlayerSetting::Nationality()) member = home;
    }
    return Rotate(LeagueOf(member), true);
}

std::string ClubOffer::PickInMotherLeague(int place) {
    const auto league = GameData::GetMotherLeagueClubs(LeagueOf(FirstHomeOffer()));
    const Club* own = GameData::MySeasonClub();
    // The range is tested first, so the list isn't read outside its bounds. The hero's own club,
    // or a reserve side of it, is replaced by a random one.
    if (place < 0 || place >= std::ssize(league) || league[place] == own || SeniorOf(league[place]) == own)
        return PickRandomSubClub();
    return SeniorOf(league[place])->Id;
}

std::string ClubOffer::PickHistoryClub() {
    if (history.empty()) return PickRandomSubClub();
    GameData::HistoryClub& first = *std::ranges::max_element(history, {}, &GameData::HistoryClub::priority);
    // Each pick lowers the priority, so that the other clubs get their turn. With A at 100 before
    // B at 99 the picks are A, A, B, since the first of two equals wins. The test keeps the number
    // from running below INT_MIN.
    if (first.priority > INT_MIN) --first.priority;
    return IsExcluded(first.club->Id) ? PickNextInCompetition(first.club->Id) : first.club->Id;
}

std::string ClubOffer::PickNextInCompetition(const std::string& clubId) {
    return Rotate(LeagueOf(GameData::GetClubById(clubId)), false);
}

std::string ClubOffer::PickNextInTag(const std::string& tier) {
    return Rotate(tier, false);
}

std::string ClubOffer::PickRandomSubClub() {
    // A copy, so the clubs struck out below stay in the tables.
    std::vector<std::string> pool = RotationOf("SubClub");
    const Club* mother = MotherClub();
    std::erase_if(pool, [&](const std::string& id) {
        const Club* club = GameData::GetClubById(id);
        return Holds(id) || club == mother || club == GameData::MySeasonClub();
    });
    return chance.Pick(pool);
}

/// The first club from the stored place on that is not excluded. `fullCircle`: a scan that finds none ends
/// where it began, not one before.
std::string ClubOffer::Rotate(const std::string& key, bool fullCircle) {
    const std::vector<std::string> clubs = RotationOf(key);
    if (clubs.empty()) return {};
    const int size = static_cast<int>(clubs.size());
    // The stored place may lie beyond the end, because the list has become shorter or the last
    // club was taken; the remainder brings it back into range.
    int place = std::max(0, EasySave::GetInt(key + "_order", 0)) % size;
    // With five clubs, a stored place of 3 and the clubs at 3 and 4 excluded, the scan ends at 0,
    // and 1 is kept for the next time.
    for (int steps = fullCircle ? size : size - 1; steps > 0 && IsExcluded(clubs[place]); --steps)
        place = (place + 1) % size;
    // Kept in memory. Until Store is called, a further scan starts from the same saved place and
    // gets ahead through the exclusions.
    teamTagOrder[key] = place + 1;
    return IsExcluded(clubs[place]) ? PickRandomSubClub() : clubs[place];
}

// --- The signature

void ClubOffer::Store(const Club* taken) {
    using GameData::HistoryClub;
    // The club of season 1 isn't entered, and one that is already in the history keeps its
    // priority.
    if (taken && season.Id != 1 && std::ranges::count(history, taken, &HistoryClub::club) == 0) {
        const int highest =
            history.empty() ? 101 : std::ranges::max(history, {}, &HistoryClub::priority).priority;
        // One below the highest: the first club of all gets 101 - 1 = 100. The inner maximum keeps
        // the subtraction from overflowing at INT_MIN.
        history.push_back({taken, std::max(highest, INT_MIN + 1) - 1});
    }
    std::string known;
    for (const auto& [club, priority] : history)
        known += rt::Format("{0}{1}:{2}", known.empty() ? "" : "|", club->EnumIndex, priority);
    // Written as "12:100|7:99", index before priority. InitHistoryClub comes after the write, so
    // it finds the new text.
    EasySave::SetString(saveKey::historyClubs1, known);
    GameData::InitHistoryClub();

    const std::vector<std::string> groups = rt::Split(EasySave::GetString(ExcludedKey, ""), '|');
    std::string excluded;
    // Keeps the last three transfers, and the present one makes four: of five stored groups, 2, 3
    // and 4 remain. The minimum keeps the unsigned subtraction from wrapping when fewer are
    // stored.
    for (size_t group = groups.size() - std::min(groups.size(), TransfersRemembered - 1);
         group < groups.size(); ++group)
        excluded += groups[group] + "|";
    for (size_t shown = 0; shown < currentDisplayed.size(); ++shown)
        excluded += (shown ? "," : "") + std::to_string(currentDisplayed[shown]);
    EasySave::SetString(ExcludedKey, excluded);

    // The rotations move on at the signature and not before, so offers that were merely looked at
    // don't use up places for the next time.
    for (const auto& [key, place] : teamTagOrder) EasySave::SetInt(key + "_order", place);
}
