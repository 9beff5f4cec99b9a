// What two sides wear so that nobody mistakes them.

#include <algorithm>
#include <cmath>
#include <functional>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Colors.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"

namespace {

// Scores how different two shirts look and chooses kits for both sides by that score. CompareColor
// turns coat cells into WeighedCoat records and returns the difference and whether it reaches the
// limit. FixHomeAwayClothColor feeds it the teams' own kits in a fixed order, then turns to spare
// kits with negative ids; FixTeamMyOppClothColor and KitsOfDuel arrange the ids for it and put the
// result back in their caller's order. FixKeeperColor stands apart and repaints a kit that is
// already parsed.
float KitDistance(rt::Color a, rt::Color b) {
    return Common::Util::DistanceOfRGB(a, b, PZ::ABTest::JerseyColorLimitN());
}

// The product drops a part that either shirt lacks, the mean still counts half of it: shares 1 and
// 0 give 0 or 0.5. Shares 0.9 and 0.9 give 1.62 or 0.9, so the two rules do not score on one
// scale.
float MixShares(float x, float y) {
    return PZ::ABTest::JerseyColorLimitNewRule() == 1 ? 2 * x * y : (x + y) / 2;
}

/// A shirt's two colours and how much of it the first one covers.
struct WeighedCoat {
    rt::Color first, second;
    float weight = 1;
    float effective = 1;   // a shirt of one colour counts as nearly all first

    WeighedCoat(const std::string& cell, const TeamAvatarHelper::ColorPair& colors)
        : first(colors.first), second(colors.second) {
        const auto& weights = PZ::GameData::Features().JerseyUpCompareWeight;
        // The key is the cell up to its first '|', or the whole cell without one. A name that the
        // table lacks keeps weight 1.
        if (const auto known = weights.find(cell.substr(0, cell.find('|'))); known != weights.end())
            weight = known->second;
        effective = KitDistance(first, second) < 0.1f ? 0.9f : weight;
    }
};

}   // namespace

std::pair<bool, float> TeamAvatarHelper::CompareColor(const std::string& homeCell,
                                                      const std::string& awayCell,
                                                      const std::optional<ColorPair>& homeColors,
                                                      const std::optional<ColorPair>& awayColors) {
    const WeighedCoat home(homeCell, homeColors ? *homeColors : ColorsOfCell(homeCell));
    const WeighedCoat away(awayCell, awayColors ? *awayColors : ColorsOfCell(awayCell));
    const float limit = PZ::ABTest::JerseyColorLimit();
    // A gap between the shares raises the score: 0.9 against 0.5 multiplies it by 1.2. Two plain
    // shirts of weight 1 get, under the mean, 0.9 times the distance of their first colours.
    const float direct =
        (1 + std::abs(home.effective - away.effective) / 2) *
        (MixShares(home.effective, away.effective) * KitDistance(home.first, away.first) +
         MixShares(1 - home.weight, 1 - away.weight) * KitDistance(home.second, away.second));
    // The crosswise score can only lower the result, so a direct one below the limit settles it.
    if (direct < limit) return {false, direct};
    // Red and white stripes are also like white and red ones.
    const float cross = (1 + std::abs(1 - home.effective - away.effective) / 2) *
                        (MixShares(1 - away.weight, home.effective) * KitDistance(home.first, away.second) +
                         MixShares(1 - home.weight, away.effective) * KitDistance(home.second, away.first));
    // Under the product rule two plain shirts of weight 1 have a cross of 0 whatever their
    // colours, so a 0 is passed over and direct stands.
    const float difference = cross < direct && cross != 0 ? cross : direct;
    return {difference >= limit, difference};
}

// Each candidate is scored as if it were the whole of a shirt's first part and then of its second,
// and the lower score counts. On a tie the earlier candidate stays; an empty list gives back the
// coat's own first colour.
rt::Color TeamAvatarHelper::GetApproximateCoatColor(const std::string& coatString,
                                                    std::span<const rt::Color> colors) {
    const WeighedCoat coat(coatString, ColorsOfCell(coatString));
    rt::Color nearest = colors.empty() ? coat.first : colors[0];
    float best = 100;
    for (const rt::Color color : colors) {
        const auto score = [&](float share) {   // of the candidate, laid against the first colour
            return (1 + std::abs(coat.effective - share) / 2) *
                   (MixShares(coat.effective, share) * KitDistance(coat.first, color) +
                    MixShares(1 - coat.weight, 1 - share) * KitDistance(coat.second, color));
        };
        if (const float least = std::min(score(1), score(0)); least < best) best = least, nearest = color;
    }
    return nearest;
}

// Mine 5 against 7 asks for 5 and 10007 with my side fixed; mine 10005 against 7 asks for 7 and
// 10005, and the pair is swapped back. Either way a spare kit falls to the opponent.
std::pair<int, int> TeamAvatarHelper::FixTeamMyOppClothColor(int myTeamAvatarId, int oppAvatarId,
                                                             bool trainingStar) {
    if (PZ::CurrentMode().InPvP) return {myTeamAvatarId, oppAvatarId};   // `KitsOfDuel` has chosen
    if (IsHomeAvatarId(myTeamAvatarId)) {
        if (trainingStar) return {myTeamAvatarId, myTeamAvatarId + AVATAR_INTERVAL};
        return FixHomeAwayClothColor(myTeamAvatarId,
                                     oppAvatarId + (IsHomeAvatarId(oppAvatarId) ? AVATAR_INTERVAL : 0), true);
    }
    if (trainingStar) return {myTeamAvatarId - AVATAR_INTERVAL, myTeamAvatarId};
    const auto [home, away] = FixHomeAwayClothColor(oppAvatarId, myTeamAvatarId, false);
    return {away, home};
}

std::pair<int, int> TeamAvatarHelper::FixHomeAwayClothColor(int homeAvatarId, int awayAvatarId, bool isHome) {
    using Kits = std::pair<int, int>;
    const int home = homeAvatarId, away = awayAvatarId;
    const int awaysHome = away - AVATAR_INTERVAL, third = away + AVATAR_INTERVAL,
              homesAway = home + AVATAR_INTERVAL;
    // Reads each coat cell once, when first needed. The references handed out must outlive later
    // insertions, since two are held during one comparison; a std::map guarantees that.
    std::map<int, std::string> coats;
    const auto coat = [&coats](int id) -> const std::string& {
        const auto [place, isNew] = coats.try_emplace(id);
        if (isNew) place->second = KitRow(id)[1];
        return place->second;
    };

    std::map<float, Kits, std::greater<>> tried;   // of two that differ alike, the later stays
    // The order is the preference, as the first pair that passes is returned. Ids 5 and 10007 try
    // 5 with 7, 10007 and 20007, then 10005 with 10007, 7 and 20007. The first pair is compared in
    // every case, so `tried` is not empty below.
    const Kits ownKits[] = {{home, awaysHome}, {home, away},           {home, third},
                            {homesAway, away}, {homesAway, awaysHome}, {homesAway, third}};
    for (const Kits& kits : ownKits) {
        // From here on each pair has the home side's away kit, so one failed condition ends the
        // loop.
        if (kits.first == homesAway && (isHome || !HasTeamFile(homesAway))) break;
        if (kits.second == third && (!HasTeamFile(third) || coat(third).empty())) continue;
        const auto [passes, difference] = CompareColor(coat(kits.first), coat(kits.second));
        if (passes) return kits;
        tried[difference] = kits;
    }
    if (PZ::GameDataEffective::Now().DailyChallenge) return tried.begin()->second;

    const auto withSpare = [&](int key) { return isHome ? Kits{home, key} : Kits{key, away}; };
    if (PZ::ABTest::AlternateJerseyOnClashNew()) {
        std::map<float, int, std::greater<>> passing;
        const auto& spareKits = PZ::GameData::Features().ForColorClash;
        for (auto spare = spareKits.rbegin(); spare != spareKits.rend(); ++spare) {   // -1 first
            if (spare->second.empty()) continue;
            const auto [passes, difference] = isHome ? CompareColor(coat(home), spare->second[0])
                                                     : CompareColor(spare->second[0], coat(away));
            if (passes) passing[difference] = spare->first;
        }
        // Takes one of the eight most different spares by the opponent's id, so the same pairing
        // gets the same spare: 10007 with three passing gives index 2. With none passing, the best
        // own pair is returned at the end.
        if (const int count = std::min(static_cast<int>(passing.size()), 8))
            return withSpare(std::next(passing.begin(), std::abs(isHome ? away : home) % count)->second);
    } else {
        const auto presets = PresetAvatarColorDitc();
        for (const int key : {-1, -2, -3}) {
            // The preset replaces only the colours; the weight still comes from the side's own
            // coat cell. No limit is checked, but own pairs have all failed it, so a preset that
            // reaches it outranks them.
            const auto compared = isHome ? CompareColor(coat(home), coat(away), {}, presets.at(key))
                                         : CompareColor(coat(home), coat(away), presets.at(key), {});
            tried[compared.second] = withSpare(key);
        }
    }
    return tried.begin()->second;
}

// A negative first id means the host got a spare. Swapping the roles then brings in the host's
// third kit, which the first call does not try: for 5 and 7 it adds 20005.
std::pair<int, int> TeamAvatarHelper::KitsOfDuel(int host, int guest) {
    const auto kits = FixHomeAwayClothColor(host, guest + AVATAR_INTERVAL, false);
    if (kits.first >= 0) return kits;
    const auto [second, first] = FixHomeAwayClothColor(guest, host + AVATAR_INTERVAL, false);
    return {first, second};
}

void TeamAvatarHelper::FixKeeperColor(PlayerKitPathInfo& keeper, int kit1, int kit2) {
    std::vector<rt::Color> shirts;
    for (const int kit : {kit1, kit2}) {
        const Cloth coat = GetTeamKitPathInfo(kit).Coat;
        for (const auto& color : {coat.MainColor, coat.AuxilColor})
            if (color) shirts.push_back(*color);
    }
    const auto distance = [&](rt::Color color) {
        // The nearest shirt colour decides: 0.5 from one and 0.3 from another counts as 0.3 and is
        // too alike. Without known shirt colours the 2 stays, and the keeper is left as he is.
        float least = 2;
        for (const rt::Color shirt : shirts)
            least = std::min(least, Common::Util::DistanceOfRGB(color, shirt, 1));
        return least;
    };
    constexpr float alike = 0.4f;
    // Must be a copy: the loop below overwrites the coat's main colour first and still compares
    // the other parts with the old one. Parts in another colour keep it.
    const std::optional<rt::Color> own = keeper.Coat.MainColor;
    if (!own || distance(*own) >= alike) return;
    constexpr rt::Color choices[] = {inks::Violet.color, inks::Orange.color, inks::Rose.color,
                                     inks::Teal.color,   inks::Sky.color,    inks::Flare.color};
    const rt::Color free = *std::ranges::max_element(choices, {}, distance);
    for (Cloth* cloth : {&keeper.Coat, &keeper.Shorts, &keeper.Sock})
        for (auto* color : {&cloth->MainColor, &cloth->AuxilColor})
            if (*color == own) *color = free;
}
