/*
 * Late in the frame, projects the followed place to pixels and puts the object there, flat and
 * unturned. Without a main camera or a match it stays where it was.
 */
#include "game/match/scene/FollowOnUI.h"

#include "game/match/scene/Match.h"
#include "runtime/draw/Camera.h"

void FollowOnUI::LateUpdate() {
    const rt::Camera* camera = rt::Camera::Main();
    if (!camera || !PZ::Match::GetMatch()) return;
    rt::Vec3 place = target ? target->Place().Position() : targetPos;
    if (headTarget)
        place = headTarget->Bone(Common::BoneName::neck).Place().Position() + rt::Vec3{0, 0.8f, 0};
    const rt::Vec3 pixel = camera->WorldToPixels(place);
    Place().SetPositionAndRotation({pixel.x, pixel.y, 0}, {});
}
