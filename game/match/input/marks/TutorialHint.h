#pragma once

#include "runtime/scene/Component.h"

class SwipeStroke;
namespace rt {
class UiBox;
}

namespace PZ {

/// Shows a beginner what to do, again and again while its object is active: a hand that draws the swipe along
/// the object's x axis, from 0 to 1, or the picture of a pinch, or of a drag beside the object.
class TutorialHint : public rt::Component {
public:
    enum HintType { None = -1, Normal, Item, Zoom, SlideCamera };
    static void Describe(rt::Fields<TutorialHint>& saved);

    bool ShowHand() const { return Type == Normal || Type == Item; }
    /// In the world, at that share of the way.
    rt::Vec3 PointAt(float progress) const;

    HintType Type = None;
    bool isBent = false;               // as these four say
    float Curve = 0;                   // 1: bulges to the left by 15 % of its length
    float Peak = 0;                    // where on the way a curve is highest; 0: it stays low
    float Pow = 1.5f, Strength = 40;   // how pointed that is; its height in percent of the bulge
    float HintDelay = 0;               // s
    rt::Vec3 Target;                   // for a pinch: its place on the screen, and z < 0 to close the fingers
    bool showsRing = true;

private:
    void Enabled() override { OnActiveHint(); }
    void Disabled() override;
    void LateUpdate() override;
    void OnActiveHint();
    void PlaceDrag();
    void SlideHand();

    rt::Ref<SwipeStroke> trail;
    rt::Ref<rt::UiBox> hint2D, hint2DZoom, hint2DSlide, slidingHand;
    float seconds = 0;   // into the round
};

}   // namespace PZ
