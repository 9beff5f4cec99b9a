#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class ProfilePic;
namespace Srv {
class GuildAllInfo;
class ProfilePicInfo;
}   // namespace Srv

/// What the screens of guilds share.
namespace guilds {

void ShowFlag(const rt::Ref<rt::UiImage>& image, std::string_view flag);
/// The player himself as he looks now; the server may know an older look, or none.
void ShowPortrait(ProfilePic& portrait, int playerId, const Srv::ProfilePicInfo& card);
/// What another player has typed: one line without tags, and no longer than a server should let it be.
void ShowTyped(const rt::Ref<rt::UiText>& label, std::string_view typed, int longest);
void ShowName(const rt::Ref<rt::UiText>& label, std::string_view name);          // of a player or a guild
void ShowShare(const rt::Ref<rt::UiText>& label, int64_t part, int64_t whole);   // "4/30"
/// Flag, name and "members/places".
void ShowGuild(const Srv::GuildAllInfo& guild, const rt::Ref<rt::UiImage>& flag,
               const rt::Ref<rt::UiText>& name, const rt::Ref<rt::UiText>& members);

struct AlertOptions {
    std::string title, parameter;
    bool closeOther = false;
    bool isGoodNews = false;
};
void Alert(std::string textId, AlertOptions options = {});
/// "Are you sure?" `confirmed` may run after the window that asked has gone.
void Confirm(std::string textId, bool closeOther, std::function<void()> confirmed);

}   // namespace guilds
