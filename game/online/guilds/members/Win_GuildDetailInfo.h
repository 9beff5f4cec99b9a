#pragma once

#include <memory>

#include "game/foundation/windows/WindowBase.h"
#include "game/net/link/GameMsgListener.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class StringID;
namespace Srv {
class GuildAllInfo;
}

/// All about one guild. In his own, the player can leave it, and its leader change it.
class Win_GuildDetailInfo : public Common::WindowBase, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<Win_GuildDetailInfo>& saved);

    /// Opens it over the other windows and fills it.
    static void Show(const Srv::GuildAllInfo& info, bool onlyCanRead);
    void Refresh(const Srv::GuildAllInfo& info, bool onlyCanRead);
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void OnEditGuildInfo();
    static void OnLeaveGuild();
    static void ShowTransferCdrHint();

    rt::Ref<rt::UiImage> flagImage;
    rt::Ref<rt::UiText> guildNameText, memberCountText, guildScoreText, helpTimesText, requireLevelText;
    rt::Ref<rt::UiText> descriptionText;
    rt::Ref<StringID> recruitText;
    rt::Ref<rt::Button> editBtn, leaveBtn, close;
    rt::Ref<rt::Object> memberInfoOrign, memberInfoContent;   // sic

    std::shared_ptr<const Srv::GuildAllInfo> currentDetailInfo;
};
