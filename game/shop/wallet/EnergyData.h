#pragma once

#include "game/ui/texts/StringID.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Shows the energy and when the next comes. Energy grows back only while one of these lives; it catches up
/// what was missed.
class EnergyData : public rt::Component {
public:
    static void Describe(rt::Fields<EnergyData>& saved);

private:
    void Start() override;
    void Step();
    void ShowEndless();
    void ShowRecovery();

    rt::Ref<rt::UiText> currentEnergy;
    bool fractionalDisplay = false;   // "12/40" in place of number and countdown
    rt::Ref<rt::UiText> energyCountdown;
    rt::Ref<StringID> energyHint;   // may be none
    rt::Ref<rt::Object> plusIcon;   // may be none
    bool _energyFullUI = false;
};
