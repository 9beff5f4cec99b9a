#pragma once

#include "runtime/draw/Renderer.h"

/// Tells a renderer's shader which wedge of the ground counts, and how far. The aim's lighter grass is cut by
/// it.
class SectorRadiusMaskController : public rt::Component {
public:
    static void Describe(rt::Fields<SectorRadiusMaskController>& saved);

    // Each hands all values over at once.
    void Apply();
    void SetCenter(rt::Vec3 worldCenter);
    void SetCenterTransform(rt::Object* object);
    void SetForwardYaw(float yawDeg);
    void SetForwardTransform(rt::Object* object);
    void SetSectorEnabled(bool enabled);
    void SetInvertSector(bool invert);
    void SetHalfAngle(float deg);
    void SetOutsideRadiusEnabled(bool enabled);
    void SetOutsideRadius(float radius);

    /// Level, of length 1.
    rt::Vec3 GetForwardXZ() const;

private:
    void Enabled() override { Apply(); }
    void LateUpdate() override;

    rt::Ref<rt::Renderer> targetRenderer;   // none: the one on this object
    bool usePropertyBlock = true;           // else into its own material
    bool autoUpdate = true;

    bool enableSector = true, invertSector = false;
    rt::Ref<rt::Object> centerTransform, forwardTransform;   // go before the next two
    rt::Vec3 centerWorld;
    float forwardYawDeg = 0;
    float halfAngleDeg = 35, angleFeatherDeg = 0;

    bool enableOutsideRadius = false;
    float outsideRadius = 25, radiusFeather = 0;   // m
};
