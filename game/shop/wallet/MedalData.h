#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Shows the medals. After a change the number rolls to the new balance.
class MedalData : public rt::Component {
public:
    static void Describe(rt::Fields<MedalData>& saved) { saved("medalCount", &MedalData::medalCount); }

private:
    void Start() override;
    void Update() override;
    void Destroyed() override;
    void RollTo(int balance) { targetCount = balance; }

    rt::Ref<rt::UiText> medalCount;
    double currentCount = 0;   // a float would stall short of a large balance
    int targetCount = 0;
};
