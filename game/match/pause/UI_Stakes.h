#pragma once

#include "runtime/scene/Component.h"

/// What giving up the match costs, below one sentence: the streak and the first try, then the boosts.
class UI_Stakes : public rt::Component {
public:
    static void Describe(rt::Fields<UI_Stakes>& saved);

    /// The sheet grows by what it takes. False when nothing is at stake.
    bool ShowOn(rt::Object& sheet);

private:
    rt::Ref<rt::Object> streaks;
    rt::Ref<rt::Object> boostWords;   // above their signs, unless the streaks have said it
    float nextRow = 140;
};
