/*
 * Simulates careers of invented players with the game's own reward code and prints what they
 * receive. A Career plays match after match on the global settings: it sets the progress, collects
 * the road's bags and the events' coins, opens cards and visits the store. Check plays whole
 * careers for each player and judges items, the end of the cards and lost packs, while CheckMonths
 * plays three months for one player and judges how many bags pay tickets. As the settings are
 * shared, careers run one after the other, and each starts from a copy of the newcomer's settings.
 */
#include "tools/check/checks/CareerRewards.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <functional>
#include <numeric>

#include "game/avatar/collection/JigsawEvent.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/selection/Candidates.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/events/ladder/Ladder.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Random.h"
#include "tools/common/ServedFlags.h"
#include "tools/robot/Books.h"

namespace careerrewards {
namespace {

using Cards = CardCollectionManager;
using Album = CardCollectionSave;

constexpr int seasons = 10, matchesOfASeason = 20;

struct Player {
    const char* name;
    float videos;           // the share that he watches
    int storeEvery;         // matches between two visits to the star store; 0: never
    int matchesADay;        // and one daily challenge
    int leastItems;         // that every season owes him; 0: nothing is asked
    bool savesUp = false;   // for the dearest bag
};
// CheckMonths takes the second player by index, so the order matters.
constexpr Player players[] = {{"no videos, no star store", 0, 0, 8, 0},
                              {"half of the videos, the star store now and then", 0.5f, 5, 8, 3},
                              {"the same, and he saves up for the dearest bag", 0.5f, 5, 8, 3, true},
                              {"every video, the star store at once, few matches a day", 1, 1, 4, 1}};

// Items and pieces are differences of the balance, whatever paid them. Packs and new cards are
// counted when a pack is opened or a wildcard is used.
struct Season {
    int items = 0, pieces = 0, packs = 0, newCards = 0;
};

/// What the bags of an event have paid.
struct Bags {
    int looks = 0, cards = 0, tickets = 0;
    int Count() const { return looks + cards + tickets; }
};
struct Month {
    Bags daily, jigsaw;
};

int WaitingCards() {
    return static_cast<int>(Album::PendingBags().size()) + Album::PendingWildcardCount();
}

// One player's run through the game, with its results. It works on the global settings, so the
// caller resets them first and finishes one career before it begins the next.
class Career {
public:
    // The seed fixes both the game's random numbers and the player's own choices, so a career can
    // be repeated. Successive seeds take the candidates for the look in turn; there must be at
    // least one.
    Career(const Player& player, unsigned seed) : player(player), chance(seed) {
        rt::Random::FixSeedForTest(seed);
        const std::vector<AvatarMap> candidates = Candidates::ParseCadinate(false);
        Candidates::Adopt(candidates[seed % candidates.size()], false);
        TourChestManager::Instance().Init();
    }

    void Play() {
        for (int match = 1; match <= seasons * matchesOfASeason; ++match) {
            // Matches count from 1: match 20 still belongs to the first season, index 0, and match
            // 21 to the second.
            Season& season = record[static_cast<size_t>((match - 1) / matchesOfASeason)];
            // Taken before anything is paid, so that the difference at the end covers road,
            // events, cards and store alike.
            const robot::Balance before = robot::Balance::Of(PlayerSetting::setting());
            const int packsBefore = season.packs;
            GameProgress::SetProgress(match + 1);
            Cards::Activate();
            PayRoad(match, season);
            PayJigsaw();
            if (match % player.matchesADay == 0) PayDaily();
            PayCards(season);
            if (player.storeEvery > 0 && match % player.storeEvery == 0) VisitStore(season);

            const robot::Balance after = robot::Balance::Of(PlayerSetting::setting());
            season.items += after.items - before.items;
            season.pieces += after.pieces - before.pieces;
            const bool isPaid =
                after.items > before.items || after.pieces > before.pieces || season.packs > packsBefore;
            // Packs count as a reward even if they bring no item. With rewards after matches 5 and
            // 9 only, the dry spell is 3 matches long.
            dry = isPaid ? 0 : dry + 1;
            longestDry = std::max(longestDry, dry);
            // Keeps the first match at which the cards were closed; 0 means that they never were.
            if (closedAt == 0 && Cards::IsCardCollectionClosed()) closedAt = match;
        }
        // The round under way is not yet full.
        albums = Album::Round() - 1;
    }

    /// Two matches of the career a day and the daily one, for three months of thirty days.
    void PlayMonths() {
        // 90 days with matches 1 to 180, so the limit of 200 below is not reached; it would hold
        // the progress at the end of the career if more months were added.
        for (int day = 0; day < 30 * std::ssize(months); ++day) {
            month = static_cast<size_t>(day / 30);
            // Both ladders start again without coins on days 0, 30 and 60.
            if (day % 30 == 0)   // new ladders
                for (const bool isJigsaw : {false, true})
                    EasySave::SetInt(TourChestManager::CoinKey(isJigsaw), 0);
            for (int match = 2 * day + 1; match <= 2 * day + 2; ++match) {
                GameProgress::SetProgress(std::min(match, seasons * matchesOfASeason) + 1);
                Cards::Activate();
                // The functions need a season to count in. CheckMonths reads just the months, so
                // everything goes into the first record.
                PayRoad(match, record[0]);
                PayJigsaw();
                PayCards(record[0]);
            }
            PayDaily();
            PayCards(record[0]);
        }
    }

    std::array<Month, 3> months;
    std::array<Season, seasons> record;
    int longestDry = 0, closedAt = 0;   // matches in a row that paid nothing; the match that ended the cards
    int albums = 0;                     // filled
    int waited = 0, lost = 0;           // packs and wildcards that were bought, or won in other events

private:
    // Draws a new random number for each offer. The draws come from the player's own generator,
    // not from the game's.
    bool WatchesVideo() { return chance.Float() < player.videos; }

    /// The kit bag of a match, while no cards are there.
    void PayRoad(int match, Season& season) {
        // With the cards switched on, the road pays packs; the chest below is for the time without
        // them.
        if (PZ::CardFlags::CardCollectionEnabled()) {
            for (const CardCollectionTourChestPoint point : Cards::CollectPendingBags())
                CountPack(Cards::OpenPendingBagAndAdvance(point), point.BagType, season);
            return;
        }
        TourChestManager& chests = TourChestManager::Instance();
        const auto chest = chests.GetConfig(match, ChestType::None);
        if (!chest) return;
        chests.ClaimReward(match, false);
        // The chest is looked up again after the first claim, so the second one is made only if
        // the match still offers something.
        if (WatchesVideo() && chests.GetConfig(match, ChestType::None)) chests.ClaimReward(match, true);
    }

    // Counts a pack that is already open. A watched video opens another of the same type, and
    // isBonus keeps that one from bringing a third. A pack that completes the round offers no
    // video.
    void CountPack(const CardCollectionBagResult& pack, int type, Season& season, bool isBonus = false) {
        ++season.packs;
        season.newCards += pack.NewCount;
        if (!isBonus && !pack.RoundCompleted && WatchesVideo())
            CountPack(Cards::OpenBag(type), type, season, true);
    }

    /// What the screens after a match show: bonus chests, packs that wait, then wildcards.
    void PayCards(Season& season) {
        // Adds what has arrived since the last look: with 1 waiting then and 3 now, 2 are new.
        waited += WaitingCards() - waiting;
        // Each pass handles one thing and then looks again, because a pack may bring a bonus or
        // end the event. Wildcards come last, when the waiting packs have already brought their
        // cards.
        while (Cards::IsActiveEvent()) {
            waiting = WaitingCards();
            if (const auto bonus = Album::PeekPendingBonus()) {
                Cards::ClaimCardCollectionBonus(bonus->Progress, false);
                if (WatchesVideo()) Cards::ClaimCardCollectionBonus(bonus->Progress, true);
            } else if (Album::HasPendingBags()) {
                const int type = Album::PendingBags().front();
                CountPack(Cards::OpenBag(type, Album::RemoveFirstPendingBag), type, season);
            } else if (!Album::HasPendingWildcards() || !UseWildcard(season)) {
                // Leaving when the wildcard cannot be used keeps the loop from trying it for ever.
                return;
            }
            // With 5 waiting, opening one should leave 4. If 1 is left, 5 - 1 - 1 = 3 were lost. A
            // pass that opens none of them, or adds some, gives a negative number, which counts as
            // 0.
            lost += std::max(0, waiting - 1 - WaitingCards());   // one is opened
        }
    }

    /// On the rarest card that he lacks.
    static bool UseWildcard(Season& season) {
        const CardCollectionBinderCard* rarest = nullptr;
        for (const auto& [binder, cards] : CardCollectionConfig::BinderCards())
            for (const CardCollectionBinderCard& card : cards)
                if (!Album::IsCollected(binder, card.CardId) && (!rarest || card.CardStar > rarest->CardStar))
                    rarest = &card;
        season.newCards += rarest != nullptr;
        return rarest && Cards::UseWildcard(rarest->BinderId, rarest->CardId);
    }

    /// He buys the dearest bag that he wants and can pay, again and again.
    void VisitStore(Season& season) {
        if (!PZ::CardFlags::CardCollectionEnabled()) return;
        const auto& bags = CardCollectionConfig::StoreBags();
        // Runs from the last key to the first, so the keys have to rise with the price. After a
        // purchase the same bag is tried again; a refusal leads to the next cheaper one. Whoever
        // saves up leaves at the first refusal and keeps his stars for the dearest bag.
        for (auto bag = bags.rbegin(); bag != bags.rend();)
            if (Cards::PurchaseStoreBag(bag->first).Success)
                PayCards(season);
            else if (player.savesUp)
                return;
            else
                ++bag;
    }

    /// Two goals a match, and four times as many coins after some wins in a row.
    void PayJigsaw() {
        if (!PZ::JigsawEvent::JigsawActivity() || PZ::JigsawEvent::IsComplete()) return;
        constexpr int goals = 2, multiple = 3;
        // Adds 2 * 3 = 6 coins a match to those not yet collected; CountIn then moves them up the
        // ladder.
        EasySave::SetInt(
            PZ::JigsawEvent::JigsawActivityUncollectCoinString,
            EasySave::GetInt(PZ::JigsawEvent::JigsawActivityUncollectCoinString, 0) + goals * multiple);
        CountIn(Ladder::Jigsaw(), PZ::GameDataEffective::Now().JigsawActivity, months[month].jigsaw);
    }

    void PayDaily() {
        constexpr int coins = 3;
        // No daily match is played until the progress has passed this level.
        if (GameProgress::RawProgress() <= PZ::ABTest::DailyChallengeLevel()) return;
        const char* key = TourChestManager::UncollectedCoinKey(false);
        EasySave::SetInt(key, EasySave::GetInt(key, 0) + coins);
        CountIn(Ladder::Daily(), PZ::GameDataEffective::Now().DailyChallenge, months[month].daily);
    }

    // Climbs the ladder with the uncollected coins. While they reach a step, its prize is paid and
    // the ladder is asked again; coins that fall short are stored, which ends the loop. Each prize
    // has to use up its coins, or the loop would not end.
    static void CountIn(const Ladder& ladder, bool& isInEvent, Bags& bags) {
        isInEvent = true;   // chests are looked up as the event's
        for (Ladder::Count count = ladder.NextCount(); count.gained > 0; count = ladder.NextCount()) {
            if (!count.reaches) {
                ladder.Store(count);
                break;
            }
            // A badge is no bag and is not counted. GrantCards returns false if the step pays no
            // cards, and then it is a chest.
            if (count.step.IsBadge()) {
                ladder.GrantBadge(count);
            } else if (ladder.GrantCards(count)) {
                ++bags.cards;
            } else {
                const ChestType type = ladder.NextChest();
                const auto chest = TourChestManager::Instance().ClaimChallengeReward(1, false, type);
                // Picks the counter to raise: a chest with any tickets counts as tickets, whatever
                // else it holds.
                ++(chest->TicketCount > 0 ? bags.tickets : bags.looks);
                TourChestManager::Instance().StepCoinsBack(IsActivityChest(type));
            }
        }
        // The flag lies in the game's shared data. Left on, it would also affect the chests that
        // PayRoad looks up afterwards.
        isInEvent = false;
    }

    // A reference, so the player has to outlive the career; those in the table above do.
    const Player& player;
    rt::Random chance;
    int waiting = 0;    // when he last looked
    // Play never changes it, so a whole career counts its bags in the first month.
    size_t month = 0;   // the one that is played
    int dry = 0;
};

// Plays the seeds 1 to careers for one player, prints the averages and returns whether his demands
// are met. The averages divide by careers, so it must be at least 1.
bool CheckPlayer(const Player& player, int careers, const Srv::AllSettings& newcomer) {
    std::vector<Career> played;
    for (int seed = 1; seed <= careers; ++seed) {
        PlayerSetting::setting() = newcomer;
        // Play ends before the next career is added, so a growing vector moves finished careers
        // only.
        played.emplace_back(player, seed).Play();
    }
    std::printf("\n%s\nseason   items (least)   pieces   packs   new cards\n", player.name);
    bool isSound = true;
    for (size_t season = 0; season < seasons; ++season) {
        // The pointer to a member lets one function serve all four columns.
        const auto mean = [&](int Season::*what) {
            double sum = 0;
            for (const Career& career : played) sum += career.record[season].*what;
            return sum / careers;
        };
        // Starts above any real count, so the first career replaces it.
        int least = 1 << 30;
        for (const Career& career : played) least = std::min(least, career.record[season].items);
        std::printf("%6zu %7.1f %6d %10.1f %7.1f %9.1f\n", season + 1, mean(&Season::items), least,
                    mean(&Season::pieces), mean(&Season::packs), mean(&Season::newCards));
        // The average is judged, not the worst career: a player who is owed 3 items fails with a
        // season that averages 2.9, though single careers may have fewer.
        if (mean(&Season::items) < player.leastItems) isSound = false;
    }
    int longest = 0;
    for (const Career& career : played) longest = std::max(longest, career.longestDry);
    const auto closed = std::ranges::count_if(played, [](const Career& one) { return one.closedAt > 0; });
    std::printf("at most %d matches in a row without a reward; the cards ended in %d careers of %d\n",
                longest, static_cast<int>(closed), careers);
    const auto sum = [&](int Career::*what) {
        return std::transform_reduce(played.begin(), played.end(), 0, std::plus(),
                                     [what](const Career& one) { return one.*what; });
    };
    const int lost = sum(&Career::lost);
    std::printf("%.1f albums filled; of %.1f packs and wildcards that waited, %.1f were lost\n",
                double(sum(&Career::albums)) / careers, double(sum(&Career::waited)) / careers,
                double(lost) / careers);
    // One career in which the cards ended, or a single lost pack, is enough to fail.
    return isSound && closed == 0 && lost == 0;
}

}   // namespace

// Saving stops before the first career changes the settings. The newcomer is copied after the
// flags are served, so every career starts with them.
bool Check(int careers) {
    PlayerSetting::StopSaving();
    ServeFlags();
    const Srv::AllSettings newcomer = PlayerSetting::setting();
    bool isSound = true;
    // &= calls CheckPlayer even after a failure, so the tables of all players are printed.
    for (const Player& player : players) isSound &= CheckPlayer(player, careers, newcomer);
    return isSound;
}

bool CheckMonths(int careers) {
    PlayerSetting::StopSaving();
    ServeFlags();
    const Srv::AllSettings newcomer = PlayerSetting::setting();
    // The bags of all careers are added up by month before they are judged, so one unlucky career
    // does not decide.
    std::array<Month, 3> sum;
    for (int seed = 1; seed <= careers; ++seed) {
        PlayerSetting::setting() = newcomer;
        Career career(players[1], seed);
        career.PlayMonths();
        for (size_t month = 0; month < sum.size(); ++month)
            for (Bags Month::*event : {&Month::daily, &Month::jigsaw}) {
                Bags& all = sum[month].*event;
                const Bags& own = career.months[month].*event;
                all = {all.looks + own.looks, all.cards + own.cards, all.tickets + own.tickets};
            }
    }
    std::printf("bags of %d careers: looks, cards, tickets\nmonth   daily match         jigsaw\n", careers);
    bool isSound = true;
    for (size_t month = 0; month < sum.size(); ++month) {
        std::printf("%5zu", month + 1);
        for (const Bags& bags : {sum[month].daily, sum[month].jigsaw}) {
            std::printf(" %6d %5d %5d", bags.looks, bags.cards, bags.tickets);
            // Whole numbers avoid rounding: 20 tickets in 100 bags pass with 100 <= 100, 21 fail
            // with 105. A month without bags passes.
            isSound &= bags.tickets * 5 <= bags.Count();
        }
        std::puts("");
    }
    if (!isSound) std::puts("tickets lie in more than one bag of five");
    return isSound;
}

}   // namespace careerrewards
