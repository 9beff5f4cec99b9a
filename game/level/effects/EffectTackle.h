#pragma once

#include <optional>

#include "runtime/scene/Component.h"

/// The mark that a sliding tackle tears into the grass: grows behind the player until he turns.
class EffectTackle : public rt::Component {
public:
    static void Describe(rt::Fields<EffectTackle>& saved);

    void Init(rt::Object& player);

private:
    void Update() override;

    rt::Ref<rt::Object> target;   // none once the mark stands still
    rt::Ref<rt::Object> mark;     // stretched along its y
    std::optional<rt::Vec3> firstMarkedVec;
};
