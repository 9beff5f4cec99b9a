#pragma once

#include "runtime/ui/UiGraphic.h"

/// Takes touches and draws nothing.
class NoDrawGraphic : public rt::UiGraphic {
protected:
    void FillMesh(rt::UiMesh&, float) override {}
    void PaintWhole(rt::UiPaint&) override {}
};

/// Lets a simple image take touches only within the bounds of its sprite's outline.
class UISpriteOpaqueRaycastFilter : public rt::Component, public rt::UiRayFilter {
public:
    bool AcceptsRay(rt::Vec2 screenPoint) const override;
};

/// A hole in a cover: touches inside the area reach what lies below.
class UIRaycastPassThrough : public rt::Component, public rt::UiRayFilter {
public:
    static void Describe(rt::Fields<UIRaycastPassThrough>& saved);

    void Initialize(rt::UiBox* area) { passThroughArea = area; }   // none: no hole
    bool AcceptsRay(rt::Vec2 screenPoint) const override;

private:
    rt::Ref<rt::UiBox> passThroughArea;
};

/// Marks what hides the adverts in a stadium.
class AddRectOverlayOccluder : public rt::Component {};
