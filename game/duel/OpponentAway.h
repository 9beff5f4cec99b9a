#pragma once

#include "runtime/scene/Component.h"

namespace rt {
class UiGraphic;
class UiText;
}   // namespace rt

/// From the pairing to the end of a duel: while the opponent's link is gone his face is grey, and the seconds
/// run after which the duel is over.
class OpponentAway : public rt::Component {
public:
    static void Describe(rt::Fields<OpponentAway>& saved);

private:
    void Update() override;

    rt::Ref<rt::UiGraphic> face;
    rt::Ref<rt::UiText> seconds;   // on a plate that shows only then
};
