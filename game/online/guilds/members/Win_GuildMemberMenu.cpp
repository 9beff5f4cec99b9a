/*
 * Offers what can be done with one member and sits beside the tapped point. OnOpen keeps the
 * member's id and works out the mute state once; the button methods then rely on them. Muting acts
 * through GuildSave at once and closes the window, while promoting and removing ask for
 * confirmation first and send their request from the callback.
 */
#include "game/online/guilds/members/Win_GuildMemberMenu.h"

#include <algorithm>

#include "game/net/link/GameConnection.h"
#include "game/net/save/GuildSave.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/LanguageSetting.h"
#include "game/ui/texts/StringID.h"

void Win_GuildMemberMenu::Describe(rt::Fields<Win_GuildMemberMenu>& saved) {
    saved("kickOutBtn", &Win_GuildMemberMenu::kickOutBtn);
    saved("promotBtn", &Win_GuildMemberMenu::promotBtn);
    saved("muteBtn", &Win_GuildMemberMenu::muteBtn);
    saved("bgBtn", &Win_GuildMemberMenu::bgBtn);
    saved("bg", &Win_GuildMemberMenu::bg);
    saved("arrorRect", &Win_GuildMemberMenu::arrorRect);
    saved("arror2Rect", &Win_GuildMemberMenu::arror2Rect);
}

void Win_GuildMemberMenu::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto given = ParameterAs<Parameter>(parameter);
    targetPlayerId = given.SelectPlayerId;
    canMute = !GuildSave::InBlackList(targetPlayerId);
    muteBtn->Owner().GetBelow<StringID>(true)->SetString(canMute ? "mute" : "unmute");
    ui::Show(kickOutBtn, given.IsGuildCdr);
    ui::Show(promotBtn, given.IsGuildCdr);
    ui::Show(arrorRect, given.IsGuildCdr);
    ui::Show(arror2Rect, !given.IsGuildCdr);

    muteBtn->Clicked.Add(this, &Win_GuildMemberMenu::OnMute);
    promotBtn->Clicked.Add(this, &Win_GuildMemberMenu::Promot);
    kickOutBtn->Clicked.Add(this, &Win_GuildMemberMenu::KickOut);
    CloseOnClick(bgBtn);
    StandAt(given.ClickScreenPos);
}

/// Beside the finger, on the side to which one reads, as far as the screen has room.
void Win_GuildMemberMenu::StandAt(rt::Vec2 pixel) {
    constexpr float margin = 48;
    const rt::UiBox& screen = *bg->ParentBox();
    const rt::Vec2 finger = screen.PixelToLocal(pixel);   // a window's pivot is its lower left corner
    const float aside = margin + bg->Size().x / 2;        // of its middle
    // Keeps the menu's middle at least aside from the edge it moves toward. With a menu 300 wide,
    // aside is 198: on a screen 1000 wide a finger at 900 wants 1098 and gets 802, and when one
    // reads from right to left, a finger at 100 wants -98 and gets 198.
    const float x = LanguageSetting::IsRightToLeft() ? std::max(finger.x - aside, aside)
                                                     : std::min(finger.x + aside, screen.Size().x - aside);
    // Positions so far count from the lower left, but the anchored position counts from the middle
    // of the screen: 802 becomes 302.
    bg->SetAnchoredPosition(rt::Vec2{x, finger.y} - screen.Size() / 2);
}

void Win_GuildMemberMenu::OnMute() {
    canMute ? GuildSave::AddToBlackList(targetPlayerId) : GuildSave::RemoveFromBlackList(targetPlayerId);
    Close();
}

void Win_GuildMemberMenu::Promot() {
    Srv::GuildPromote request;
    request.set_targetid(targetPlayerId);
    // The callback holds a copy of the request, so it can run after this method has returned.
    guilds::Confirm("warning_promote", true,
                    [request] { GameConnection::Default().Send(Srv::GUILD_PROMOTE, request); });
}

void Win_GuildMemberMenu::KickOut() {
    Srv::GuildKickPlayer request;
    request.set_playerid(targetPlayerId);
    guilds::Confirm("warning_kick", true,
                    [request] { GameConnection::Default().Send(Srv::GUILD_KICK_PLAYER, request); });
}
