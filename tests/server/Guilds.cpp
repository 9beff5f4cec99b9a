/*
 * Plays guild scenes between test players in one TestWorld and checks what the server sends back.
 * Before a test body starts, the fixture has founded a guild, let a second player in and emptied
 * the message queues of its three players. The helpers that ask for something also take the reply
 * out of the asker's queue, so a later Take or Waiting sees what they left. What one player does
 * often reaches another unasked, which is why tests send through one player and read from another.
 * Waits and daily limits are tested by moving the clock with world.Jump, and what must be stored
 * by world.Restart.
 */
#include <gmock/gmock.h>

#include <deque>

#include "game/protocol/message.pb.h"
#include "runtime/core/Format.h"
#include "server/topics/Accounts.h"
#include "tools/common/wire/TestPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using GiveError = Srv::GuildGiveEnergy::Error;

/// Ada leads the Night Shift, Bo is in it, Cy is not.
class GuildRules : public testing::Test {
protected:
    // Join needs the id that Found returns, so the order is fixed. Both steps cause messages to
    // Ada and Bo, and these are dropped at the end, or the first Take of a test would find them
    // instead of its own.
    GuildRules() {
        guild = Found(ada, "Night Shift");
        Join(bo, guild);
        ForgetAll();
    }

    // Gives the new guild's id, or -1 when the server refuses. The response is only asked for
    // success, so the id comes from a second question through Own. Fresh test players meet the
    // default level limit of 21 but not one of 40, as the test about room shows.
    static int Found(TestPlayer& founder, const std::string& name, bool isOpen = true, int level = 21) {
        Srv::CreateGuild request;
        request.mutable_baseinfo()->set_name(name);
        request.mutable_baseinfo()->set_recruitment(isOpen);
        request.mutable_baseinfo()->set_levellimit(level);
        founder.Send(Srv::CREATE_GUILD, request);
        const bool isFounded = founder.TakeLast<Srv::CreateGuildResponse>(Srv::CREATE_GUILD)->sucess();
        return isFounded ? Own(founder).guildid() : -1;
    }
    // True means only that no JOIN_GUILD_FAILED came. Who was removed gets JOIN_GUILD_BLACKLIST,
    // which is not looked at here, so tests about him ask for his membership as well.
    static bool Join(TestPlayer& player, int id) {
        SendNumber<Srv::JoinToGuild>(player, Srv::JOIN_GUILD, id);
        return !player.TakeBody(Srv::JOIN_GUILD_FAILED);
    }
    /// A message whose first field is this id.
    template <class Message>
    static void SendNumber(TestPlayer& player, Srv::OpCode op, int id) {
        Message message;
        // Reflection reaches the field whatever it is called in that message. It must exist and be
        // an int32, since protobuf does not convert here but ends the program.
        message.GetReflection()->SetInt32(&message, message.GetDescriptor()->FindFieldByNumber(1), id);
        player.Send(op, message);
    }
    static Srv::GuildAllInfo Own(TestPlayer& player) {
        player.Send(Srv::GET_MY_GUILDINFO);
        // A player without a guild is answered too, with the guild id -1, so there is a reply to
        // dereference for him as well.
        return *player.TakeLast<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO);
    }
    static void Say(TestPlayer& player, const std::string& words) {
        Srv::ChatText text;
        text.set_content(words);
        // A false sender on purpose: the server has to put the real one in its place, which the
        // test of the chat checks on Ada's side.
        text.set_userid(99);
        player.Send(Srv::SEND_CHAT_TEXT, text);
    }
    // Only for members. A stranger gets no answer to this question, and there would be nothing to
    // dereference.
    static Srv::AllChatMsgs Feed(TestPlayer& player) {
        player.Send(Srv::QUERY_RECENT_CHATMSGS);
        return *player.TakeLast<Srv::AllChatMsgs>(Srv::QUERY_RECENT_CHATMSGS);
    }
    // A request for energy has no id of its own here: it is named by the player who asked. The
    // giver always gets an answer, and None in it means that the help was accepted.
    static GiveError Give(TestPlayer& giver, const TestPlayer& asker) {
        SendNumber<Srv::GuildGiveEnergy>(giver, Srv::GUILD_GIVE_ENERGY, asker.Id());
        return giver.Take<Srv::GuildGiveEnergy>(Srv::GUILD_GIVE_ENERGY)->error();
    }
    static Srv::ReceiveEnergyMsgs Inbox(TestPlayer& player) {
        player.Send(Srv::QUERY_RECEIVE_ENERGY_MSGS);
        return *player.TakeLast<Srv::ReceiveEnergyMsgs>(Srv::QUERY_RECEIVE_ENERGY_MSGS);
    }
    // The number is the count before the new one is added, so the first is "Player 0" and the
    // sixtieth "Player 59", a name that a chat test looks for.
    TestPlayer& Newcomer() { return others.emplace_back(world, rt::Format("Player {0}", others.size())); }
    void ForgetAll() {
        for (TestPlayer* player : {&ada, &bo, &cy}) player->Forget();
    }

    // Declared before the players, who take it in their constructors, and therefore destroyed
    // after them.
    TestWorld world;
    TestPlayer ada{world, "Ada"}, bo{world, "Bo"}, cy{world, "Cy"};
    // A deque, because tests keep references to earlier newcomers while more are added at the end.
    // A vector would move them.
    std::deque<TestPlayer> others;
    int guild = -1;
};

TEST_F(GuildRules, OnlyTheLeaderKicksPromotesAndEdits) {
    // Leads a guild as well, but another one, so the refusals below show that rank counts only
    // inside one's own guild.
    TestPlayer& rival = Newcomer();
    Found(rival, "Rivals");
    Srv::EditGuildInfo edit;
    edit.mutable_info()->set_name("Renamed");
    // This text and the level limit below are too large on purpose. When the leader sends the same
    // edit later, they are cut to 200 characters and to 100, and the new name is ignored.
    edit.mutable_info()->set_description(std::string(1000, 'x'));
    edit.mutable_info()->set_levellimit(500);
    // The whole reply as bytes, so that a change of any role, member or setting shows in one
    // comparison after all the forbidden attempts.
    const std::string before = Own(ada).SerializeAsString();
    for (TestPlayer* other : {&bo, &cy, &rival}) {
        for (const int target : {ada.Id(), bo.Id()}) {
            SendNumber<Srv::GuildKickPlayer>(*other, Srv::GUILD_KICK_PLAYER, target);
            SendNumber<Srv::GuildPromote>(*other, Srv::GUILD_PROMOTE, target);
        }
        other->Send(Srv::EDIT_GUILD_INFO, edit);
        EXPECT_TRUE(other->TakeBody(Srv::EDIT_GUILD_INFO)) << "his window waits for it";
    }
    for (const int target : {ada.Id(), cy.Id(), rival.Id()}) {   // nor she on herself or on strangers
        SendNumber<Srv::GuildKickPlayer>(ada, Srv::GUILD_KICK_PLAYER, target);
        SendNumber<Srv::GuildPromote>(ada, Srv::GUILD_PROMOTE, target);
    }
    EXPECT_EQ(Own(ada).SerializeAsString(), before);
    EXPECT_EQ(Own(rival).members_size(), 1);

    ada.Send(Srv::EDIT_GUILD_INFO, edit);
    // Bo has not asked: an accepted edit is sent to the other members by itself.
    const auto edited = bo.TakeLast<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO)->baseinfo();
    EXPECT_EQ(edited.name(), "Night Shift");
    EXPECT_EQ(edited.description().size(), 200u);
    EXPECT_EQ(edited.levellimit(), 100);

    SendNumber<Srv::GuildKickPlayer>(ada, Srv::GUILD_KICK_PLAYER, bo.Id());
    EXPECT_EQ(bo.TakeLast<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO)->guildid(), -1);
    EXPECT_EQ(ada.TakeLast<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO)->members_size(), 1);
}

TEST_F(GuildRules, WhoIsRemovedHearsOfItUntilHeHasAskedOrIsInAnother) {
    // Taking the message also uses it up, so each call tells only of what has come since the last
    // one.
    const auto isTold = [](TestPlayer& player) {
        return player.TakeLast<Srv::GuildKickPlayer>(Srv::GUILD_KICK_PLAYER).has_value();
    };
    SendNumber<Srv::GuildKickPlayer>(ada, Srv::GUILD_KICK_PLAYER, bo.Id());
    EXPECT_TRUE(isTold(bo));
    // Bo heard of it at once, but has not asked for his guild since. So the first restart brings
    // the word again, his question settles it, and the second restart brings nothing.
    for (const bool isFirst : {true, false}) {   // the first word may not have reached him
        world.Restart();
        bo.LogIn();
        Own(bo);
        EXPECT_EQ(isTold(bo), isFirst);
    }
    TestPlayer& rival = Newcomer();
    const int second = Found(rival, "Second");
    Join(bo, second);
    SendNumber<Srv::GuildKickPlayer>(rival, Srv::GUILD_KICK_PLAYER, bo.Id());
    // He joins the next guild before he asks about the last one, which makes the stored word about
    // his removal void. Forget then drops the live message, so the check sees only what his
    // question brings.
    Join(bo, Found(Newcomer(), "Third"));
    bo.Forget();
    Own(bo);
    EXPECT_FALSE(isTold(bo));
    bo.Send(Srv::EXIT_GUILD);
    Own(bo);
    EXPECT_FALSE(isTold(bo)) << "he knows that he has left";
}

TEST_F(GuildRules, WhoIsRemovedComesBackOnlyWhenTheLeaderLetsHim) {
    const auto letIn = [](TestPlayer& leader, int id) {
        Srv::ProcessGuildJoinApplication answer;
        answer.set_playerid(id);
        answer.set_approve(true);
        leader.Send(Srv::PROCESS_GUILD_JOIN_APPLICATION, answer);
    };
    const auto isMember = [](TestPlayer& player) { return Own(player).guildid() != -1; };
    SendNumber<Srv::GuildKickPlayer>(ada, Srv::GUILD_KICK_PLAYER, bo.Id());
    // Approval without an application does nothing, neither for one who was removed nor for one
    // who was never a member.
    letIn(ada, bo.Id());
    letIn(ada, cy.Id());
    EXPECT_FALSE(isMember(bo) || isMember(cy)) << "neither has asked";
    ada.Forget();
    for (int tries = 0; tries < 3; ++tries) {
        Join(bo, guild);
        EXPECT_TRUE(bo.TakeBody(Srv::JOIN_GUILD_BLACKLIST));
    }
    // The literal is in two parts because a hex escape takes every hex digit that follows: in one
    // piece, the a and the B would become part of the number.
    EXPECT_EQ(ada.Take<Srv::ChatText>(Srv::SEND_CHAT_TEXT)->content(),
              "\x01"
              "aBo");
    EXPECT_FALSE(ada.TakeBody(Srv::SEND_CHAT_TEXT)) << "once a day is enough";
    letIn(bo, bo.Id());
    EXPECT_FALSE(isMember(bo));
    // Drops what his own attempts brought, so the recent chat that is found next must come from
    // his being let in.
    bo.Forget();
    letIn(ada, bo.Id());
    EXPECT_TRUE(bo.TakeBody(Srv::QUERY_RECENT_CHATMSGS));
    EXPECT_TRUE(isMember(bo));
    bo.Send(Srv::EXIT_GUILD);
    EXPECT_TRUE(Join(bo, guild) && isMember(bo)) << "who has left by himself need not ask";
}

TEST_F(GuildRules, TheLeaderHandsOverBeforeSheLeavesAndTheLastOneEndsIt) {
    const auto leave = [](TestPlayer& player) {
        player.Send(Srv::EXIT_GUILD);
        return *player.Take<Srv::ExitGuildRespone>(Srv::EXIT_GUILD);
    };
    EXPECT_FALSE(leave(cy).sucess());
    EXPECT_EQ(leave(ada).error(), Srv::ExitGuildRespone::NeedTransferCDR);
    SendNumber<Srv::GuildPromote>(ada, Srv::GUILD_PROMOTE, bo.Id());
    const auto handed = *bo.Take<Srv::GuildAllInfo>(Srv::GET_MY_GUILDINFO);
    EXPECT_EQ(handed.crdid(), bo.Id());
    // Handing over changes the roles but not the order: Ada stays first in the list as an ordinary
    // member, and Bo stays second as its leader.
    EXPECT_EQ(handed.members(0).role(), Srv::Normal);
    EXPECT_EQ(handed.members(1).role(), Srv::Cdr);
    EXPECT_TRUE(leave(ada).sucess());
    EXPECT_TRUE(leave(bo).sucess());

    EXPECT_FALSE(Join(cy, guild));
    SendNumber<Srv::QueryGuildInfo>(cy, Srv::QUERY_GUILD_INFO, guild);
    SendNumber<Srv::QueryGuildInfoById>(cy, Srv::QUERY_GUILD_INFO_BY_GID, guild);
    // Of the two questions about the ended guild just one is answered. The refusal of the attempt
    // to join is not in the list, since Join has taken it.
    EXPECT_THAT(cy.Waiting(), ElementsAre(Srv::QUERY_PLAYER_GUILD_INFO_FAILED));
    EXPECT_GT(Found(cy, "Night Shift"), guild) << "boards may still hold the old id";
}

TEST_F(GuildRules, TakeWhomTheyHaveRoomForAndAreFoundByName) {
    EXPECT_EQ(Found(bo, "Second"), -1);
    EXPECT_EQ(Found(cy, " a\n\n "), -1);
    const int closed = Found(Newcomer(), "Ölwerk closed", false),
              high = Found(Newcomer(), "High 100%", true, 40);
    const int full = Found(Newcomer(), "Full");
    // Starts at 1 because the founder is a member already: 29 more make 30, and then the guild is
    // full.
    for (int member = 1; member < 30; ++member) ASSERT_TRUE(Join(Newcomer(), full));
    for (const int refusing : {closed, high, full, 0, -1}) EXPECT_FALSE(Join(cy, refusing)) << refusing;

    cy.Send(Srv::GET_RECOMMEND_GUILDS);
    const auto recommended = *cy.Take<Srv::RecommendGuilds>(Srv::GET_RECOMMEND_GUILDS);
    // The closed and the full guild are left out. Night Shift comes first with its two members,
    // then the one for level 40, although Cy could not join it yet.
    ASSERT_EQ(recommended.recommendguilds_size(), 2);
    EXPECT_EQ(recommended.recommendguilds(0).memebercount(), 2);
    EXPECT_EQ(recommended.recommendguilds(1).id(), high);
    // The search ignores case beyond ASCII too, takes a percent sign as a plain character and not
    // as a wildcard, and finds text in the middle of a name. A closed guild is found as well.
    for (const auto& [text, id] : {std::pair{"öLW", closed}, {"%", high}, {"T SH", guild}}) {
        Srv::SearchGuild search;
        search.set_name(text);
        cy.Send(Srv::SEARCH_GUILD, search);
        const auto found = *cy.Take<Srv::SearchGuildResult>(Srv::SEARCH_GUILD);
        ASSERT_EQ(found.allinfo_size(), 1) << text;
        EXPECT_EQ(found.allinfo(0).guildid(), id);
    }
    SendNumber<Srv::QueryGuildInfoById>(cy, Srv::QUERY_GUILD_INFO_BY_GID, high);
    EXPECT_EQ(cy.Take<Srv::GuildAllInfo>(Srv::QUERY_PLAYER_GUILD_INFO)->guildid(), high);

    world.world->Get<server::Accounts>().SetLevel(server::AccountId{cy.Id()}, 40);
    EXPECT_TRUE(Join(cy, high));
    EXPECT_THAT(cy.Waiting(),
                ElementsAre(Srv::GET_MY_GUILDINFO, Srv::SEND_CHAT_TEXT, Srv::QUERY_RECENT_CHATMSGS));
    EXPECT_FALSE(Join(cy, guild));
}

TEST_F(GuildRules, TheChatTellsWhoComesLeadsAndGoes) {
    Join(cy, guild);
    SendNumber<Srv::GuildPromote>(ada, Srv::GUILD_PROMOTE, bo.Id());
    ada.Send(Srv::EXIT_GUILD);
    // The server's own lines begin with byte 1 and a letter: j for who comes, c for who leads, l
    // for who goes. When a player types that byte it is removed, so his text cannot pass for such
    // a line.
    Say(cy, "\1jNobody");
    std::vector<std::string> lines;
    const auto feed = Feed(bo);
    for (const auto& text : feed.alltext()) lines.push_back(text.content());
    EXPECT_THAT(lines, ElementsAre("\1jCy", "\1cBo", "\1lAda", "jNobody"));
}

TEST_F(GuildRules, WhoComesAndGoesAllDayTakesNoLineFromTheChat) {
    for (int line = 1; line <= 50; ++line) {
        // The pause keeps the limit on fast talk from dropping lines.
        world.Jump(1.1);
        Say(ada, std::to_string(line));
    }
    for (int visit = 0; visit < 30; ++visit) {
        ASSERT_TRUE(Join(cy, guild));
        cy.Send(Srv::EXIT_GUILD);
    }
    for (int stranger = 0; stranger < 60; ++stranger) {
        ASSERT_TRUE(Join(Newcomer(), guild));
        others.back().Send(Srv::EXIT_GUILD);
    }
    const auto feed = Feed(ada);
    // Thirty visits and sixty strangers make 180 notices, yet all 50 spoken lines are still there.
    // The other 50 places hold the newest notices, so spoken lines and notices do not push each
    // other out.
    ASSERT_EQ(feed.alltext_size(), 100);
    EXPECT_EQ(feed.alltext(0).content(), "1");
    EXPECT_EQ(feed.alltext(99).content(), "\1lPlayer 59");
}

TEST_F(GuildRules, TheChatIsForMembersCutSlowedAndKept) {
    Say(bo, "a\nb" + std::string(1000, 'c'));
    Say(bo, "too soon");
    Say(ada, "  ");
    Say(cy, "let me in");
    for (const auto op : {Srv::QUERY_RECENT_CHATMSGS, Srv::QUERY_GUILD_ONLINE_COUNT, Srv::REQUEST_ENERGY})
        cy.Send(op);
    EXPECT_THAT(cy.Waiting(), IsEmpty());
    // One message proves three things: the line sent too soon, Ada's blanks and the stranger's
    // words have all reached nobody.
    EXPECT_THAT(bo.Waiting(), ElementsAre(Srv::SEND_CHAT_TEXT));
    const auto heard = *ada.Take<Srv::ChatText>(Srv::SEND_CHAT_TEXT);
    // The line break goes and the rest is cut to 30 characters: a, b and 28 times c.
    EXPECT_EQ(heard.content(), "ab" + std::string(28, 'c'));
    EXPECT_EQ(heard.userid(), bo.Id());

    for (int line = 1; line <= 55; ++line) {
        world.Jump(1.1);
        Say(ada, std::to_string(line));
    }
    world.Restart();
    bo.LogIn();
    const auto feed = Feed(bo);
    ASSERT_EQ(feed.alltext_size(), 51);
    EXPECT_EQ(feed.alltext(0).content(), "\1jBo");
    EXPECT_EQ(feed.alltext(1).content(), "6");
    bo.Send(Srv::QUERY_GUILD_ONLINE_COUNT);
    EXPECT_EQ(bo.Take<Srv::GuildOnlineCount>(Srv::QUERY_GUILD_ONLINE_COUNT)->count(), 1);
}

TEST_F(GuildRules, EachMemberHelpsOnceAndEachGiftIsTakenOnce) {
    EXPECT_EQ(Give(ada, bo), Srv::GuildGiveEnergy::RequestDontExist);
    bo.Send(Srv::REQUEST_ENERGY);
    const int askedAt = ada.Take<Srv::ChatRequestEnergy>(Srv::REQUEST_ENERGY)->utctime();
    world.Jump(600);
    // Who asked cannot help himself, and a stranger learns no more than that there is no such
    // request.
    for (TestPlayer* nobody : {&bo, &cy})
        EXPECT_EQ(Give(*nobody, bo), Srv::GuildGiveEnergy::RequestDontExist);
    EXPECT_EQ(Give(ada, bo), Srv::GuildGiveEnergy::None);
    EXPECT_EQ(Give(ada, bo), Srv::GuildGiveEnergy::HelpAgin);
    const auto helped = *bo.TakeLast<Srv::ChatRequestEnergy>(Srv::REQUEST_ENERGY);
    EXPECT_EQ(helped.utctime(), askedAt);
    EXPECT_THAT(helped.helplist(), ElementsAre(ada.Id()));
    EXPECT_EQ(Own(bo).members(0).helptime(), 1);

    const auto inbox = Inbox(bo);
    ASSERT_EQ(inbox.msgs_size(), 3);
    EXPECT_EQ(inbox.msgs(0).name(), "Ada");
    ForgetAll();
    // Ada tries to take a gift that is Bo's, and then he takes it twice. Only his first try is
    // answered. All queues were emptied before, so nothing else can be waiting.
    for (TestPlayer* taker : {&ada, &bo, &bo})
        SendNumber<Srv::ConfirmReceiveEnergy>(*taker, Srv::CONFIRM_RECEIVE_ENERGY, inbox.msgs(2).id());
    EXPECT_THAT(ada.Waiting(), IsEmpty());
    EXPECT_THAT(bo.Waiting(), ElementsAre(Srv::CONFIRM_RECEIVE_ENERGY));

    bo.Send(Srv::EXIT_GUILD);   // coming back shortens no wait
    Join(bo, guild);
    bo.Send(Srv::REQUEST_ENERGY);
    // The wait is four hours from the request, and 600 seconds have gone by: 14400 - 600 = 13800.
    // Leaving and coming back does not reset it, but his request is gone from the chat.
    EXPECT_EQ(bo.Take<Srv::RequestEnergyRemainTime>(Srv::REQUEST_ENERGY_REMAIN_TIME)->remaintime(),
              4 * 3600 - 600);
    EXPECT_EQ(Feed(ada).allrequestenergys_size(), 0);

    world.Jump(6.5 * 86400);   // past Monday's midnight
    EXPECT_EQ(Own(bo).members(0).helptime(), 0);
    bo.Send(Srv::REQUEST_ENERGY);
    EXPECT_EQ(Give(ada, bo), Srv::GuildGiveEnergy::None);
    EXPECT_EQ(Own(bo).members(0).helptime(), 1);
    EXPECT_GT(Inbox(bo).msgs(2).id(), inbox.msgs(2).id())
        << "or the game would take it for one that he has seen";
}

TEST_F(GuildRules, ARequestHoldsFiveHelpsAndAnInboxThirtyGifts) {
    for (int member = 0; member < 6; ++member) Join(Newcomer(), guild);
    // Each help puts three gifts into the inbox. Two rounds with five helps each make 30, which
    // fills it, so in the third round even the first helper is refused. Jumping four hours lets Bo
    // ask again.
    for (const int accepted : {5, 5, 0}) {
        bo.Send(Srv::REQUEST_ENERGY);
        for (int helper = 0; helper < 6; ++helper)
            EXPECT_EQ(Give(others[helper], bo),
                      helper < accepted ? Srv::GuildGiveEnergy::None : Srv::GuildGiveEnergy::FullEnergy);
        // A request with all its helps disappears from the chat, while the one that nobody could
        // help stays.
        EXPECT_EQ(Feed(ada).allrequestenergys_size(), accepted == 5 ? 0 : 1);
        world.Jump(4 * 3600);
    }
    EXPECT_EQ(Inbox(bo).msgs_size(), 30);

    bo.Send(Srv::REQUEST_ENERGY);
    world.store.Run("UPDATE guild_requests SET time = time + 86400");   // by a clock that was ahead
    bo.Send(Srv::REQUEST_ENERGY_REMAIN_TIME);
    // Taken literally, a request from a day ahead would mean a wait of 28 hours. A time in the
    // future counts as no wait instead.
    EXPECT_EQ(bo.TakeLast<Srv::RequestEnergyRemainTime>(Srv::REQUEST_ENERGY_REMAIN_TIME)->remaintime(), 0);
}

}   // namespace
