#pragma once

#include "game/avatar/catalogue/AvatarSave.h"
#include "runtime/math/Shapes.h"
#include "runtime/scene/Object.h"

/// One of the five who stand for the choice. He stays when the next group comes, and only looks different.
class SelectedPlayer {
public:
    enum class AnimationId {
        pose1_to_pose2,
        pose2_to_pose1,
        pose1_loop,
        pose2_loop
    };   // 1 waits, 2 is chosen

    /// Puts a man on that place; `id` counts from 1.
    void Init(rt::Object& slot, int id);
    /// A loop begins at this share of its length.
    void PlayAnimation(AnimationId animation, float share = 0);
    /// How far beside his body the ray passes, in metres; 0 through him.
    float DistanceTo(const rt::Ray& ray) const;

    int Id = 0;
    rt::Ref<rt::Object> model, headNode;
    AvatarMap AvatarData;
    bool female = false;
};
