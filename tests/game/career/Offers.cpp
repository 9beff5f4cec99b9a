/*
 * Checks which clubs a season offers a player and which shirt numbers he may pick, working on game
 * data and the save with no window opened. The fixture signs two clubs and writes its own table of
 * tiers; its tests turn a line of entries into a ClubOffer through Open and read the slots back as
 * numbers. Another test plays whole careers from each nation and first club. The last compares a
 * NumberCards with a second one made after a restart. What one step leaves in EasySave shapes the
 * next, so the order of storing and reopening matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "game/career/transfer/ClubOffer.h"
#include "game/career/transfer/NumberCards.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/State.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Text.h"
#include "tests/game/gamedata/CareerGame.h"

namespace {

std::vector<int> OfferedIndexes(const ClubOffer& offer) {
    std::vector<int> indexes;
    for (const ClubOffer::Slot& slot : offer.Slots()) indexes.push_back(slot.club->EnumIndex);
    return indexes;
}

// Puts the same club in four places: the season_club string, the season number, the club choice
// and the season data. If one were left out, the player's club would depend on where it is read.
void SignWith(const PZ::GameData::Club& club, int season) {
    EasySave::SetString("season_club", club.Id);
    GameProgress::SetSeasonID(season);
    GameProgress::SetClubChoice(ClubChoice{club.EnumIndex}, SeasonId{season});
    PZ::GameData::ChooseSeasonClub(PZ::GameData::GetSeasonById(season), 0, club.EnumIndex);
}

/// Clubs are written as their numbers. The player began with 20, and is with 21.
class ClubOffers : public testing::Test {
protected:
    ClubOffers() : game({.progress = 41}) {
        SignWith(*PZ::GameData::GetClubByIndex(20), 1);
        SignWith(*PZ::GameData::GetClubByIndex(21), 2);
        // The rows are chosen for their edge cases: L4T2 holds his present club 21, L3T3 is empty,
        // L3T2 has a single club, and SubClub holds both his own clubs, so that only 9 is left of
        // it.
        std::string table = "Tier,Clubs\n";
        for (const char* row : {"L4T4,2,3,4", "L4T3,11,12,13", "L4T2,21,5", "L3T3,", "L3T2,6", "L2T3,7",
                                "L1T3,8", "SubClub,20,21,9"}) {
            for (const std::string& cell : rt::Split(row, ',')) table += Named(cell) + ",";
            table += "\n";
        }
        EXPECT_TRUE(rt::Files::Write(game.OwnTables() + "team_rank_tags1.csv", table));
        // Has to follow the writing of the table, or the tiers would not be the ones above.
        PZ::GameData::InitTeamRankTags();
    }

    // A cell that is no number, such as L4T3, converts to 0 and passes unchanged; 12 becomes the
    // Id of the club with index 12.
    static std::string Named(const std::string& cell) {
        return rt::ToInt(cell) ? PZ::GameData::GetClubByIndex(rt::ToInt(cell))->Id : cell;
    }
    ClubOffer Open(const char* entries, bool hasLegend = false) {
        // Entries of an earlier call are cleared first, as a shorter line would otherwise leave
        // the old ones in the later places.
        season.ClubIds = {};
        int place = 0;
        for (const std::string& entry : rt::Split(entries, ',')) season.SetClubId(place++, Named(entry));
        ClubOffer offer(season, hasLegend);
        offer.InitClub(false, false);
        return offer;
    }

    CareerGame game;
    PZ::GameData::Season season{.Id = 3};
};

// A multiset keeps a number that lies open on two cards twice, so comparing it with its set of
// distinct numbers can show a duplicate. Cards without a number are left out.
std::multiset<int> OpenNumbers(const NumberCards& cards) {
    std::multiset<int> numbers;
    for (int place = 0; place < cards.Size(); ++place)
        if (const auto number = cards.NumberAt(place)) numbers.insert(*number);
    return numbers;
}

}   // namespace

TEST_F(ClubOffers, StayTheSameUntilOneIsSigned) {
    season.Id = 2;
    EasySave::SetInt("L4T3_order", 2);
    EasySave::SetString("exclude_transfer_team_list", "|13");
    EXPECT_THAT(OfferedIndexes(Open("1,L4T3,L4T3")), testing::ElementsAre(1, 11, 12));
    // Opened a second time with nothing stored in between: both entries of L4T3 must again give 11
    // and 12, with 13 excluded.
    ClubOffer offer = Open("1,L4T3,L4T3");
    ASSERT_THAT(OfferedIndexes(offer), testing::ElementsAre(1, 11, 12));
    EXPECT_FALSE(offer.StayedClub());

    offer.Store(offer.Slots()[2].club);

    EXPECT_EQ(EasySave::GetInt("L4T3_order", 0), 2);
    // Storing adds one group with all the clubs that were offered, not just the signed one.
    EXPECT_EQ(EasySave::GetString("exclude_transfer_team_list", ""), "|13|1,11,12");
    EXPECT_EQ(EasySave::GetString("history_clubs1", ""), "12:100");
    for (const char* entry : {"2", "3", "2"})
        Open(entry).Store(PZ::GameData::GetClubByIndex(rt::ToInt(entry)));
    // Four groups are kept: with 2, 3 and 2 added, the oldest, 13, has dropped out. The history
    // differs, as signing 2 again adds no second entry there.
    EXPECT_EQ(EasySave::GetString("exclude_transfer_team_list", ""), "1,11,12|2|3|2");
    EXPECT_EQ(EasySave::GetString("history_clubs1", ""), "12:100|2:99|3:99");
}

TEST_F(ClubOffers, ResolveEachKindOfEntry) {
    struct Case {
        const char *what, *entries;
        std::vector<int> offered;
        bool offersReturn = false;
    };
    // Empty fields keep their places, so in "1,21,2,,,,8" the 8 is the last of seven and takes the
    // place of his own club 21, giving 1, 8, 2. With L4T2 in that last place, 21 is passed over
    // again and 5 is left. Of three L3T2 entries the first gives 6, the second falls back to 9,
    // and the third finds nothing more.
    const Case cases[] = {
        {"no club twice", "1,1,2", {1, 2}},
        {"the own club gives way to the last entry", "1,21,2,,,,8", {1, 8, 2}},
        {"which may be a rule that holds it too", "21,,,,,,L4T2", {5}},
        {"the first club ends the list", "1,Mother_Club,2", {1}, true},
        {"a used-up tier falls back, never on a club of his own", "L3T2,L3T2,L3T2", {6, 9}},
        {"an empty tier offers nothing", "L3T3,1", {1}},
        {"old clubs by their priority", "History_Club,History_Club", {4, 3}},
    };
    // Clubs 4 and 3 share the priority 100 and come in the order of the string; 2 with 90 would be
    // third, but there are only two entries.
    EasySave::SetString("history_clubs1", "4:100|3:100|2:90");
    PZ::GameData::InitHistoryClub();
    for (const Case& one : cases) {
        const ClubOffer offer = Open(one.entries);
        EXPECT_EQ(OfferedIndexes(offer), one.offered) << one.what;
        EXPECT_EQ(offer.ReturnClub() != nullptr, one.offersReturn) << one.what;
    }
}

TEST_F(ClubOffers, VideosBringOtherAndBetterClubs) {
    ClubOffer offer = Open("L2T3,L4T3,2", true);
    ASSERT_THAT(OfferedIndexes(offer), testing::ElementsAre(7, 11, 2));
    EXPECT_EQ(offer.LegendSlot(), 2);
    EXPECT_TRUE(offer.StayedClub());

    offer.InitClub(true, true);

    // The three added clubs stand before the old ones, which keep their order. 12 shares row L4T3
    // with 11, and 3 and 4 share row L4T4 with 2.
    EXPECT_THAT(OfferedIndexes(offer), testing::ElementsAre(12, 3, 4, 7, 11, 2));
    EXPECT_TRUE(offer.Slots()[2].isAdded);
    EXPECT_FALSE(offer.Slots()[3].isAdded);
}

TEST(Careers, CanBePlayedToTheEndWithEveryNationAndFirstClub) {
    CareerGame game({.progress = 9});
    const std::vector<PZ::GameData::Scene> scenes = PZ::GameData::GetScenes();
    // Runs on through all careers, so that the choice moves to another slot each time instead of
    // testing the same place in the list.
    int turn = 0;
    for (const PZ::GameData::Nation& nation : PZ::GameData::Loaded().Nations) {
        PlayerSetting::SetNationality(nation.Id);
        ClubOffer first(*PZ::GameData::GetSeasonById(1), true);
        first.InitClub(false, false);
        ASSERT_GE(first.Slots().size(), 2) << nation.Id;
        for (const ClubOffer::Slot& start : first.Slots()) {
            SCOPED_TRACE(nation.Id + " " + start.club->Id);
            SignWith(*start.club, 1);
            for (const PZ::GameData::Scene& scene : scenes) {
                GameProgress::SetProgress(scene.Id);
                if (scene.IsFirstFormalSeasonMatch && scene.SeasonId > 1) {
                    ClubOffer offer(*PZ::GameData::GetSeasonById(scene.SeasonId), true);
                    offer.InitClub(false, false);
                    ASSERT_GE(offer.Slots().size(), 2) << "one is locked; season " << scene.SeasonId;
                    // Refers to the club itself and not to the slot, which goes away with the
                    // offer.
                    const PZ::GameData::Club& club = *offer.Slots()[++turn % offer.Slots().size()].club;
                    ASSERT_EQ(club.MotherClubId, "") << "a reserve side in season " << scene.SeasonId;
                    SignWith(club, scene.SeasonId);
                    offer.Store(&club);
                }
                ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(scene.Id)) << scene.Id;
                const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
                // Outside of training, a club must not meet itself; this could happen if the new
                // club were also the opponent planned for the match.
                ASSERT_TRUE(IsTrainingType(scene.MatchType) || match.GetMyClub() != match.OppoClub)
                    << scene.Id;
            }
        }
        game->Log().Clear();
    }
}

TEST(NumberCards, ComeBackAfterARestartWithAllThatWasPaidFor) {
    struct Case {
        const char* bought;   // More, Refresh, All captain
        int intervalBefore, open, intervalAfter;
    };
    // Three numbers are open at first and a draw adds three, so "MM" gives 9. With an interval of
    // 4 a single draw is a double one: 3 + 6 = 9. Confirming with nothing bought raises the
    // interval from 2 to 3, while each draw in the cases with M alone lowers it by 2.
    const Case cases[] = {{"", 2, 3, 3},    {"M", 2, 6, 0},   {"MM", 2, 9, -2},  {"M", 4, 9, 2},
                          {"MMR", 0, 9, 0}, {"MMA", 0, 9, 0}, {"MMRA", 0, 9, 0}, {"MMAR", 0, 9, 0}};
    const std::vector season = {7, 10, 11, 14, 17, 19, 21, 22, 27};
    CareerGame game;
    for (const auto& [bought, intervalBefore, open, intervalAfter] : cases) {
        SCOPED_TRACE(bought);
        EasySave::SetInt("transfer_number_video_interval", intervalBefore);
        // All cases share one save, so a key left by the case before would satisfy the check for
        // it below.
        EasySave::DeleteInt("captain");
        NumberCards before(season, 10);
        // On a fresh choice this opens the first three cards; the same call after the restart must
        // bring back all that was bought.
        before.RepeatLastDraw();
        for (const char offer : std::string_view(bought))
            offer == 'M'   ? before.Draw(before.IsDoubleDrawOffered())
            : offer == 'R' ? before.Refresh()
                           : before.MakeAllCaptain();
        game.Restart();

        NumberCards after(season, 10);
        after.RepeatLastDraw();
        const std::multiset<int> numbers = OpenNumbers(after);
        EXPECT_EQ(numbers, OpenNumbers(before));
        // Counts distinct numbers, so a number shown on two cards would make this too small.
        EXPECT_EQ(std::set(numbers.begin(), numbers.end()).size(), open);
        EXPECT_EQ(after.LegendaryNumber(), before.LegendaryNumber());
        EXPECT_TRUE(numbers.contains(after.LegendaryNumber()));
        const bool isRefreshed = std::string_view(bought).find('R') != std::string_view::npos;
        // After a refresh none of the open numbers may come from the season's list; without one at
        // least one does.
        EXPECT_EQ(std::ranges::none_of(season, [&](int number) { return numbers.contains(number); }),
                  isRefreshed);

        after.Confirm(after.LegendaryNumber(), "captain");
        // Asks only whether the key exists, not for its value: it is also there after "MMR", where
        // captain was not bought.
        EXPECT_EQ(EasySave::HasInt("captain"), std::string_view(bought).size() > 2);
        // The default 99 is no expected interval, so a missing key fails.
        EXPECT_EQ(EasySave::GetInt("transfer_number_video_interval", 99), intervalAfter);
    }
}
