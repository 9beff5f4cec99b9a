#pragma once

#include <memory>
#include <vector>

#include "runtime/ui/Sprite.h"
#include "runtime/ui/UiGraphic.h"

/// Small plates of paper that fly from the middle of its box, turn over and shrink: the particles of flat
/// screens, which no camera sees.
class UI_Confetti : public rt::UiGraphic {
public:
    UI_Confetti() { takesRays = false; }
    static void Describe(rt::Fields<UI_Confetti>& saved);

    /// Shows its object, and begins anew.
    void Play();
    void Stop() { age = -1; }
    bool IsPlaying() const { return age >= 0; }
    float Life() const { return life; }

protected:
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;
    void PaintWhole(rt::UiPaint& paint) override;
    const rt::Texture* Picture() const override { return sprite ? sprite->Picture().get() : nullptr; }

private:
    void AddPicture(rt::UiMesh& mesh, rt::Vec2 at, float half, float turn, rt::Color ink) const;
    void Enabled() override;
    void Disabled() override { Stop(); }
    void Update() override;

    int count = 16;
    float life = 0.6f;   // seconds
    float reach = 200;   // of the fastest
    float fall = 0;      // by its end
    float size = 22;
    float cone = 180;                     // degrees from up
    bool loops = false;                   // such a one plays whenever it is shown
    std::vector<rt::Color> inks;          // none: its own colour
    std::shared_ptr<rt::Sprite> sprite;   // flies in place of a plate, upright and on its hard shadow

    float age = -1;
    uint64_t round = 0;
};
