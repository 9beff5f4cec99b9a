/*
 * Lets a pick-up be collected by its distance to the ball and keeps its sign turned as the main
 * camera is.
 */
#include "game/match/tools/BuffTool.h"

#include "game/ui/sound/SoundEffect.h"
#include "runtime/draw/Camera.h"
#include "runtime/scene/Fields.h"

void BuffTool::Describe(rt::Fields<BuffTool>& saved) {
    saved("sign", &BuffTool::sign);
}

bool BuffTool::TryCollect(rt::Vec3 ball) {
    constexpr float reach = 1.5f;   // m
    // Measured in all three dimensions, so a ball 2 m overhead does not collect it.
    if (rt::Length(ball - Place().Position()) > reach) return false;
    SoundEffect::Instance().Play(SoundID::GetStar_1);
    Owner().SetActive(false);
    return true;
}

void BuffTool::LateUpdate() {
    if (const rt::Camera* camera = rt::Camera::Main()) sign->Place().SetRotation(camera->Place().Rotation());
}
