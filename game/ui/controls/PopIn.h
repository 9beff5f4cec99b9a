#pragma once

#include "runtime/scene/Object.h"
#include "runtime/tween/Tween.h"

namespace ui {

/// The children that are active come in one after another. Give the sequence a target to end with.
inline rt::Sequence PopIn(const rt::Object& whole) {
    rt::Sequence sequence;
    for (rt::Object* part : whole.Children()) {
        if (!part->IsActive()) continue;
        part->Place().SetLocalScale({0, 0, 1});
        sequence.Append(rt::ScaleTo(*part, 1, 0.2f).SetEase(rt::Ease::OutBack));
    }
    return sequence;
}

}   // namespace ui
