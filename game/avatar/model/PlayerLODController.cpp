#include "game/avatar/model/PlayerLODController.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/avatar/PlayerDebugInfo2.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Quality.h"

namespace {

constexpr float lodPeriod = 0.2f;   // s
/// Square metres from which levels 1 and 2 begin, by quality.
constexpr float lodDistSQs[4][2] = {
    {64, 225}, {144, 400}, {625, 1600}, {1225, std::numeric_limits<float>::max()}};

/// How deep the lower half of the picture reaches over the grass, squared; at most 25 m.
float ScreenDepth(const rt::View& view) {
    const auto onGrass = [&view](float height) {
        return PlayerLODController::RayPlaneIntersection(view.PixelRay({view.size.x / 2, height}), {},
                                                         {0, 1, 0});
    };
    const rt::Vec3 depth = onGrass(view.size.y / 2) - onGrass(0);
    return std::fmin(Dot(depth, depth), 625.f);   // a level look gives no number
}

}   // namespace

void PlayerLODController::Describe(rt::Fields<PlayerLODController>& saved) {
    saved("distOffsetSwitch", &PlayerLODController::distOffsetSwitch);
    saved("debugQualityIdx", &PlayerLODController::debugQualityIdx);
    saved("isDebug", &PlayerLODController::isDebug);
}

void PlayerLODController::ForceChangeLOD3() {
    ForceLOD3 = true;
    SetCurrentLevel(Highest);
}

void PlayerLODController::CancelForceLOD3() {
    ForceLOD3 = false;
    dt = 0;
}

void PlayerLODController::SetCurrentLevel(int level) {
    _curLevel = level;
    OnSetLodLevel.Raise(level);
}

rt::Vec3 PlayerLODController::RayPlaneIntersection(const rt::Ray& ray, rt::Vec3 planePoint,
                                                   rt::Vec3 planeNormal) {
    return ray.At(Dot(planePoint - ray.origin, planeNormal) / Dot(ray.direction, planeNormal));
}

void PlayerLODController::Update() {
    dt += rt::Clock::UnscaledDeltaTime();   // the camera also moves while play stands still
    if (dt < lodPeriod && _curLevel >= 0) return;
    dt = std::fmod(dt, lodPeriod);
    if (!mainCam || !mainCam->IsActiveAndEnabled()) mainCam = rt::Camera::Main();
    if (!mainCam) return;
    if (const int level = ForceLOD3 ? Highest : LevelByDistance(); level != _curLevel) SetCurrentLevel(level);
}

int PlayerLODController::LevelByDistance() const {
    const auto* model = Get<PlayerRenderers>();
    if (model && model->female) return 0;
    const bool hasUniform = model && !model->uniforms.empty() && model->uniforms[0];
    const rt::View view = mainCam->Seen();
    const rt::Vec3 way =
        (hasUniform ? model->uniforms[0]->WorldBounds().Center() : Place().Position()) - view.position;
    const float distance = Dot(way, way) + calulateDistOffset(view);
    const auto& limits = lodDistSQs[std::clamp(isDebug ? debugQualityIdx : rt::Quality::Level(), 0, 3)];
    return distance < limits[0] ? 0 : distance < limits[1] ? 1 : 2;
}

/// In the middle of the picture he counts as a whole screen depth nearer, at the edge of its central half as
/// he is, and beyond up to a third of it farther.
float PlayerLODController::calulateDistOffset(const rt::View& view) const {
    const rt::Vec3 seen = view.ToViewport(Place().Position());
    const float out = std::max(std::abs(seen.x - 0.5f), std::abs(seen.y - 0.5f)) * 4;   // 1 on that edge
    const float r = std::fmin(out * out, 2.f);
    const float offset = (r <= 1 ? r - 1 : (r - 1) / 3) * ScreenDepth(view);
    if (auto* label = isDebug ? Get<PZ::PlayerDebugInfo2>() : nullptr) label->SetProperty(offset);
    return distOffsetSwitch ? offset : 0;
}
