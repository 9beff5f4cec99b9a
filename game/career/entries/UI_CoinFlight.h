#pragma once

#include <memory>

#include "game/ui/images/UI_Confetti.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// Coins that fly into an entry of the career map, beside their number. Only show: it pays nothing.
class UI_CoinFlight : public rt::Component {
public:
    struct Gain {
        int count = 0;
        int multiple = 1;       // of the winning streak
        bool isQuick = false;   // without the multiplier's entrance
        rt::Color ink;
    };
    static void Describe(rt::Fields<UI_CoinFlight>& saved);

    void Fly(const rt::Object& entry, const Gain& gain);

private:
    void Disabled() override;
    rt::Routine ShowNumber(Gain gain, float side);
    rt::Routine FlyCoin(rt::Vec2 from, rt::Color ink, float delay, bool vibrates);

    rt::Ref<rt::Object> coinProto, coins;
    rt::Ref<rt::UiText> coinText, coinMultiple;   // the second on its badge
    rt::Ref<UI_Confetti> burst;
};
