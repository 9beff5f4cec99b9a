/*
 * Helpers that put guild data on labels and images and open the two common dialogs. ShowGuild
 * builds on ShowFlag, ShowName and ShowShare, and names pass through ShowTyped, which cleans and
 * shortens them. Alert only informs; Confirm also carries an action that runs on a yes.
 */
#include "game/online/guilds/GuildWidgets.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/PlayerCenter.h"
#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace guilds {

void ShowFlag(const rt::Ref<rt::UiImage>& image, std::string_view flag) {
    image->SetSprite(FlagHelper::GetGuildBadge(flag));
}

void ShowPortrait(ProfilePic& portrait, int playerId, const Srv::ProfilePicInfo& card) {
    // For the player's own id the server's card is withheld and null is passed instead.
    portrait.Refresh(playerId == PlayerCenter::MyPlayerId() ? nullptr : &card);
}

void ShowTyped(const rt::Ref<rt::UiText>& label, std::string_view typed, int longest) {
    if (!label) return;
    // The style is a copy, so it must be set back on the label for the change to count.
    rt::TextStyle style = label->Style();
    style.isTyped = true;
    label->SetStyle(style);
    ui::SetWritten(label, rt::CleanText(typed, longest));
}

void ShowName(const rt::Ref<rt::UiText>& label, std::string_view name) {
    ShowTyped(label, name, GuildLimits::LongestName);
}

void ShowShare(const rt::Ref<rt::UiText>& label, int64_t part, int64_t whole) {
    label->SetText(rt::Format("{0}/{1}", part, whole));
}

void ShowGuild(const Srv::GuildAllInfo& guild, const rt::Ref<rt::UiImage>& flag,
               const rt::Ref<rt::UiText>& name, const rt::Ref<rt::UiText>& members) {
    ShowFlag(flag, guild.baseinfo().flag());
    ShowName(name, guild.baseinfo().name());
    // The first number is the count of members listed in the snapshot, the second the guild's
    // limit.
    ShowShare(members, guild.members_size(), guild.maxmembercount());
}

void Alert(std::string textId, AlertOptions options) {
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_AlertBox,
        {.parameter = Win_AlertBox::AlertBoxParameter{.Title = options.title,
                                                      .Content = std::move(textId),
                                                      .ContentParam = options.parameter,
                                                      .isGoodNews = options.isGoodNews},
         .closeOther = options.closeOther});
}

void Confirm(std::string textId, bool closeOther, std::function<void()> confirmed) {
    auto* box = Common::ViewManager::Instance().OpenWindow<Win_MessageBox>(
        Common::WindowID::Win_MessageBox,
        {.parameter = Win_MessageBox::Parameter{"warning_sure", std::move(textId), "yes", "no"},
         .closeOther = closeOther});
    // Without a box there is no question, and the action does not run.
    if (!box) return;
    // The listener is tied to the box, not to the window that asked. Whatever the action captures
    // must therefore outlive that window, or be checked inside the action.
    box->OnCloseEvent.Add({box, [box, confirmed](bool isYes) {
                               if (isYes && box->IsOpen()) confirmed();   // not again while it moves away
                           }});
}

}   // namespace guilds
