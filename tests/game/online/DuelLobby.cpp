/*
 * Plays the duel lobby in a running game: searching, tickets, pairing, lost links, results, chests
 * and the history. The fixture brings the game to the lobby, and the tests press controls by name
 * while a scripted wire answers or, once a request is dropped, leaves the answer to the test. The
 * ticket count runs through most of it: a search takes a ticket, a cancelled or void duel returns
 * it, and a repeated search must not take another. Tickets, windows and the link are global state,
 * so the order of the steps within a test matters.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/entries/MapRules.h"
#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpLocalResume.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/PvpTickets.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/online/duel/PvPMatchTimelinePlayer.h"
#include "game/protocol/Framing.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/texts/StringID.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/scene/Frame.h"
#include "runtime/services/Script.h"
#include "runtime/ui/UiImage.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Eyes.h"

namespace {

using robot::SceneNames;
using robot::WindowName;

// The game is the first base and is therefore up before the fixture's own members exist. The body
// then prepares name, nation, remote values and map rules before it enters the lobby, so a test
// starts with these settled.
class DuelLobby : public OpenedGame, public testing::Test {
public:
    explicit DuelLobby(const char* services = "") : OpenedGame({.width = 547, .height = 972}) {
        // The script of the platform's services has to be in place before the start page, where
        // the game may begin to use them.
        Script(services);
        ReachStartPage();
        PlayerSetting::SetHeroNameInputted(true);
        PlayerSetting::SetNationality("Japan");
        PZ::ABTest::SetRemoteValue("pvp_level", "0");
        PZ::ABTest::SetRemoteValue("subpackage_download_remind", "10000;0");
        GameProgress::SetProgress(3);
        PZ::MapRules::Fetch({"activity", "stadiums"});
        EXPECT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity", "stadiums"}); }));
        StartAdverts(*this);
        SceneHelper::SwitchToPvP();
        EXPECT_TRUE(Reach("Lobby"));
        Wait(0.5);
    }
    // Presses the first control of that name. If there is none, the test is marked as failed but
    // runs on, so later expectations may fail as a consequence.
    void Press(const std::string& name) {
        for (const robot::Pressable& control : robot::Pressables())
            if (control.name == name) {
                Tap(control.place);
                return Wait(0.3);
            }
        ADD_FAILURE() << name << " cannot be pressed";
    }
    void Push(Srv::OpCode op, const Record::Message& message) {
        wire.Inject(*Framing::Pack(uint16_t(op), Record::Encode(message)));
        Step(2);
    }
    void Answer(int code) {
        Srv::PvpMatchResponse answer;
        answer.set_code(code);
        Push(Srv::PVP_MATCH_RESPONSE, answer);
        Wait(0.3);
    }
    /// The test plays the server from here on.
    void Pair(int64_t matchId, int tier = 3, int subTier = 2) {
        // The request is dropped before the button is pressed; otherwise the wire might answer by
        // itself and pair him with somebody else.
        wire.Drop(Srv::PVP_MATCH_REQUEST);
        Press("FindOpponent");
        Answer(Srv::PVP_ERR_NONE);
        Srv::PvpMatchFound found;
        found.set_match_id(matchId);
        found.set_time_limit(100);
        found.set_state(Srv::PVP_MATCH_STATE_WAITING);
        // The opponent's name carries markup, and his profile is the player's own, which makes him
        // a countryman.
        Srv::PvpPlayerBrief& other = *found.mutable_opponent();
        other.set_name("<b>Okembe");
        other.set_tier_id(tier);
        other.set_sub_tier(subTier);
        other.set_stars(15);
        *other.mutable_profile() = PvpProtoUtil::BuildMyProfilePic();
        Push(Srv::PVP_MATCH_FOUND, found);
    }
    void PushResult(int64_t matchId, Srv::PvpResult outcome) {
        Srv::PvpMatchResult result;
        result.set_match_id(matchId);
        result.set_result(outcome);
        result.set_reason(Srv::PVP_END_ESCAPE);
        Push(Srv::PVP_MATCH_RESULT, result);
    }
    // Reads the analytics calls, so it counts searches that were started and not requests that
    // were repeated on the wire.
    static int64_t SearchesLogged() {
        return std::ranges::count_if(rt::ServiceScript::Calls(), [](const auto& call) {
            const auto& [operation, details] = call;
            return operation == "analytics.event" && details.starts_with("pvp_match_start");
        });
    }

    TestWire wire;
};

// The scripted advert loads, opens and closes after 3 seconds.
struct DuelLobbyWithAdverts : DuelLobby {
    DuelLobbyWithAdverts()
        : DuelLobby("ads.interstitial.load: loaded\nads.interstitial.show: opened; closed after 3") {}
};

}   // namespace

// Four searches with one rule: a ticket goes when the search begins and comes back when it ends
// without a duel. The request may be repeated on the wire, but neither the ticket nor the logged
// search is.
TEST_F(DuelLobby, TakesOneTicketForASearchAndGivesItBack) {
    wire.Drop(Srv::PVP_MATCH_REQUEST);
    Picture("lobby");
    EXPECT_EQ(TextOf("Lobby/Entry/Tickets/Count"), "8/8");
    Press("FindOpponent");
    Picture("searching");
    EXPECT_EQ(PvpTickets::Count(), 7);
    // 480 frames, or 8 seconds at 60 frames a second. By then the unanswered request has been sent
    // once more, which makes two.
    Step(8 * 60);   // real time
    EXPECT_EQ(wire.CountSent(Srv::PVP_MATCH_REQUEST), 2);
    EXPECT_EQ(PvpTickets::Count(), 7);
    EXPECT_EQ(SearchesLogged(), 1);
    EXPECT_TRUE(rt::AppLife::IsKeptAwake()) << "who looks at another workspace meanwhile would lose";
    Press("Cancel");
    EXPECT_EQ(PvpTickets::Count(), 8);
    EXPECT_FALSE(rt::AppLife::IsKeptAwake());

    Press("FindOpponent");
    Answer(Srv::PVP_ERR_ALREADY_QUEUED);
    Step(8 * 60);   // real time
    // The total rises only from 2 to 3: being queued already counts as an answer, so this search
    // does not repeat its request and stays open.
    EXPECT_EQ(wire.CountSent(Srv::PVP_MATCH_REQUEST), 3);
    EXPECT_EQ(PvpTickets::Count(), 7);
    EXPECT_EQ(WindowName(), "PvPMatching");
    PressBack();
    Wait(0.3);

    Press("FindOpponent");
    Answer(Srv::PVP_ERR_NOT_LOGGED_IN);
    EXPECT_EQ(PvpTickets::Count(), 8);
    ASSERT_EQ(WindowName(), "Win_AlertBox");
    EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                testing::Contains(testing::Property(&StringID::Id, "pvp_match_failed_2")));
    Press("Yes");

    // The new limit allows 5 tickets while he owns 8. A search and its cancelling must return the
    // ticket and not cut him down to the limit, hence 8/5.
    PZ::ABTest::SetRemoteValue("pvp_play_limit", "8;3;5");
    Press("FindOpponent");
    Press("Cancel");
    EXPECT_EQ(TextOf("Lobby/Entry/Tickets/Count"), "8/5");
}

// A result may overtake the start of its match at different moments: during the cutscene, at the
// meeting or while the stadium loads. He stays in the lobby each time. A void duel costs nothing
// and opens no window; a won one costs its ticket and shows the result.
TEST_F(DuelLobby, StaysWhenTheDuelEndsBeforeItsMatchIsThere) {
    const struct {
        const char* what;
        bool waitsForScenes;
        double after;
        Srv::PvpResult result;
        int cost;
    } cases[] = {
        {"void while the faces slide", false, 0.1, Srv::PVP_RESULT_NONE, 0},
        {"void while the two meet", false, 1.5, Srv::PVP_RESULT_NONE, 0},
        {"void while the stadium loads", true, 0, Srv::PVP_RESULT_NONE, 0},
        {"won while the two meet", false, 2, Srv::PVP_RESULT_WIN, 1},
    };
    // Starts above 32 bits, so an id cut short on its way through the game would no longer match
    // its result.
    int64_t matchId = int64_t{1} << 40;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const int tickets = PvpTickets::Count();
        // The void duels bring a tier of 77 and a sub-tier of -4, which lie outside the ranks, so
        // the cutscene also has to cope with values it cannot look up.
        Pair(++matchId, one.cost ? 6 : 77, one.cost ? 1 : -4);
        Wait(one.after);
        Picture("found");
        // Only the loading case waits here; the others have reached their moment through the pause
        // above.
        ASSERT_TRUE(!one.waitsForScenes || WaitUntil(SceneHelper::IsLoading));
        EXPECT_TRUE(rt::AppLife::IsKeptAwake());
        PushResult(matchId, one.result);
        Wait(5);
        EXPECT_EQ(SceneNames(), "PvP");
        EXPECT_EQ(WindowName(), one.cost ? "DebriefingPvP" : "");
        EXPECT_EQ(PvpTickets::Count(), tickets - one.cost);
        EXPECT_TRUE(PZ::CurrentMode().RealPvP) << "his portrait keeps the nation's kit";
    }
    PressBack();
    ASSERT_TRUE(Reach("Tour"));
    EXPECT_FALSE(PZ::CurrentMode().RealPvP || PZ::CurrentMode().InPvP);
}

// The first cut happens before a search and mends itself unnoticed. The second meets a running
// search: the dialog stays while the server refuses, then the request goes out a second time with
// the ticket count still at 7. Answering No leaves the lobby and returns the ticket.
TEST_F(DuelLobby, SearchesAgainAfterALostLinkWithTheSameTicket) {
    wire.Cut();   // while he looks on
    Wait(4);
    Press("FindOpponent");
    EXPECT_EQ(WindowName(), "PvPMatching");
    wire.Refuse();
    wire.Cut();
    Wait(1);
    Picture("lost");
    Press("Yes");
    Wait(3);
    EXPECT_EQ(WindowName(), "CheckConnection");
    wire.Refuse(false);
    ASSERT_TRUE(WaitUntil([this] { return wire.CountSent(Srv::PVP_MATCH_REQUEST) == 2; }));
    EXPECT_EQ(WindowName(), "PvPMatching");
    EXPECT_EQ(PvpTickets::Count(), 7);

    wire.Cut();
    Wait(1);
    Press("No");
    ASSERT_TRUE(Reach("Tour"));
    EXPECT_EQ(PvpTickets::Count(), 8);
    EXPECT_FALSE(PZ::CurrentMode().RealPvP);
}

// Follows the dialog through connecting, silent and back, twice. Although the search was asked for
// at the beginning, just one request is sent, and only after he confirms.
TEST_F(DuelLobby, TheDialogTellsHowTheServerIsAndGoesOnAtOnceWhenItAnswersAgain) {
    const auto tells = [&](const char* id) {
        Picture(id);
        EXPECT_EQ(WindowName(), "CheckConnection");
        EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                    testing::Contains(testing::Property(&StringID::Id, id)));
    };
    ExpectError("cannot be reached");
    ServerAddress::Use({.host = "wire.invalid", .pin = "a", .isNamed = true});
    wire.Cut();   // it has been started anew
    Wait(0.2);
    // Eight seconds of silence. The press takes 0.3 and still shows connecting; 6 seconds later
    // the server counts as silent; after 3 more, at 9.3 seconds, it has answered again.
    wire.Silence(8);
    Press("FindOpponent");
    tells("server_connecting");
    Wait(6);
    tells("server_silent");
    Wait(3);
    tells("check_connection_back");
    wire.Refuse();
    wire.Cut();
    Wait(1);
    tells("server_silent");
    wire.Refuse(false);
    Wait(1);
    tells("check_connection_back");
    Press("Yes");
    EXPECT_EQ(WindowName(), "PvPMatching");
    EXPECT_EQ(wire.CountSent(Srv::PVP_MATCH_REQUEST), 1);
}

// Takes a ticket outside the lobby with no duel staked on it, which is the state that a closed
// game leaves behind. Entering the lobby must return it.
TEST_F(DuelLobby, GivesBackTheTicketOfASearchInWhichTheGameWasClosed) {
    PressBack();
    ASSERT_TRUE(Reach("Tour"));
    PvpTickets::ConsumeMatchTicket();
    SceneHelper::SwitchToPvP();
    ASSERT_TRUE(Reach("Lobby"));
    Wait(0.5);
    EXPECT_EQ(TextOf("Lobby/Entry/Tickets/Count"), "8/8");
}

// The stake is tied to the server on which the duel was played. Servers that do not know match 77
// must not settle it, so the count stays at 7 until the first server is back and reports it void.
TEST_F(DuelLobby, AStakedDuelIsLookedUpWhereItWasPlayed) {
    const auto lookIn = [&](const char* pin) {
        ServerAddress::Use({.host = "wire.invalid", .pin = pin, .isNamed = *pin != 0});
        // The address has to be set before the link is renewed, and the information is asked for
        // last, so that it comes from the new server.
        ServerLink::ForceReconnect();
        PvpNet::LoadInfo();
        Wait(3);
        return PvpTickets::Count();
    };
    // Chooses the server before the ticket is staked; its result is of no interest here.
    lookIn("a");
    PvpTickets::ConsumeMatchTicket();
    PvpTickets::StakePendingMatchTicket(77);
    EXPECT_EQ(lookIn(""), 7);
    EXPECT_EQ(lookIn("b"), 7);
    EXPECT_EQ(lookIn("a"), 8) << "there it was void";
}

// Both passes leave a staked match and a pending defeat behind, and the history settles both. Only
// a real loss may open the alert. The win comes first, because the alert of a loss would still be
// open when the next pass looks.
TEST_F(DuelLobby, WhoeverClosedTheGameInADuelReadsOfADefeatOnlyWhenItWasOne) {
    for (const Srv::PvpResult outcome : {Srv::PVP_RESULT_WIN, Srv::PVP_RESULT_LOSS}) {
        PvpTickets::ConsumeMatchTicket();
        PvpTickets::StakePendingMatchTicket(77);
        rt::Settings::SetString(PvpLocalResume::KeyPendingLossMatch, "77");
        Srv::PvpHistoryResponse history;
        Srv::PvpHistoryEntry& duel = *history.add_entries();
        duel.set_match_id(77);
        duel.set_result(outcome);
        Push(Srv::PVP_HISTORY_RESPONSE, history);
        EXPECT_EQ(PvpTickets::StakedMatch(), 0);
        EXPECT_FALSE(PvpLocalResume::ConsumePendingLoss());
        EXPECT_EQ(WindowName(), outcome == Srv::PVP_RESULT_LOSS ? "Win_AlertBox" : "");
    }
}

TEST_F(DuelLobby, SearchesAgainAfterALongAbsenceWithTheSameTicket) {
    wire.Drop(Srv::PVP_MATCH_FOUND);
    Press("FindOpponent");
    // The game stands still for 61 seconds while real time runs on. On its return it starts
    // another search, which is logged as a second one but uses the ticket already taken.
    rt::Frame::Pause(true);
    rt::ClockDriver::AdvanceRealTime(61);
    rt::Frame::Pause(false);
    wire.Drop(Srv::PVP_MATCH_FOUND, false);
    ASSERT_TRUE(WaitUntil([] { return PvpNet::Session().Active(); }));
    EXPECT_EQ(SearchesLogged(), 2);
    EXPECT_EQ(WindowName(), "PvPMatching");
    EXPECT_EQ(PvpTickets::Count(), 7);
}

// The three seasons end soon, far in the future and in the past. They show a countdown, nothing,
// and Over. A hidden timer is compared as an empty text.
TEST_F(DuelLobby, ShowsACountdownOnlyForASeasonThatEnds) {
    for (const auto& [lastDay, told] :
         {std::pair{"2026-6-4", "Ends in 2D 11H"}, {"2099-12-31", ""}, {"2026-5-1", "Over"}}) {
        PZ::ABTest::SetRemoteValue("pvp_duration", std::string("2026-1-1,") + lastDay);
        Wait(1);
        Picture(std::string("until_") + lastDay);
        EXPECT_EQ(Find("Lobby/Entry").Find("Time")->IsActiveInScene() ? TextOf("Lobby/Entry/Time/Text") : "",
                  told);
    }
}

// Both players have the same club because Pair hands the opponent the player's own profile. They
// must differ in kit, and the opponent's portrait has to follow the kit he wears on the pitch.
TEST_F(DuelLobby, ACountrymanWearsTheAwayKit) {
    Pair(77);
    Wait(2);
    Picture("countrymen");
    const PZ::GameDataEffective& duel = PZ::GameDataEffective::Now();
    EXPECT_EQ(duel.OppoClub, duel.MyClub);
    EXPECT_NE(duel.OppoTeamAvatarId, duel.MyTeamAvatarId);
    EXPECT_EQ(duel.PvPAIProfilePicInfo.ClubChoice, duel.OppoTeamAvatarId);
}

// After 2 seconds the advert is showing and no window may be open. It closes after 3, so 4 seconds
// later the result is there, with the text for a duel that was left early.
TEST_F(DuelLobbyWithAdverts, TheResultWaitsForItsAdvert) {
    PZ::ABTest::SetRemoteValue("interstitial_frequency_win", "1");
    Pair(77);
    PushResult(77, Srv::PVP_RESULT_LOSS);
    Wait(2);
    EXPECT_EQ(rt::ServiceScript::Count("ads.interstitial.show"), 1);
    EXPECT_EQ(WindowName(), "");
    Wait(4);
    ASSERT_EQ(WindowName(), "DebriefingPvP");
    Picture("left_early");
    EXPECT_THAT(Common::ViewManager::Instance().GetCurrentWindow()->Owner().AllBelow<StringID>(),
                testing::Contains(testing::Property(&StringID::Id, "lose_quit")));
}

// Ten seconds of search must not end the cutscene, while the meeting has to call back exactly
// once. The counter is captured by reference, so the player is unloaded before the test returns.
TEST_F(DuelLobby, TheSearchsCutsceneLoopsUntilTheTwoMeet) {
    PvPMatchTimelinePlayer& player = PvPMatchTimelinePlayer::Ensure();
    player.PlaySearch();
    Wait(10);
    EXPECT_TRUE(player.Active() && player.ScreenReady());
    int meetings = 0;
    player.PlayFound({nullptr, [&] { ++meetings; }});
    Wait(10);
    EXPECT_EQ(meetings, 1);
    player.Unload();
    Wait(1);
    EXPECT_EQ(SceneNames(), "PvP");
}

// Tier 3 is reached from tier 1, so the chests of tiers 2 and 3 are due. The saved rank moves up
// with each opened chest, to 2 and then to 3, which keeps a chest from being paid twice.
TEST_F(DuelLobby, PaysTheChestOfEveryTierReachedOnce) {
    PvpNet::CheatSetTier(3, 2, 1);
    PvpNet::LoadInfo();
    for (int chest = 1; chest <= 2; ++chest) {
        ASSERT_TRUE(WaitUntil([] { return SceneNames() == "OpenTourChest"; }));
        Wait(2);
        Press("Open");
        Wait(4);
        Picture("chest");
        Press("Continue");
        EXPECT_EQ(EasySave::GetInt("pvp_bonus_rank", 1), chest + 1);
    }
    Wait(2);
    Picture("gold");
    EXPECT_EQ(SceneNames(), "PvP");
    EXPECT_EQ(TextOf("Lobby/Entry/Rank/Name"), "Gold II");
}

// With tier 1 as the last one paid, the chests of tiers 2 to 6 make five. With 6 saved nothing
// would be due, but the ball trail is missing, so one more chest has to bring it.
TEST_F(DuelLobby, TheHighestTierLeavesNoPrizeBehindNorOneThatHasChanged) {
    constexpr int ballTrail = 23019;
    PvpNet::CheatSetTier(6, 1, 1);
    PvpNet::LoadInfo();
    ASSERT_TRUE(WaitUntil([] { return PvPTierInfo::CurrentTierId() == 6; }));
    TourChestManager& chests = TourChestManager::Instance();
    for (const int firstDue :
         {6, 1}) {   // he has opened all, of which the last held something else; and none
        AvatarManager::Instance().ClearAvatar(ballTrail, false);
        EasySave::SetInt("pvp_bonus_rank", firstDue);
        int opened = 0;
        // The limit of 9 ends the loop if a chest stays due forever; the count below then shows
        // it.
        for (; opened < 9 && chests.HasPvpRankBonus(); ++opened)
            chests.ClaimChallengeReward(1, false, ChestType::PvPSpecial);
        EXPECT_EQ(opened, firstDue == 1 ? 5 : 1);
        EXPECT_TRUE(AvatarManager::Instance().IsItemUnLocked(ballTrail, false));
    }
}

TEST_F(DuelLobby, TheResultEndsOnTheNewRank) {
    struct Rank {
        int tier, subTier, stars;
    };
    const struct {
        const char* name;
        Rank before, after;
        const char* badge;
        // Elite has a running number instead of the three stars, so 12 stars give 0 here.
        int starsShown;   // of the three
    } cases[] = {
        {"Bronze III", {1, 1, 0}, {1, 1, 2}, "Before", 2}, {"Jade I", {4, 3, 2}, {4, 3, 1}, "Before", 1},
        {"Silver III", {1, 3, 2}, {2, 1, 0}, "Higher", 0}, {"Amethyst III", {5, 2, 0}, {5, 1, 2}, "Lower", 2},
        {"Elite", {6, 1, 11}, {6, 1, 12}, "Before", 0},
    };
    int64_t matchId = 70;
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        Pair(++matchId);
        Srv::PvpMatchResult result;
        result.set_match_id(matchId);
        result.set_result(Srv::PVP_RESULT_WIN);
        result.set_my_score(185);
        result.set_opponent_score(90);
        result.set_tier_before(one.before.tier);
        result.set_sub_tier_before(one.before.subTier);
        result.set_stars_before(one.before.stars);
        result.set_tier_after(one.after.tier);
        result.set_sub_tier_after(one.after.subTier);
        result.set_stars_after(one.after.stars);
        result.set_reward_points_after(2);
        result.set_reward_points_per_star(6);
        Push(Srv::PVP_MATCH_RESULT, result);
        Wait(3);
        Picture(rt::Format("result{0}", one.after.tier));

        Common::WindowBase& window = *Common::ViewManager::Instance().GetCurrentWindow();
        const rt::Object& foot = *window.Owner().Find("Foot");
        const auto textOf = [&](const char* path) { return foot.Find(path)->Get<rt::UiText>()->Text(); };
        EXPECT_EQ(textOf("Rank/Name"), one.name);
        EXPECT_EQ(textOf("Rank/Points"), "2/6");
        EXPECT_EQ(textOf("Rank/Elite/Count"), rt::Format("×{0}", one.after.stars));
        const auto badges = foot.Find("Badges")->AllBelow<rt::UiImage>();
        ASSERT_EQ(badges.size(), 1u);
        EXPECT_EQ(badges[0]->Name(), one.badge);
        // An empty star is an image named Open, so the stars he owns are those with another name.
        const auto stars = foot.Find("Rank/Stars")->AllBelow<rt::UiImage>();
        EXPECT_EQ(std::ranges::count_if(stars, [](auto* star) { return star->Name() != "Open"; }),
                  one.starsShown);
        // Closes at once and lets a frame pass, so that the next duel begins from the lobby.
        window.CloseWithoutAnim();
        Step();
    }
}

// The entry that ended at 90 leads. Two ended at 50, and of these match 3 comes before match 1, so
// the order does not depend on the end alone.
TEST_F(DuelLobby, TheHistoryListsTheNewestFirst) {
    Press("History");
    Picture("history_empty");
    Srv::PvpHistoryResponse history;
    for (const auto& [id, end, result] : {std::tuple{1, 50, Srv::PVP_RESULT_LOSS},
                                          {2, 90, Srv::PVP_RESULT_WIN},
                                          {3, 50, Srv::PVP_RESULT_DRAW}}) {
        Srv::PvpHistoryEntry& entry = *history.add_entries();
        entry.set_match_id(id);
        entry.set_end_time_ms(end);
        entry.set_result(result);
        entry.set_reason(Srv::PVP_END_DISCONNECT);
        entry.set_opponent_name("Lindquell");
        entry.set_opponent_is_bot(id == 3);
        entry.set_my_score(id * 60);
        entry.set_opponent_score(100);
        entry.set_tier_before(3);
        entry.set_sub_tier_before(id);
        // Match 3 gets an opponent of tier 6, who is shown with his 15 stars instead of a
        // sub-tier. He is also a bot, so his row says Computer and not the name that was sent.
        entry.set_opponent_tier(3 + id);
        entry.set_opponent_sub_tier(1);
        entry.set_opponent_stars(15);
    }
    Push(Srv::PVP_HISTORY_RESPONSE, history);
    Wait(0.3);
    Picture("history");
    std::vector<std::string> rows;
    for (const rt::Object* row :
         Common::ViewManager::Instance().GetCurrentWindow()->Owner().Find("List/Content")->Children()) {
        std::string& texts = rows.emplace_back();
        // Joins the labels of a row into one text. The player's own name is left out, as it says
        // nothing about the entry.
        for (const rt::UiText* label : row->AllBelow<rt::UiText>())
            if (label->Name() != "myName") texts += label->Text() + "|";
    }
    EXPECT_THAT(rows, testing::ElementsAre("II|III|Lindquell|120-100|Won|", "I|Computer|×15|180-100|Draw|",
                                           "III|III|Lindquell|60-100|Connection lost|"));
    PressBack();
    Wait(0.5);
    EXPECT_EQ(SceneNames(), "PvP") << "the back key closes only the window";
}

/// Its error line would fail the test.
TEST_F(DuelLobby, DoesNotHearAnAnswerThatComesInTheFrameInWhichItGoes) {
    Srv::PvpLoadInfoResponse answer;
    answer.mutable_stats()->set_tier_id(1);
    answer.mutable_stats()->set_sub_tier(1);
    SceneHelper::SwitchToMainMenu();
    // One answer is injected per frame, so that one of them falls into the very frame in which the
    // lobby is unloaded. The fixture's Push would let two frames pass and could miss it.
    for (int frame = 0; frame < 30; ++frame) {
        wire.Inject(*Framing::Pack(uint16_t(Srv::PVP_LOAD_INFO_RESPONSE), Record::Encode(answer)));
        Step(1);
    }
    EXPECT_NE(SceneNames(), "PvP");
}
