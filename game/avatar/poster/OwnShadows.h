#pragma once

#include <vector>

#include "game/avatar/poster/SmoothEdges.h"
#include "runtime/draw/Renderer.h"

/// The shadows that a figure's head, arms and trunk throw on the figure itself: the large calm shapes of a
/// close-up. A `PosterCamera` switches them on for those who stand large in its picture.
class OwnShadows : public rt::Component {
public:
    struct Limb {
        static void Describe(rt::Fields<Limb>& saved);
        Capsule capsule;
        float nearest = 0.1f;   // m; a nearer hit is the limb itself
    };
    static constexpr size_t MostLimbs = 6;
    static void Describe(rt::Fields<OwnShadows>& saved);

    /// Of a man; 0 when he is not in the picture.
    float PixelsTall(const rt::View& view, const rt::Frustum& frustum) const;
    /// Until the next call, for all renderers below it: the keyword "NEAR" and the limbs as `bands`.
    void Show(bool isNear, rt::Vec3 toSun);

    /// Enabled ones.
    static const std::vector<OwnShadows*>& All();

private:
    void Enabled() override;
    void Disabled() override;

    std::vector<Limb> limbs;   // the trunk first
    std::vector<rt::Ref<rt::Renderer>> marked;
};
