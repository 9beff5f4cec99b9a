/*
 * Fills one row of the chat with a member's portrait, name, words and time, then sizes the row to
 * the words. The words must be set before FitWords, which measures the label's current text.
 */
#include "game/online/guilds/chat/UI_ChatTextItem.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/foundation/GameTime.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"

void UI_ChatTextItem::Describe(rt::Fields<UI_ChatTextItem>& saved) {
    saved("profilePic", &UI_ChatTextItem::profilePic);
    saved("playerName", &UI_ChatTextItem::playerName);
    saved("chatContent", &UI_ChatTextItem::chatContent);
    saved("time", &UI_ChatTextItem::time);
    saved("widestLine", &UI_ChatTextItem::widestLine);
}

bool UI_ChatTextItem::RefreshUI(const Srv::ChatText& text) {
    // Name and portrait come from the member list, not from the message.
    const Srv::GuildMemberInfo* author = GuildManger::GetMemberInfo(text.userid());
    if (!author) return false;
    guilds::ShowPortrait(*profilePic, author->playerid(), author->profilepic());
    guilds::ShowName(playerName, author->name());
    guilds::ShowTyped(chatContent, text.content(), GuildLimits::LongestChat);
    FitWords();
    ShowTime(text.utctime());
    return true;
}

/// The label fills its paper but for a rim; the row grows with the paper.
void UI_ChatTextItem::FitWords() {
    rt::UiBox& label = chatContent->Box();
    rt::UiBox& paper = *label.ParentBox();
    rt::UiBox& row = rt::UiBox::Of(Owner());
    // Rounded up with one unit to spare: 200.4 gives 202. With the default limit, 900 gives 780
    // and the words wrap.
    const float width = std::min(widestLine, std::ceil(chatContent->PreferredWidth()) + 1);
    const float height = rt::TextLayout::PreferredHeight(chatContent->Text(), chatContent->Style(), width);
    // Width may shrink but height only grows: a label 300 wide that needs 202 narrows the paper by
    // 98.
    const rt::Vec2 growth{width - label.Size().x, std::max(0.f, height - label.Size().y)};
    paper.SetSize(paper.Size() + growth);
    row.SetHeight(row.Size().y + growth.y);
}

void UI_ChatTextItem::ShowTime(int utcTime) {
    // Whole days of 86400 seconds: 90000 seconds ago is 1 day, 3600 is 0 and shows the clock.
    // Widening before the subtraction lets a time slightly ahead of ours come out negative, which
    // also shows the clock.
    const int64_t days = (int64_t(PZ::Utils::GetUtcTime()) - utcTime) / 86400;
    if (days > 0) return time->SetString("chat_time", {static_cast<int>(days)});
    const auto local = PZ::Utils::GetLocalTime(static_cast<uint32_t>(utcTime));
    time->SetString("chat_clock", {rt::FormatDate("HH:mm", local.time_since_epoch().count())});
}
