#pragma once

#include "game/trainmode/Entities.h"

namespace TrainMode {

/// The hero, waiting a few steps behind the ball. Each kick is one clip with its run-up
/// (`assets/cutscenes/practice.txt`).
class TrainModePlayer : public EntityOf<EntityType::Player> {
public:
    enum class AnimationId {
        Shoot,
        Stand,
        ShootLight,
        Shoot45,
        Shoot90,
        ShootFreeKickArc,
        ShootFreeKickStrong,
        ShootQuick
    };

    static TrainModePlayer* GetShooter();

    /// Takes his place for a ball that lies there.
    void ResetToReady(rt::Vec3 ball);
    void PlayAnimation(AnimationId animationId);
    /// After a kick: he stays where it has carried him.
    void CrossFade(AnimationId animationId, float norTransitionDuration);
    float GetAnimationTime(AnimationId animationId) const;

private:
    void Created() override;

    rt::Ref<rt::Object> figure;
};

}   // namespace TrainMode
