#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// A training prop that the ball can break: its pieces fly apart, and come together again at a rewind.
class BrokenTool : public rt::Component {
public:
    static void Describe(rt::Fields<BrokenTool>& saved);

    void Broken();
    void Reset();

private:
    void Created() override;

    rt::Ref<rt::Object> unbrokenObj, brokenObj;   // the pieces are the second one's children
    std::vector<rt::Vec3> positions;
    std::vector<rt::Quat> rotations;
};
