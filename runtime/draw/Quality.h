#pragma once

namespace rt {

/// What a device can afford. Level 0 suits the weakest, 5 the best. Which value belongs to which level is the
/// game's choice; the numbers that this renderer has no use for are kept for those who read them.
struct Quality {
    enum class Shadows { None, Hard, All };
    enum class ShadowResolution { Low, Medium, High };
    enum class ShadowProjection { Stable, Close };
    enum class ShadowMask { Mask, Distance };

    int pixelLights = 3;
    bool anisotropicFiltering = true;
    int antiAliasing = 0;   // samples
    bool softParticles = false;
    bool reflectionProbes = true;
    bool billboardsFaceCamera = true;
    float dpiFactor = 1;
    Shadows shadows = Shadows::All;
    ShadowResolution shadowResolution = ShadowResolution::High;
    ShadowProjection shadowProjection = ShadowProjection::Close;
    float shadowDistance = 50;
    ShadowMask shadowMask = ShadowMask::Distance;
    float shadowNearPlane = 3;
    int shadowCascades = 2;
    float twoCascadeSplit = 0.33333334f;
    int skinWeights = 4;   // bones a vertex
    int vSync = 0;
    float lodBias = 1.5f;
    int maximumLod = 0;
    int particleRaycasts = 1024;
    int uploadMilliseconds = 2;
    int uploadMegabytes = 4;

    /// In force now. Change the fields at will, but set the level first: it resets lights and anti-aliasing.
    static Quality& Current();
    static int Level();
    static void SetLevel(int level);

    /// Mip levels left out of all textures that are loaded from now on.
    static int TextureLimit();
    static void SetTextureLimit(int levels);
};

}   // namespace rt
