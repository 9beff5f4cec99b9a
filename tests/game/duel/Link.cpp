// The duel's link by itself, without lobby or match.
#include <gmock/gmock.h>

#include <cmath>

#include "game/duel/PvpFallbackLevels.h"
#include "game/duel/PvpFlags.h"
#include "game/duel/PvpLocalResume.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/GameTime.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/Script.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/duel/DuelWire.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class DuelLink : public testing::Test, public OpenedGame {
protected:
    // PvpNet is set up before the link connects, and no test body runs until the server is
    // reachable.
    void SetUp() override {
        ReachStartPage();
        PvpNet::Init();
        ServerLink::Connect();
        ASSERT_TRUE(WaitUntil(ServerLink::IsServerReachable));
    }
    /// In real time, like all that a duel waits for.
    void Wait(double seconds) { Step(static_cast<int>(std::lround(seconds / frameLength))); }
    /// Into a duel of which the server knows nothing.
    void Pair(int64_t matchId) {
        Srv::PvpMatchFound found;
        found.set_match_id(matchId);
        found.set_state(Srv::PVP_MATCH_STATE_WAITING);
        wire.Tell(Srv::PVP_MATCH_FOUND, found);
        Step();
    }
    // Scores and tiers are fixed, whatever the result: even a win is told with 20 to 23. The game
    // therefore has to go by the result field, and later expectations use these numbers.
    void TellResult(int64_t matchId, int result, int reason = Srv::PVP_END_NORMAL) {
        Srv::PvpMatchResult end;
        end.set_match_id(matchId);
        end.set_result(result);
        end.set_reason(reason);
        end.set_tier_before(2);
        end.set_tier_after(2);
        end.set_my_score(20);
        end.set_opponent_score(23);
        end.set_opponent_is_bot(true);
        wire.Tell(Srv::PVP_MATCH_RESULT, end);
        Step();
    }
    // Selects by the beginning of the details, where the event's name stands. The list grows over
    // the whole test, so callers compare sizes before and after.
    static std::vector<std::string> Events(std::string_view name) {
        std::vector<std::string> events;
        for (const auto& [operation, details] : rt::ServiceScript::Calls())
            if (operation == "analytics.event" && details.starts_with(name)) events.push_back(details);
        return events;
    }

    // As a member it is built after the OpenedGame base and destroyed before it, and it is there
    // when SetUp connects.
    DuelWire wire;
};

TEST_F(DuelLink, NumbersItsReportsAboveTheServersAndCountsDownOnTheSteadyClock) {
    Pair(77);
    // The server has seen report 7, so the next one must be number 8.
    wire.TellState(77, 10'000, 7);
    Step();
    PvpNet::ReportScore(5);
    Step(1, 1.5);
    EXPECT_EQ(Framing::Pack(Srv::PVP_SCORE_REPORT, wire.sent.back().second),
              std::string("\x08\x00\x91\x2c\x08\x4d\x10\x08\x18\x05", 10));
    EXPECT_EQ(PvpNet::Session().RemainingMsNow(), 8500);
    // Sets the wall clock back by an hour, which must not lengthen the duel. The time left stays
    // at 10000 - 1500 = 8500.
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() - 3'600'000);
    EXPECT_EQ(PvpNet::Session().RemainingMsNow(), 8500);
    // This is two seconds more than were left, and the remainder stops at 0 instead of turning
    // negative.
    Step(1, 10.5);
    EXPECT_EQ(PvpNet::Session().RemainingMsNow(), 0);

    // A lower number from the server does not set the count back: after 8 comes 9, though it tells
    // 2. At INT32_MAX the number stays where it is rather than overflow.
    for (const auto& [told, next] : {std::pair{2, 9}, {INT32_MAX, INT32_MAX}}) {
        wire.TellState(77, 0, told);
        Step();
        PvpNet::ReportScore(5);
        Step();
        EXPECT_EQ(wire.LastSent<Srv::PvpScoreReport>(Srv::PVP_SCORE_REPORT).seq(), next);
    }
}

TEST_F(DuelLink, HearsOnlyItsOwnDuelAndKeepsItsFirstResult) {
    int results = 0;
    PvpNet::OnMatchResult() += {nullptr, [&](const Srv::PvpMatchResult&) { ++results; }};
    // No duel exists yet, so a result for match 0 must not be taken for one of an empty session.
    TellResult(0, Srv::PVP_RESULT_WIN);
    Pair(77);
    // News of duel 78 must neither start nor end duel 77, which goes on waiting without a start
    // marker.
    wire.TellState(78, 5000);
    TellResult(78, Srv::PVP_RESULT_WIN);
    EXPECT_TRUE(PvpNet::Session().IsWaiting());
    EXPECT_FALSE(rt::Settings::Has("pvpstart"));
    wire.TellState(77, 5000);
    Step();
    EXPECT_EQ(rt::Settings::GetString("pvpstart"), "77");

    TellResult(77, Srv::PVP_RESULT_LOSS);
    // The second result contradicts the first and must be ignored. The late reconnect answer and
    // state that follow must not revive the finished duel either.
    TellResult(77, Srv::PVP_RESULT_WIN);
    Srv::PvpReconnectResponse late;
    late.mutable_match()->set_match_id(77);
    wire.Tell(Srv::PVP_RECONNECT_RESPONSE, late);
    wire.TellState(77, 5000);
    // From here on only what is sent after the end is counted, so a single heartbeat in the next
    // five seconds would show.
    wire.sent.clear();
    Wait(5);
    EXPECT_EQ(results, 1);
    ASSERT_TRUE(PvpNet::Session().Result);
    EXPECT_EQ(PvpNet::Session().Result->result(), Srv::PVP_RESULT_LOSS);
    EXPECT_FALSE(rt::Settings::Has("pvpstart"));
    EXPECT_EQ(wire.CountSent(Srv::PVP_HEARTBEAT), 0);

    // Once the duel has been left, a match found message that still comes in must not open a new
    // one.
    PvpNet::LeaveMatch();
    Pair(79);
    EXPECT_FALSE(PvpNet::Session().Active());
}

TEST_F(DuelLink, AsksFiveTimesMoreForALevelThatFailsOrIsUnknown) {
    Pair(77);
    for (const int rounds : {1, 2}) {
        PvpNet::RequestNextLevel(3);   // the server refuses a stranger every time
        Wait(12);
        // One request and five repeats make 6 per round. The record is not cleared, so the second
        // round must reach 12, which shows that a new request gets its full number of repeats
        // again.
        EXPECT_EQ(wire.CountSent(Srv::PVP_NEXT_LEVEL_REQUEST), rounds * (1 + 5));
    }

    // Requests no longer reach the server, so the levels told below are the only answers.
    wire.Drop(Srv::PVP_NEXT_LEVEL_REQUEST);
    int index = 4;
    // A level the game does not know counts as no answer: it is not stored and the asking goes on.
    // Each round uses an index of its own, and the known level 13000 ends the asking after two
    // requests.
    for (const int unknown : {999'999, 0, -5}) {
        wire.sent.clear();
        wire.TellLevel(index, unknown);
        Wait(2);
        EXPECT_FALSE(PvpNet::Session().GetLevel(index));
        wire.TellLevel(index++, 13000);
        Wait(4);
        EXPECT_EQ(wire.CountSent(Srv::PVP_NEXT_LEVEL_REQUEST), 2) << unknown;
    }
}

TEST_F(DuelLink, HintsAtASlowAnswerUntilItIsForgottenUnlessTheHintIsHeld) {
    wire.Drop(Srv::PVP_LOAD_INFO_RESPONSE);
    // The hint must appear between 2.4 and 2.6 seconds of waiting. At 10.1 seconds the unanswered
    // request is forgotten and the hint goes with it, unless it is held.
    for (const bool isHeld : {false, true}) {
        PvpNet::SetWeakHintHold(isHeld);
        PvpNet::LoadInfo();
        Wait(2.4);
        EXPECT_FALSE(Win_WeakConnection::IsShowing());
        Wait(0.2);
        EXPECT_TRUE(Win_WeakConnection::IsShowing());
        Wait(7.5);
        EXPECT_EQ(Win_WeakConnection::IsShowing(), isHeld);
    }
    // A lost connection takes away even the hint that is still held from the second round.
    wire.Cut();
    Step(3);
    EXPECT_FALSE(Win_WeakConnection::IsShowing());
}

TEST_F(DuelLink, TellsOnceThatTheServerKnowsTheDuelNoMore) {
    Pair(77);
    int rejections = 0;
    PvpNet::OnReconnectTimedOut() += {nullptr, [&] { ++rejections; }};
    // While no connection comes about, nobody can say that the duel is gone. The same holds for
    // requests that get no reply, so rejections must still be 0 after both waits.
    wire.Refuse();
    PvpNet::EnsureReconnecting();
    Wait(20);
    wire.Refuse(false);
    wire.Drop(Srv::PVP_RECONNECT_REQUEST);
    Wait(9);
    EXPECT_EQ(wire.CountSent(Srv::PVP_RECONNECT_REQUEST), 3);   // every four seconds
    EXPECT_EQ(rejections, 0);
    // Now the server hears the request and answers that it does not know duel 77. Ten seconds
    // leave room for a repeat, yet the listener may be called only once.
    wire.Drop(Srv::PVP_RECONNECT_REQUEST, false);
    Wait(10);
    EXPECT_EQ(rejections, 1);

    rt::Frame::Focus(false);
    rt::Frame::Focus(true);   // nobody listens for this loss
    Wait(0.5);
    EXPECT_FALSE(PvpNet::Session().Active());
}

TEST_F(DuelLink, TellsAnalyticsHowEachDuelHasEnded) {
    const struct {
        int result, reason;
        const char* told;   // none: no event
    } ends[] = {
        {Srv::PVP_RESULT_WIN, Srv::PVP_END_NORMAL, "result=2"},
        {Srv::PVP_RESULT_DRAW, Srv::PVP_END_NORMAL, "result=1"},
        {Srv::PVP_RESULT_LOSS, Srv::PVP_END_NORMAL, "tier_diff=9905 score_player=20 score_diff=9997"},
        {Srv::PVP_RESULT_LOSS, Srv::PVP_END_ESCAPE, "result=3"},
        {Srv::PVP_RESULT_WIN, Srv::PVP_END_ESCAPE, "result=5"},
        {Srv::PVP_RESULT_WIN, Srv::PVP_END_DISCONNECT, "result=4"},
        {Srv::PVP_RESULT_LOSS, Srv::PVP_END_DISCONNECT, nullptr},
        {Srv::PVP_RESULT_NONE, Srv::PVP_END_ESCAPE, nullptr},
    };
    int matchId = 0;
    for (const auto& [result, reason, told] : ends) {
        const size_t before = Events("pvp_game_end").size();
        // A new id for each row keeps its result from being ignored as a repetition of the last
        // one.
        Pair(++matchId);
        TellResult(matchId, result, reason);
        ASSERT_EQ(Events("pvp_game_end").size(), before + (told ? 1 : 0)) << matchId;
        // back() needs an event to be there already, so a row that expects none must not come
        // first in the table.
        EXPECT_THAT(Events("pvp_game_end").back(), HasSubstr(told ? told : ""));
    }
    // The tier event is expected once for all eight duels, not once for each.
    EXPECT_THAT(Events("pvp_real_tier"), ElementsAre(HasSubstr("tier=4")));
    EXPECT_EQ(rt::Settings::GetInt("pvp_best_tier_win"), 2);
    EXPECT_EQ(rt::Settings::GetInt("pvp_best_tier_lose"), 2);
}

TEST_F(DuelLink, PicksEachFallbackLevelOnceAndAnEasierOneInTheLastSeconds) {
    Pair(77);
    // Each row gives the time left, the tier of the match and the tier to pick from. At 12 seconds
    // tier 3 stays 3, at 10 it drops to 2; tier 1 cannot drop, and -4 is raised to 1.
    for (const auto& [remainingMs, matchTier, tier] :
         {std::array{12'000, 3, 3}, {10'000, 3, 2}, {5000, 1, 1}, {50'000, -4, 1}}) {
        wire.TellState(77, remainingMs);
        Step();
        // Forgets the picks of the row before, so the whole list is available again.
        PvpFallbackLevels::ResetForMatch();
        const std::vector<int> levels = PvpFallbackLevels::GetTierList(tier);
        std::vector<int> picked;
        while (picked.size() < levels.size()) picked.push_back(PvpFallbackLevels::Pick(matchTier).value());
        // As many picks as the list is long must yield each level once, in any order. One more
        // pick must then repeat a level of the same list instead of coming back empty.
        EXPECT_THAT(picked, testing::UnorderedElementsAreArray(levels));
        EXPECT_THAT(levels, testing::Contains(PvpFallbackLevels::Pick(matchTier).value()));
    }
    EXPECT_TRUE(PvpFallbackLevels::Pick(INT32_MAX));
}

TEST_F(DuelLink, ATicketComesBackOnlyOnlineAndOneAtATime) {
    EasySave::SetInt(PvpTickets::CountKey, 2);
    // Lets hours pass and then sets the network's time, where a default value stands for not
    // knowing it. The remaining wait is asked before the count, so the count includes whatever
    // that call has changed.
    const auto after = [&](int hours, bool knowsTime) {
        rt::ClockDriver::AdvanceRealTime(hours * 3600);
        PZ::Utils::SetNetworkTime(knowsTime ? PZ::Utils::GetUtcTime(uint32_t(rt::Clock::UtcSeconds()))
                                            : PZ::Utils::sys_seconds());
        const std::string text = PZ::PvpFlags::PvpCDRemain();
        return std::pair(PvpTickets::Count(), text);
    };
    EXPECT_EQ(after(0, true), std::pair(2, std::string("3H 0M")));
    EXPECT_EQ(after(2, true).first, 2);
    // Forty hours without the network's time bring nothing. Once it is known again, a single
    // ticket is added for all 42 hours and the wait starts anew at three hours.
    EXPECT_EQ(after(40, false).first, 2);
    EXPECT_EQ(after(0, true), std::pair(3, std::string("3H 0M")));

    const int64_t now = rt::Clock::UtcMilliseconds();
    // The clock runs 400 days ahead while a wait is noted, then returns. The product needs 64
    // bits, as 400 times 86400000 does not fit into an int.
    rt::ClockDriver::SetUtc(now + 400 * int64_t{86'400'000});
    after(0, true);
    rt::ClockDriver::SetUtc(now);
    EXPECT_EQ(after(0, true).second, "3H 0M") << "the last wait was noted by a clock that was ahead";
}

TEST_F(DuelLink, OnlyTheNetworksTimeEndsASeason) {
    ABTestSave::SetString("pvp_duration", "2026-5-1,2026-7-31");
    EasySave::SetInt("pvp_bonus_rank", 4);
    // The device's clock is set to the given date in every case, so only the network's time makes
    // the difference. The saved rank tells whether the season was closed: 4 is kept, 1 means it
    // was reset.
    const auto rankAt = [](const char* date, bool knowsTime) {
        const PZ::Utils::sys_seconds time = PZ::Utils::StringToDate(date);
        PZ::Utils::SetNetworkTime(knowsTime ? time : PZ::Utils::sys_seconds());
        rt::ClockDriver::SetUtc(time.time_since_epoch().count() * 1000);
        EXPECT_FALSE(PZ::PvpFlags::PvpEnable());
        return EasySave::GetInt("pvp_bonus_rank", 0);
    };
    EXPECT_EQ(rankAt("1999-1-1", false), 4);
    EXPECT_EQ(rankAt("2026-8-1", false), 4);
    EXPECT_EQ(rankAt("2026-8-1", true), 1);
}

TEST_F(DuelLink, TheOwnCardCanBeDrawnAndOneWithAnUnknownFaceCannot) {
    Srv::ProfilePicInfo card = PvpProtoUtil::BuildMyProfilePic();
    const auto look = PvpProtoUtil::TryToLocalProfile(card);
    ASSERT_TRUE(look);
    // Turning the card into a local look and back must give the same bytes, so nothing may be lost
    // on the way.
    EXPECT_EQ(PvpProtoUtil::ToServerProfile(*look).SerializeAsString(), card.SerializeAsString());
    // The hair's id is an existing one but names no face, and the whole card has to be refused for
    // it.
    card.set_faceid(card.hairid());
    EXPECT_FALSE(PvpProtoUtil::TryToLocalProfile(card));
}

TEST(DuelMarker, OfAKilledGameIsALossAtTheNextStartAndOnlyOnce) {
    // The first id exceeds 32 bits, so the marker must be read as a 64-bit number. An unreadable
    // marker gives no loss, and the default Loss then supplies the 0.
    for (const auto& [marker, lost] :
         {std::pair<const char*, int64_t>{"5000000077", 5'000'000'077}, {"x", 0}}) {
        OpenedGame game;
        // Written before the start page is reached, as if an earlier run had left it behind.
        rt::Settings::SetString("pvpstart", marker);
        game.ReachStartPage();
        // A duel begun in this run must not count as lost when the launch check runs again; the
        // loss handed out is still that of the old marker.
        PvpLocalResume::MarkStarted(78);   // of this run
        PvpLocalResume::CheckOnLaunch();
        EXPECT_EQ(PvpLocalResume::ConsumePendingLoss().value_or(PvpLocalResume::Loss()).matchId, lost);
        EXPECT_FALSE(PvpLocalResume::ConsumePendingLoss());
    }
}

}   // namespace
