/*
 * Plays the star tournament, the carnival, the team tournament and the ranking tab in a running
 * game, with a scripted wire as its server. The fixture opens the game and clears the menu of
 * pop-ups; the tests then push server messages, click objects by their path and compare texts, the
 * wallet and the messages sent. Op codes dropped on the wire stay unanswered, so a test can push
 * the answer when it chooses. Managers, wallet and windows are singletons, so what one step books
 * is where the next starts. The last two tests leave the menu for a bare board and a match.
 */
#include "game/level/activities/Activities.h"

#include <gmock/gmock.h>

#include "game/app/Start.h"
#include "game/avatar/PlayerInfo.h"
#include "game/avatar/catalogue/AvatarManager.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/net/activities/ActivityRequests.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/online/WindowID.h"
#include "game/online/boards/Board.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/ScrollView.h"
#include "tests/game/match/PlayedMatch.h"
#include "tests/game/net/FullDisk.h"
#include "tools/common/wire/TestPlayer.h"
#include "tools/common/wire/TestWire.h"

namespace {

namespace WindowID = Common::WindowID;
using testing::ElementsAre;
using testing::IsEmpty;

// The round ends secondsLeft from now by the game's own clock, so it stays valid however that
// clock is moved beforehand. A negative value makes a round that is over already: -5 ended five
// seconds ago. Entries go in as raw JSON text, which lets a test hand over text that does not
// parse.
Srv::CommonActivityConfig RoundOf(int id, std::string entries = R"({"entries":[]})", int secondsLeft = 3600) {
    Srv::CommonActivityConfig config;
    config.set_id(id);
    config.set_start_time(1);
    config.set_end_time(static_cast<uint32_t>(rt::Clock::UtcSeconds() + secondsLeft));
    config.set_entries(entries);
    config.set_rewards(R"({"rewards":[]})");
    return config;
}

// The order of the calls ties packs to places: the first call makes the pack of the top row, the
// third the pack of a player whose self_rank is 2.
void AddPack(Srv::CommonActivityLeaderboard& board, std::vector<std::pair<std::string, int>> rewards) {
    Srv::RewardPack& pack = *board.add_rewards();
    for (const auto& [type, amount] : rewards) {
        Srv::Reward& reward = *pack.add_rewards();
        reward.set_type(type);
        reward.set_amount(amount);
    }
}

// The lists run in parallel, so one index describes one player throughout. A score of 90 becomes
// player 1090, named P90, with a guild because 90 % 20 is 10; a score of 100 leaves the guild
// empty. The own place counts from 0, and -1 means that the server does not list him.
Srv::Ranking RankingOf(std::vector<int> scores, int own) {
    Srv::Ranking ranking;
    for (const int score : scores) {
        ranking.add_player_ids(1000 + score);
        ranking.add_names("P" + std::to_string(score));
        ranking.add_scores(score);
        ranking.add_levels(20);
        ranking.add_guilds(score % 20 ? "Night Shift" : "");
        ranking.add_profilepics()->set_clubchoice(score);   // there is no such kit
    }
    ranking.set_self_rank(own);
    return ranking;
}

// The wire is a member, so it is in place before the constructor's body runs. In the body the
// order counts: the remote values are on disk before the start scene is waited for, and progress
// goes up to 25 only after the menu has been reached with 7.
struct ActivityGame : OpenedGame {
    ActivityGame() : OpenedGame({.width = 547, .height = 972}) {
        ChooseOtherStyle();
        EXPECT_TRUE(rt::Files::Write(rt::Folders::Config() + "/remote_values.txt",
                                     "star_tournament=true\nteam_tournament=true\n"));
        EXPECT_TRUE(WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
        GameProgress::SetProgress(7);
        SyncIntData::SetInt(Srv::select_role, 1);
        EXPECT_TRUE(Reach("Menu"));
        GameProgress::SetProgress(25);
    }
    TestWire wire;
};

/// On the main menu, with the announcements read.
class ActivityMenu : public testing::Test {
protected:
    ActivityMenu() {
        game.Wait(1.5);
        // Closing one window can bring up the next announcement, so the menu is cleared three
        // times with a pause after each. A window left open would cover the buttons that the tests
        // click.
        for (int round = 0; round < 3; ++round) {
            if (const auto* prompt = Windows().GetCurrentWindow()) game.Picture(prompt->Owner().Name());
            Windows().CloseAllWindow(false);
            game.Wait(1.4);
        }
    }
    static Common::ViewManager& Windows() { return Common::ViewManager::Instance(); }
    // An open window is addressed by the path of its object in the scene. For a closed one the id
    // itself becomes the root, so a check that something is not seen needs no null test of its
    // own.
    static std::string In(const char* window, const std::string& path) {
        const Common::WindowBase* open = Windows().GetWindow(window);
        return (open ? open->Owner().Path() : window) + "/" + path;
    }
    static std::string OnBoard(const std::string& path) {
        return In(WindowID::Win_CommonLeaderboard, "Card/" + path);
    }
    // Waits up to 5 seconds for the window and then a little longer, so that its opening animation
    // does not disturb the next click or picture. The result is that of the wait; a window that
    // never came gives false and does not stop the test by itself.
    [[nodiscard]] bool Opens(const char* window) {
        const bool isOpen = game.WaitUntil([&] { return Windows().IsWindowOpen(window); }, 5);
        game.Wait(0.6);
        return isOpen;
    }
    static bool IsSeen(const std::string& path) { return rt::Object::FindInScenes(path); }
    void Click(const std::string& path) {
        game.Click(path);
        game.Wait(0.6);
    }
    // Two frames pass after the injection, so the game has had time to handle the message before
    // the caller looks. The packed frame is dereferenced unchecked, hence the message must be one
    // that can be packed.
    void Push(Srv::OpCode op, const Record::Message& message) {
        game.wire.Inject(*Framing::Pack(uint16_t(op), Record::Encode(message)));
        game.Step(2);
    }
    // An empty list is sent as well: it tells the game that no finished round waits for a claim.
    void PushUnclaimed(std::vector<int> ids) {
        Srv::UnclaimedCommonActivities unclaimed;
        unclaimed.mutable_ids()->Add(ids.begin(), ids.end());
        Push(Srv::STAR_TOURNAMENT_UNCLAIMED, unclaimed);
    }
    // CollectionCount is what one match brought in, and SaveCollection books it on top of the
    // earlier total. Wins of 12, 20 and 3 therefore make 35, not 3.
    static void Win(Activity& activity, int count) {
        activity.CollectionCount = count;
        activity.SaveCollection();
    }
    // Goes through the whole record of sent messages, so the result is cumulative unless the test
    // clears wire.sent. One message object serves the entire loop because parsing clears it first;
    // bodies that do not parse are left out.
    std::vector<int> SentScores(Srv::OpCode op) {
        game.Step(2);
        std::vector<int> scores;
        for (Srv::CommonActivityProgress totals; const auto& [sent, body] : game.wire.sent)
            if (sent == op && totals.ParseFromString(body)) scores.push_back(totals.score());
        return scores;
    }

    // Must stay the first member: members are initialised in the order of their declaration, and
    // the references below ask for singletons that belong to the running game.
    ActivityGame game;
    Activity& stars = StarTournamentManager::Instance();
    Activity& carnival = CarnivalManager::Instance();
    ShopData& wallet = ShopData::Instance();
    const std::string entries = "Menu/Safe/Tabs/Home/Activities/", ranking = "Menu/Safe/Tabs/Rank/Ranking/";
};

// Ada's 9 points put her above his 3, so he is second and is owed 60 medals when the week ends.
// The claim is made twice, lost on the wire the first time. The wallet has to show 60 more after
// both rounds, never 120.
TEST_F(ActivityMenu, AWeekEndsAndItsRankIsPaidOnceThoughTheClaimIsLost) {
    TestPlayer ada(game.wire, "Ada");
    Srv::CommonActivityProgress hers;
    hers.set_id(stars.Config.id);
    hers.set_score(9);
    ada.Send(Srv::STAR_TOURNAMENT_SCORE_CHANGE, hers);
    game.Picture("menu");
    Click(entries + "StarTournament/Board");
    EXPECT_TRUE(Opens(WindowID::Win_StarTournamentPrompt)) << "there is no board without a score";
    game.PressBack();
    game.Wait(0.5);
    EXPECT_TRUE(Common::ViewManager::Instance().OpenWindow(stars.Config.WinIDProgress))
        << "no button leads there";
    game.Wait(0.5);
    game.PressBack();
    game.Wait(0.5);
    // With three points he has a place, but the button shows the rank only after he has looked at
    // the board.
    Win(stars, 3);
    game.Wait(1.1);
    const std::string rank = entries + "StarTournament/Board/Rank/Text";
    EXPECT_FALSE(IsSeen(rank)) << "he has not seen the board";
    Click(entries + "StarTournament/Board");
    EXPECT_EQ(game.TextOf(OnBoard("Body/List/Viewport/Content/Row2/Rank")), "2");
    EXPECT_FALSE(IsSeen(OnBoard("Body/Mine"))) << "he is on the screen already";
    EXPECT_FALSE(IsSeen(OnBoard("Body/Claim")));
    game.Picture("running");
    Click(OnBoard("Close"));
    game.Wait(1.1);
    EXPECT_EQ(game.TextOf(rank), "2");

    const int medals = wallet.Medal, week = stars.Config.id;
    game.wire.Refuse();   // he is offline when it ends
    game.wire.Cut();
    // Seven days in milliseconds. The jump happens while the link is refused, so the game meets
    // the end of the week without a server and has to catch up later.
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + 7 * 86400'000LL);
    game.Wait(1);
    game.wire.Refuse(false);
    // Sixty-one steps of one second each carry the game past a minute without drawing all the
    // frames in between.
    game.Step(61, 1);
    ASSERT_TRUE(game.WaitUntil([&] { return stars.Config.id == week + 1; }));
    EXPECT_EQ(stars.GetTotalScore(), 0);
    // Marks both activities as announced already, so that their prompts cannot come up over the
    // results board.
    carnival.SetPrompted();
    stars.SetPrompted();
    for (const bool isLost : {true, false}) {
        Windows().CloseAllWindow(false);
        // In the first pass the claim is dropped: the game pays and shows the reward, but the
        // server goes on listing the round as unclaimed. In the second pass the claim gets
        // through: no reward window, no second payment, and the list comes back empty.
        game.wire.Drop(Srv::STAR_TOURNAMENT_CLAIM, isLost);
        if (!isLost) Click(entries + "StarTournament/Board");   // by itself it opens only once
        if (isLost && !Opens(WindowID::Win_CommonLeaderboard)) Click(entries + "StarTournament/Board");
        Click(OnBoard("Body/Claim"));
        EXPECT_EQ(Windows().IsWindowOpen(WindowID::Win_CommonReward), isLost);
        EXPECT_EQ(wallet.Medal, medals + 60);
        // Asking the server again shows its own view of the claim, not just what the game has
        // noted for itself.
        ActivityRequests::LoadActivity(stars.Config);
        game.Wait(1.1);
        EXPECT_EQ(stars.UnclaimedRankingRewards.size(), isLost ? 1u : 0u);
    }
    Win(stars, 1);
    game.Wait(1.1);
    EXPECT_FALSE(IsSeen(rank)) << "the rank was last week's";
}

// The order under test is to save first and report second. If the claim went out while the reward
// was not on disk, a crash would lose the reward for good, as the server would no longer offer it.
TEST_F(ActivityMenu, TheServerHearsOfAClaimWhenTheDiskHasTheReward) {
    game.ExpectError("SafeWriteFile failed");
    for (const auto op : {Srv::STAR_TOURNAMENT_LEADERBOARD, Srv::STAR_TOURNAMENT_CLAIM}) game.wire.Drop(op);
    // A board of one row. The guild and the picture are added empty so that the parallel lists
    // have equal length, and self_rank stays at its default of 0, which makes him the top row with
    // the 60 medals.
    Srv::CommonActivityLeaderboard board;
    board.add_hero_names("Player");
    board.add_scores(5);
    board.add_hero_guilds();
    board.add_profilepics();
    AddPack(board, {{"medal", 60}});
    const int medals = wallet.Medal;
    // With the disk full the 60 medals are in the wallet but no claim is sent. In the second pass
    // the disk works: the claim goes out, and the wallet stays at 60 more because this round has
    // been paid.
    for (const bool isDiskFull : {true, false}) {
        PushUnclaimed({5});
        if (!Opens(WindowID::Win_CommonLeaderboard)) Click(entries + "StarTournament/Board");
        Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);
        std::optional<FullDisk> disk;
        if (isDiskFull) disk.emplace();
        Click(OnBoard("Body/Claim"));
        EXPECT_EQ(wallet.Medal, medals + 60);
        EXPECT_EQ(game.wire.CountSent(Srv::STAR_TOURNAMENT_CLAIM), isDiskFull ? 0 : 1);
        // Ends the full disk before the windows close and the next pass begins, so that later
        // saves can succeed.
        disk.reset();
        Windows().CloseAllWindow(false);
        game.Wait(1);
    }
}

// He stands at index 2, so the third pack is his. Its two medal rewards do not add up: the later
// 20 counts, not 30. The 30 of energy become 1800 seconds, and the feints of the first pack must
// not reach him.
TEST_F(ActivityMenu, ClaimPaysTheOwnPackByType) {
    for (const auto op : {Srv::STAR_TOURNAMENT_LEADERBOARD, Srv::STAR_TOURNAMENT_CLAIM}) game.wire.Drop(op);
    Srv::CommonActivityLeaderboard board;
    for (int row = 0; row < 10; ++row) {
        // A name with markup and a thousand wide letters shows in the picture whether the row
        // keeps its layout and prints the tag as text.
        board.add_hero_names(row == 4 ? "<b>" + std::string(1000, 'W') : "Player " + std::to_string(row));
        board.add_scores(50 - row);
        board.add_hero_guilds(row % 2 ? "Polar Eleven" : "");
        board.add_profilepics();
    }
    board.set_self_rank(2);
    board.set_self_team_rank(-1);
    AddPack(board, {{"medal", 100}, {"item_feint", 2}, {"avatar", 3001}});
    AddPack(board, {{"medal", 60}});
    AddPack(board, {{"medal", 10}, {"medal", 20}, {"energy", 30}, {"gold", 99}});
    const int medals = wallet.Medal, endless = wallet.InfinitEnergyTime();
    const int feints = ItemManager::Instance().Quantity(ItemManager::ItemID::Feint);

    PushUnclaimed({5, 9});
    ASSERT_TRUE(Opens(WindowID::Win_CommonLeaderboard));
    Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);
    game.Wait(0.5);
    game.Picture("settled");
    EXPECT_FALSE(IsSeen(OnBoard("Body/Mine"))) << "his own row is on the screen";
    EXPECT_TRUE(IsSeen(OnBoard("Body/Columns/Reward")));
    // There are three packs for ten rows, so rows 1 to 3 show a reward and row 4 shows none.
    for (int row = 1; row <= 4; ++row)
        EXPECT_EQ(IsSeen(OnBoard(rt::Format("Body/List/Viewport/Content/Row{0}/Rewards/Item0", row))),
                  row <= 3);
    game.PressBack();
    game.Wait(2);
    EXPECT_EQ(game.wire.CountSent(Srv::STAR_TOURNAMENT_CLAIM), 0) << "closing keeps the reward";
    EXPECT_EQ(Windows().WindowCount(), 0);

    // Round 5 is claimed twice and paid once. The second time the list grows to 4, 5, 9 while the
    // board of round 5 is open; the claim must still name 5, the round on the screen, and not the
    // new first entry. That leaves 4 and 9.
    for (int claim = 1; claim <= 2; ++claim) {
        PushUnclaimed({5, 9});
        Click(entries + "StarTournament/Board");
        Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);
        if (claim == 2) PushUnclaimed({4, 5, 9});
        Click(OnBoard("Body/Claim"));
        // The length is passed along because the literal holds a zero byte, at which a plain C
        // string would end.
        EXPECT_EQ(Framing::Pack(uint16_t(game.wire.sent.back().first), game.wire.sent.back().second),
                  std::string("\x04\x00\x7f\x17\x08\x05", 6));
        // An empty result counts as a refusal. What has been paid stays paid, and the round does
        // not return to the list.
        Push(Srv::STAR_TOURNAMENT_CLAIM, Srv::CommonActivityClaimResult());   // refused
        EXPECT_EQ(wallet.Medal, medals + 20);
        EXPECT_EQ(wallet.InfinitEnergyTime(), endless + 1800);
        EXPECT_EQ(ItemManager::Instance().Quantity(ItemManager::ItemID::Feint), feints);
        EXPECT_EQ(stars.UnclaimedRankingRewards, (claim == 1 ? std::vector{9} : std::vector{4, 9}));
        if (claim == 1) game.Picture("reward");
        Windows().CloseAllWindow(false);
    }

    Click(entries + "StarTournament/Board");
    // Without packs the reward column disappears. The loop above left rounds 4 and 9 waiting.
    board.clear_rewards();
    Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);
    EXPECT_FALSE(IsSeen(OnBoard("Body/Columns/Reward")));
    game.PressBack();

    Click(entries + "StarTournament/Board");
    // The shortest of the parallel lists sets the number of rows. Two scores leave rows 0 and 1,
    // and his index 2 lies behind them. Once these boards are closed, round 4 has left the list
    // without a claim, and 9 remains.
    board.mutable_scores()->Truncate(2);   // his row is beyond the shortest list
    Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);
    EXPECT_TRUE(IsSeen(OnBoard("NotListed")));
    EXPECT_FALSE(IsSeen(OnBoard("Body/Mine")));
    game.Picture("not_listed");
    Click(OnBoard("Close"));
    EXPECT_THAT(stars.UnclaimedRankingRewards, ElementsAre(9));

    Click(entries + "StarTournament/Board");
    Click(OnBoard("Close"));
    // A board that arrives after its window has closed must change nothing, so round 9 is still
    // waiting.
    Push(Srv::STAR_TOURNAMENT_LEADERBOARD, board);   // for a window that is gone
    EXPECT_THAT(stars.UnclaimedRankingRewards, ElementsAre(9));
}

// A new carnival round and an unclaimed result arrive together, and the results board wins. After
// it closes, the new round stays quiet for this visit; its prompt appears only when the menu is
// entered anew.
TEST_F(ActivityMenu, ResultsComeBeforeTheNewWeekWhichIsAnnouncedAtTheNextVisit) {
    Push(Srv::CARNIVAL_LOAD, RoundOf(carnival.Config.id + 1));
    PushUnclaimed({5});
    ASSERT_TRUE(Opens(WindowID::Win_CommonLeaderboard));
    PushUnclaimed({});
    Windows().CloseAllWindow(false);
    game.Wait(3);
    EXPECT_EQ(Windows().WindowCount(), 0);

    GameProgress::SetProgress(12);
    PlayerSetting::SetHeroNameInputted(true);
    // The empty list spares no scene, so the switch below builds the menu from scratch and counts
    // as another visit.
    SceneHelper::UnloadScnesExcept({});
    game.Step(3);
    SceneHelper::SwitchToMainMenu();
    EXPECT_TRUE(Opens(WindowID::Win_CarnivalPrompt));
    game.Picture("next_visit");
}

TEST_F(ActivityMenu, WhatHeHasOpenedHimselfIsNotAnnounced) {
    // Both managers are held as references to their common base, so the first tuple fixes the type
    // and the second converts to it.
    for (const auto& [activity, op, button] :
         {std::tuple(&stars, Srv::STAR_TOURNAMENT_LOAD, "StarTournament/Board"),
          {&carnival, Srv::CARNIVAL_LOAD, "Carnival/Steps"}}) {
        Push(op, RoundOf(activity->Config.id + 1, R"({"entries":[{"objective":10,"rewards":[]}]})"));
        // Clicks through the game directly because the fixture's own Click waits 0.6 seconds, in
        // which the announcement could open first. The single open window is then the one he asked
        // for.
        game.Click(entries + button);
        ASSERT_EQ(Windows().WindowCount(), 1) << button;
        Windows().CloseAllWindow(false);
        game.Wait(2);
        EXPECT_EQ(Windows().WindowCount(), 0) << button;
    }
}

// Follows a guild from its founding to the payment: his 2 points appear in the members' tab, the
// debug switch provides the Settle button, and the settled board offers 100 medals, which the
// claim adds to the wallet.
TEST_F(ActivityMenu, AGuildsBoardShowsWhatEachMemberGets) {
    Srv::CreateGuild guild;
    guild.mutable_baseinfo()->set_name("Night Shift");
    guild.mutable_baseinfo()->set_flag("HarwickTown");
    wallet.BuyMedal(100, "test");
    ServerLink::SendMessage(Srv::CREATE_GUILD, guild);
    ASSERT_TRUE(Opens(WindowID::Win_TeamTournamentPrompt));
    game.Picture("TeamTournamentPrompt");
    Windows().CloseAllWindow(false);
    Activities::SwitchActivityDebug(true);
    game.Step(3);
    // Marks the activities as announced, or their prompts could lie over the board that is clicked
    // next.
    for (Activity* activity : Activities::All()) activity->SetPrompted();
    Win(TeamTournamentManager::Instance(), 2);
    game.Wait(1.1);
    Click(entries + "TeamTournament/Board");
    Click(OnBoard("Body/Tabs/Players"));
    EXPECT_EQ(game.TextOf(OnBoard("Body/List/Viewport/Content/Row1/Score")), "2");
    game.Picture("members");
    Click(OnBoard("Settle"));

    ASSERT_TRUE(Opens(WindowID::Win_CommonLeaderboard));
    EXPECT_EQ(game.TextOf(OnBoard("Body/List/Viewport/Content/Row1/Rewards/Item0/Amount")), "100");
    game.Picture("team");
    const int medals = wallet.Medal;
    Click(OnBoard("Body/Claim"));
    EXPECT_EQ(wallet.Medal, medals + 100);
}

// The steps need 10 and 20 masks. The first 12 fill step one and carry 2 over; 20 more make 22,
// which fills step two. Only when that last step is claimed do totals go to the server: first 32,
// then 35 after another 3.
TEST_F(ActivityMenu, MasksCountTowardsStepsAndThenAsScore) {
    Push(Srv::CARNIVAL_LOAD,
         RoundOf(7, R"({"entries":[{"objective":10,"rewards":[{"type":"medal","amount":50}]},
        {"objective":20,"rewards":[{"type":"item_feint","amount":2},{"type":"avatar","amount":12001}]}]})"));
    carnival.SetPrompted();
    const int medals = wallet.Medal, looks = AvatarManager::Instance().AvatarUnlockedCount(false);
    const int feints = ItemManager::Instance().Quantity(ItemManager::ItemID::Feint);
    const auto claim = [&](const char* picture) {
        Click(entries + "Carnival/Steps");
        game.Wait(2);
        game.Picture(picture);
        Click(In(WindowID::Win_CarnivalProgress, "Sheet/Step/Claim"));
        game.Picture(picture + std::string("_claimed"));
        Windows().CloseAllWindow(false);
    };

    Win(carnival, 12);
    claim("step1");
    EXPECT_EQ(wallet.Medal, medals + 50);
    EXPECT_EQ(carnival.GetStepCollection(), 2);
    Win(carnival, 20);
    EXPECT_THAT(SentScores(Srv::CARNIVAL_SCORE_CHANGE), IsEmpty());
    claim("step2");
    EXPECT_EQ(ItemManager::Instance().Quantity(ItemManager::ItemID::Feint), feints + 2);
    // The second step also holds an avatar, yet the number of unlocked ones stays as it was, while
    // the feints rise by 2.
    EXPECT_EQ(AvatarManager::Instance().AvatarUnlockedCount(false), looks);
    Win(carnival, 3);
    EXPECT_EQ(carnival.GetTotalCollection(), 35);
    EXPECT_THAT(SentScores(Srv::CARNIVAL_SCORE_CHANGE), ElementsAre(32, 35));
    game.Wait(1.1);
    EXPECT_TRUE(IsSeen(entries + "Carnival/Board"));
    Srv::UnclaimedCommonActivities ended;
    ended.add_ids(6);
    Push(Srv::CARNIVAL_UNCLAIMED, ended);
    game.Wait(1.1);
    EXPECT_EQ(game.TextOf(entries + "Carnival/Board/Hint/Text"), "1");
}

// Puts the game three times into a state without a usable round. One point won before counts; the
// two won during the gap must neither be sent nor show up in the total when round 7 returns.
TEST_F(ActivityMenu, WithoutARoundNothingIsBookedAndItIsAskedForAgain) {
    game.wire.Drop(Srv::STAR_TOURNAMENT_LOAD);
    game.ExpectError("text");
    struct Case {
        const char* what;
        Srv::CommonActivityConfig config;
        // Seconds until the game asks for a round again.
        int askedAfter;   // s
    };
    const Case cases[] = {
        {"none", {}, 61},
        {"over", RoundOf(8, "", -5), 2},
        {"broken", RoundOf(8, "{"), 61},
    };
    for (const auto& [what, config, askedAfter] : cases) {
        SCOPED_TRACE(what);
        Push(Srv::STAR_TOURNAMENT_LOAD, RoundOf(7));
        stars.SetPrompted();
        const int score = stars.GetTotalScore() + 1;
        Win(stars, 1);
        Push(Srv::STAR_TOURNAMENT_LOAD, config);
        // Empties the record so that the counts below concern only the time without a round.
        game.wire.sent.clear();
        Win(stars, 2);
        // Steps of a quarter second, stopping half a second short. For 61 that is 242 steps or
        // 60.5 seconds, for 2 it is 6 steps or 1.5 seconds. No request may have gone out by then,
        // and exactly one must follow within the next second.
        game.Step(askedAfter * 4 - 2, 0.25);
        EXPECT_FALSE(IsSeen(entries + "StarTournament"));
        EXPECT_EQ(game.wire.CountSent(Srv::STAR_TOURNAMENT_LOAD), 0);
        game.Wait(1);
        EXPECT_EQ(game.wire.CountSent(Srv::STAR_TOURNAMENT_LOAD), 1);
        EXPECT_THAT(SentScores(Srv::STAR_TOURNAMENT_SCORE_CHANGE), IsEmpty());
        Push(Srv::STAR_TOURNAMENT_LOAD, RoundOf(7));
        EXPECT_EQ(stars.GetTotalScore(), score);
    }
}

// Global is asked for first and Local is on the screen when the global answer arrives. The local
// list must stay empty, and the global board must be there when he switches back.
TEST_F(ActivityMenu, ABoardThatComesLateIsKeptForTheTabThatAsked) {
    for (const auto op : {Srv::RANKING_LOAD, Srv::RANKING_LOCAL_LOAD}) game.wire.Drop(op);
    Win(LegendaryMatchManager::Instance(), 85);
    const std::string rows = ranking + "List/Viewport/Content/";
    Click("Menu/Safe/Bar/Toggles/Rank");
    Click(ranking + "Where/Local");
    game.Picture("waiting");
    Push(Srv::RANKING_LOAD, RankingOf({100, 90, 80, 70}, 3));
    EXPECT_EQ(game.Find(ranking + "List/Viewport/Content").ChildCount(), 0);
    // Four scores but three names give three rows. His index 3 then points behind the list, and
    // his 85 points are below those shown, so his rank reads 9999+.
    Srv::Ranking ragged = RankingOf({400, 300, 200, 170}, 3);
    ragged.mutable_names()->RemoveLast();
    Push(Srv::RANKING_LOCAL_LOAD, ragged);
    EXPECT_EQ(game.Find(ranking + "List/Viewport/Content").ChildCount(), 3);
    EXPECT_EQ(game.TextOf(ranking + "Mine/Rank"), "9999+");

    Click(ranking + "Where/Global");
    std::vector<std::string> scores;
    for (int row = 1; row <= 4; ++row)
        scores.push_back(game.TextOf(rt::Format("{0}Row{1}/Score", rows, row)));
    // The server listed him last with 70, but the game knows of 85 points. His old row goes and
    // the new one stands between 90 and 80.
    EXPECT_THAT(scores, ElementsAre("100", "90", "85", "80"));
    EXPECT_FALSE(IsSeen(ranking + "Mine"));

    std::vector<int> many;
    // Forty rows from 400 down to 10. His 85 points put him in row 33, far below the first screen,
    // so his own row is shown separately until the list is scrolled near its end.
    for (int score = 400; score > 0; score -= 10) many.push_back(score);
    Push(Srv::RANKING_LOAD, RankingOf(many, -1));
    game.Wait(0.5);
    game.Picture("ranking");
    Click(rows + "Row2");
    game.Wait(0.8);
    game.Picture("row_menu");
    EXPECT_NEAR(game.Find(In(WindowID::Win_RankPlayerMenu, "Menu")).Place().Position().y,
                rt::UiBox::Of(game.Find(rows + "Row2")).WorldCorners()[0].y, 100);
    Click(In(WindowID::Win_RankPlayerMenu, "Menu/ShowGuild"));
    EXPECT_TRUE(Opens(WindowID::Win_AlertBox)) << "he is in no guild";
    Windows().CloseAllWindow(false);
    EXPECT_TRUE(IsSeen(ranking + "Mine"));
    game.Find(ranking + "List").Get<rt::ScrollView>()->SetPosition({0, 0.15f});
    game.Wait(0.5);
    EXPECT_FALSE(IsSeen(ranking + "Mine")) << "his row is in the list now";
    game.Picture("ranking_end");

    Click(ranking + "Who/Guilds");
    game.Picture("no_guilds");
    // No board is pushed in this part: the list fills from the guild that Ada founds through the
    // wire.
    TestPlayer ada(game.wire, "Ada");
    Srv::CreateGuild guild;
    guild.mutable_baseinfo()->set_name("Polar Eleven");
    ada.Send(Srv::CREATE_GUILD, guild);
    Click(ranking + "Where/Local");
    game.Picture("guilds");
    Click(rows + "Row1");
    EXPECT_TRUE(Opens(WindowID::Win_GuildDetailInfo));
}

// With scores of 0 throughout, the list shows the level, 20 for the others, and hides the score
// columns. A single score of 100 is enough to turn this round, and a player without points then
// shows 0.
TEST_F(ActivityMenu, UntilSomebodyHasAScorePlayersStandByTheirLevelAlone) {
    for (const auto op : {Srv::RANKING_LOAD, Srv::RANKING_LOCAL_LOAD}) game.wire.Drop(op);
    Click("Menu/Safe/Bar/Toggles/Rank");
    for (const int best : {0, 100}) {
        SCOPED_TRACE(best);
        if (best) Click(ranking + "Where/Local");
        Push(best ? Srv::RANKING_LOCAL_LOAD : Srv::RANKING_LOAD, RankingOf({best, 0, 0}, -1));
        game.Wait(0.5);
        game.Picture(best ? "scores" : "levels");
        const std::string other = ranking + "List/Viewport/Content/Row3/";
        EXPECT_EQ(game.TextOf(other + "Score"), best ? "0" : "20");
        for (const std::string& part : {other + "Reached", ranking + "ScoreColumns", ranking + "Head/Note"})
            EXPECT_EQ(IsSeen(part), best > 0) << part;
        EXPECT_EQ(IsSeen(ranking + "LevelColumn"), best == 0);
    }
}

// The server's list may be older than what the game knows, so Place takes out his listed row and
// puts him in by his current score. The length stays at four: a newcomer with 120 pushes out the
// 70. On a tie the higher level leads, and at equal level he goes ahead, unless the server has
// already settled the order.
TEST(Board, PlacesThePlayerByHisNewerValues) {
    TestGame game;
    struct Case {
        const char* what;
        int listedAt, score, level;
        std::vector<int64_t> shown;
        std::optional<int> own;
        std::vector<int> told = {100, 90, 80, 70};
    };
    const Case cases[] = {
        {"has fallen", 0, 75, 20, {90, 80, 75, 70}, 2},
        {"new at the top", -1, 120, 1, {120, 100, 90, 80}, 0},
        {"tie, as far", 3, 90, 20, {100, 90, 90, 80}, 1},
        {"tie, not as far", 3, 90, 19, {100, 90, 90, 80}, 2},
        {"tie that the server knows", 2, 90, 20, {100, 90, 90, 80}, 2, {100, 90, 90, 80}},
        {"below all", -1, 5, 20, {100, 90, 80, 70}, std::nullopt},
    };
    for (const auto& [what, listedAt, score, level, shown, own, told] : cases) {
        SCOPED_TRACE(what);
        Board board = Board::Of(RankingOf(told, listedAt));
        board.Place({.score = score, .level = level});
        std::vector<int64_t> scores;
        for (const BoardRow& row : board.rows) scores.push_back(row.score);
        EXPECT_EQ(scores, shown);
        EXPECT_EQ(board.own, own);
    }
}

// Draws sixty masks so that the three kinds, on a mate, in the goal and on the field, turn up by
// chance. The place is checked in every draw, while collecting is tried once for each kind.
TEST(Carnival, AMaskStandsWhereItCanBeReachedAndIsTakenByItsOwnRule) {
    PlayedMatch game({.scene = 12, .levels = {11147}});
    ASSERT_TRUE(game.ReachDecision());
    CarnivalManager& carnival = CarnivalManager::Instance();
    EXPECT_FALSE(carnival.mask);
    const auto round = RoundOf(7);
    carnival.SetConfig(&round);

    PZ::BallDestInput& input = *game.Match().ballDestInput;
    HeroStarManager::Instance().Clear();   // or the only mate in sight carries one
    EngineMessages::MatchConfig level;
    std::set<std::string> seen;
    for (int draw = 0; draw < 60; ++draw) {
        const bool isPenalty = draw % 2;
        level.set_matchstate(isPenalty ? EngineMessages::Placement_Penalty : EngineMessages::Playing);
        carnival.GenerateForLevel(game.Match(), level);
        // Fetched anew in each draw, since GenerateForLevel may have replaced the mask of the draw
        // before.
        CarnivalMask& mask = *carnival.mask;
        EXPECT_FALSE(mask.Owner().IsActive()) << "nobody is asked yet";
        // Takes back the last decision and asks for another, because the mask appears only while
        // the player is being asked.
        input.TakeBackDecision();
        input.WaitInput(*input.CurrentInput);
        ASSERT_TRUE(mask.Owner().IsActive());
        const rt::Vec3 place = mask.Place().Position(),
                       picture = game.Match().PlayCamera()->WorldToViewport(place);
        EXPECT_FALSE(input.AngleTest(place)) << "between the lines";
        EXPECT_TRUE(picture.x > 0.05f && picture.x < 0.95f && picture.y > 0.15f && picture.y < 0.9f);
        // The mate is tested first, so a mask on a player who stands on the goal line still counts
        // as his. Penalties must never yield a mask on the open field.
        const std::string kind = mask.StickToPlayer ? "mate" : place.x == 55 ? "goal" : "field";
        EXPECT_FALSE(isPenalty && kind == "field");
        EXPECT_LE(std::abs(place.z), kind == "goal" ? 3.1f : 36);
        if (!seen.insert(kind).second) continue;

        SCOPED_TRACE(kind);
        game.Picture("mask_" + kind);
        // Lets the mask follow itself as if it were the ball, so the distance is zero. That is
        // enough for goal and field; a mate's mask needs his own player id, and the next id must
        // not take it.
        mask.BallTransform = mask.Owner();   // the ball is there
        game.Step();
        if (mask.StickToPlayer) {
            EXPECT_FALSE(mask.StickToPlayer->IsHero);
            const auto carrier = static_cast<int>(mask.StickToPlayer->PlayerData->playerid());
            carnival.TryCollect(carrier + 1);
            EXPECT_FALSE(mask.Collected);
            carnival.TryCollect(carrier);
        }
        carnival.ApplyCollection();
        game.Wait(1);
        EXPECT_EQ(mask.Owner().IsActive(), kind != "mate");
    }
    EXPECT_EQ(seen.size(), 3u);
    // One mask of each kind was collected, which also shows that the wrong player id added
    // nothing.
    EXPECT_EQ(carnival.CollectionCount, 3);
}

}   // namespace
