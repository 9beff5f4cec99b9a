#pragma once

#include "runtime/ui/Controls.h"

class ProfilePic;
class StringID;
namespace Srv {
class ReceiveEnergyItem;
}

/// A gift of one energy. `PlayerCenter` pays it when the server has answered.
class UI_ReceivedEnergyItem : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ReceivedEnergyItem>& saved);
    void RefreshUI(const Srv::ReceiveEnergyItem& item);

    rt::Delegate<> OnGetEnergy;   // he has asked for it

private:
    void Created() override;
    void OnGet();

    rt::Ref<ProfilePic> profilePic;
    rt::Ref<StringID> content;
    rt::Ref<rt::Button> getBtn;

    int currentItemId = -1;
};
