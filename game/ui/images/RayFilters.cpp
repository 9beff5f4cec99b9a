/*
 * Decides whether a touch at a screen point counts, by turning the point into a box's local space
 * and testing it against a rectangle.
 */
#include "game/ui/images/RayFilters.h"

#include "game/ui/images/Fitted.h"
#include "runtime/scene/Fields.h"

bool UISpriteOpaqueRaycastFilter::AcceptsRay(rt::Vec2 screenPoint) const {
    const auto* image = Get<rt::UiImage>();
    if (!image || !image->Sprite() || image->mode != rt::UiImage::Mode::Simple) return true;
    const rt::Rect opaque = ui::BoundsOf(image->Sprite()->outline), drawn = ui::DrawnArea(*image);
    // Without a usable outline or drawn area there is nothing to test against, so the whole image
    // takes the touch.
    if (opaque.width <= 0 || opaque.height <= 0 || drawn.width <= 0 || drawn.height <= 0) return true;
    return opaque.Contains(ui::ShareIn(drawn, image->Box().PixelToLocal(screenPoint)));
}

void UIRaycastPassThrough::Describe(rt::Fields<UIRaycastPassThrough>& saved) {
    saved("passThroughArea", &UIRaycastPassThrough::passThroughArea);
}

bool UIRaycastPassThrough::AcceptsRay(rt::Vec2 screenPoint) const {
    return !passThroughArea || !passThroughArea->Area().Contains(passThroughArea->PixelToLocal(screenPoint));
}
