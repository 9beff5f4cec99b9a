/*
 * Checks a player's save as a bookkeeper would: whatever is gained must have a source, and
 * whatever is used up must have bought something. Balance::Of turns a save into plain counts,
 * Books::Enter compares each new balance with the one before by the rules of FaultOf, and throws
 * with the list of changes if one is broken. Books::Reopen is for the restart after a kill: the
 * save on disk must equal a balance that was current shortly before. Both share `recent`, the
 * latest balances with the time at which they began.
 */
#include "tools/robot/Books.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "game/cardcollection/rules/AlbumKeys.h"
#include "game/duel/PvpTickets.h"
#include "game/level/CareerRewards.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/SaveFile.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/UI_OpenAll.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"

namespace robot {

namespace {

// How far the disk may lag behind the game. Enter and Reopen both trim `recent` by it.
constexpr double longestUnsaved = 1;   // s

#define ACCOUNT(name)         \
    std::pair {               \
#name, &Balance::name \
    }
// Name and member come from one word, so they can't drift apart. An account that isn't listed here
// is missing from the text of ChangesTo, even if it is what broke a rule.
constexpr std::pair<const char*, int Balance::*> accounts[] = {
    ACCOUNT(match),           ACCOUNT(starredMatches),   ACCOUNT(stars),
    ACCOUNT(goals),           ACCOUNT(assists),          ACCOUNT(clubs),
    ACCOUNT(heroChosen),      ACCOUNT(pieces),           ACCOUNT(items),
    ACCOUNT(medals),          ACCOUNT(tickets),          ACCOUNT(duelTickets),
    ACCOUNT(cards),           ACCOUNT(cardStars),        ACCOUNT(binders),
    ACCOUNT(waitingBags),     ACCOUNT(waitingWildcards), ACCOUNT(waitingBonuses),
    ACCOUNT(dailyCoins),      ACCOUNT(dailyUncounted),   ACCOUNT(jigsawCoins),
    ACCOUNT(jigsawUncounted), ACCOUNT(jigsawMultiplied), ACCOUNT(buildPoints),
    ACCOUNT(buildUncounted),  ACCOUNT(minigames),        ACCOUNT(chestMark),
    ACCOUNT(bagMark),         ACCOUNT(matchBagMark),     ACCOUNT(starBagMark),
    ACCOUNT(rankMark),        ACCOUNT(roadMark),         ACCOUNT(minigameMark),
    ACCOUNT(buildMark)};
#undef ACCOUNT

/// From one frame to the next.
struct Change {
    // Above 0 is a gain, below 0 a loss.
    int operator()(int Balance::*account) const { return now.*account - before.*account; }

    /// The mark has moved past a match of which this is true.
    bool Passes(int Balance::*mark, const auto& holdsReward) const {
        // The old mark is left out and the new one included: from 4 to 7 it asks about 5, 6 and 7.
        // A mark that stands still or falls passes nothing.
        for (int match = before.*mark + 1; match <= now.*mark; ++match)
            if (holdsReward(match)) return true;
        return false;
    }

    // References only: both balances must outlive the Change.
    const Balance &before, &now;
};

/// None when all is well.
const char* FaultOf(const Change& change, bool hasSeenSheet) {
    using B = Balance;
    // Excuses only gains without a visible source. The rules about things lost or taken back hold
    // regardless.
    const bool hasPaidOutside = hasSeenSheet || change(&B::tickets) < 0;   // a ticket stands for a video
    // These counts may only grow. Cards are not among them, because the album can be emptied.
    for (const auto kept :
         {&B::match, &B::starredMatches, &B::stars, &B::clubs, &B::pieces, &B::binders, &B::chestMark,
          &B::bagMark, &B::matchBagMark, &B::starBagMark, &B::rankMark, &B::minigameMark})
        if (change(kept) < 0) return "something is taken back";
    // Items may become fewer only in the same change in which another hero is chosen.
    if (change(&B::items) < 0 && change(&B::heroChosen) == 0) return "an item is taken back";
    if (change(&B::match) > 1) return "a match is passed over";
    // In match 5 with 4 starred, 4 + 1 < 5 is false and the rule below applies. With only 2
    // starred, 3 < 5: matches were jumped over, and the two counts needn't move together any more.
    const bool hasSkipped = change.before.starredMatches + 1 < change.before.match;   // by --scene
    if (change(&B::match) != change(&B::starredMatches) && !hasSkipped)
        return "a match and its stars are not booked together";
    if (change(&B::minigames) > 0 && change(&B::goals) + change(&B::assists) != 0)
        return "a minigame counts for a season of the career";

    // Fewer cards are right only if the count of binders moves too. That counts as a draw,
    // although the number of cards goes down.
    const bool isAlbumEmptied = change(&B::cards) < 0;
    if (isAlbumEmptied && change(&B::binders) == 0) return "a card is lost";
    const bool hasDrawn = change(&B::cards) > 0 || change(&B::cardStars) > 0 || isAlbumEmptied;
    const bool hasUsed = change(&B::waitingBags) < 0 || change(&B::waitingWildcards) < 0;
    // One is torn or used, or all bags at once. When the event ends, a ticket stands for each of the others.
    const bool mayTearAll = change.before.waitingBags >= UI_OpenAll::LeastWaiting;
    // How many bags or wildcards the draw may account for: none without a draw, one as a rule, and
    // as many as have gone if enough were waiting to open all.
    const int torn = !hasDrawn ? 0 : mayTearAll ? std::max(1, -change(&B::waitingBags)) : 1;
    // Bags from 3 to 1 with a draw, where not all may be opened: 2 gone, 1 torn, so 1 is
    // unexplained and takes a ticket gained. Without that ticket the rule below fails.
    const int gone = -change(&B::waitingBags) - change(&B::waitingWildcards);
    // A draw must leave a trace: a bag or wildcard used, the road's mark moved, a waiting bonus
    // spent or a payment outside.
    if (hasDrawn && !hasUsed && change(&B::bagMark) == 0 && change(&B::waitingBonuses) >= 0 &&
        !hasPaidOutside)
        return "cards are paid, and their bag stays";
    if (gone - torn > std::max(0, change(&B::tickets)))
        return "a bag or a wildcard is gone without a card or a ticket";

    const CareerRewards& road = CareerRewards::Now();
    // A mark that starts from 0 is exempt, as its first move would pass all the matches before it.
    // This rule holds while the road gives cards, the next one while it doesn't, so never both.
    if (change(&B::bagMark) > 0 && change.before.bagMark > 0 && !hasDrawn && road.cards.isEnabled() &&
        change.Passes(&B::bagMark, [&](int match) { return road.cards.bagAt(match).has_value(); }))
        return "a bag of the road is passed without a card";
    if (change(&B::chestMark) > 0 && change(&B::pieces) == 0 && !road.cards.isEnabled() &&
        change.Passes(&B::chestMark,
                      [&](int match) { return road.chests.at(match) != CareerRewards::ChestType::None; }))
        return "a chest of the road is passed without a piece";

    // Any move of a mark or of the coins will do as a source, even backwards, since the daily
    // coins can also step back. A waiting bonus counts only when it is used up.
    const bool hasMarked =
        std::ranges::any_of(std::array{&B::chestMark, &B::rankMark, &B::roadMark, &B::minigameMark,
                                       &B::buildMark, &B::dailyCoins, &B::jigsawCoins},
                            [&](auto mark) { return change(mark) != 0; }) ||
        change(&B::waitingBonuses) < 0;
    if (change(&B::pieces) > 0 && !hasMarked && !hasPaidOutside)
        return "pieces are paid, and their chest stays";
    // Bags and wildcards are added up, so one exchanged for the other is no gain. Card stars that
    // become fewer have paid for the bag.
    if (change(&B::waitingBags) + change(&B::waitingWildcards) > 0 && !hasMarked && !hasPaidOutside &&
        change(&B::cardStars) >= 0)
        return "a bag is given, and its source stays";

    // 5 coins more on the account need exactly 5 fewer among those still uncounted.
    if (change(&B::dailyCoins) > 0 && change(&B::dailyCoins) != -change(&B::dailyUncounted))
        return "the daily challenge's coins are counted wrongly";
    // Uncounted coins may also vanish if pieces or tickets come in for them in the same change.
    if (change(&B::dailyUncounted) < 0 && change(&B::dailyCoins) <= 0 && change(&B::pieces) <= 0 &&
        change(&B::tickets) <= 0)   // the last bag steps the coins back
        return "coins of the daily challenge are gone before they were counted";
    // Beyond MaxSceneId the match needn't move on for a win to be assumed.
    const bool mayHaveWon = change(&B::match) > 0 || change.now.match > PZ::ABTest::MaxSceneId();
    // The sum matters: 10 coins that go from uncounted to counted make 0 and need no win. Only
    // coins that are new to both do.
    if (change(&B::jigsawCoins) + change(&B::jigsawUncounted) > 0 && !mayHaveWon &&
        change(&B::jigsawMultiplied) <= 0 && !hasPaidOutside)
        return "the jigsaw's coins grow without a win";
    // Unlike the daily coins, the amounts needn't agree here: it is enough that fewer points wait
    // than before.
    if (change(&B::buildPoints) > 0 && change(&B::buildUncounted) >= 0 && !hasPaidOutside)
        return "building points are paid, and still wait";
    return nullptr;
}

}   // namespace

// Depends on the save alone, so equal saves give equal balances, which Reopen relies on. Keys that
// are absent count as 0, just like a stored 0.
Balance Balance::Of(const Srv::AllSettings& save) {
    const Srv::SyncData& shared = save.syncdata();
    const Srv::LocalSave& local = save.localdata();
    const auto number = [&](std::string_view key) {
        const auto found = local.easyint().find(std::string(key));
        return found == local.easyint().end() ? 0 : found->second;
    };
    // Entries of a comma-separated list: "3,7,12" has two commas and gives 3. The empty text is
    // caught first, or it would count as 1.
    const auto listed = [&](std::string_view key) {
        const auto found = local.easystring().find(std::string(key));
        if (found == local.easystring().end() || found->second.empty()) return 0;
        return 1 + static_cast<int>(std::ranges::count(found->second, ','));
    };
    // The list may be shorter than the usage asked for; an entry past its end reads as 0.
    const auto slot = [&](Srv::IntUsage usage) {
        return usage < shared.intdata_size() ? shared.intdata(usage) : 0;
    };
    const auto sum = [](const auto& list) { return std::accumulate(list.begin(), list.end(), 0); };
    int pieces = 0;
    for (const auto* held :
         {&local.avatar_jigsaws(), &local.avatar_jigsaws_activity(), &local.avatar_jigsaws_challenge()})
        for (const auto& [item, count] : *held) pieces += count;
    const auto& stars = local.level_star_records();

    // The initialisers must keep the order in which Balance declares its fields. Star records of
    // 3, 0 and 4 give 2 starred matches and 6 stars, because the 0 isn't counted and the 4 is
    // capped at 3.
    return {
        .match = std::max(shared.progress(), 1),
        .starredMatches = static_cast<int>(std::ranges::count_if(stars, [](int won) { return won > 0; })),
        .stars = std::accumulate(stars.begin(), stars.end(), 0,   // a lesson with gates can give a fourth
                                 [](int all, int won) { return all + std::min(won, 3); }),
        .goals = sum(local.hero_goal_records()),
        .assists = sum(local.hero_assist_records()),
        .clubs = shared.club_choices_size(),
        .heroChosen = slot(Srv::select_role),
        .pieces = pieces,
        .items = shared.unlockedavatars_size(),
        .medals = shared.medal(),
        .tickets = shared.rewind_coin(),
        .duelTickets = number(PvpTickets::CountKey),
        .cards = listed(albumKey::cards),
        .cardStars = number(albumKey::stars),
        .binders = number(albumKey::progress),
        .waitingBags = listed(albumKey::bags),
        .waitingWildcards = number(albumKey::wildcards),
        .waitingBonuses = listed(albumKey::bonuses),
        .dailyCoins = number(saveKey::dailyChallengeCoins),
        .dailyUncounted = number(saveKey::dailyChallengeUncollectCoins),
        .jigsawCoins = number(saveKey::jigsawActivityCoins),
        .jigsawUncounted = number(saveKey::jigsawActivityUncollectCoins),
        .jigsawMultiplied = number(saveKey::jigsawMultipled),
        .buildPoints = number(OuterBuildManager::OuterBuildPointsSaveKey),
        .buildUncounted = number(OuterBuildManager::OuterBuildUncollectPointsSaveKey),
        .minigames = number(saveKey::minigameProgress),
        .chestMark = local.tour_chest_progress(),
        .bagMark = number(albumKey::lastClaimedScene),
        .matchBagMark = shared.level_chest_rewarded(),
        .starBagMark = slot(Srv::hero_star_rewarded),
        .rankMark = number(saveKey::pvpBonusRank),
        .roadMark = listed("champion_road_collected") + listed("champion_road_collected_rotation"),
        .minigameMark = number(saveKey::minigameRewardClaimed),
        .buildMark = number(OuterBuildManager::OuterBuildRewardClaimedSaveKey),
    };
}

// Goes through the same Of as a save in memory, so the two can be compared. If the reader is never
// called, the empty save gives match 1.
Balance Balance::OnDisk(const SaveFile::Paths& paths) {
    Srv::AllSettings save;
    SaveFile::Find(paths, [&](std::string_view bytes) { return OldSaves::Read(bytes, save); });
    return Of(save);
}

// Gives text like "match 4 -> 5, stars 9 -> 12", in the order of `accounts`, and nothing if none
// of them differs.
std::string Balance::ChangesTo(const Balance& next) const {
    std::string told;
    for (const auto& [name, account] : accounts)
        if (this->*account != next.*account)
            told += rt::Format("{0}{1} {2} -> {3}", told.empty() ? "" : ", ", name, this->*account,
                               next.*account);
    return told;
}

void Books::Enter(const Balance& now, double seconds, bool hasPaidOutside) {
    // An unchanged balance keeps its first time, so `since` tells when it began, not when it was
    // last seen.
    if (!recent.empty() && recent.back().balance == now) return;
    recent.push_back({now, seconds});
    if (recent.size() == 1) return;
    ++entries;
    // Then old balances are dropped, but only once their successor is older than the window too.
    // With times 0, 3, 3.5 and now 4.2 the limit is 3.2: the one of 0 goes, the one of 3 stays, as
    // it was current until 3.5. The entry just added is never too old, which ends the loop without
    // a check of the size.
    const Balance before = recent.end()[-2].balance;
    while (recent[1].since < seconds - longestUnsaved) recent.pop_front();
    // The new balance is already in `recent` by now, so a fault doesn't keep it out of the books.
    if (const char* fault = FaultOf({before, now}, hasPaidOutside))
        throw rt::Error(rt::Format("the books: {0}: {1}", fault, before.ChangesTo(now)));
}

void Books::Reopen(const Balance& onDisk, double seconds) {
    // Before the first entry there is nothing to compare with, and the save isn't entered either.
    if (recent.empty()) return;
    while (recent.size() > 1 && recent[1].since < seconds - longestUnsaved) recent.pop_front();
    // Any balance of the window will do, not just the last: the kill may have come before the
    // newest was written.
    const bool wasSo = std::ranges::count(recent, onDisk, &Entry::balance) > 0;
    // Must be told before the next line discards the balances it compares.
    const std::string lost = recent.back().balance.ChangesTo(onDisk);
    // The books go on from what is on disk, even when this throws. Otherwise the next Enter would
    // take what the kill undid for something taken back.
    recent = {{onDisk, seconds}};
    if (!wasSo) throw rt::Error("the books: a kill has left a save that is old, or half made: " + lost);
}

}   // namespace robot
