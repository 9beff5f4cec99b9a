#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/UiText.h"

/// Counts the coins taken in a match of the daily challenge. It shows itself for each, and goes again.
class DailyCoins : public rt::Component {
public:
    static void Describe(rt::Fields<DailyCoins>& saved);

    void Show(bool autoHide, int count);
    /// The match begins anew: a coin rises from the counter's place and fades.
    void Lost();

private:
    void Update() override;

    rt::Ref<rt::UiText> starCount;
    rt::Ref<rt::Object> coin;
    float timer = 0;   // seconds until it hides
    bool autoHide = false;
};
