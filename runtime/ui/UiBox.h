#pragma once

#include <array>

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

namespace rt {

/// The rectangle of an object in the UI. Every graphic and control stands on one.
///
/// Anchors are shares of the parent's rectangle (0, 0 = its lower left corner). Where they meet the box has a
/// size of its own, where they lie apart it grows with the parent. Lengths are canvas units, y up.
/// Sizes that a layout group sets are final after the frame's UI step.
class UiBox final : public Component {
public:
    static void Describe(Fields<UiBox>& saved);

    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);   // keeps position and size delta
    /// The point that position, turning and scale refer to, as a share of the box itself.
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 value);

    /// From the anchors to the pivot.
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 value);
    /// Size without anchors that lie apart, else what is added to their distance.
    Vec2 SizeDelta() const { return sizeDelta; }
    void SetSizeDelta(Vec2 value);
    /// From the lower left anchor to that corner, and the same at the upper right.
    Vec2 OffsetMin() const { return AnchoredPosition() - sizeDelta * pivot; }
    Vec2 OffsetMax() const { return AnchoredPosition() + sizeDelta * (Vec2{1, 1} - pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    /// Covers its parent.
    void Fill();

    Vec2 Size() const;
    void SetSize(Vec2 size);   // whatever the anchors are
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }

    /// In its own coordinates: the pivot is 0, 0.
    Rect Area() const;
    /// Lower left, upper left, upper right, lower right. Under a screen canvas these are pixels.
    std::array<Vec3, 4> WorldCorners() const;
    Vec2 WorldToLocal(Vec3 world) const;
    /// Where a touch meets its plane: through the main camera when its canvas stands in the world.
    Vec2 PixelToLocal(Vec2 pixel) const;

    UiBox* ParentBox() const;
    static UiBox& Of(const Object& object);   // throws when there is none

private:
    friend class UiRebuild;

    void Enabled() override;
    void Disabled() override;
    void ParentChanged() override { Enabled(); }
    void FieldsMoved() override { Changed(); }
    void Changed() const;
    void Refresh() const;
    void TakeMoves() const;

    Vec2 anchorMin{0.5f, 0.5f};
    Vec2 anchorMax{0.5f, 0.5f};
    Vec2 pivot{0.5f, 0.5f};
    Vec2 sizeDelta{100, 100};
    mutable Vec2 anchoredPosition;

    mutable Vec2 size;
    mutable Vec2 placed;   // where the last refresh put the transform
    mutable const Object* parentSeen = nullptr;
    mutable uint32_t checked = 0;
    Vec2 toldSize{-1, -1};
};

}   // namespace rt
