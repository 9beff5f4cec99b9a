#pragma once

#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// Covers a window to show what a step has just paid. Its button comes after a second, and hides it again.
class UI_BadgePopup : public rt::Component {
public:
    static void Describe(rt::Fields<UI_BadgePopup>& saved);

    void Show(std::shared_ptr<rt::Sprite> prize, const char* titleId, rt::Delegate<> claimed);

private:
    void Created() override;
    void ShowButton() { claimBtn->Owner().SetActive(true); }

    rt::Ref<rt::UiImage> badge, badgeLight;
    rt::Ref<StringID> title;
    rt::Ref<rt::Button> claimBtn;
    rt::Delegate<> onClaim;
};
