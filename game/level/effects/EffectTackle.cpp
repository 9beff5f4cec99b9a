/*
 * Stretches a mark from the place where a tackle began towards the player, frame by frame. Once
 * his direction differs by more than 5 degrees from the first one, `target` is dropped and the
 * mark stays as it is. `player` is kept beside it, so that `GoBack` can take up the growth again.
 */
#include "game/level/effects/EffectTackle.h"

#include "game/foundation/Extentions.h"

void EffectTackle::Describe(rt::Fields<EffectTackle>& saved) {
    saved("mark", &EffectTackle::mark);
}

void EffectTackle::Init(rt::Object& man, int frame) {
    begin = frame;
    player = target = man;
    const rt::Vec3 place = man.Place().Position();
    Place().SetPosition({place.x, Place().Position().y, place.z});
}

/// He may be on his way again.
bool EffectTackle::GoBack(int frame) {
    if (frame < begin) return false;
    // He is followed again only if the mark, at its present length, still reaches him.
    if (player && LengthTo(*player) <= mark->Place().LocalScale().y) target = player;
    return true;
}

float EffectTackle::LengthTo(const rt::Object& man) const {
    // A man 10 away gives 10 * 0.9 = 9. This is a scale for the mark and not a distance, so
    // compare it only with the mark's y scale.
    return rt::Length(man.Place().Position() - Place().Position()) * 0.6f * 1.5f;
}

void EffectTackle::Update() {
    if (!target || !mark) return;
    const rt::Vec3 way = target->Place().Position() - Place().Position();
    const rt::Vec3 along = rt::Normalized(Common::Extentions::ToXZVector(way));
    if (along == rt::Vec3{}) return;   // he has not moved yet
    // Set once: `GoBack` does not clear it, so a mark that grows again is held to its first
    // direction.
    if (!firstMarkedVec) firstMarkedVec = along;
    if (std::abs(rt::SignedAngle(*firstMarkedVec, along, {0, 1, 0})) > 5) {
        target = nullptr;
        return;
    }
    Place().SetRotation(rt::Quat::LookRotation(along));
    const rt::Vec3 scale = mark->Place().LocalScale();
    mark->Place().SetLocalScale({scale.x, LengthTo(*target), scale.z});
}
