#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Asks whether to remove the adverts. Its parameter may be an `rt::Delegate<>`, which a yes runs.
class Win_NoAds : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_NoAds>& saved) {
        saved("confirm", &Win_NoAds::confirm);
        saved("close", &Win_NoAds::close);
    }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        if (const auto action = TryParameterAs<rt::Delegate<>>(parameter)) confirm->Clicked.Add(*action);
        CloseOnClick(confirm);
        CloseOnClick(close);
    }

private:
    rt::Ref<rt::Button> confirm, close;
};
