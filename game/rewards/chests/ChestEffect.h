#pragma once

#include "runtime/ui/UiGraphic.h"

/// Rays from the middle of its box, further than any screen reaches. They turn slowly.
class UI_Rays : public rt::UiGraphic {
public:
    UI_Rays() { takesRays = false; }
    static void Describe(rt::Fields<UI_Rays>& saved) { saved.Inherit<rt::UiGraphic>(); }

protected:
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

private:
    void Enabled() override { age = 0; }
    void Update() override;

    float age = 0;   // seconds
};

/// The light behind a bag: its rays, and two kinds of sparks that rise until it is opened.
class ChestEffect : public rt::Component {
public:
    static void Describe(rt::Fields<ChestEffect>& saved);

    void SetLightColors(rt::Color first, rt::Color second, rt::Color third);
    void SetSparkling(bool isSparkling);

private:
    void Start() override { SetLightColors(lightcolor1, lightcolor2, lightcolor3); }

    rt::Color lightcolor1, lightcolor2, lightcolor3;
    rt::Ref<rt::UiGraphic> light1, light2, light3;
};
