/*
 * Puts a full-screen effect on the camera of the same object and takes it off again. While the
 * component is on, its pass sits first in the camera's list of effects and hands the shader the
 * current settings for each picture. Around each rendering of that camera a scene-wide value is
 * raised and lowered again, so that it doesn't stay up for what is drawn afterwards.
 */
#include "game/match/replay/AnalogGlitch.h"

#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/shading/Material.h"

class AnalogGlitch::Pass : public rt::ImageEffect {
public:
    explicit Pass(AnalogGlitch& settings) : settings(settings), began(rt::Clock::UnscaledTime()) {}

    void Apply(const rt::RenderTarget& source, const rt::RenderTarget& target, const rt::Camera&) override {
        constexpr float slipSeconds = 1 / 3.f;   // more often would hurt photosensitive viewers
        const rt::Vec2 size{float(target.Width()), float(target.Height())};
        material.values.SetTexture("_MainTex", source.Picture());
        // The third number counts whole thirds of a second since the pass was made: after 0.7 s it
        // is 2, and the strips hold still until it becomes 3. Unscaled time keeps this pace
        // whatever the game's time scale is.
        material.values.SetVector(
            "_Slip", {settings->scanLineJitter, settings->horizontalShake,
                      std::floor(float(rt::Clock::UnscaledTime() - began) / slipSeconds), size.x / size.y});
        material.values.SetNumber("_HasSun", settings->hasSun);
        // A drift of 0.2 gives 0.6; from a third on it stays at 1.
        material.values.SetNumber("_Blue", rt::Clamp01(3 * settings->colorDrift));
        rt::PixelDrawing(const_cast<rt::RenderTarget&>(target)).Add(material, {0, 0, size.x, size.y});
    }

private:
    rt::Ref<AnalogGlitch> settings;
    double began;
    rt::Material material{rt::Shader::Find("Cutscene/Rewind")};
};

void AnalogGlitch::Describe(rt::Fields<AnalogGlitch>& saved) {
    saved("scanLineJitter", &AnalogGlitch::scanLineJitter);
    saved("horizontalShake", &AnalogGlitch::horizontalShake);
    saved("colorDrift", &AnalogGlitch::colorDrift);
}

void AnalogGlitch::Enabled() {
    auto* camera = Get<rt::Camera>();
    if (!camera) return;
    pass = std::make_shared<Pass>(*this);
    camera->effects.insert(camera->effects.begin(), pass);   // before the grain
    camera->BeforeCull.Add(this, &AnalogGlitch::MarkLawn);
    camera->AfterRender.Add(this, &AnalogGlitch::UnmarkLawn);
}

void AnalogGlitch::Disabled() {
    if (auto* camera = Get<rt::Camera>()) {
        // Found by its pointer, so this has to come before the reset below.
        std::erase(camera->effects, pass);
        camera->BeforeCull.Remove(this, &AnalogGlitch::MarkLawn);
        camera->AfterRender.Remove(this, &AnalogGlitch::UnmarkLawn);
    }
    pass.reset();
}

/// By its alpha. In any other picture that would let shine through what lies behind.
void AnalogGlitch::MarkLawn(rt::Camera&) {
    rt::SceneValues().SetNumber("marksLawn", 1);
}

void AnalogGlitch::UnmarkLawn(rt::Camera&) {
    rt::SceneValues().SetNumber("marksLawn", 0);
}
