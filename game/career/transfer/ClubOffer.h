#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/gamedata/career/SeasonClub.h"
#include "runtime/core/Random.h"

/// The clubs that want the player for a season: the season's entries, resolved by rotations through leagues
/// and tiers that leave out what the last four transfers have shown.
///
/// Nothing is stored before `Store`, so the same builds in the same order give the same offer after a
/// restart. A second build continues where the first has ended.
class ClubOffer {
public:
    using Club = PZ::GameData::Club;
    static constexpr int DEFAULT_COUNT = 6;   // regular entries of a season; the next is their replacement

    struct Slot {
        const Club* club = nullptr;
        bool isAdded = false;   // by the build that adds
    };

    /// `hasLegend`: the best club of the offer is set apart, and the player is always asked to stay.
    ClubOffer(const PZ::GameData::Season& season, bool hasLegend);

    /// `refresh`: other and better clubs. With `add` besides, they come before the last offer.
    void InitClub(bool refresh, bool add);

    const std::vector<Slot>& Slots() const { return slots; }
    /// Places in `Slots`, in the order in which they are listed.
    std::vector<int> ListOrder() const;
    std::optional<int> LegendSlot() const { return legendSlot; }
    const Club* ReturnClub() const { return returnClub; }   // none: not offered
    const Club* StayedClub() const { return stayedClub; }   // the same
    /// The slot in which the player's own club was replaced.
    std::optional<int> DisplacedChoiceIndex() const { return displacedChoiceIndex; }
    bool IsLocalized(const Club& club) const;   // offered because it is near the player

    /// At the signature. `taken` is none for a return or a stay.
    void Store(const Club* taken);

    /// The club of season 1, and the one whose reserve side that is.
    static const Club* FirstClub();
    static const Club* MotherClub() { return SeniorOf(FirstClub()); }
    static const Club* SeniorOf(const Club* club);

private:
    struct Build;

    bool IsLocalizedFirstSeason() const;
    bool IsLocated() const;   // also clubs near the player call

    bool OfferEntries(Build& build);
    bool OfferNearby(Build& build, int count);
    bool Offer(Build& build, const std::string& id);
    void Show(const Club& club, bool isAdded);
    int FindLocationCandidates(Build& build);
    std::string NextLocationCandidate(Build& build);
    std::string RecommendedMotherClub() const;
    void OfferReturn(Build& build);
    const Club* Replacement(bool refresh);
    void FindLegend();
    void OfferStay();

    std::string Resolve(const std::string& entry, bool refresh);
    std::string PickInLeague(const std::string& entry);
    std::string PickInMotherLeague(int place);
    std::string PickHistoryClub();
    std::string PickNextInCompetition(const std::string& clubId);
    std::string PickNextInTag(const std::string& tier);
    std::string PickRandomSubClub();
    std::string Rotate(const std::string& key, bool fullCircle);

    bool Holds(std::string_view clubId) const;
    bool IsExcluded(std::string_view clubId) const;

    const PZ::GameData::Season& season;
    bool hasLegend;
    rt::Random chance;   // of its own: a restart must not change the offer

    std::vector<Slot> slots;
    std::optional<int> legendSlot, displacedChoiceIndex;
    const Club* returnClub = nullptr;
    const Club* stayedClub = nullptr;

    std::vector<const Club*> localizedTeams, excludeTeams;
    std::vector<PZ::GameData::HistoryClub> history;
    std::vector<int> currentDisplayed;         // every club of every build
    std::map<std::string, int> teamTagOrder;   // where each rotation goes on next time
};
