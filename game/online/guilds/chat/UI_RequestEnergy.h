#pragma once

#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

class ProfilePic;
class StringID;
namespace Srv {
class ChatRequestEnergy;
}

/// A member's request for energy in the chat.
class UI_RequestEnergy : public rt::Component {
public:
    static void Describe(rt::Fields<UI_RequestEnergy>& saved);

    /// His next request moves it to the end of its list.
    void RefreshUI(const Srv::ChatRequestEnergy& request);
    int Asker() const { return targetPlayerId; }

private:
    void Created() override;
    void OnHelp();

    rt::Ref<ProfilePic> profilePic;
    rt::Ref<rt::Slider> slider;
    rt::Ref<rt::UiText> nowValueText;
    rt::Ref<StringID> tipText;
    rt::Ref<rt::Button> helpBtn;
    int displayScale = 3;   // energy for one help

    int targetPlayerId = -1;
    int askedAt = 0;   // UTC
};
