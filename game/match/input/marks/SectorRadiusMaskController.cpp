/*
 * Gathers centre, direction, angle and radius and writes them into the shader values of one
 * renderer. The setters store their field and end in Apply, which sends the whole set. An object
 * outranks the plain centre or yaw, so setting a plain value also drops the object. With
 * autoUpdate the set is sent in LateUpdate as well, which is how a moving object is followed.
 */
#include "game/match/input/marks/SectorRadiusMaskController.h"

#include "game/match/input/Yaw.h"

void SectorRadiusMaskController::Describe(rt::Fields<SectorRadiusMaskController>& saved) {
    using Mask = SectorRadiusMaskController;
    saved("targetRenderer", &Mask::targetRenderer);
    saved("usePropertyBlock", &Mask::usePropertyBlock);
    saved("autoUpdate", &Mask::autoUpdate);
    saved("enableSector", &Mask::enableSector);
    saved("invertSector", &Mask::invertSector);
    saved("centerTransform", &Mask::centerTransform);
    saved("centerWorld", &Mask::centerWorld);
    saved("forwardTransform", &Mask::forwardTransform);
    saved("forwardYawDeg", &Mask::forwardYawDeg);
    saved("halfAngleDeg", &Mask::halfAngleDeg);
    saved("angleFeatherDeg", &Mask::angleFeatherDeg);
    saved("enableOutsideRadius", &Mask::enableOutsideRadius);
    saved("outsideRadius", &Mask::outsideRadius);
    saved("radiusFeather", &Mask::radiusFeather);
}

void SectorRadiusMaskController::LateUpdate() {
    // An object can move without a setter being called; with autoUpdate off the shader keeps its
    // place as of the last Apply.
    if (autoUpdate) Apply();
}

void SectorRadiusMaskController::Apply() {
    rt::Renderer* renderer = targetRenderer ? targetRenderer.Get() : Get<rt::Renderer>();
    // The block needs no material, but OwnMaterial is asked for only when the list holds one.
    if (!renderer || (!usePropertyBlock && renderer->materials.empty())) return;
    rt::ShaderValues& values = usePropertyBlock ? renderer->block : renderer->OwnMaterial().values;
    const rt::Vec3 center = centerTransform ? centerTransform->Place().Position() : centerWorld;
    const rt::Vec3 forward = GetForwardXZ();
    values.SetNumber("_EnableSector", enableSector);
    values.SetNumber("_InvertSector", invertSector);
    values.SetVector("_MaskCenter", {center.x, center.y, center.z, 0});
    values.SetVector("_MaskForward", {forward.x, 0, forward.z, 0});
    values.SetNumber("_HalfAngleDeg", halfAngleDeg);
    values.SetNumber("_AngleFeatherDeg", angleFeatherDeg);
    values.SetNumber("_EnableOutsideRadius", enableOutsideRadius);
    values.SetNumber("_OutsideRadius", outsideRadius);
    values.SetNumber("_RadiusFeather", radiusFeather);
}

rt::Vec3 SectorRadiusMaskController::GetForwardXZ() const {
    rt::Vec3 way =
        forwardTransform ? forwardTransform->Place().Forward() : Yaw::Forward(Yaw::Turn(forwardYawDeg));
    way.y = 0;
    // A direction straight up or down has nothing left once y is gone. Below a length of 0.0001
    // the result is +x, since there is nothing to normalise.
    return Dot(way, way) < 1e-8f ? rt::Vec3{1, 0, 0} : Normalized(way);
}

void SectorRadiusMaskController::SetCenter(rt::Vec3 worldCenter) {
    centerWorld = worldCenter;
    // Comes after the new place is stored, because it calls Apply. Without it an object set
    // earlier would still decide the centre.
    SetCenterTransform(nullptr);
}
void SectorRadiusMaskController::SetCenterTransform(rt::Object* object) {
    centerTransform = object;
    Apply();
}
void SectorRadiusMaskController::SetForwardYaw(float yawDeg) {
    forwardYawDeg = yawDeg;
    // As with the centre: the yaw is stored first, then the object that outranks it is dropped and
    // all is applied.
    SetForwardTransform(nullptr);
}
void SectorRadiusMaskController::SetForwardTransform(rt::Object* object) {
    forwardTransform = object;
    Apply();
}
void SectorRadiusMaskController::SetSectorEnabled(bool enabled) {
    enableSector = enabled;
    Apply();
}
void SectorRadiusMaskController::SetInvertSector(bool invert) {
    invertSector = invert;
    Apply();
}
void SectorRadiusMaskController::SetHalfAngle(float deg) {
    // Half of the wedge, so 180 is the full circle: 200 becomes 180, and -5 becomes 0.
    halfAngleDeg = rt::Clamp(deg, 0, 180);
    Apply();
}
void SectorRadiusMaskController::SetOutsideRadiusEnabled(bool enabled) {
    enableOutsideRadius = enabled;
    Apply();
}
void SectorRadiusMaskController::SetOutsideRadius(float radius) {
    outsideRadius = std::max(radius, 0.f);
    Apply();
}
