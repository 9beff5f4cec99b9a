/*
 * Plays duels between scripted players through the server's messages and checks pairing, time
 * limits, results and ladder places. A Duellist sends requests and takes the answers; TakePairing
 * stores the duel's id, which Say then writes into each later message, so a pairing has to be
 * taken before a player can speak inside his duel. DuelArena holds one world with Ada and Bo and
 * moves its time second by second along with their heartbeats. The tests move time by hand, so
 * they can check a limit from both sides. The ladder is tested both by booking results directly
 * and by playing whole duels.
 */
#include <gmock/gmock.h>

#include <climits>
#include <set>

#include "game/protocol/DuelVersion.h"
#include "game/protocol/message.pb.h"
#include "server/topics/duels/Ladder.h"
#include "tests/TestGame.h"
#include "tools/common/wire/DuelEvening.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto duelVoid = Srv::PVP_RESULT_NONE, duelLost = Srv::PVP_RESULT_LOSS;
constexpr auto duelDrawn = Srv::PVP_RESULT_DRAW, duelWon = Srv::PVP_RESULT_WIN;

struct Duellist : TestPlayer {
    using TestPlayer::TestPlayer;

    void Seek() { Send(Srv::PVP_MATCH_REQUEST, DuelRequest()); }
    // The pairing may be waiting already or come with one of the next two ticks of 0.1 seconds;
    // after that value() throws and the test fails.
    Srv::PvpMatchFound TakePairing() {
        auto found = Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND);
        for (int tick = 0; tick < 2 && !found; ++tick) {
            world.Pass(0.1);
            found = Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND);
        }
        duel = found.value().match_id();
        return *found;
    }
    /// Every message of a duel begins with its id.
    void Say(Srv::OpCode op) { Say(op, Srv::PvpHeartbeat()); }
    // The message is taken by value because the id is written into the copy. The overload above
    // uses a heartbeat as the body for any op that needs no more than the id.
    template <class Message>
    void Say(Srv::OpCode op, Message message) {
        message.set_match_id(duel);
        Send(op, message);
    }
    // Numbers start at 1 and go on across duels and logins, since nothing here resets them. A test
    // that wants to send number 5 sets seq to 4 first.
    void Score(int score) {
        Srv::PvpScoreReport report;
        report.set_seq(++seq);
        report.set_raw_score(score);
        Say(Srv::PVP_SCORE_REPORT, report);
    }
    Srv::PvpNextLevelResponse Level(int index) {
        Srv::PvpNextLevelRequest request;
        request.set_index(index);
        Say(Srv::PVP_NEXT_LEVEL_REQUEST, request);
        return Take<Srv::PvpNextLevelResponse>(Srv::PVP_NEXT_LEVEL_RESPONSE).value();
    }
    // This uses up the older states too, so a later count of the waiting messages starts anew.
    Srv::PvpGameState State() { return TakeLast<Srv::PvpGameState>(Srv::PVP_GAME_STATE).value(); }
    std::optional<Srv::PvpMatchResult> Result() { return Take<Srv::PvpMatchResult>(Srv::PVP_MATCH_RESULT); }
    Srv::PvpPlayerStats Stats() {
        Send(Srv::PVP_LOAD_INFO_REQUEST);
        return TakeLast<Srv::PvpLoadInfoResponse>(Srv::PVP_LOAD_INFO_RESPONSE).value().stats();
    }
    Srv::PvpHistoryResponse History(int count = 20) {
        Srv::PvpHistoryRequest request;
        request.set_count(count);
        Send(Srv::PVP_HISTORY_REQUEST, request);
        return Take<Srv::PvpHistoryResponse>(Srv::PVP_HISTORY_RESPONSE).value();
    }
    // Type 1 puts the player at a place on the ladder, type 2 starts him afresh. The code is
    // returned as it stands, so that a test can expect a refusal.
    int Cheat(int type, int tier = 0, int division = 0, int stars = 0) {
        Srv::PvpCheatRequest request;
        request.set_type(type);
        request.set_tier(tier);
        request.set_sub_tier(division);
        request.set_stars(stars);
        Send(Srv::PVP_CHEAT_REQUEST, request);
        return Take<Srv::PvpCheatResponse>(Srv::PVP_CHEAT_RESPONSE).value().code();
    }

    int64_t duel = 0;
    int seq = 0;
    // The link stays open, but DuelArena::Pass sends no heartbeat for it. Such a player loses
    // after 25 seconds, against 20 for a closed link.
    bool isSilent = false;
};

struct DuelArena {
    explicit DuelArena(server::Settings settings = {.pvpCheatEnable = true}) : world(std::move(settings)) {}

    // Both must seek before either takes his pairing, since TakePairing waits for just two ticks.
    // Taking both gives each player the duel's id.
    void Pair() {
        for (Duellist* one : {&ada, &bo}) one->Seek();
        for (Duellist* one : {&ada, &bo}) one->TakePairing();
    }
    void BothSay(Srv::OpCode op) {
        for (Duellist* one : {&ada, &bo}) one->Say(op);
    }
    // Both must be ready before there is play. Telling the start is a step of its own, because a
    // cancel between the two can still leave the duel void.
    void KickOff() {
        BothSay(Srv::PVP_READY);
        BothSay(Srv::PVP_GAME_STARTED);
    }
    // Heartbeats follow each single second, so that a long span does not look like a lost link. A
    // bare world.Pass sends none.
    void Pass(int seconds) {
        while (seconds-- > 0) {
            world.Pass(1);
            for (Duellist* one : {&ada, &bo})
                if (!one->isSilent) one->Say(Srv::PVP_HEARTBEAT);
        }
    }

    // The world comes first because the players are built on it and must be gone before it. Ada
    // comes before Bo, which makes them accounts 1 and 2, as later tests expect. The structured
    // bindings in the tests follow this order too.
    TestWorld world;
    Duellist ada{world, "Ada"}, bo{world, "Bo"};
};

TEST(Duels, EndAsTheRulesSayAndNotBefore) {
    // Each case starts from a fresh pair in which nobody is ready yet. After play has set the
    // scene, the result must come in the last of the given seconds: for 105 there is none after
    // 104 and one after 105.
    struct Case {
        const char* what;
        void (*play)(DuelArena&);
        int seconds;   // from then until the result
        Srv::PvpResult ada, bo;
        Srv::PvpEndReason reason;
    };
    constexpr auto normal = Srv::PVP_END_NORMAL, escape = Srv::PVP_END_ESCAPE, gone = Srv::PVP_END_DISCONNECT;
    // clang-format off
    const Case cases[] = {
        {"both done, one just early", [](DuelArena& a) {
            // Ada is done with 40 at second 99. Bo goes on until 102, past the 100 of play but
            // within the 5 of grace, so his 50 counts. With both done the result comes at once.
            a.KickOff(), a.Pass(99), a.ada.Score(40), a.bo.Score(30), a.ada.Say(Srv::PVP_GAME_FINISH);
            a.Pass(3), a.bo.Score(50), a.bo.Say(Srv::PVP_GAME_FINISH);
         }, 0, duelLost, duelWon, normal},
        {"there, but never done", [](DuelArena& a) { a.KickOff(); }, 105, duelDrawn, duelDrawn, normal},
        {"done, then gone", [](DuelArena& a) {
            // Bo never says that he is done, so the duel runs until 105 in spite of Ada's finish.
            // Her score stands although her link is gone.
            a.KickOff(), a.Pass(100), a.ada.Score(10), a.ada.Say(Srv::PVP_GAME_FINISH), a.ada.HangUp();
         }, 5, duelWon, duelLost, normal},
        {"cancel that crossed the pairing", [](DuelArena& a) {
            // Sent without a duel's id, as by a player who has not yet heard of the pairing. The
            // second cancel must not bring a second result.
            a.ada.Send(Srv::PVP_CANCEL_MATCH), a.ada.Send(Srv::PVP_CANCEL_MATCH);
         }, 0, duelVoid, duelVoid, escape},
        {"cancel while loading", [](DuelArena& a) {
            a.BothSay(Srv::PVP_READY), a.bo.Say(Srv::PVP_GAME_STARTED), a.ada.Say(Srv::PVP_CANCEL_MATCH);
         }, 0, duelVoid, duelVoid, escape},
        {"cancel after a level, the kick-off untold", [](DuelArena& a) {
            // Ada has not told of the kick-off, but a finished level shows that she is playing, so
            // the cancel costs her the duel instead of voiding it as in the case above.
            a.BothSay(Srv::PVP_READY), a.ada.Say(Srv::PVP_SUB_LEVEL_FINISH), a.ada.Say(Srv::PVP_CANCEL_MATCH);
         }, 0, duelLost, duelWon, escape},
        {"escape while waiting", [](DuelArena& a) { a.bo.Say(Srv::PVP_ESCAPE); }, 0, duelVoid, duelVoid, escape},
        {"escape while ahead", [](DuelArena& a) {
            a.KickOff(), a.bo.Score(20), a.bo.Say(Srv::PVP_ESCAPE);
         }, 0, duelWon, duelLost, escape},
        {"one ready", [](DuelArena& a) { a.Pass(9), a.bo.Say(Srv::PVP_READY); }, 35, duelVoid, duelVoid, gone},
        {"none ready", [](DuelArena&) {}, 90, duelVoid, duelVoid, gone},
        {"link closed", [](DuelArena& a) { a.KickOff(), a.ada.HangUp(); }, 20, duelLost, duelWon, gone},
        {"link silent", [](DuelArena& a) { a.KickOff(), a.ada.isSilent = true; }, 25, duelLost, duelWon, gone},
        {"only time in play counts", [](DuelArena& a) {
            // Bo is ready after 30 seconds, within the 35 that the first one waits. Had Ada's
            // absence counted from her hang-up, she would have lost right then; her 20 seconds
            // start with the play.
            a.ada.Say(Srv::PVP_READY), a.ada.HangUp(), a.Pass(30), a.bo.Say(Srv::PVP_READY);
         }, 20, duelLost, duelWon, gone},
        {"back in time, twice", [](DuelArena& a) {
            a.KickOff(), a.ada.Score(10);
            // Twice 18 seconds away is more than 20, so the allowance must start anew with each
            // return. Two rounds of 18 + 2 take 40 seconds, which leaves 65 until 105.
            for (int absence = 0; absence < 2; ++absence) a.ada.HangUp(), a.Pass(18), a.ada.LogIn(), a.Pass(2);
         }, 65, duelWon, duelLost, normal},
        {"ahead, but away at the end", [](DuelArena& a) {
            // Her 20 seconds would end at 115, after the duel itself at 105, so the score decides
            // and not the absence.
            a.KickOff(), a.Pass(95), a.ada.Score(90), a.ada.HangUp();
         }, 10, duelWon, duelLost, normal},
        {"behind, and away at the end", [](DuelArena& a) {
            a.KickOff(), a.Pass(95), a.bo.Score(10), a.ada.HangUp();
         }, 10, duelLost, duelWon, normal},
        {"both away", [](DuelArena& a) { a.KickOff(), a.ada.HangUp(), a.bo.HangUp(); }, 20, duelLost, duelLost, gone},
        {"his lobby is back", [](DuelArena& a) {
            // In "back in time, twice" heartbeats follow the login and the duel goes on. Here a
            // request for the stats follows it, and the duel is lost at once, early enough for the
            // answer to count it.
            a.KickOff(), a.ada.LogIn();
            EXPECT_EQ(a.ada.Stats().total_losses(), 1);
         }, 0, duelLost, duelWon, gone},
        {"he seeks again", [](DuelArena& a) { a.KickOff(), a.bo.LogIn(), a.bo.Seek(); }, 0, duelWon, duelLost, gone},
    };
    // clang-format on
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        DuelArena arena;
        arena.Pair();
        one.play(arena);
        if (one.seconds > 0) {
            arena.Pass(one.seconds - 1);
            EXPECT_FALSE(arena.ada.Result() || arena.bo.Result());
            arena.Pass(1);
        }
        // Cases of 0 seconds get their result within this tick.
        arena.world.Pass(0.1);

        for (auto [player, result] : {std::pair{&arena.ada, one.ada}, {&arena.bo, one.bo}}) {
            auto told = player->Result();
            if (!told) {   // he was away, and asks
                player->LogIn();
                player->Say(Srv::PVP_RECONNECT_REQUEST);
                told = player->Result();
            }
            ASSERT_TRUE(told);
            EXPECT_EQ(told->result(), result);
            EXPECT_EQ(told->reason(), one.reason);
            // Each player is told once, and a void duel leaves no entry in the history.
            EXPECT_FALSE(player->Result());
            EXPECT_EQ(player->History().entries_size(), result == duelVoid ? 0 : 1);
        }
    }
}

TEST(Duels, PairTwoPeopleWhoSeeEachOtherAndPlayTheSameLevels) {
    DuelArena arena;
    auto& [world, ada, bo] = arena;
    Duellist stranger(world, "Cy");
    const auto code = [](Duellist& one) {
        return one.Take<Srv::PvpMatchResponse>(Srv::PVP_MATCH_RESPONSE).value().code();
    };
    // Cy leaves the queue with the link and does not return to it by logging in, so neither Ada
    // nor Bo may be paired with Cy later.
    stranger.Seek();
    stranger.HangUp();
    stranger.LogIn();
    // Bo is now at tier 4 and Ada at 1, so the checks below can tell the opponent's own tier from
    // that of the match, which is 1.
    bo.Cheat(1, 4, 2, 1);
    Srv::PvpMatchRequest request = Duellist::DuelRequest();
    // The computer plays as "Computer", so a player who takes that name gets an underscore. Of his
    // profile the hairId reaches Ada and the address does not.
    request.set_hero_name("computer");
    request.mutable_profile()->set_hairid(7);
    request.mutable_profile()->set_thirdavatarurl("https://elsewhere.invalid");
    // In each round one version is right and the other is 0, so either one alone must be enough
    // for a refusal.
    for (const auto& [rules, levels] : {std::pair{DuelVersion::Rules, 0}, {0, DuelVersion::Levels}}) {
        request.set_rule_version(rules);
        request.set_level_pool_version(levels);
        bo.Send(Srv::PVP_MATCH_REQUEST, request);
        EXPECT_EQ(code(bo), Srv::PVP_ERR_VERSION);
    }
    request.set_rule_version(DuelVersion::Rules);
    for (const auto expected : {Srv::PVP_ERR_NONE, Srv::PVP_ERR_ALREADY_QUEUED}) {
        bo.Send(Srv::PVP_MATCH_REQUEST, request);
        EXPECT_EQ(code(bo), expected);
    }
    // Just short of the 15 seconds after which a lone player gets the computer, so Ada must still
    // find Bo waiting.
    world.Pass(14);

    ada.Seek();
    world.Pass(0.1);
    EXPECT_THAT(ada.Waiting(),
                ElementsAre(Srv::PVP_MATCH_RESPONSE, Srv::PVP_MATCH_FOUND, Srv::PVP_GAME_STATE));
    const auto found = ada.TakePairing();
    EXPECT_EQ(Record::ToJson(found.opponent().profile()), R"({"hairId":7})");
    EXPECT_EQ(found.opponent().name(), "computer_");
    EXPECT_EQ(found.opponent().tier_id(), 4);
    EXPECT_EQ(found.match_tier(), 1);
    EXPECT_FALSE(found.opponent_is_bot());
    EXPECT_EQ(bo.TakePairing().opponent().name(), "Ada");
    // Asking again while paired brings the same pairing once more and no new search.
    ada.Seek();
    EXPECT_TRUE(Record::Equal(ada.TakePairing(), found));

    std::set<int> ids;
    // The 20 levels all differ, and from index 20 on they come round again: index 23 has the level
    // and target of index 3 but keeps its own number. Both players must get the same ones.
    for (int index = 0; index < 20; ++index) {
        const auto level = ada.Level(index).level();
        ids.insert(level.level_id());
        EXPECT_TRUE(Record::Equal(bo.Level(index).level(), level));
        const auto again = ada.Level(index + 20).level();
        EXPECT_EQ(again.index(), index + 20);
        EXPECT_EQ(again.level_id(), level.level_id());
        EXPECT_TRUE(Record::Equal(again.target(), level.target()));
    }
    EXPECT_EQ(ids.size(), 20u);
    for (const int index : {-1, 200}) EXPECT_EQ(ada.Level(index).code(), Srv::PVP_ERR_BAD_INDEX);

    // First the right id from the wrong person, then a wrong id from the right person: neither may
    // touch the duel.
    stranger.duel = ada.duel;
    EXPECT_EQ(stranger.Level(0).code(), Srv::PVP_ERR_NOT_IN_MATCH);
    for (const auto op : {Srv::PVP_READY, Srv::PVP_ESCAPE, Srv::PVP_CANCEL_MATCH}) stranger.Say(op);
    ++bo.duel;
    for (const auto op : {Srv::PVP_READY, Srv::PVP_ESCAPE, Srv::PVP_CANCEL_MATCH}) bo.Say(op);
    ada.Say(Srv::PVP_READY);
    // Had Bo's readiness counted, play would have begun and less than 100000 ms would remain; had
    // an escape or a cancel counted, there would be a result. The 20 seconds stay below the 35
    // that a single ready player waits.
    world.Pass(20);
    EXPECT_FALSE(ada.Result());
    EXPECT_EQ(ada.State().remaining_ms(), 100000);
    EXPECT_THAT(stranger.Waiting(), IsEmpty());
}

/// What can come between two friends, and how long they then wait for each other while a third is there.
TEST(Duels, AfterAMishapTheSameTwoPlayAtOnce) {
    struct Mishap {
        const char* what;
        void (*happen)(DuelArena&);
        // Seconds until the friends are paired again while a third is logged in; 0.1 means the
        // next tick. The cases with 4 are those where a player calls off and no link was lost
        // before.
        double besideThird = 0.1;
    };
    const Mishap mishaps[] = {
        {"called off", [](DuelArena& a) { a.ada.Send(Srv::PVP_CANCEL_MATCH); }, 4},
        {"called off after a long wait",
         [](DuelArena& a) { a.ada.Say(Srv::PVP_READY), a.Pass(12), a.ada.Say(Srv::PVP_CANCEL_MATCH); }, 4},
        {"left, the other's link being gone",
         [](DuelArena& a) { a.bo.isSilent = true, a.Pass(6), a.ada.Say(Srv::PVP_CANCEL_MATCH); }},
        {"called off once the lost link is back",
         [](DuelArena& a) { a.ada.HangUp(), a.Pass(6), a.ada.LogIn(), a.ada.Say(Srv::PVP_CANCEL_MATCH); }},
        {"window closed",
         [](DuelArena& a) { a.ada.Say(Srv::PVP_CANCEL_MATCH), a.ada.HangUp(), a.ada.LogIn(); }},
        {"game killed", [](DuelArena& a) { a.ada.HangUp(), a.Pass(1), a.ada.LogIn(); }},
        {"never ready", [](DuelArena& a) { a.ada.Say(Srv::PVP_READY), a.Pass(36); }},
        {"given up in play", [](DuelArena& a) { a.KickOff(), a.ada.Say(Srv::PVP_ESCAPE); }},
        {"killed in play", [](DuelArena& a) { a.KickOff(), a.ada.HangUp(), a.ada.LogIn(); }},
    };
    for (const Mishap& mishap : mishaps)
        for (const bool isThirdThere : {false, true}) {
            SCOPED_TRACE(testing::Message() << mishap.what << ", a third there: " << isThirdThere);
            DuelArena arena;
            std::optional<Duellist> third;
            // The third never searches, and being logged in is enough to make the friends wait.
            // Declared after the arena, this player is gone before its world.
            if (isThirdThere) third.emplace(arena.world, "Cy");
            arena.Pair();
            mishap.happen(arena);
            for (Duellist* one : {&arena.ada, &arena.bo}) one->Seek();
            const double wait = isThirdThere ? mishap.besideThird : 0.1;
            arena.world.Pass(wait - 0.1);
            // For a wait of 4 there must be no pairing after 3.9 seconds, and TakePairing then
            // allows two more ticks. The wait is tested first because Take would swallow an early
            // pairing where one is allowed.
            EXPECT_FALSE(wait > 0.1 && arena.ada.Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND));
            EXPECT_EQ(arena.ada.TakePairing().opponent().name(), "Bo");
        }
}

/// Whoever is let down searches again, a second and a half later.
TEST(Duels, AThirdWhoAlwaysCallsOffKeepsNoFriendsApart) {
    for (int lead = 0; lead < 30; ++lead) {   // tenths of a second between the friends' first taps
        SCOPED_TRACE(lead);
        DuelArena arena;
        auto& [world, ada, bo] = arena;
        Duellist cy(world, "Cy");
        cy.Seek();
        ada.Seek();
        // A friend taps when the tick reaches his number. A result, such as that of a duel called
        // off, moves the number 15 ticks on: let down at tick 4, he taps again at 19.
        std::map<Duellist*, int> searches{{&ada, 0}, {&bo, lead}};   // the tick of the next one
        std::string adasOpponent;
        int tick = 0;
        // The friends have 10 seconds from Bo's first tap. Time passes in the loop's last clause,
        // so the continue below does not stop it.
        for (; tick < 100 + lead && adasOpponent != "Bo"; ++tick, world.Pass(0.1)) {
            for (auto& [friendly, next] : searches) {
                if (tick == next) friendly->Seek();
                if (friendly->Result()) next = tick + 15;
            }
            if (const auto found = ada.Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND))
                adasOpponent = found->opponent().name();
            if (!cy.Take<Srv::PvpMatchFound>(Srv::PVP_MATCH_FOUND)) continue;
            cy.Send(Srv::PVP_CANCEL_MATCH);
            cy.Seek();
        }
        EXPECT_EQ(adasOpponent, "Bo");
    }
}

/// The program `evening` tells more.
TEST(Duels, ThreeFriendsTakeTurnsWithTheComputerAndEachMeetsEach) {
    constexpr DuelEvening::Pause quick{8, 10}, usual{12, 20}, slow{25, 40}, any{8, 40}, late{8, 20, 200},
        chatting{10, 90};
    // Eight groups with five seeds each make 40 evenings. The seed is part of the trace, so that a
    // failing evening can be found again.
    for (const auto& friends : std::vector<std::vector<DuelEvening::Pause>>{{any, any},
                                                                            {any, any, any},
                                                                            {quick, usual, usual},
                                                                            {slow, usual, usual},
                                                                            {late, usual},
                                                                            {chatting, chatting},
                                                                            {late, usual, usual},
                                                                            {any, any, any, any, any}})
        for (int seed = 0; seed < 5; ++seed) {
            SCOPED_TRACE(testing::Message() << friends.size() << " from " << friends[0].shortest << ", "
                                            << friends[0].comesAt << ", " << seed);
            // The evening is played out in the constructor; after it just the tallies are read.
            const DuelEvening evening(friends, seed);
            EXPECT_LE(evening.mostInARow, 2);
            // Three friends form three pairs, and each pair must have met. Other groups pass this
            // check whatever their count is.
            EXPECT_TRUE(friends.size() != 3 || evening.meetings.size() == 3) << evening.meetings.size();
        }
}

TEST(Duels, TellTheStateTwiceASecondAndBelieveOnlyWhatCanBe) {
    DuelArena arena;
    auto& [world, ada, bo] = arena;
    arena.Pair();
    // Points before the kick-off do not count, so Bo sees 0 below. This report uses up number 1
    // and the next one is 5, so gaps are allowed.
    ada.Score(25);   // before the kick-off
    arena.KickOff();
    EXPECT_EQ(bo.State().opponent_public_score(), 0);
    arena.Pass(10);
    // Ten seconds with two states each make 20, and the match response that nobody has taken is
    // the 21st. State() above has used up the earlier states.
    EXPECT_EQ(bo.Waiting().size(), 21u);   // and the answer to his request

    struct Report {
        int seq, raw, score, lastSeq;
    };
    // A number that is not above the last is ignored, as with the second 5 and the 3. A negative
    // score leaves the 20 in place, but its number counts. The last report is sent 14 seconds into
    // play, after the first 10 and four single ones, and is cut to 30 + 15 * 14 = 240.
    for (const auto [seq, raw, score, lastSeq] : {Report{5, 20, 20, 5},
                                                  {5, 40, 20, 5},
                                                  {3, 40, 20, 5},
                                                  {6, -9, 20, 6},
                                                  {7, INT_MAX, 30 + 15 * 14, 7}}) {
        ada.seq = seq - 1;
        ada.Score(raw);
        arena.Pass(1);
        EXPECT_EQ(bo.State().opponent_public_score(), score) << seq;
        EXPECT_EQ(ada.State().my_last_seq(), lastSeq);
    }

    ada.HangUp();
    arena.Pass(8);
    // 8 of the 20 seconds are used up. The play stands at 15 + 8 = 23 seconds, hence the 77000 ms
    // below: the clock runs on while Ada is away.
    EXPECT_EQ(bo.State().opponent_reconnect_seconds(), 12);
    ada.LogIn();
    ada.Say(Srv::PVP_RECONNECT_REQUEST);
    const auto back = ada.Take<Srv::PvpReconnectResponse>(Srv::PVP_RECONNECT_RESPONSE).value();
    EXPECT_EQ(back.match().state(), Srv::PVP_MATCH_STATE_PLAYING);
    EXPECT_EQ(back.state().remaining_ms(), 77000);
    // 23 + 69 + 8 makes 100, so the play is over and 5 seconds of grace are left. The countdown
    // shows these 5 and not the 12 that the absence alone would allow.
    arena.Pass(69);
    ada.HangUp();
    arena.Pass(8);
    EXPECT_EQ(bo.State().opponent_reconnect_seconds(), 5) << "then the score decides";
    ada.LogIn();
    ada.Say(Srv::PVP_RECONNECT_REQUEST);
    arena.Pass(1);
    EXPECT_TRUE(bo.State().opponent_online());
    EXPECT_EQ(ada.State().state(), Srv::PVP_MATCH_STATE_FINISHING);

    Srv::PvpGameFinish finish;
    finish.set_hero_goals(4);
    // A finish that is sent twice must count its 4 goals once.
    for (int repeat = 0; repeat < 2; ++repeat) ada.Say(Srv::PVP_GAME_FINISH, finish);
    arena.Pass(5);
    EXPECT_EQ(ada.Stats().hero_goals(), 4);
    // The duel ended at second 105, about a second ago. Its result can still be had some 591
    // seconds after the end but not after 611, and in neither case is there a match to go back to.
    for (const auto& [later, code] :
         {std::pair{590, Srv::PVP_ERR_NONE}, {20, Srv::PVP_ERR_MATCH_NOT_FOUND}}) {
        world.Jump(later);
        ada.LogIn();
        ada.Say(Srv::PVP_RECONNECT_REQUEST);
        EXPECT_EQ(ada.Waiting().front() == Srv::PVP_MATCH_RESULT, code == Srv::PVP_ERR_NONE);
        const auto answer = ada.Take<Srv::PvpReconnectResponse>(Srv::PVP_RECONNECT_RESPONSE).value();
        EXPECT_EQ(answer.code(), code);
        EXPECT_FALSE(answer.has_match());
    }
}

TEST(Duels, TheComputerSaysWhatItIsAndNeverLooksAtTheScore) {
    const auto scoresAgainst = [](int own, bool isEmbedded) {
        DuelArena arena({.isEmbedded = isEmbedded});
        Duellist& ada = arena.ada;
        ada.Seek();
        // The computer comes after about 2 seconds inside a game and after about 15 elsewhere:
        // there is no pairing at 1.8 or 14.8, and one 0.3 seconds later.
        arena.world.Pass(isEmbedded ? 1.8 : 14.8);
        EXPECT_THAT(ada.Waiting(), ElementsAre(Srv::PVP_MATCH_RESPONSE));
        arena.world.Pass(0.3);
        const auto found = ada.TakePairing();
        EXPECT_TRUE(found.opponent_is_bot() && found.opponent().has_profile());
        EXPECT_EQ(found.opponent().name(), "Computer");

        // One ready player is enough to begin, as the computer is not waited for.
        ada.Say(Srv::PVP_READY);
        std::vector<int> scores;
        for (int second = 1; second <= 100; ++second) {
            // At most 10 more each second, which stays below what the server accepts, so the final
            // 1000 counts in full.
            ada.Score(own * second);
            arena.Pass(1);
            scores.push_back(ada.State().opponent_public_score());
        }
        ada.Say(Srv::PVP_GAME_FINISH);
        arena.world.Pass(0.2);
        const auto result = ada.Result().value();
        // Ada loses with 0 and wins with 1000, so the computer must end somewhere between the two.
        EXPECT_EQ(result.result(), own ? duelWon : duelLost);
        EXPECT_EQ(result.opponent_score(), scores.back());
        return scores;
    };
    // Equal lists for different scores and different kinds of server show that the computer's
    // points depend on neither. The checks after that rule out lists that are equal because it
    // scores nothing or everything in one go.
    const std::vector<int> scores = scoresAgainst(0, true);
    EXPECT_EQ(scores, scoresAgainst(10, false));
    EXPECT_EQ(scores.front(), 0);
    EXPECT_GT(std::set(scores.begin(), scores.end()).size(), 2u);
}

TEST(Duels, TheirServersOwnerReadsWhoComesLeavesAndWins) {
    // Declared before the arena, whose callback refers to it, so that it outlives the arena.
    std::vector<std::string> told;
    DuelArena arena({.tellOwner = [&](const std::string& line) { told.push_back(line); }});
    arena.Pair();
    arena.KickOff();
    arena.ada.Score(25);
    arena.BothSay(Srv::PVP_GAME_FINISH);
    // The list below is exact, so a minute of mere heartbeats must add no line to it.
    arena.Pass(60);
    arena.Pair();
    arena.KickOff();
    arena.bo.Say(Srv::PVP_ESCAPE);
    arena.bo.HangUp();
    arena.ada.Send(Srv::PVP_MATCH_REQUEST);   // of a game without versions
    EXPECT_THAT(told,
                ElementsAre("Ada (player 1) has come from 127.0.0.1", "Bo (player 2) has come from 127.0.0.1",
                            "duel: Ada (player 1) 25 : 0 Bo (player 2)",
                            "duel: Ada (player 1) 0 : 0 Bo (player 2), Bo (player 2) has left",
                            "Bo (player 2) has left", testing::HasSubstr("Ada (player 1) finds no duel")));
}

TEST(Duels, AKilledServerLosesThePlayersDuelOnlyInsideHisGame) {
    for (const bool isEmbedded : {true, false}) {
        SCOPED_TRACE(isEmbedded);
        DuelArena arena({.isEmbedded = isEmbedded});
        Duellist& ada = arena.ada;
        std::set<int64_t> ids;
        // A duel that was only paired is forgotten in the restart, while one in play gets a
        // result. The rounds also show that pairing works again after a restart, and the set that
        // no id is given out twice.
        for (const bool hasBegun : {false, true, false}) {
            arena.Pair();
            ids.insert(ada.duel);
            if (hasBegun) arena.KickOff();
            arena.world.Restart();
            ada.LogIn();
            arena.bo.LogIn();
            ada.Say(Srv::PVP_RECONNECT_REQUEST);
            const auto result = ada.Result();
            ASSERT_EQ(result.has_value(), hasBegun);
            if (!result) continue;
            EXPECT_EQ(result->result(), isEmbedded ? duelLost : duelVoid);
        }
        EXPECT_EQ(ids.size(), 3u);
        EXPECT_EQ(ada.Stats().total_losses(), isEmbedded ? 1 : 0);
    }
}

TEST(Duels, AreVoidWhenTheirServersMachineHasSleptButGoOnInsideAGame) {
    for (const bool isEmbedded : {true, false}) {
        SCOPED_TRACE(isEmbedded);
        DuelArena arena({.isEmbedded = isEmbedded});
        arena.Pair();
        arena.KickOff();
        arena.ada.Score(20);
        arena.world.Sleep(4.8);
        arena.Pass(1);
        EXPECT_FALSE(arena.ada.Result());

        // Far longer than the 20 seconds an absent player has, yet nobody loses: inside a game the
        // duel goes on, elsewhere it is void.
        arena.world.Sleep(75);
        if (!isEmbedded) {   // he has waited, and is back in his lobby
            // In a duel still in play this login and request would cost him a loss, as in the case
            // "his lobby is back".
            arena.bo.LogIn();
            EXPECT_EQ(arena.bo.Stats().total_losses(), 0);
        }
        arena.Pass(1);
        const auto result = arena.ada.Result();
        EXPECT_EQ(result.has_value(), !isEmbedded);
        // Without a result an empty message is compared, so this line also needs duelVoid to be
        // the default value of the field.
        EXPECT_EQ(result.value_or(Srv::PvpMatchResult()).result(), duelVoid);
    }
}

TEST(Duels, AnEndThatCannotBeStoredIsVoidForBoth) {
    TestGame game;
    game.ExpectError("no room");
    DuelArena arena;
    // Account 2 is Bo, so his entry fails while Ada's would not. In SQLite, FAIL does not undo
    // earlier writes, so the unchanged 1000 of both below shows that no half of the duel stays
    // booked.
    arena.world.store.Run(
        "CREATE TRIGGER full BEFORE INSERT ON duel_history WHEN NEW.account = 2 "
        "BEGIN SELECT RAISE(FAIL, 'no room'); END");
    arena.Pair();
    arena.KickOff();
    arena.ada.Score(10);
    arena.BothSay(Srv::PVP_GAME_FINISH);
    arena.Pass(1);
    for (Duellist* one : {&arena.ada, &arena.bo}) {
        EXPECT_EQ(one->Result().value().result(), duelVoid);
        EXPECT_FALSE(one->Result());
        EXPECT_EQ(one->Stats().mmr(), 1000);
    }
}

TEST(Ladder, MovesByResultsAndRewardPoints) {
    struct Place {
        int tier, division, stars;
    };
    struct Case {
        Place from;
        const char* duels;       // won, drawn, lost, quit
        std::array<int, 4> to;   // tier, division, stars, points
        // Told by the last duel alone: true where a loss or a quit finds no star left to take at
        // the bottom of a tier.
        bool isProtected = false;
    };
    // Three stars fill a division and three divisions a tier, while in tier 6 the stars pile up. A
    // win brings a star and 2 points, a draw 1 point; a loss takes a star and brings 1 point, a
    // quit takes one and brings none. Six points buy a star in tiers 1 to 3: "wwdw" earns 3 stars
    // and 7 points, which makes 4 stars with 1 point left. In tier 4 six points are not yet
    // enough. The last case has no duels and shows how Cheat limits its numbers.
    const Case cases[] = {
        {{1, 1, 0}, "l", {1, 1, 0, 1}, true},  {{1, 1, 2}, "w", {1, 2, 0, 2}},
        {{1, 2, 0}, "q", {1, 1, 2, 0}},        {{1, 3, 2}, "wq", {2, 1, 0, 2}, true},
        {{1, 1, 0}, "wwdw", {1, 2, 1, 1}},     {{2, 2, 0}, "dddddl", {2, 2, 0, 0}},
        {{4, 1, 0}, "www", {4, 2, 0, 6}},      {{3, 3, 0}, "www", {4, 1, 1, 0}},
        {{5, 3, 2}, "wl", {6, 1, 0, 3}, true}, {{6, 1, 9}, "l", {6, 1, 8, 1}},
        {{-4, 99, INT_MAX}, "", {1, 3, 2, 0}},
    };
    for (const auto& [from, duels, to, isProtected] : cases) {
        SCOPED_TRACE(testing::Message() << from.tier << "-" << from.division << " " << duels);
        DuelArena arena;
        arena.ada.Cheat(1, from.tier, from.division, from.stars);
        const Srv::PvpPlayerBrief opponent;
        server::Ladder::Outcome outcome{0, duelVoid, Srv::PVP_END_NORMAL, opponent};
        Srv::PvpMatchResult last;
        for (const char letter : std::string_view(duels)) {
            // Each letter is booked as a duel of its own. A quit has the same result as a loss,
            // and just the reason tells them apart.
            ++outcome.match;
            outcome.result = letter == 'w' ? duelWon : letter == 'd' ? duelDrawn : duelLost;
            outcome.reason = letter == 'q' ? Srv::PVP_END_ESCAPE : Srv::PVP_END_NORMAL;
            last = arena.world.world->Get<server::Ladder>().Book(server::AccountId{1}, outcome);
        }
        const auto stats = arena.ada.Stats();
        EXPECT_EQ((std::array{stats.tier_id(), stats.sub_tier(), stats.stars(), stats.reward_points()}), to);
        // Without a duel there is no last result to compare.
        if (!outcome.match) continue;
        EXPECT_EQ((std::array{last.tier_after(), last.sub_tier_after(), last.stars_after(),
                              last.reward_points_after()}),
                  to);
        EXPECT_EQ(last.demotion_protected(), isProtected);
    }
}

TEST(Ladder, KeepsTwentyDuelsUntilTheSeasonIsOver) {
    DuelArena arena(server::Settings{});
    auto& [world, ada, bo] = arena;
    for (int duel = 1; duel <= 22; ++duel) {
        arena.Pair();
        arena.KickOff();
        // At most 22 points, below the 30 that are accepted at the very start of play.
        ada.Score(duel);
        arena.BothSay(Srv::PVP_GAME_FINISH);
        world.Pass(0.2);
    }
    // The results of all the duels are waiting, and this is the first: a win between two players
    // at 1000 brings 16.
    EXPECT_EQ(ada.Result().value().mmr_after(), 1016);
    world.Restart();
    ada.LogIn();
    bo.LogIn();

    const auto history = bo.History(INT_MAX);
    ASSERT_EQ(history.entries_size(), 20);
    // The newest comes first, so duel 22 leads and duels 1 and 2 have dropped out. The total below
    // still counts them: 1 to 22 add up to 253.
    EXPECT_EQ(history.entries(0).opponent_score(), 22);
    EXPECT_EQ(history.entries(0).opponent_name(), "Ada");
    EXPECT_EQ(bo.History(-1).entries_size(), 0);
    EXPECT_EQ(ada.Stats().total_match_score(), 22 * 23 / 2);
    // What one wins the other loses, so the sum stays at twice 1000.
    EXPECT_EQ(ada.Stats().mmr() + bo.Stats().mmr(), 2000);

    // With the default settings a place cannot be set, but starting afresh is allowed. It clears
    // Ada's tier and history and leaves Bo's streak alone.
    EXPECT_EQ(ada.Cheat(1, 6), Srv::PVP_ERR_BAD_STATE);
    EXPECT_EQ(ada.Cheat(2), Srv::PVP_ERR_NONE);
    EXPECT_EQ(ada.Stats().tier_id(), 1);
    EXPECT_EQ(ada.History().entries_size(), 0);
    EXPECT_EQ(bo.Stats().lose_streak(), 22);
}

}   // namespace
