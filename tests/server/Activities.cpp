/*
 * Plays weekly contests and rankings through the messages a client would send, against a server
 * whose clock the tests move. The helpers wrap one request each: ScoreIn reports a total, AskAbout
 * fetches a board or claims a reward, and the guild helpers set up teams. Rounds are known by
 * their week number, so the tests count on from thisWeek. After a jump in time or a restart, a
 * player logs in again before asking further.
 */
#include "server/topics/boards/Activities.h"

#include <gmock/gmock.h>

#include "game/protocol/message.pb.h"
#include "server/topics/Accounts.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Weeks are counted from the Monday three days before the Unix epoch: (1780272000 + 3 * 86400) /
// (7 * 86400) = 2944 exactly.
constexpr int thisWeek = 2944;   // from Monday, 1 June 2026
constexpr double day = 86400;

// The same message asks for a board, a claim or the unclaimed rounds, so op and Answer have to
// belong together. If no such answer has come, value() throws and the test fails.
template <class Answer>
Answer AskAbout(TestPlayer& player, Srv::OpCode op, int round, int debug = 0) {
    Srv::CommonActivityIdentity identity;
    identity.set_id(round);
    identity.set_debug(debug);
    player.Send(op, identity);
    return player.Take<Answer>(op).value();
}

Srv::CommonActivityConfig LoadRound(TestPlayer& player, Srv::OpCode op, int debug = 0) {
    Srv::CommonActivityLoad load;
    load.set_debug(debug);
    player.Send(op, load);
    return player.Take<Srv::CommonActivityConfig>(op).value();
}

// Reports the player's whole total for the round, not points to be added, and reads no answer.
void ScoreIn(TestPlayer& player, Srv::OpCode op, int score, int round = thisWeek, int debug = 0) {
    Srv::CommonActivityProgress totals;
    totals.set_id(round);
    totals.set_score(score);
    totals.set_debug(debug);
    player.Send(op, totals);
}

std::vector<int> UnclaimedStars(TestPlayer& player, int debug = 0) {
    const auto answer =
        AskAbout<Srv::UnclaimedCommonActivities>(player, Srv::STAR_TOURNAMENT_UNCLAIMED, 0, debug);
    return {answer.ids().begin(), answer.ids().end()};
}

bool ClaimStars(TestPlayer& player, int round) {
    return AskAbout<Srv::CommonActivityClaimResult>(player, Srv::STAR_TOURNAMENT_CLAIM, round).success();
}

int FoundGuildNamed(TestPlayer& leader, const std::string& name) {
    Srv::CreateGuild request;
    request.mutable_baseinfo()->set_name(name);
    request.mutable_baseinfo()->set_recruitment(true);
    leader.Send(Srv::CREATE_GUILD, request);
    return leader.TakeLast<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO).value().guildid();
}

void JoinGuildNumber(TestWorld& world, TestPlayer& player, int guild, int level) {
    world.world->Get<server::Accounts>().SetLevel(server::AccountId{player.Id()}, level);
    Srv::JoinToGuild request;
    request.set_id(guild);
    player.Send(Srv::JOIN_GUILD, request);
}

TEST(Activities, RankTheHighestTotalOfTheRunningWeek) {
    TestWorld world;
    TestPlayer ada(world, "Ada"), bo(world, "Bo"), cy(world, "Cy"), di(world, "Di");
    EXPECT_THAT(di.Waiting(), IsEmpty()) << "nothing is pushed unasked";
    const auto config = LoadRound(ada, Srv::CARNIVAL_LOAD);
    EXPECT_EQ(config.id(), thisWeek);
    EXPECT_EQ(config.start_time(), 1780272000u);
    EXPECT_EQ(config.end_time(), config.start_time() + 7 * day);

    const auto op = Srv::CARNIVAL_SCORE_CHANGE;
    // The highest total stays: Ada rises from 2 to 5, and Cy keeps 9 after reporting 1. Bo and Ada
    // tie at 5, and he stays ahead because he got there first, even though he sends it again
    // later.
    ScoreIn(ada, op, 2);
    ScoreIn(bo, op, 5);
    ScoreIn(ada, op, 5);   // later than Bo
    ScoreIn(bo, op, 5);    // a repeat costs him nothing
    ScoreIn(cy, op, 9);
    ScoreIn(cy, op, 1);
    // None of Di's reports may count here: zero, a negative total, the week before, the week
    // after, a test round and another contest. That is why she has no rank at the end.
    ScoreIn(di, op, 0);
    ScoreIn(di, op, -4);
    ScoreIn(di, op, 7, thisWeek - 1);
    ScoreIn(di, op, 7, thisWeek + 1);
    ScoreIn(di, op, 7, thisWeek, 1);
    ScoreIn(di, Srv::STAR_TOURNAMENT_SCORE_CHANGE, 7);

    const auto board = AskAbout<Srv::CommonActivityLeaderboard>(ada, Srv::CARNIVAL_LEADERBOARD, thisWeek);
    EXPECT_THAT(board.hero_names(), ElementsAre("Cy", "Bo", "Ada"));
    EXPECT_THAT(board.scores(), ElementsAre(9, 5, 5));
    // Ranks start at 0, so 2 is the third place, and -1 stands for a player who is not on the
    // board.
    EXPECT_EQ(board.self_rank(), 2);
    ASSERT_EQ(board.rewards_size(), 3);
    EXPECT_EQ(board.rewards(2).rewards(0).amount(), 40);
    EXPECT_EQ(AskAbout<Srv::CommonActivityLeaderboard>(di, Srv::CARNIVAL_LEADERBOARD, thisWeek).self_rank(),
              -1);
}

TEST(Activities, OfferAnEndedWeekHoweverLateAndOnce) {
    TestWorld world;
    TestPlayer ada(world, "Ada"), bo(world, "Bo");
    // Ada reports 3 in five weeks running, and Bo beats her with 4 in the first. That gives her
    // four first places and one second, the medals expected further down.
    for (int week = 0; week < 5; ++week) {
        ScoreIn(ada, Srv::STAR_TOURNAMENT_SCORE_CHANGE, 3, thisWeek + week);
        if (week == 0) ScoreIn(bo, Srv::STAR_TOURNAMENT_SCORE_CHANGE, 4);
        EXPECT_FALSE(ClaimStars(ada, thisWeek + week)) << "it still runs";
        world.Jump(7 * day);
        ada.LogIn();
    }
    EXPECT_THAT(UnclaimedStars(ada),
                ElementsAre(thisWeek, thisWeek + 1, thisWeek + 2, thisWeek + 3, thisWeek + 4));
    for (const int week : {0, 2}) EXPECT_TRUE(ClaimStars(ada, thisWeek + week));
    // The restart shows that claims are stored: week 2 can't be claimed again, and weeks 0 and 2
    // stay off the list.
    world.Restart();
    ada.LogIn();
    EXPECT_FALSE(ClaimStars(ada, thisWeek + 2));
    EXPECT_THAT(UnclaimedStars(ada), ElementsAre(thisWeek + 1, thisWeek + 3, thisWeek + 4));

    FoundGuildNamed(ada, "Owls");
    // In the first pass week 5 still runs, so her lead gives no medal and she has 4 firsts. The
    // jump ends that week, and the second pass finds 5.
    for (const int firsts : {4, 5}) {   // a lead counts when its week is over
        ScoreIn(ada, Srv::CARNIVAL_SCORE_CHANGE, 1, thisWeek + 5);
        ada.Send(Srv::GET_MY_GUILDINFO);
        EXPECT_THAT(ada.Take<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO)->members(0).medalcounts(),
                    ElementsAre(firsts, 1, 0));
        world.Jump(7 * day);
        ada.LogIn();
    }
}

TEST(Activities, EndEarlyOnlyTheirTestRounds) {
    TestWorld world;
    TestPlayer ada(world, "Ada");
    // A test round runs beside the real one under the same number, told apart only by debug.
    for (const int debug : {0, 1}) ScoreIn(ada, Srv::STAR_TOURNAMENT_SCORE_CHANGE, 3, thisWeek, debug);
    Srv::CommonActivityIdentity round;
    round.set_id(thisWeek);
    ada.Send(Srv::STAR_TOURNAMENT_FORCE_SETTLE, round);
    EXPECT_THAT(ada.Waiting(), IsEmpty());
    round.set_debug(1);
    // The second press names a round that is already over and must not end the next one, so the
    // test round moves on by one week, not two.
    for (int press = 0; press < 2; ++press) ada.Send(Srv::STAR_TOURNAMENT_FORCE_SETTLE, round);

    EXPECT_EQ(LoadRound(ada, Srv::STAR_TOURNAMENT_LOAD, 1).id(), thisWeek + 1);
    EXPECT_THAT(UnclaimedStars(ada, 1), ElementsAre(thisWeek));
    EXPECT_EQ(LoadRound(ada, Srv::STAR_TOURNAMENT_LOAD).id(), thisWeek);
    EXPECT_THAT(UnclaimedStars(ada), IsEmpty());
}

TEST(Activities, LeaveEachStarWithTheGuildItWasWonIn) {
    TestWorld world;
    TestPlayer ada(world, "Ada"), bo(world, "Bo"), cy(world, "Cy"), stranger(world, "Di");
    const int owls = FoundGuildNamed(ada, "Owls"), foxes = FoundGuildNamed(bo, "Foxes");
    JoinGuildNumber(world, cy, owls, 30);
    const auto op = Srv::TEAM_TOURNAMENT_SCORE_CHANGE;
    // Cy earns 3 for Owls, and his total of 4 after the move adds only the difference of 1 to
    // Foxes. Di's 50 belong to no guild and appear on no team.
    ScoreIn(ada, op, 1);
    ScoreIn(bo, op, 10);
    ScoreIn(cy, op, 1);
    ScoreIn(cy, op, 3);
    ScoreIn(stranger, op, 50);
    cy.Send(Srv::EXIT_GUILD);
    JoinGuildNumber(world, cy, foxes, 30);
    ScoreIn(cy, op, 4);

    const auto boardOf = [](TestPlayer& player) {
        return AskAbout<Srv::CommonActivityLeaderboard>(player, Srv::TEAM_TOURNAMENT_LEADERBOARD, thisWeek);
    };
    EXPECT_THAT(boardOf(ada).team_scores(), ElementsAre(10 + 1, 1 + 3));
    EXPECT_THAT(boardOf(ada).hero_names(), ElementsAre("Cy", "Ada"));
    EXPECT_EQ(boardOf(cy).self_team_rank(), 0);
    EXPECT_THAT(boardOf(cy).scores(), ElementsAre(10, 1));
    EXPECT_EQ(boardOf(stranger).self_team_rank(), -1);
    EXPECT_THAT(boardOf(stranger).hero_names(), IsEmpty());
    // While the week runs, Cy is ranked with his present guild, Foxes. Once it is over he belongs
    // with Owls, where he won 3 against 1.
    world.Jump(7 * day);
    cy.LogIn();
    EXPECT_EQ(boardOf(cy).self_team_rank(), 1) << "he is paid with the guild that he has won most for";

    // Foxes lose both their members here, yet the ended week keeps their first place and their
    // name.
    for (TestPlayer* fox : {&cy, &bo}) fox->Send(Srv::EXIT_GUILD);
    EXPECT_EQ(boardOf(ada).self_team_rank(), 1) << "no second winner when the first has ended";
    EXPECT_EQ(boardOf(bo).self_team_rank(), 0);
    EXPECT_EQ(boardOf(bo).teams(0).name(), "Foxes");
}

TEST(Boards, ListTheBestHundredByLeagueThenLevelAndGuildsByTheirLevels) {
    TestWorld world;
    // A deque doesn't move its elements when it grows at the end, so players stay where they were
    // built.
    std::deque<TestPlayer> players;
    for (int number = 0; number < 102; ++number) players.emplace_back(world, "P" + std::to_string(number));
    const int owls = FoundGuildNamed(players[1], "Owls");
    FoundGuildNamed(players[0], "Foxes");
    JoinGuildNumber(world, players[100], owls, 40);
    // A single league point puts P101 ahead of P100 with level 40. The other hundred players share
    // the 98 places left, and P99 gets none.
    ScoreIn(players[101], Srv::CHAMPION_LEAGUE_SCORE_CHANGE, 1);

    players[100].Send(Srv::RANKING_LOCAL_LOAD);
    const auto board = players[100].Take<Srv::Ranking>(Srv::RANKING_LOCAL_LOAD).value();
    ASSERT_EQ(board.names_size(), 100);
    EXPECT_EQ(board.profilepics_size(), 100);
    EXPECT_EQ(board.names(0), "P101");
    EXPECT_EQ(board.self_rank(), 1);
    EXPECT_EQ(board.guilds(1), "Owls");
    players[99].Send(Srv::RANKING_LOAD);
    EXPECT_EQ(players[99].Take<Srv::Ranking>(Srv::RANKING_LOAD)->self_rank(), -1);

    players[0].Send(Srv::GUILD_RANKING_LOAD);
    const auto guilds = players[0].Take<Srv::GuildRanking>(Srv::GUILD_RANKING_LOAD).value();
    // Owls add up the founder's 21 and the 40 of P100, while Foxes have only their founder's 21.
    EXPECT_THAT(guilds.scores(), ElementsAre(21 + 40, 21));
    EXPECT_EQ(guilds.self_rank(), 1);
    EXPECT_EQ(guilds.self_score(), 21);
}

}   // namespace
