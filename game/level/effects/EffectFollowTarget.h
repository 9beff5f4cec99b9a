#pragma once

#include "runtime/scene/Component.h"

/// Keeps an effect at a player without being his child, pointing back along his way.
class EffectFollowTarget : public rt::Component {
public:
    static void Describe(rt::Fields<EffectFollowTarget>& saved);

    void Init(rt::Object& followed);

private:
    void Update() override;
    rt::Vec3 Wanted() const;

    rt::Ref<rt::Object> target;
    rt::Vec3 lastPosition;
    bool follow = true;
    bool followOnXZ = false;   // without `follow`: keeps its own height
};
