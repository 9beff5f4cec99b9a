/*
 * Checks how TeamAvatarHelper turns team tables into kits: colours, digits, chips, keepers and the
 * change of kit when two sides look alike. Some tests write tiny tables under ids such as 100 and
 * compare exact results; others walk through all loaded clubs or competitions and demand a minimum
 * distance between colours. The kit choice also depends on the current match and on remote values,
 * so these are set before each call that needs them. Negative kit ids stand for spare kits that
 * have no team table.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Colors.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Image.h"
#include "tests/game/gamedata/CareerGame.h"

namespace {

using Helper = TeamAvatarHelper;
using Kits = std::pair<int, int>;

// Replaces the table of one team with a header and two equal rows, since the tests read both row 0
// and row 1. The coat and number cells are quoted because their colours contain commas. Tests
// rewrite the same id within one game and expect the next reading to show the new text. Shorts and
// socks are always black.
void WriteTeamFile(CareerGame& game, int id, const std::string& coat, const std::string& number = "white/7") {
    std::ofstream file(rt::Format("{0}teamAvatar/{1}.csv", game.OwnTables(), id));
    file << "header\n";
    for (int row = 0; row < 2; ++row)
        file << "man,\"" << coat << "\",\"down|0,0,0\",\"sock|0,0,0\",\"" << number
             << "\",skin_asian,,,,hair_short,0,face/skin_asian,,,,,,,,,,\n";
}

}   // namespace

TEST(TeamKits, ColoursAreKeptFromBlackAndFromGlaring) {
    CareerGame game;
    // The first two results would fit a clamp of each channel to 20..235, but the yellow does not:
    // its blue ends at 6, so the limits are no plain clamp per channel. In the last text the empty
    // part is skipped, and 100 becomes green rather than blue.
    const std::pair<const char*, rt::Color8> cases[] = {{"10,10,10", {20, 20, 20}},
                                                        {"255,0,0", {235, 20, 20}},
                                                        {"240,240,0", {235, 235, 6}},
                                                        {"200,,100,50", {200, 100, 50}}};
    for (const auto& [text, color] : cases)
        EXPECT_EQ(rt::Color8(Helper::StringToColor(text, true)), color) << text;
    EXPECT_EQ(rt::Color8(Helper::StringToColor("255,0,0", false)), rt::Color8(255, 0, 0));
}

TEST(TeamKits, SidesThatClashChangeIntoWhatDiffersMost) {
    CareerGame game;
    auto& match = PZ::GameDataEffective::Now();
    // Both kits of both teams are the same red, so neither team can end the clash with a table of
    // its own and the second side gets the spare kit -2, a green one.
    for (const int id : {100, 10100, 200, 10200}) WriteTeamFile(game, id, "jersey_a|255,0,0|255,0,0");
    match.OppoTeamAvatarId = 10200;
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(100, 200, false), Kits(100, -2));
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(10100, 200, false), Kits(10100, -2));
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(100, 200, true), Kits(100, 10100));
    EXPECT_EQ(rt::Color8(Helper::GetTeamCoatShortColor(-2).first), rt::Color8(20, 230, 20));
    // In a daily challenge the second side takes its other kit, 10200, although that is just as
    // red. The flag sits in the shared match data and must be cleared again before the cases
    // below.
    match.DailyChallenge = true;
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(100, 200, false), Kits(100, 10200));
    match.DailyChallenge = false;

    PZ::ABTest::SetRemoteValue("alternate_jersey_on_clash_new", "true");
    const int spare = Helper::FixTeamMyOppClothColor(100, 200, false).second;
    ASSERT_LT(spare, 0);
    EXPECT_TRUE(Helper::GetTeamKitPathInfo(spare).Coat.ClothPath.find("jersey_up_white") !=
                std::string::npos);
    // With a first limit of 9 every spare kit is turned down, and the choice falls back to 10200
    // despite the clash.
    PZ::ABTest::SetRemoteValue("jersey_color_limit1", "9,0.75,0");   // no spare kit passes
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(100, 200, false), Kits(100, 10200));

    PZ::ABTest::SetRemoteValue("jersey_color_limit1", "0.6,0.75,0");
    // A third kit in blue now exists, and it is taken instead of the red 10200 or a negative id.
    WriteTeamFile(game, 20200, "jersey_a|0,0,255|0,0,255");
    EXPECT_EQ(Helper::FixTeamMyOppClothColor(100, 200, false), Kits(100, 20200));
}

TEST(TeamKits, NoKeeperWearsAColourOfEitherSide) {
    CareerGame game;
    const std::vector<PZ::GameData::Club>& clubs = PZ::GameData::Loaded().Clubs;
    int changed = 0;
    for (size_t place = 0; place < clubs.size(); ++place) {
        // Each club meets the next one in the list; the remainder lets the last club meet the
        // first.
        const int own = clubs[place].AvatarId, other = clubs[(place + 1) % clubs.size()].AvatarId;
        if (!Helper::HasTeamFile(own) || !Helper::HasTeamFile(other)) continue;
        PZ::GameDataEffective::Now().OppoTeamAvatarId = other;   // whom a spare kit belongs to
        const auto [kit1, kit2] = Helper::FixTeamMyOppClothColor(own, other, false);
        // Both keepers are tested: each wears his own side's kit and meets the other.
        for (const auto& [kit, met] : {std::pair(kit1, kit2), std::pair(kit2, kit1)}) {
            PlayerKitPathInfo keeper =
                Helper::ParsePlayerInfo(Helper::ReadTeamRows(kit)[0], {}, false, -1, 1).first;
            // Copied first, because FixKeeperColor changes the keeper in place.
            const rt::Color before = *keeper.Coat.MainColor;
            Helper::FixKeeperColor(keeper, kit, met);
            changed += keeper.Coat.MainColor != before;
            // The new colour must stand apart from his own team as well as from the opponents.
            for (const int side : {kit1, kit2})
                EXPECT_GT(Common::Util::DistanceOfRGB(*keeper.Coat.MainColor,
                                                      *Helper::GetTeamKitPathInfo(side).Coat.MainColor, 1),
                          0.35f)
                    << kit << " against " << met;
        }
    }
    // Without this the test could pass with every club skipped or no keeper ever in need of a
    // change.
    EXPECT_GT(changed, 0);
}

TEST(TeamKits, AChipShowsBothColoursOfAMixedShirtElseItsShorts) {
    CareerGame game;
    for (const auto& [pattern, isMixed] : {std::pair("jersey_up_white", false), {"jersey_up_white4", true}}) {
        WriteTeamFile(game, 100, std::string(pattern) + "|200,0,0|0,0,200");
        const auto [first, second] = Helper::GetTeamChipColor(100);
        EXPECT_EQ(rt::Color8(first), rt::Color8(200, 0, 0));
        // Only the mixed pattern yields the shirt's second colour, blue. The shorts are black
        // here, so they can't be mistaken for it.
        EXPECT_EQ(rt::Color8(second) == rt::Color8(0, 0, 200), isMixed) << pattern;
    }
}

TEST(TeamKits, EveryClubsChipIsSeenOnABoard) {
    CareerGame game;
    for (const auto& club : PZ::GameData::Loaded().Clubs)
        for (const int kit : {club.AvatarId, club.AvatarId + Helper::AVATAR_INTERVAL}) {
            const auto [first, second] = Helper::GetTeamChipColor(kit);
            const auto fromBoard = [](const rt::Color& color) {
                return Common::Util::DistanceOfRGB(color, inks::Night.color, 1);
            };
            // One of the two colours is enough: a chip whose first colour is close to the board
            // still passes if its second is further than 0.2 away.
            EXPECT_GT(std::max(fromBoard(first), fromBoard(second)), 0.2f) << club.Id << " in " << kit;
        }
}

TEST(TeamKits, DigitsCanBeReadOnTheShirt) {
    CareerGame game;
    // One plain colour gets digits of the opposite tone. Two contrasting colours need an outline,
    // and so does the pattern jersey_up_white3 even when both its colours are black.
    const std::pair<const char*, const char*> cases[] = {{"a|255,255,255", "black"},
                                                         {"a|0,0,0", "white"},
                                                         {"a|0,0,0|250,250,250", "black_outline"},
                                                         {"jersey_up_white3|0,0,0|0,0,0", "black_outline"}};
    for (const auto& [coat, folder] : cases) {
        WriteTeamFile(game, 100, coat);
        EXPECT_EQ(Helper::GetApproximateNumberColor(100), Helper::NumberColor(folder, "white")) << coat;
    }

    // Colours in the number cell outweigh the folder that is passed in: black is asked for the
    // coat, yet the digits come from white, with red for the coat and blue for the shorts. The 10
    // after the slash is the number.
    WriteTeamFile(game, 100, "a|0,0,0", "200,0,0|0,0,200/10");
    const auto kit = Helper::ParsePlayerInfo(Helper::ReadTeamRows(100)[1],
                                             Helper::NumberColor("black", "white"), false, -1, 1)
                         .first;
    EXPECT_EQ(kit.CoatNumberPath, Helper::NumberPaths("white", 10));
    EXPECT_EQ(rt::Color8(*kit.CoatNumberColor), rt::Color8(200, 0, 0));
    EXPECT_EQ(rt::Color8(*kit.ShortsNumberColor), rt::Color8(0, 0, 200));

    WriteTeamFile(game, 100, "a|red");
    game->ExpectError("teamAvatar/100.csv, row");
    EXPECT_TRUE(Helper::GetTeamKitPathInfo(100).Coat.MainColor) << "a plain one stands in";
}

TEST(TeamKits, NoFixtureDressesTwoSidesAlikeAndNoNeighboursShareAHead) {
    CareerGame game;
    for (const auto& competition : PZ::GameData::Loaded().Competitions)
        for (const std::string& host : competition.Clubs)
            for (const std::string& guest : competition.Clubs) {
                if (host == guest) continue;
                const int home = PZ::GameData::GetClubById(host)->AvatarId,
                          away = PZ::GameData::GetClubById(guest)->AvatarId + 10000;
                // Either side can be the player's, and the choice isn't symmetric:
                // OppoTeamAvatarId names the opponent's kit, so it is set anew for both
                // directions.
                for (const auto& [mine, theirs] : {Kits{home, away}, Kits{away, home}}) {
                    PZ::GameDataEffective::Now().OppoTeamAvatarId = theirs;
                    const auto [myKit, theirKit] = Helper::FixTeamMyOppClothColor(mine, theirs, false);
                    ASSERT_GT(Common::Util::DistanceOfRGB(Helper::GetTeamCoatShortColor(myKit).first,
                                                          Helper::GetTeamCoatShortColor(theirKit).first, 1),
                              0.35f)
                        << host << " against " << guest << " in " << myKit << " and " << theirKit;
                }
            }

    for (const auto& club : PZ::GameData::Loaded().Clubs) {
        const auto rows = Helper::ReadTeamRows(club.AvatarId);
        // Starts at 1 because each row is compared with the one above it. All three cells must
        // differ, not just one of them.
        for (size_t row = 1; row < rows.size(); ++row)
            for (const size_t cell : {9, 11, 13})   // hair, face, shape
                ASSERT_NE(rows[row][cell], rows[row - 1][cell]) << club.Id << ", row " << row;
    }
}
