#pragma once

#include <memory>

#include "game/net/link/GameMsgListener.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

namespace Srv {
class GuildAllInfo;
class RecommendGuild;
}   // namespace Srv

/// A guild in a list, to be joined or looked at.
class GuildRecommendItem : public rt::Component, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<GuildRecommendItem>& saved);

    void RefreshUI(const Srv::RecommendGuild& guild);
    void RefreshUI(const Srv::GuildAllInfo& guild);
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void OnJoinClub();
    void OnGetGuildDetail();

    rt::Ref<rt::UiImage> flag;
    rt::Ref<rt::UiText> guildNameText, memberCountText;
    rt::Ref<rt::Button> joinClubBtn, detailBtn;

    int guildId = -1;
    std::shared_ptr<const Srv::GuildAllInfo> allInfo;   // only a search brings it along
};
