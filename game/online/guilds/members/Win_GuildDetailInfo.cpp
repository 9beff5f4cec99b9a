/*
 * Shows one guild in full, either read-only or as the player's own. Show opens the window and
 * Refresh fills it, adding up the totals over the member rows that List has drawn. Whether
 * leaveBtn is shown doubles as the record of the mode: ReceiveGameMessage redraws from GuildManger
 * only when it is. Leaving goes through a local check, a confirmation and a request, and the
 * window closes when the server reports success.
 */
#include "game/online/guilds/members/Win_GuildDetailInfo.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/members/UI_GuildMemberItem.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringID.h"

void Win_GuildDetailInfo::Describe(rt::Fields<Win_GuildDetailInfo>& saved) {
    saved("flagImage", &Win_GuildDetailInfo::flagImage);
    saved("guildNameText", &Win_GuildDetailInfo::guildNameText);
    saved("memberCountText", &Win_GuildDetailInfo::memberCountText);
    saved("guildScoreText", &Win_GuildDetailInfo::guildScoreText);
    saved("helpTimesText", &Win_GuildDetailInfo::helpTimesText);
    saved("requireLevelText", &Win_GuildDetailInfo::requireLevelText);
    saved("descriptionText", &Win_GuildDetailInfo::descriptionText);
    saved("recruitText", &Win_GuildDetailInfo::recruitText);
    saved("editBtn", &Win_GuildDetailInfo::editBtn);
    saved("leaveBtn", &Win_GuildDetailInfo::leaveBtn);
    saved("close", &Win_GuildDetailInfo::close);
    saved("memberInfoOrign", &Win_GuildDetailInfo::memberInfoOrign);
    saved("memberInfoContent", &Win_GuildDetailInfo::memberInfoContent);
}

void Win_GuildDetailInfo::Show(const Srv::GuildAllInfo& info, bool onlyCanRead) {
    if (auto* window = Common::ViewManager::Instance().OpenWindow<Win_GuildDetailInfo>(
            Common::WindowID::Win_GuildDetailInfo))
        window->Refresh(info, onlyCanRead);
}

void Win_GuildDetailInfo::Created() {
    editBtn->Clicked.Add(this, &Win_GuildDetailInfo::OnEditGuildInfo);
    leaveBtn->Clicked.Add(&Win_GuildDetailInfo::OnLeaveGuild);
    CloseOnClick(close);
}

void Win_GuildDetailInfo::Refresh(const Srv::GuildAllInfo& info, bool onlyCanRead) {
    // The window keeps its own copy, because OnEditGuildInfo needs the data later, when the
    // caller's object may have changed or gone.
    currentDetailInfo = std::make_shared<Srv::GuildAllInfo>(info);
    int64_t score = 0, helps = 0;
    bool isLeader = false;
    for (const auto& [row, member, rank] :
         UI_GuildMemberItem::List(info, *memberInfoContent, *memberInfoOrign)) {
        // The guild's score is the sum of its members' levels: 30, 20 and 5 give 55.
        score += member.level();
        helps += member.helptime();
        // Both must hold, since the loop passes the other members too: the role alone would be
        // true in any guild that has a leader.
        isLeader |= member.role() == Srv::Cdr && member.playerid() == PlayerCenter::MyPlayerId();
    }
    guilds::ShowGuild(info, flagImage, guildNameText, memberCountText);
    guildScoreText->SetText(std::to_string(score));
    helpTimesText->SetText(std::to_string(helps));
    requireLevelText->SetText(std::to_string(info.baseinfo().levellimit()));
    recruitText->SetString(info.baseinfo().recruitment() ? "open" : "close");
    guilds::ShowTyped(descriptionText, info.baseinfo().description(), GuildLimits::LongestDescription);
    ui::Show(editBtn, isLeader && !onlyCanRead);
    ui::Show(leaveBtn, !onlyCanRead);
    ui::Show(ui::ParentOf(leaveBtn), !onlyCanRead);   // the list takes their room
}

void Win_GuildDetailInfo::OnEditGuildInfo() {
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_EditGuild, {.parameter = currentDetailInfo->baseinfo(), .closeOther = true});
}

void Win_GuildDetailInfo::OnLeaveGuild() {
    // HaveGuild is tested first, so the pointer is not read without a guild. A leader among five
    // members gets the hint and no request goes out; a leader alone is asked with the warning for
    // the last member and may leave.
    const bool isLast = GuildManger::HaveGuild() && GuildManger::GetMyGuildInfo()->members_size() <= 1;
    if (GuildManger::IsLeader() && !isLast) return ShowTransferCdrHint();
    guilds::Confirm(isLast ? "warning_leave_last" : "warning_leave", false,
                    [] { GameConnection::Default().Send(Srv::EXIT_GUILD); });
}

void Win_GuildDetailInfo::ShowTransferCdrHint() {
    guilds::Alert("warning_leave_promote", {.title = "warning"});
}

void Win_GuildDetailInfo::ReceiveGameMessage(const Common::GameMessage& message) {
    const bool showsHisOwn = ui::IsShown(leaveBtn);
    // A closed window, or one that shows a guild read-only, must not be refilled with the player's
    // own.
    if (message.OpCode == Srv::GET_MY_GUILDINFO && showsHisOwn && IsOpen())   // he may be out, or lead it now
        return GuildManger::HaveGuild() ? Refresh(*GuildManger::GetMyGuildInfo(), false) : Close();
    if (message.OpCode != Srv::EXIT_GUILD) return;
    const auto answer = message.Parse<Srv::ExitGuildRespone>();
    if (answer.sucess())
        Close();
    else if (answer.error() == Srv::ExitGuildRespone::NeedTransferCDR)
        ShowTransferCdrHint();
    else
        rt::Log::Error("exit guild unknow error");   // sic
}
