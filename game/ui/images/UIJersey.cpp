/*
 * Writes the world corners of the nearest mask above, or failing that the nearest clip, and of the
 * exclude box into the target's material, on enabling and again in LateUpdate, since the boxes may
 * have moved.
 */
#include "game/ui/images/UIJersey.h"

#include "runtime/draw/shading/Material.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"

void UIJersey::Describe(rt::Fields<UIJersey>& saved) {
    saved("target", &UIJersey::target);
    saved("exclude", &UIJersey::exclude);
}

void UIJersey::UpdateCullInfo() {
    if (!target || target->materials.empty()) return;
    rt::ShaderValues& values = target->OwnMaterial().values;
    const rt::Component* mask = Owner().GetAbove<rt::UiMask>();
    if (!mask) mask = Owner().GetAbove<rt::UiClip>();
    values.SetNumber("_UseMask", mask ? 10 : -10);
    if (mask) {
        // Corners 0 and 2 lie opposite each other and serve as minimum and maximum, which holds
        // while the box is not turned.
        const auto corners = rt::UiBox::Of(mask->Owner()).WorldCorners();
        values.SetNumber("_MinX", corners[0].x);
        values.SetNumber("_MinY", corners[0].y);
        values.SetNumber("_MaxX", corners[2].x);
        values.SetNumber("_MaxY", corners[2].y);
    }
    if (exclude) {
        const auto corners = exclude->WorldCorners();
        values.SetNumber("_ExcludeMinX", corners[0].x);
        values.SetNumber("_ExcludeMinY", corners[0].y);
        values.SetNumber("_ExcludeMaxX", corners[2].x);
        values.SetNumber("_ExcludeMaxY", corners[2].y);
    }
}
