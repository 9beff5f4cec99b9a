#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Pays a rewind with a ticket (`RewindCoinData`), once, and closes its window. Enabled, it is on offer.
class RewindWithMedal : public rt::Component {
public:
    static void Describe(rt::Fields<RewindWithMedal>& saved);

    static bool RewindMedalEnough();
    void OnRetryButton();

    rt::Callbacks<> OnSpendMedal, MedalNotEnough;

private:
    void Enabled() override;
    void Start() override;

    rt::Ref<rt::UiText> price;
    rt::Ref<rt::Object> _medalIcon;
    bool hasPaid = false;
};
