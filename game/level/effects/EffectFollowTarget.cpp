/*
 * Moves the effect to its target in every `Update` and turns it to face back along the last step.
 * `Init` has to come first, as it sets the target and the point from which the first step counts.
 */
#include "game/level/effects/EffectFollowTarget.h"

#include <utility>

void EffectFollowTarget::Describe(rt::Fields<EffectFollowTarget>& saved) {
    saved("follow", &EffectFollowTarget::follow);
    saved("followOnXZ", &EffectFollowTarget::followOnXZ);
}

void EffectFollowTarget::Init(rt::Object& followed) {
    target = followed;
    lastPosition = Wanted();
    Update();   // else its first particles come from where it was parked
}

rt::Vec3 EffectFollowTarget::Wanted() const {
    rt::Vec3 place = target->Place().Position();
    if (!follow) place.y = Place().Position().y;
    return place;
}

void EffectFollowTarget::Update() {
    if (!target || (!follow && !followOnXZ)) return;
    // `exchange` hands out the old place while it stores the new one: a step from x = 1 to x = 3
    // gives a direction of -1 along x.
    const rt::Vec3 place = Wanted(), back = rt::Normalized(std::exchange(lastPosition, place) - place);
    Place().SetPosition(place);
    // A target that stands still gives no direction, so the effect keeps its last rotation.
    if (back != rt::Vec3{}) Place().SetRotation(rt::Quat::LookRotation(back));
}
