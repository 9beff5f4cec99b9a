/*
 * Plays the guild tab through its real windows: clicks and typed text go in as a player would give
 * them, and labels, windows and GuildManger's state are checked afterwards. The fixture opens the
 * game, puts it on a TestWire and adds a second player, Bo. Messages reach the client either from
 * Bo's requests, which the test server handles, or as frames pushed by hand, which can carry what
 * that server would not send. Game time moves in the steps a test asks for, so the lengths of
 * steps, presses and silences have to fit together.
 */
#include <gmock/gmock.h>

#include "game/app/Start.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/activities/Activities.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/GuildSave.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/menu/UI_Start.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"
#include "tests/game/OpenedGame.h"
#include "tools/common/wire/TestPlayer.h"
#include "tools/common/wire/TestWire.h"

namespace {

namespace WindowID = Common::WindowID;
using testing::ElementsAre;
using testing::IsEmpty;

/// The player in the main menu, and Bo on the same server.
class GuildScreens : public testing::Test {
protected:
    // The wire must exist before Bo, who is built on it. Progress stays at 2 until the menu is
    // reached and then goes to 22, just past level 21, where the guild tab opens.
    GuildScreens() {
        ChooseOtherStyle();
        wire.emplace();
        bo.emplace(*wire, "Bo");
        EXPECT_TRUE(game.WaitUntil([] { return rt::Scenes::Find(ScenePath::Start); }));
        GameProgress::SetProgress(2);
        SyncIntData::SetInt(Srv::select_role, 1);
        EXPECT_TRUE(game.Reach("Menu/Safe/Tabs/Team"));
        game.Wait(1);
        GameProgress::SetProgress(22);
        // Newest() takes whatever window is current, so a prompt for an activity would be mistaken
        // for a guild window.
        for (Activity* activity : Activities::All()) activity->SetPrompted();
    }

    // A press lasts one second of game time, ten steps of 0.1. Tests that race a second tap
    // against a late answer count on this length.
    void Press(const std::string& path) {
        game.Click(path);
        game.Step(10, 0.1);
    }
    void ShowTab(const std::string& tab) { Press("Menu/Safe/Bar/Toggles/" + tab); }
    static std::string In(const std::string& path) { return "Menu/Safe/Tabs/Team/Guilds/" + path; }
    static bool IsShown(const std::string& path) { return rt::Object::FindInScenes(path); }
    static Common::WindowBase* Newest() { return Common::ViewManager::Instance().GetCurrentWindow(); }
    // The path is built from the window that is current at the time of the call, so it has to be
    // asked for again after each press that opens or closes one. With no window the path comes
    // back unchanged.
    static std::string InWindow(const std::string& path) {
        return Newest() ? Newest()->Name() + "/" + path : path;
    }
    // Returns the string's id instead of its words, so the checks do not depend on wording. The id
    // is copied before Yes is pressed, because the press may take the window away.
    std::string TakeAlert() {
        const std::string id = game.Find(InWindow("Sheet/Words")).Get<StringID>()->Id();
        Press(InWindow("Sheet/Yes"));
        return id;
    }
    void Type(std::string_view words) {
        rt::InputFeed::Text(words);
        game.Step();
    }
    // Hands a frame straight to the client without any server logic, then gives it three steps to
    // be read and shown. The body need not be a sensible message.
    void Push(Srv::OpCode op, std::string_view body) {
        wire->Inject(*Framing::Pack(op, body));
        game.Step(3);
    }
    /// The label of this name in each shown row.
    std::vector<std::string> Rows(const std::string& list, std::string_view label) const {
        // Rows that are hidden or lack the label are skipped, so the result can be shorter than
        // the list of children. The order is that of the children.
        std::vector<std::string> texts;
        for (const rt::Object* row : game.Find(list + "/Viewport/Content").Children())
            if (const rt::Object* words = row->FindBelow(label); words && row->IsActive())
                texts.push_back(words->GetBelow<rt::UiText>()->Text());
        return texts;
    }
    std::vector<std::string> Chat() const { return Rows(In("Chat/List"), "Words"); }

    // Bo founds a guild that recruits, which is why a single press on Join is enough to get in. It
    // needs an empty recommendation list beforehand, as the path names just one row.
    void JoinBo() {
        Srv::CreateGuild request;
        request.mutable_baseinfo()->set_name("Polar Eleven");
        request.mutable_baseinfo()->set_flag("Peaks");
        request.mutable_baseinfo()->set_recruitment(true);
        bo->Send(Srv::CREATE_GUILD, request);
        ShowTab("Team");
        Press(In("Recommended/List/Viewport/Content/Row(Clone)/Join"));
        ASSERT_TRUE(IsShown(In("Chat")));
    }
    void BoSays(const std::string& words) {
        Srv::ChatText text;
        text.set_content(words);
        bo->Send(Srv::SEND_CHAT_TEXT, text);
        game.Step(2, 0.6);
    }

    // The order matters: members are destroyed from the last to the first, so Bo goes before the
    // wire he uses, and the wire before the game.
    OpenedGame game;
    std::optional<TestWire> wire;
    std::optional<TestPlayer> bo;
};

TEST_F(GuildScreens, OnlyASnapshotTellsOfMembership) {
    // One level below the lock, so the tab shows its sign and no guild panels.
    GameProgress::SetProgress(20);
    ShowTab("Team");
    EXPECT_EQ(game.TextOf("Menu/Safe/Tabs/Team/Lock/Sign/Title"), "Level 21");
    game.Picture("guild_locked");
    ShowTab("Home");
    GameProgress::SetProgress(21);
    // With the snapshot held back the client cannot know whether he has a guild. The edit pushed
    // next must not be taken as proof that he has.
    wire->Drop(Srv::GET_MY_GUILDINFO);
    ShowTab("Team");
    Push(Srv::EDIT_GUILD_INFO, "\x0a\x03\x0a\x01X");
    EXPECT_FALSE(GuildManger::GetMyGuildInfo());

    // An empty body is still a valid message with every field at its default, and it counts as
    // membership. The windows must then cope with a guild that has nothing filled in.
    Push(Srv::GET_MY_GUILDINFO, "");
    EXPECT_TRUE(GuildManger::HaveGuild());
    EXPECT_TRUE(IsShown(In("Chat")) && !IsShown(In("Tabs/Third")));
    Push(Srv::SEND_CHAT_TEXT, "\x12\x02hi");
    EXPECT_EQ(GuildManger::Instance().GetCurrentAllChat().size(), 1u);
    Press(In("Tabs/Second"));   // no leader, no members, no name
    Press(In("Members/Details"));

    // This snapshot ends the membership: it must close the open details, empty the chat and bring
    // the panels for players without a guild back.
    Push(Srv::GET_MY_GUILDINFO, "\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01");
    EXPECT_FALSE(GuildManger::HaveGuild());
    EXPECT_FALSE(Newest()) << "the details of a guild that he has lost";
    EXPECT_THAT(GuildManger::Instance().GetCurrentAllChat(), IsEmpty());
    game.Wait(0.5);
    EXPECT_TRUE(IsShown(In("Recommended")));
    // The same tab buttons lead to other panels now: Second showed the members before and shows
    // the founding form here. First comes last, which proves the way back.
    for (const auto& [tab, panel] :
         {std::pair{"Second", "Create"}, {"Third", "Search"}, {"First", "Recommended"}}) {
        Press(In("Tabs/") + tab);
        EXPECT_TRUE(IsShown(In(panel))) << panel;
    }
}

TEST_F(GuildScreens, WhoWasRemovedAsksToComeBackAndTheLeaderLetsHimIn) {
    const auto remove = [](int id) {
        Srv::GuildKickPlayer removal;
        removal.set_playerid(id);
        return removal;
    };
    const std::string join = In("Recommended/List/Viewport/Content/Row(Clone)/Join");
    JoinBo();
    // Both ids are read while the guild's info is still there; the removal below ends the
    // membership.
    const int me = PlayerCenter::MyPlayerId(), guild = GuildManger::GetMyGuildInfo()->guildid();
    bo->Send(Srv::GUILD_KICK_PLAYER, remove(me));
    game.Wait(1);
    while (Newest()) TakeAlert();   // he is told
    // The guild still recruits, but for a removed player Join only files a request. He stays
    // without a guild until Bo approves it.
    Press(join);
    game.Picture("asks");
    EXPECT_EQ(TakeAlert(), "join_guild_asked");
    EXPECT_FALSE(GuildManger::HaveGuild());

    Srv::ProcessGuildJoinApplication letIn;
    letIn.set_playerid(me);
    letIn.set_approve(true);
    bo->Send(Srv::PROCESS_GUILD_JOIN_APPLICATION, letIn);
    game.Wait(1);
    EXPECT_TRUE(IsShown(In("Chat")));

    // The roles are swapped here. Bo hands over the lead so that the player may remove him, and
    // Bo's own attempt to return then becomes a request in the player's chat.
    Srv::GuildPromote promotion;
    promotion.set_targetid(me);
    bo->Send(Srv::GUILD_PROMOTE, promotion);
    ServerLink::SendMessage(Srv::GUILD_KICK_PLAYER, remove(bo->Id()));
    game.Wait(1);
    Srv::JoinToGuild request;
    request.set_id(guild);
    bo->Send(Srv::JOIN_GUILD, request);
    game.Wait(1);
    game.Picture("is_asked");
    EXPECT_FALSE(GuildManger::MemberInGuild(bo->Id()));
    // One press has to do both: make Bo a member and take the answered request out of the chat.
    Press(In("Chat/List/Viewport/Content/GuildAsks(Clone)/LetIn"));
    EXPECT_TRUE(GuildManger::MemberInGuild(bo->Id()));
    EXPECT_FALSE(IsShown(In("Chat/List/Viewport/Content/GuildAsks(Clone)")));
}

TEST_F(GuildScreens, AGuildFoundedMeanwhileIsListedAndALostLinkIsToldOnce) {
    ShowTab("Team");
    EXPECT_TRUE(IsShown(In("Recommended/None")));
    Srv::CreateGuild request;
    request.mutable_baseinfo()->set_name("Polar Eleven");
    request.mutable_baseinfo()->set_recruitment(true);
    bo->Send(Srv::CREATE_GUILD, request);
    // Four seconds pass without a press, so the open list has to renew itself.
    game.Step(40, 0.1);
    EXPECT_THAT(Rows(In("Recommended/List"), "Name"), ElementsAre("Polar Eleven"));
    EXPECT_FALSE(IsShown(In("Recommended/None")));
    // New links are refused before the old one is cut, otherwise the client could reconnect in
    // between. After ten seconds of failing no window may be left in front.
    wire->Refuse();
    wire->Cut();
    game.Step(100, 0.1);
    EXPECT_FALSE(Newest());
}

TEST_F(GuildScreens, FoundingIsPaidWhenTheServerAgreesAndEditingNeverBlocksForGood) {
    ShopData& wallet = ShopData::Instance();
    ShowTab("Team");
    Press(In("Tabs/Second"));
    // One short of the price of 100.
    wallet.Medal = 99;
    // The second round types into the same field, so "ab" and "c" make "abc". Three letters pass
    // the check of the length, and only then does the missing money show.
    for (const auto& [letters, alert] :
         {std::pair{"ab", "warning_guild_name_length"}, {"c", "warning_insufficient_gold"}}) {
        Press(In("Create/Form/Page/Sign/Name"));
        Type(letters);
        Press(In("Create/Confirm"));
        EXPECT_EQ(TakeAlert(), alert);
    }
    // Both refusals came from the client alone.
    EXPECT_EQ(wire->CountSent(Srv::CREATE_GUILD), 0);
    wallet.Medal = 100;
    // An empty answer carries no success, so it is told as a failure and costs nothing: the 100
    // medals are still there for the real attempt below.
    game.ExpectError("create guild fail:NoneError");
    Push(Srv::CREATE_GUILD, "");
    game.Wait(0.6);
    EXPECT_EQ(TakeAlert(), "warning_level_unsatisfied");
    Press(In("Create/Form/Page/Level/More"));
    // The answer is held for 1.2 seconds and a press takes one, so the second tap falls into the
    // wait. Paying twice would leave the wallet below zero.
    wire->Silence(1.2);
    for (int tap = 0; tap < 2; ++tap) Press(In("Create/Confirm"));
    game.Wait(0.5);
    EXPECT_EQ(TakeAlert(), "info_guild_created");
    EXPECT_EQ(wallet.Medal, 0);
    EXPECT_EQ(GuildManger::GetMyGuildInfo()->baseinfo().levellimit(), 22);

    Press(In("Tabs/Second"));
    Press(In("Members/Details"));
    Press(InWindow("Card/Body/Buttons/Edit"));
    Press(InWindow("Card/Edit/Form/Page/About/Description"));
    // This is 120 + 31 + 100 = 251 letters. The field keeps 200 of them, as the saved description
    // shows further down.
    Type(std::string(120, 'W') + " and more than may be written, " + std::string(100, 'm'));
    game.Picture("guild_edit");
    // The edit gets no answer. One second after the press the blocking window stands, and 9.5
    // seconds later it has given way to the notice of no connection.
    wire->Drop(Srv::EDIT_GUILD_INFO);
    Press(InWindow("Card/Edit/Confirm"));
    EXPECT_EQ(Newest()->WindowId, WindowID::Win_BlockLoading);
    game.Step(95, 0.1);
    EXPECT_EQ(Newest()->WindowId, WindowID::Win_NoConnection);
    // Three more seconds and the notice is gone, so the form is the newest window again. Its text
    // has survived, and the second confirm sends it without new typing.
    game.Step(30, 0.1);
    wire->Drop(Srv::EDIT_GUILD_INFO, false);
    Press(InWindow("Card/Edit/Confirm"));
    EXPECT_FALSE(Newest());
    EXPECT_EQ(GuildManger::GetMyGuildInfo()->baseinfo().description().size(), 200u);
    Press(In("Members/Details"));
    game.Picture("guild_long_details");
}

TEST_F(GuildScreens, EscapeEndsTheWritingBeforeItLeavesTheTab) {
    const auto isHome = [] {
        return rt::Object::FindInScenes("Menu")->Get<UI_Start>()->CurrentTab() == UI_Start::HomeTab;
    };
    const std::string name = In("Create/Form/Page/Sign/Name");
    ShowTab("Team");
    Press(In("Tabs/Second"));
    Press(name);
    Type("Polar");
    // The first step back only takes the focus from the field, so the "x" typed next must land
    // nowhere. The second one leaves for the home tab.
    game.PressBack();
    Type("x");
    EXPECT_FALSE(isHome());
    EXPECT_EQ(game.Find(name).Get<rt::TextField>()->Text(), "Polar");
    game.PressBack();
    EXPECT_TRUE(isHome());
}

TEST_F(GuildScreens, ADoubleClickOpensTheLineForTheChatAndLeavesItOpen) {
    JoinBo();
    // Bare clicks are used, since Press would let a second pass between the two. The second click
    // must not close the line that the first one opens.
    for (int click = 0; click < 2; ++click) game.Click(In("Chat/Write"));
    game.Wait(0.5);
    Type("to me");
    Press(InWindow("Sheet/Send"));
    game.Wait(1);
    EXPECT_EQ(Chat().back(), "to me");
}

TEST_F(GuildScreens, TheChatShowsEachRecordOnceInOrderAndSafely) {
    JoinBo();
    const int now = static_cast<int>(wire->world->Now().utc);
    // Pushed by hand because the server would set time and author itself; here both are free, even
    // an author who is no member.
    const auto push = [&](const std::string& words, int time, int author) {
        Srv::ChatText text;
        text.set_content(words);
        text.set_utctime(time);
        text.set_userid(author);
        Push(Srv::SEND_CHAT_TEXT, text.SerializeAsString());
    };
    Srv::ChatRequestEnergy request;   // wants nothing: a full bar
    request.set_userid(bo->Id());
    request.set_utctime(now);
    // 200000 seconds are 2.3 days, which the row shows as "2 d ago".
    push("old", now - 200000, bo->Id());
    Push(Srv::REQUEST_ENERGY, request.SerializeAsString());
    push("same second", now, bo->Id());
    push("a stranger", now, 77);
    // The record and the screen differ for equal times: the record puts texts before requests,
    // while the rows shown keep the order of arrival. The stranger, 77, gets no row.
    EXPECT_EQ(GuildManger::Instance().GetCurrentAllChat().back().record.index(), 1u) << "texts first";
    EXPECT_THAT(Chat(), ElementsAre("Player has joined", "old", "Bo needs energy", "same second"));
    EXPECT_EQ(game.TextOf(In("Chat/List/Viewport/Content/OppChatTextItem(Clone)/Time")), "2 d ago");
    EXPECT_EQ(game.Find(In("Chat/List")).GetBelow<rt::Slider>()->Value(), 1);

    Press(In("Tabs/Second"));   // it goes on behind the other panel
    // A later request of the same player replaces his earlier one instead of adding a row, so it
    // moves behind "same second".
    request.set_utctime(now + 1);
    Push(Srv::REQUEST_ENERGY, request.SerializeAsString());
    // The line break is dropped and the rest cut to 30 letters: 15 for the tag, 3 for {0} and 12
    // times W. The tag has to appear as plain letters.
    push("<color=#FF0000>{0}\n" + std::string(1000, 'W'), now + 2, bo->Id());
    Press(In("Tabs/First"));
    EXPECT_THAT(Chat(), ElementsAre("Player has joined", "old", "same second", "Bo needs energy",
                                    "<color=#FF0000>{0}WWWWWWWWWWWW"));
    for (const rt::UiText* label : game.Find(In("Chat/List")).AllBelow<rt::UiText>())
        EXPECT_TRUE(label->Text().find('<') == std::string::npos || !label->Style().rich);

    Press(In("Tabs/Second"));
    Press(In("Members/List/Viewport/Content/Row(Clone)"));
    game.Picture("guild_member_menu");
    Press(InWindow("Menu/Mute"));
    BoSays("unheard");
    Press(In("Tabs/First"));
    // The first round leaves the line by pressing beside it, which must send nothing. The second
    // submits with Return, and 31 letters go out as 30.
    for (const bool submits : {false, true}) {
        Press(In("Chat/Write"));
        Type(std::string(31, submits ? 'y' : 'n'));
        if (submits) rt::InputFeed::KeyDown(rt::Key::Return);
        submits ? game.Step(8, 0.1) : Press(InWindow("Sheet/Face"));
        EXPECT_FALSE(Newest());
    }
    // Five rows from before and the one line sent; neither Bo's muted text nor the abandoned one
    // adds a row.
    EXPECT_EQ(Chat().size(), 6u);
    EXPECT_EQ(bo->TakeLast<Srv::ChatText>(Srv::SEND_CHAT_TEXT)->content(), std::string(30, 'y'));
    game.Picture("guild_bad_chat");

    bo->HangUp();   // a snapshot must not end the counting
    // The client's own copy is sent back, so the guild itself does not change. After 5.5 seconds
    // the banner still has to learn that one of two is left.
    Push(Srv::GET_MY_GUILDINFO, GuildManger::GetMyGuildInfo()->SerializeAsString());
    game.Step(55, 0.1);
    EXPECT_EQ(game.TextOf(In("Chat/Banner/Line/Count")), "1/2");
}

TEST_F(GuildScreens, AFloodOfTextsEndsAtFiftyAndNewsPushNothingOut) {
    JoinBo();
    // All 200 frames are injected before the next step, so the client meets them in one go.
    const auto flood = [&](const std::string& words) {
        Srv::ChatText text;
        text.set_userid(bo->Id());
        for (int line = 0; line < 200; ++line) {
            text.set_content(words + std::to_string(line));
            wire->Inject(*Framing::Pack(Srv::SEND_CHAT_TEXT, text.SerializeAsString()));
        }
        game.Step(3);
    };
    // The limit must hold with the chat hidden and with it shown. Of the 600 texts in each round
    // 50 remain, and the two news stay on top of that: 52.
    for (const char* tab : {"Tabs/Second", "Tabs/First"}) {
        Press(In(tab));
        flood(std::string(60000, 'x'));
        flood("\1jBo");
        flood("line ");
        EXPECT_EQ(GuildManger::Instance().GetCurrentAllChat().size(), 52u)
            << "with one news of him and one of Bo";
    }
    EXPECT_EQ(Chat().size(), 52u);
    EXPECT_EQ(Chat().back(), "line 199");
}

TEST_F(GuildScreens, WhatHappenedWhileTheLinkWasDownShowsWhenItIsBack) {
    JoinBo();
    BoSays("before");
    // The link is down for a second before anything happens, and the client then gets four seconds
    // to reconnect and catch up by itself.
    const auto whileAway = [&](const std::function<void()>& happen) {
        wire->Refuse();
        wire->Cut();
        game.Step(10, 0.1);
        happen();
        wire->Refuse(false);
        game.Step(40, 0.1);
    };
    whileAway([&] { BoSays("meanwhile"); });
    // What he had already seen must not be doubled when the chat is fetched again.
    EXPECT_THAT(Chat(), ElementsAre("Player has joined", "before", "meanwhile"));
    Srv::GuildKickPlayer kick;
    kick.set_playerid(PlayerCenter::MyPlayerId());
    whileAway([&] { bo->Send(Srv::GUILD_KICK_PLAYER, kick); });
    EXPECT_TRUE(IsShown(In("Recommended")));
    game.Picture("guild_removed");
    EXPECT_EQ(TakeAlert(), "guild_removed");
    game.Step(20, 0.1);

    // Without this the ban would turn Join into a mere request, as for any removed player.
    wire->store.Run("DELETE FROM guild_bans");   // he may come back
    // Both taps, one second apart, fall within the two seconds of silence. The second must not
    // bring up an alert once he is in.
    wire->Silence(2);                            // and he is impatient
    for (int tap = 0; tap < 2; ++tap) Press(In("Recommended/List/Viewport/Content/Row(Clone)/Join"));
    game.Step(10, 0.1);
    EXPECT_TRUE(IsShown(In("Chat")));
    EXPECT_FALSE(Newest());
}

TEST_F(GuildScreens, GiftsAreAnnouncedOnceAndTakenBelowFullEnergy) {
    ShopData& wallet = ShopData::Instance();
    const std::string badge = "Menu/Safe/Bar/Toggles/Energy/Gifts", tab = "Menu/Safe/Tabs/Energy/";
    JoinBo();
    rt::ClockDriver::AdvanceRealTime(7200);   // his endless energy ends
    game.Step(3);
    EXPECT_FALSE(IsShown(In("Chat/Ask"))) << "his tank is full";
    // One unit less than full is enough to make the button for asking appear.
    ASSERT_TRUE(wallet.UseEnergy());
    game.Step();
    Press(In("Chat/Ask"));
    game.Wait(1);
    EXPECT_EQ(game.TextOf(In("Chat/Wait/Time")), "3H59M");
    Srv::GuildGiveEnergy help;
    help.set_targetuserid(PlayerCenter::MyPlayerId());
    bo->Send(Srv::GUILD_GIVE_ENERGY, help);
    game.Step(5);
    // Bo helped once, and that one help counts as three gifts, both in the chat row and on the
    // badge.
    EXPECT_THAT(Rows(In("Chat/List"), "Count"), ElementsAre("3/15"));
    EXPECT_EQ(game.TextOf(badge), "3");

    Press("Menu/Safe/Head/Tank");   // the shop leads to them
    game.Picture("guild_free_energy");
    Press(InWindow("Sheet/Gifts"));
    const std::string take = tab + "List/Viewport/Content/ReceivedEnergyItem(Clone)/Take";
    // A single unit was missing, so the first gift fills the tank. The second press is refused and
    // uses nothing up: 3 - 1 leaves the 2 in the heading.
    Press(take);
    EXPECT_EQ(wallet.Energy(), ShopData::maxEnergy());
    EXPECT_FALSE(IsShown(tab + "Loading"));
    Press(take);
    EXPECT_EQ(TakeAlert(), "info_energy_full");
    EXPECT_EQ(game.TextOf(tab + "Heading/Title"), "Gifts 2/30");

    ShowTab("Home");
    ASSERT_TRUE(wallet.UseEnergy());
    // The same two gifts are fetched again while he could take them; the badge must stay away all
    // the same.
    ServerLink::WriteAsync(Srv::QUERY_RECEIVE_ENERGY_MSGS, {});
    game.Step(5);
    EXPECT_FALSE(IsShown(badge)) << "he has seen them";
}

TEST_F(GuildScreens, MembersStandByLevelAndALateAnswerOpensNothing) {
    Srv::CreateGuild request;
    // Recruitment is left unset here, unlike in JoinBo, so pressing Join further down fails.
    request.mutable_baseinfo()->set_name("Closed shop");
    bo->Send(Srv::CREATE_GUILD, request);
    ShowTab("Team");
    // A result made by hand with an overlong name, a flag that does not exist and three members
    // who all carry the player's own id.
    Srv::SearchGuildResult found;
    Srv::GuildAllInfo& guild = *found.add_allinfo();
    guild.set_guildid(1);
    guild.mutable_baseinfo()->set_name(std::string(1000, 'W'));
    guild.mutable_baseinfo()->set_flag("../no such flag");
    for (const auto& [level, helps] : {std::pair{5, 2}, {9, 3}, {9, 1}}) {
        Srv::GuildMemberInfo& member = *guild.add_members();
        member.set_name(rt::Format("{0}/{1}", level, helps));
        member.set_level(level);
        member.set_helptime(helps);
        member.add_medalcounts(4);
        member.set_role(Srv::Cdr);
        member.set_playerid(PlayerCenter::MyPlayerId());
    }
    Press(In("Tabs/Third"));
    Push(Srv::SEARCH_GUILD, found.SerializeAsString());
    const std::string row = In("Search/List/Viewport/Content/Row(Clone)/");
    game.Picture("guild_bad_search");
    Press(row + "Details");
    // The highest level stands first, and of the two at level 9 the one with fewer helps. The
    // score is the sum of the levels, 5 + 9 + 9 = 23.
    EXPECT_THAT(Rows(InWindow("Card/Body/List"), "Name"), ElementsAre("9/1", "9/3", "5/2"));
    EXPECT_THAT(Rows(InWindow("Card/Body/List"), "Bronze"), testing::Each("0"));
    EXPECT_EQ(game.TextOf(InWindow("Card/Score/Value")), "23");
    // Carrying his id and a role in a found guild must not give him the buttons of a member.
    EXPECT_FALSE(IsShown(InWindow("Card/Body/Buttons")));
    Press(InWindow("Card/Close"));
    Press(row + "Join");
    EXPECT_EQ(TakeAlert(), "join_guild_failed");

    Press(In("Tabs/First"));
    // Nobody waits for these answers any more, since the details were closed and the tab was
    // changed.
    Push(Srv::QUERY_GUILD_INFO, "\x08\x01");
    Push(Srv::EXIT_GUILD, "");
    EXPECT_FALSE(Newest());
}

}   // namespace
