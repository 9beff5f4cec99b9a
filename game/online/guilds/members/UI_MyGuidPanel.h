#pragma once

#include <string>

#include "game/net/link/GameMsgListener.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

class UI_GuildMemberItem;

/// The members of the player's guild, with his own row below them while it is not seen there.
class UI_MyGuidPanel : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {   // sic
public:
    static void Describe(rt::Fields<UI_MyGuidPanel>& saved);

    void OnSwitchOn() override;
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void LateUpdate() override;
    static void Refresh();
    void RefreshUI();
    static void OnClick();
    static void OnClickItem(int playerId);

    rt::Ref<rt::UiImage> flag;
    rt::Ref<rt::UiText> guidNameTex, memberCoutTex;   // sic
    rt::Ref<rt::Button> detailInfo;
    rt::Ref<rt::Object> memberItemTemplate, membersContent;
    rt::Ref<UI_GuildMemberItem> myInfo;

    rt::Ref<rt::Object> ownRow;    // among the others
    std::string lastRefreshInfo;   // the snapshot that is drawn, encoded
};
