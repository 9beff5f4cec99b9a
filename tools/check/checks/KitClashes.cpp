/*
 * Pairs each team with every other one, clubs with clubs and nations with nations, and asks the
 * game's own kit choice what both sides would wear. Meet counts the hosts whose shirt shows none
 * of their colours and the guests who get a spare kit; Check prints these shares and compares them
 * with its limit. The kit choice reads the opponent from the shared GameDataEffective, so that has
 * to be set before each question.
 */
#include "tools/check/checks/KitClashes.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Colors.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"

using Helper = TeamAvatarHelper;
using PZ::GameData::Club;

namespace {

/// Its second colour is only a trimming unless it covers enough.
std::vector<rt::Color> SeenOnShirt(int kit) {
    constexpr float trimmed = 0.9f;
    const Cloth coat = Helper::GetTeamKitPathInfo(kit).Coat;
    std::vector<rt::Color> seen{*coat.MainColor};
    // The second colour counts only for patterns whose weight is below 0.9.
    for (const auto& [pattern, first] : PZ::GameData::Features().JerseyUpCompareWeight)
        if (first < trimmed && coat.AuxilColor &&
            coat.ClothPath.find("/" + pattern + ".") != std::string::npos)
            seen.push_back(*coat.AuxilColor);
    return seen;
}

/// Crest and flags have the inks of the home kit.
bool HasOwnColours(const Club& team, int kit) {
    constexpr float sameInk = 0.25f;
    std::vector<rt::Color> own = SeenOnShirt(team.AvatarId);
    const auto [first, second] = Helper::GetTeamFlagColor(team.AvatarId);
    own.insert(own.end(), {first, second});
    // One worn colour close to one of their own is enough.
    return std::ranges::any_of(SeenOnShirt(kit), [&](rt::Color worn) {
        return std::ranges::any_of(
            own, [&](rt::Color ink) { return Common::Util::DistanceOfRGB(worn, ink, 1) < sameInk; });
    });
}

struct Shares {
    int pairings = 0;
    int strangeHosts = 0;   // in a shirt with none of the colours of their crest and flags
    int spareGuests = 0;    // in a kit that is nobody's: that their own ones look different is usual
};

Shares Meet(const std::vector<const Club*>& teams) {
    Shares shares;
    // The answer's second half is the shirt of `theirs`. So (away, home) gives the host's shirt as
    // a visiting player meets it, and (home, away) the guest's.
    const auto kitsOf = [](int mine, int theirs) {
        PZ::GameDataEffective::Now().OppoTeamAvatarId = theirs;   // whom a spare kit belongs to
        return Helper::FixTeamMyOppClothColor(mine, theirs, false);
    };
    for (const Club* host : teams)
        for (const Club* guest : teams) {
            if (host == guest) continue;
            const int home = host->AvatarId, away = guest->AvatarId + Helper::AVATAR_INTERVAL;
            ++shares.pairings;
            shares.strangeHosts += !HasOwnColours(*host, kitsOf(away, home).second);
            shares.spareGuests += kitsOf(home, away).second < 0;
        }
    return shares;
}

}   // namespace

bool kitclashes::Check() {
    std::vector<const Club*> clubs, nations;
    for (const Club& team : PZ::GameData::Loaded().Clubs)
        if (!team.Id.ends_with("_Women")) (team.IsNationalTeam() ? nations : clubs).push_back(&team);
    bool isSound = true;
    for (const auto& [name, teams] : {std::pair("clubs", &clubs), {"nations", &nations}}) {
        const Shares shares = Meet(*teams);
        const auto percent = [&](int count) {
            // Called for both shares, so either can fail the check. Of 380 pairings, 15 may be bad
            // (15 * 25 = 375), 16 are too many (400).
            isSound &= count * 25 <= shares.pairings;
            return 100.0 * count / shares.pairings;
        };
        std::printf(
            "%-8s%5d pairings: %4.1f %% of the hosts without their colours, %4.1f %% of the guests "
            "in a spare kit\n",
            name, shares.pairings, percent(shares.strangeHosts), percent(shares.spareGuests));
    }
    return isSound;
}
