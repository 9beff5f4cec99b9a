#pragma once

#include "runtime/scene/Transform.h"

namespace rt {

/// Transforms lie side by side, apart from their objects: whoever moves a tree reads nothing else.
class TransformPool {
public:
    static Transform& Take(Object& owner);
    static void GiveBack(Transform& transform);
    /// A new parent in the tree; local values stay.
    static void SetParent(Transform& transform, Transform* parent);
};

}   // namespace rt
