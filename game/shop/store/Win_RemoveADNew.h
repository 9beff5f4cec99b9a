#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "game/shop/store/IAPButton.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// One offer to remove the adverts, and how long it holds. Its parameter is the offer's number.
class Win_RemoveADNew : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_RemoveADNew>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnUpdate(float deltaTime) override;
    void OnClose() override;

    bool Closed = false;

private:
    rt::Ref<rt::Button> closeBtn;
    rt::Ref<StringID> title;
    rt::Ref<rt::UiText> countdown, oldPrice;
    std::vector<rt::Ref<IAPButton>> buttons;
    int id = 0;
    float timer = 0;
};
