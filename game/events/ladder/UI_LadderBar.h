#pragma once

#include "game/events/ladder/Ladder.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

/// The bar to a ladder's next step, with its count.
class UI_LadderBar : public rt::Component {
public:
    static void Describe(rt::Fields<UI_LadderBar>& saved);

    void Show(Ladder::Stretch stretch, int coins);
    /// From what it shows; takes its time also when that is the same.
    rt::Routine CountTo(int coins, float seconds);

private:
    void OnProgressChanged(float coins);

    rt::Ref<rt::UiText> progressText;
    Ladder::Stretch stretch;
    int shown = 0;
};
