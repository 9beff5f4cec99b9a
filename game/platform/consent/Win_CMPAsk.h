#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// Says why he is asked about consent once more. Whoever opens it shows the form when it closes.
class Win_CMPAsk : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CMPAsk>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, continueBtn;
};
