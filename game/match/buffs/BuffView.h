#pragma once

#include "runtime/scene/Component.h"

/// The three buff slots in a row: the images "Buff0" to "Buff2" below it.
class BuffView : public rt::Component {
public:
    static void Describe(rt::Fields<BuffView>& saved) {
        saved("hideInactiveBuffs", &BuffView::hideInactiveBuffs);
    }

    void Refresh();

private:
    void Created() override { Refresh(); }
    void LineUp(int held);

    /// Shows only what he has, centred, with the badges "Mask" and "HeroStar".
    bool hideInactiveBuffs = false;
};
