#pragma once

#include <memory>
#include <vector>

#include "game/avatar/catalogue/AvatarManager.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/effects/TrailRenderer.h"

/// On every ball, in a match, a cutscene or a menu: switches its own trail, the trail item that the player
/// wears and its particles, and thins them out while the match waits for a swipe.
class Ball : public rt::Component {
public:
    using EnableTrailRenderer = BallTrailInfo::EnableTrailRenderer;   // what shows with the worn trail
    static void Describe(rt::Fields<Ball>& saved);

    /// `trail` is the worn item's object below the ball, or none.
    void Init(rt::Object* trail = nullptr, EnableTrailRenderer type = EnableTrailRenderer::EnableAll);
    void InitMainTrailColor(rt::Color start, rt::Color end);

    /// `enableExtra` asks for the worn trail instead of the ball's own.
    void EnableTrail(bool enable, bool enableExtra);
    /// Nobody who stands before it hides it.
    void ShowOverMen(bool over);
    bool IsOverMen() const { return static_cast<bool>(usualLook); }

    void UpdateTrail(bool waitInput);   // every frame
    void ResetTrail();                  // clears the trails and gives them their colours back
    void ClearTrail();                  // and the particles

private:
    struct ExtraTrail {
        rt::Ref<rt::TrailRenderer> renderer;
        rt::Color startColor, endColor;   // as `Init` found them
    };
    struct Particles {
        rt::Ref<rt::ParticleSystem> system;
        rt::Color color;
    };

    void BecameInvisible() override;

    std::shared_ptr<rt::Material> usualLook;   // while it lies over the men
    rt::Ref<rt::Object> originTrail, extraTrail;
    rt::Ref<rt::TrailRenderer> selfTrail;
    std::vector<ExtraTrail> extraTrails;
    std::vector<Particles> particles;
    EnableTrailRenderer enableTrailRendererType = EnableTrailRenderer::EnableAll;
};
