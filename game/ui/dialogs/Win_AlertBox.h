#pragma once

#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiGraphic.h"

/// A message with one button. Always in front.
class Win_AlertBox : public Common::WindowBase {
public:
    struct AlertBoxParameter {
        std::string Title;   // empty: none
        std::string Content;
        std::string ContentParam;   // fills {0}
        rt::Delegate<> Callback;    // none: the button closes; else closing is its business
        bool isGoodNews = false;    // not in the ink of warnings
    };
    static void Describe(rt::Fields<Win_AlertBox>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void Update() override;
    void HideTitle();

    rt::Ref<StringID> titleText, content;
    rt::Ref<rt::Button> confirmBtn;
    rt::Ref<rt::UiGraphic> slice, sign;
};
