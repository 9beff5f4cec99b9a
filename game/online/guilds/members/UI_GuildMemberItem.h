#pragma once

#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiText.h"

class ProfilePic;
namespace Srv {
class GuildAllInfo;
class GuildMemberInfo;
}   // namespace Srv

/// A member in a guild's list.
class UI_GuildMemberItem : public rt::Component {
public:
    struct Listed {
        UI_GuildMemberItem& row;
        const Srv::GuildMemberInfo& member;
        int rank;   // from 1
    };
    static void Describe(rt::Fields<UI_GuildMemberItem>& saved);

    /// A row for each member: the highest level first, then who has helped least.
    static std::vector<Listed> List(const Srv::GuildAllInfo& guild, rt::Object& content,
                                    const rt::Object& origin);
    void RefreshUI(int rank, const Srv::GuildMemberInfo& member, bool isCommander);

private:
    rt::Ref<rt::UiText> rankText, playerName, medalCount1, medalCount2, medalCount3, helpTimeWeek, levelText;
    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::Object> isCdr;
};
