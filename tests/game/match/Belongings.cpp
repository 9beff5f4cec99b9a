/*
 * Checks what a player keeps from match to match, such as medals, energy, items and buffs, and the
 * tables that draw rewinds and penalty aims. Each test starts a game of its own, then works on the
 * shared instances and compares mostly with the state found at the start. Time is moved by setting
 * the UTC clock in milliseconds, while the wallet counts in seconds. Chances are measured over
 * many draws and compared within a margin.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/engine/LoadLevelData.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/match/buffs/BuffManager.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "tests/game/match/WindowsGame.h"

TEST(Wallet, NeverOverdrawsAndWritesThrough) {
    WindowsGame game(9);
    ShopData& wallet = ShopData::Instance();
    const int start = wallet.Medal;
    std::vector<int> told;
    // Notes the balance relative to the start, so the figures below hold whatever the game begins
    // with.
    wallet.OnMedalChange.Add({nullptr, [&](int medals) { told.push_back(medals - start); }});
    wallet.BuyMedal(500, "shop");
    // The balance is now start + 500, so this asks for one medal too many.
    EXPECT_FALSE(wallet.UseMedal(start + 501, "item"));
    EXPECT_FALSE(wallet.UseMedal(-1, "item"));
    EXPECT_TRUE(wallet.UseMedal(30, "item"));
    // The list holds 500 from the purchase and 470 after the 30 spent. The two refused calls must
    // tell nobody.
    EXPECT_EQ(told, (std::vector{500, 470}));
    EXPECT_EQ(GameProgress::Medal(), start + 470);

    // Endless energy is added to what is left of it, never to an end that has passed.
    const int end = wallet.InfinitEnergyTime();
    wallet.GainInfinitEnergy(60, "gift");
    EXPECT_EQ(wallet.InfinitEnergyTime(), end + 60);
    // The factor is 64 bits wide because seconds since 1970 times 1000 do not fit an int. The
    // clock now stands 940 s after the end at end + 60, so the next 60 s count from now and give
    // end + 1060.
    rt::ClockDriver::SetUtc((end + 1000) * int64_t{1000});
    EXPECT_FALSE(wallet.InfiniteEnergy());
    wallet.GainInfinitEnergy(60, "gift");
    EXPECT_EQ(wallet.InfinitEnergyTime(), end + 1060);
    // Added to the present end, this passes the largest int. The sum must not wrap round to a time
    // long gone.
    wallet.GainInfinitEnergy(INT32_MAX, "served");
    EXPECT_TRUE(wallet.InfiniteEnergy());
}

TEST(Wallet, EnergyGrowsBackByWholeIntervalsWhileAWidgetShows) {
    WindowsGame game(9);
    PZ::ABTest::SetSimpleStyle(false);
    ShopData& wallet = ShopData::Instance();
    // One second after endless energy has run out, so that each use really costs a point.
    const int start = wallet.InfinitEnergyTime() + 1;
    // Takes seconds since start, not since the last call. The short wait lets the game notice the
    // new time.
    const auto passTo = [&](int seconds) {
        rt::ClockDriver::SetUtc((start + seconds) * int64_t{1000});
        game.Wait(0.6);
    };
    rt::ClockDriver::SetUtc(start * int64_t{1000});
    // The uses fall at 0, 0, 100, 200 and 300 s. The first one starts the interval, and the later
    // ones must not start it anew.
    for (int spent = 0; spent < 5; ++spent) {
        EXPECT_TRUE(wallet.UseEnergy());
        passTo(100 * spent);   // playing on puts nothing off
    }
    // At 1125 s two and a half intervals of 450 s have passed, yet nothing is credited before the
    // window opens: 40 - 5 = 35.
    passTo(1125);
    EXPECT_EQ(wallet.Energy(), 35);

    game.Open(Common::WindowID::Win_BuyEnergy);
    // Opening the window credits two whole intervals, 35 + 2 = 37, and the half begun is kept, so
    // the next point is due at 3 * 450 = 1350. At full energy the due time is 0.
    const struct {
        int seconds, energy, due;
    } steps[] = {
        {1125, 37, start + 1350}, {1340, 37, start + 1350}, {1350, 38, start + 1800}, {90000, 40, 0}};
    for (const auto& [seconds, energy, due] : steps) {
        passTo(seconds);
        EXPECT_EQ(wallet.Energy(), energy) << seconds;
        EXPECT_EQ(wallet.NextAddenergyTime(), due) << seconds;
    }
    // A gift may lift energy above the 40 at which growing back stops, and recovering must not cut
    // it down again.
    wallet.AddEnergy(4, "gift");
    wallet.RecoverEnergy();
    EXPECT_EQ(wallet.Energy(), 44);
    wallet.GainInfinitEnergy(60, "gift");
    EXPECT_EQ(ShopData().Energy(), 44) << "what he has paid for outlasts the game";

    wallet.SetEnergy(40);
    EXPECT_TRUE(wallet.UseEnergy());
    // The last use was made at 90000 s. With the clock back at 0, one interval must be enough, not
    // the wait until that time comes again.
    passTo(0);   // the clock was ahead
    passTo(450);
    EXPECT_EQ(wallet.Energy(), 40);

    PZ::ABTest::SetRemoteValue("energy_max", "0");   // he can still play
    wallet.SetEnergy(0);
    wallet.RecoverEnergy();
    EXPECT_EQ(wallet.Energy(), 1);
}

TEST(Items, AreUsedUpAndKept) {
    WindowsGame game(9);
    ItemManager& items = ItemManager::Instance();
    const auto item = static_cast<ItemManager::ItemID>(2);
    const int medals = ShopData::Instance().Medal;
    items.ClearItems();
    items.AddItem(item, 2);
    EXPECT_TRUE(items.UseItem(item));
    // Reads the stock again, so the use before it must already have been saved: one of two is
    // left.
    items.Init();   // from the save
    EXPECT_TRUE(items.UseItem(item));
    EXPECT_FALSE(items.UseItem(item));
    EXPECT_EQ(items.Quantity(item), 0);
    EXPECT_EQ(ShopData::Instance().Medal, medals);
}

TEST(Buffs, FollowTheWinsInARow) {
    WindowsGame game(9);
    BuffManager& buffs = BuffManager::Instance();
    int event = 0;
    // Raises the event number at each call, so that the manager meets a new event and not the one
    // it already knows.
    const auto begin = [&](std::vector<int> slots, const char* end = "2030-1-1") {
        buffs.UsePlan({{{++event, std::move(slots), "2026-1-1", end, 0}}});
        buffs.CheckUpdate(false);
    };
    begin({1, 4, 3});   // a little sight, last ditch, much sight
    EXPECT_EQ(buffs.SightAngle(), 40);
    EXPECT_FALSE(buffs.BuffedLastDitchTimeMS());
    // Seven wins bring the wider angle, 50 for 40, and the last ditch time, and both must survive
    // the Init below.
    buffs.SetWinCombo(7);
    buffs.Init();   // a new start keeps them
    EXPECT_EQ(buffs.SightAngle(), 50);
    EXPECT_EQ(buffs.BuffedLastDitchTimeMS(), 3500u);
    buffs.SetWinCombo(0);
    EXPECT_FALSE(buffs.HasAnyBuff());

    begin({7});   // too few
    buffs.SetWinCombo(3);
    EXPECT_TRUE(buffs.HasBuff(BuffID::HeroStrengthen));
    // One unknown buff among the slots makes the whole plan unavailable, not just its own slot.
    begin({1, 99, 2});
    EXPECT_FALSE(buffs.Available() || buffs.HasAnyBuff());
    begin({1, 2, 3}, "2026-2-1");
    EXPECT_FALSE(buffs.Available() || buffs.HasAnyBuff());
}

TEST(RewindTable, OffersABetterTryOnlyForTheMissesThatItNames) {
    using namespace PZ::GameData;
    WindowsGame game(19);
    float points = 0;
    EXPECT_FALSE(IsNewVideoRewind(0, 2, false, points));   // not in the first season

    game.GoTo(30);
    EasySave::SetInt("video_rewind_chance", 3);
    // 4000 draws divided by 40 give percent. At a true 40 % the spread is about 0.8, so a margin
    // of 3 is seldom missed by chance.
    const auto percent = [](auto draw) {
        int offers = 0;
        for (int miss = 0; miss < 4000; ++miss) offers += draw();
        return offers / 40.0;
    };
    EXPECT_NEAR(percent([&] { return IsNewVideoRewind(0, 2, false, points); }), 40, 3);
    EXPECT_EQ(points, 6);
    EasySave::SetInt("video_rewind_chance", 2);
    EasySave::SetInt("video_old_rewind_count", 20);
    EXPECT_NEAR(percent([&] { return IsNewVideoRewind(3, 2, true, points); }), 10, 2);
    EXPECT_EQ(points, 1);
    EXPECT_EQ(percent([&] { return IsNewVideoRewind(3, 1, true, points); }), 0);

    // The first row is the one that may be offered. The second lies just beyond 48, and the last
    // two lie well within it, so that the forced flag or the move alone rules them out.
    const struct {
        float x;
        bool isForced;
        const char* move;
        double percent;
    } shots[] = {
        {48, false, "shot", 10}, {48.1f, false, "shot", 0}, {40, true, "shot", 0}, {40, false, "bicycle", 0}};
    for (const auto& shot : shots)
        EXPECT_NEAR(percent([&] {
                        return IsNewShootRewind({shot.x, 0, 0}, shot.isForced, true, 0, shot.move, 0);
                    }),
                    shot.percent, 2)
            << shot.x << ' ' << shot.move;
}

TEST(PenaltyTable, UsesTheWholeGoalAndRepeatsNoAimButItsMiddle) {
    WindowsGame game(9);
    LoadLevelData::InitFlatBuffCache();
    const auto aimIn = [](int level) {
        const auto config = LoadLevelData::LevelConfig2MatchConfig(
            *LoadLevelData::LoadLevel(level).Level(), 0, {}, true, level, CurrentMatchSettings());
        return rt::Vec2{config.shootparam(0), config.shootparam(1)};
    };
    std::set<float> across, heights;
    // No aim lies here, so the first shot passes the comparison.
    rt::Vec2 last{99, 99};
    for (int shot = 0; shot < 300; ++shot) {
        const rt::Vec2 aim = aimIn(31000);
        EXPECT_TRUE(aim != last || aim == rt::Vec2{});
        last = aim;
        across.insert(aim.x);
        heights.insert(aim.y);
        // Builds another level in between, so the last penalty's aim has to be remembered across
        // levels.
        aimIn(11000);   // a level between two penalties
    }
    EXPECT_EQ(heights, (std::set<float>{-2, -1, 0, 1, 2}));   // around the middle of the goal
    EXPECT_EQ(across.size(), 7u);
    EXPECT_EQ(PZ::GameData::GetPenaltyLevelConfig(7).power, 0.001f);
}
