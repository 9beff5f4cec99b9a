#pragma once

#include <memory>
#include <string>

#include "game/net/link/GameMsgListener.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiText.h"

class StringID;

/// The main menu's tab of gifts: the energy that members of the guild have sent.
class UI_Energy : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {
public:
    static constexpr const char* LastSeenKey = "lastEnergyId";   // a stored setting
    static void Describe(rt::Fields<UI_Energy>& saved);

    static bool HaveAnyReceivedEnergy();

    void OnSwitchOn() override;
    void OnSwitchLeave() override;
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void AskForGifts();
    void Refresh();

    std::string receiveEnergyItemPath = "Assets/GameData/UI/Windows/Guild/ReceivedEnergyItem";
    rt::Ref<rt::Object> content, loading, noGifts, locked;
    rt::Ref<StringID> titleTex;
    rt::Ref<rt::UiText> countTip;   // its parent is the badge for gifts that he has not seen

    std::shared_ptr<rt::Template> orign;   // sic
    int lastId = -1;
    bool onThisTab = false;
};
