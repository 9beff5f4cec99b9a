// Two players and one guild. They take turns at the robot's screen; the server is the same.

#include <algorithm>

#include "game/gamedata/GameData.h"
#include "game/online/guilds/GuildManger.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "runtime/ui/UiText.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// Plays two careers that meet in one guild, to check founding, joining, help with energy and the
// change of leader. PlayGuild sets the order, and each part needs what the one before has left: a
// guild with a message, then a member who asks for energy, then a new leader with gifts waiting.
// TakeTurn changes the player between the parts, while GuildShows and the shop's numbers tell
// whether one has received what the other sent.
constexpr const char* guildPanels = "Menu/Safe/Tabs/Team/Guilds";

// Looks for a label with exactly these words, so part of a message is not enough. The guild panels
// must be in the scene.
bool GuildShows(std::string_view words) {
    return std::ranges::count(rt::Object::FindInScenes(guildPanels)->AllBelow<rt::UiText>(), words,
                              &rt::UiText::Text) > 0;
}

}   // namespace

void Player::PlayGuild() {
    FoundGuild();
    TakeTurn("second");
    JoinGuildAndAsk();
    TakeTurn("");
    HelpAndHandOver();
    TakeTurn("second");
    TakeGiftAndLead();
}

// The empty name brings back the player who began.
void Player::TakeTurn(const std::string& who) {
    session.ChangePlayer(who);
    AwaitOtherCareer();
}

void Player::ReachMenu() {
    ActUntil([] { return WindowName().empty() && CanPress("Team"); });
}

void Player::FollowGuildNotice() {
    ActUntil([] { return WindowName() == "Win_TeamUnlocked"; });
    hand.Wait(1);
    TapInTurn({"Play"});
}

// The tap has to come first: the typed words go to the field that was chosen last.
void Player::WriteIn(const char* field, std::string_view words) {
    TapInTurn({field});
    hand.Type(words);
}

/// His own row opens nothing.
void Player::OpenMemberMenu() {
    // The rows are tapped in turn until a window opens, and the rest are left alone. That way it
    // does not matter which row is his own.
    for (const Pressable& row : Pressables(rt::Object::FindInScenes(guildPanels)->Find("Members/List")))
        if (WindowName().empty()) hand.Tap(row.place);
    hand.Wait(1);
}

void Player::FoundGuild() {
    FollowGuildNotice();
    session.PictureOnce("no_guilds");
    TapInTurn({"Second", "Flag", "Moons"});
    WriteIn("Name", "Night Shift");
    WriteIn("Description",
            "We play when the lamps are lit. Everybody is welcome, and nobody waits long for energy.");
    session.PictureOnce("form");
    // Read before Confirm, since founding takes the price from it.
    const int medals = ShopData::Instance().Medal;
    TapInTurn({"Confirm", "Yes"});
    Demand(GuildManger::IsLeader() && ShopData::Instance().Medal == medals - GuildLimits::Price,
           "a founder leads his guild and has paid for it");
    Demand(GuildManger::GetMyGuildInfo()->members(0).name() == PZ::GameData::HeroName(),
           "the guild knows him by the name that he has just taken");
    session.PictureOnce("silent");
    TapInTurn({"Write"});
    hand.Type("Anybody out there?");
    session.PictureOnce("writing");
    TapInTurn({"Send"});
}

/// As if he had just lost a match: who has all his energy neither asks for more nor takes it.
void Player::LoseOnce() {
    Demand(ShopData::Instance().UseEnergy(), "an attempt costs one energy");
    hand.Wait(0.5f);
}

void Player::JoinGuildAndAsk() {
    ActUntil([] { return WindowName().starts_with("Win_EnterName"); });
    hand.Wait(1);
    hand.Type("Ada Vell");
    FollowGuildNotice();
    session.PictureOnce("recommended");
    TapInTurn({"Third"});
    WriteIn("Wanted", "shift");
    TapInTurn({"Find"});
    session.PictureOnce("found");
    TapInTurn({"Details", "Close", "Join"});
    Demand(GuildShows("Anybody out there?"), "a new member reads what was written");
    TapInTurn({"Write"});
    hand.Type("Yes! Can you spare a spark?");
    TapInTurn({"Send"});
    // The button is tried in three states: with endless energy, with full energy, and after
    // LoseOnce has taken one. It must be missing in the first two and there in the last.
    Demand(!CanPress("Ask"), "nobody asks who has endless energy");
    while (ShopData::Instance().InfiniteEnergy()) session.StayAway(1800);
    Demand(!CanPress("Ask"), "nobody asks who has all his energy");
    LoseOnce();
    TapInTurn({"Ask"});
    session.PictureOnce("asked");
    TapInTurn({"Second"});
    OpenMemberMenu();
    // Sets the ordinary member apart from the leader, whose menu has Promote, as HelpAndHandOver
    // shows.
    Demand(CanPress("Mute") && !CanPress("Kick") && !CanPress("Promote"), "a member can only mute");
}

void Player::HelpAndHandOver() {
    ReachMenu();
    TapInTurn({"Team"});
    Demand(GuildShows("Yes! Can you spare a spark?"), "the founder reads the answer");
    session.PictureOnce("chat");
    const int medals = ShopData::Instance().Medal;
    TapInTurn({"help"});
    // From 5 medals he must come to 6, and the same request cannot be helped twice.
    Demand(ShopData::Instance().Medal == medals + 1 && !CanPress("help"), "one help, one medal");
    session.PictureOnce("helped");

    TapInTurn({"Second"});
    session.PictureOnce("members");
    TapInTurn({"Details"});
    session.PictureOnce("own_details");
    TapInTurn({"Leave", "Yes", "Close"});   // not before he has handed over
    Demand(GuildManger::HaveGuild(), "a leader cannot walk out");
    OpenMemberMenu();
    session.PictureOnce("powers");
    // The order matters: once the other member leads, the Leave that was refused above goes
    // through.
    TapInTurn({"Promote", "Yes", "Details", "Leave", "Yes"});
    Demand(!GuildManger::HaveGuild() && CanPress("Join"), "who has left sees the guild from outside");
}

void Player::TakeGiftAndLead() {
    ReachMenu();
    // Has to come before LoseOnce, because endless energy would hide both the loss and the gift.
    session.StayAway(2 * 3600);   // the endless energy of a new player ends
    // A window can still open within the two seconds; he then clears it on the way to the menu and
    // looks again.
    do {                          // whatever is announced
        ReachMenu();
        hand.Wait(2);
    } while (!WindowName().empty());
    LoseOnce();
    session.PictureOnce("gifts_wait");
    TapInTurn({"Energy"});
    session.PictureOnce("gifts");
    const int before = ShopData::Instance().Energy();
    TapInTurn({"Take"});
    // One gift is taken and two stay in the list, which makes three from a single help. Energy
    // must rise by exactly one.
    Demand(ShopData::Instance().Energy() == before + 1 &&
               GuildManger::Instance().CurrentReciveEnergyMsgs().msgs_size() == 2,
           "a help is three gifts of one energy");

    TapInTurn({"Team", "Second", "Details", "Edit", "More", "Confirm"});
    // He came as a simple member, so a changed setting proves that the founder's handing over has
    // reached the server.
    Demand(WindowName().empty() && !GuildManger::GetMyGuildInfo()->baseinfo().recruitment(),
           "the new leader can close the gates");
}

}   // namespace robot
