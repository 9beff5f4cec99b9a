/*
 * Declares an endless turn that lives from enabling to disabling.
 */
#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

/// Turns for ever.
class Tween_Wheeling : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_Wheeling>& saved) { saved("speed", &Tween_Wheeling::speed); }

private:
    void Enabled() override;
    void Disabled() override;

    // Larger is slower: 2 takes two seconds a turn. Read at enabling, so a later change waits for
    // the next one.
    float speed = 1;   // seconds a turn
    // Kept so that `Disabled` can end it.
    rt::Tween tween;
};
