/*
 * Works out the size and place of boxes from their anchors, pivot and parent, and only when
 * somebody asks. A change raises one number shared by all boxes, which makes every box out of
 * date; Refresh brings a box up to date, its parent first. The result goes into the transform, and
 * the place last written is remembered, so a move made on the transform itself can be told apart
 * and added to the anchored position.
 */
#include "runtime/ui/UiBox.h"

#include <cmath>

#include "runtime/scene/Fields.h"
#include "runtime/ui/BoxChanges.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"

namespace rt {
namespace {

/// Grows with every change of any box. A box that was found valid under the present number still is.
uint32_t changes = 1;   // never has to begin anew

Vec2 Flat(Vec3 v) {
    return {v.x, v.y};
}

}   // namespace

uint32_t detail::BoxChanges() {
    return changes;
}

void UiBox::Describe(Fields<UiBox>& saved) {
    saved("anchorMin", &UiBox::anchorMin);
    saved("anchorMax", &UiBox::anchorMax);
    saved("pivot", &UiBox::pivot);
    saved("position", &UiBox::anchoredPosition);
    saved("size", &UiBox::sizeDelta);
}

UiBox& UiBox::Of(const Object& object) {
    UiBox* box = object.Get<UiBox>();
    if (!box) throw Error(Format("{0} has no UiBox", object.Path()));
    return *box;
}

// Only the direct parent counts. Under an object without a box the parent's size is taken as zero,
// so anchors have no effect.
UiBox* UiBox::ParentBox() const {
    const Object* parent = Owner().Parent();
    return parent ? parent->Get<UiBox>() : nullptr;
}

void UiBox::Enabled() {
    Changed();
    Layout::Changed(Owner());
}

void UiBox::Disabled() {
    Layout::Changed(Owner());
}

void UiBox::Changed() const {
    ++changes;
    Refresh();
}

/// Tweens and scripts may move the transform itself; that counts as a new anchored position.
void UiBox::TakeMoves() const {
    // A box never refreshed has not written a place yet, so there is nothing to compare with.
    if (!checked) return;
    const Vec2 now = Flat(Place().LocalPosition());
    // If 10 was written and a tween has put the transform at 25, the anchored position grows by
    // 15.
    anchoredPosition += now - placed;
    placed = now;
}

void UiBox::Refresh() const {
    const Object* parent = Owner().Parent();
    // The parent is compared as well, because a box may get another one without the number
    // growing.
    if (checked == changes && parent == parentSeen) return;
    if (parent == parentSeen) TakeMoves();

    Vec2 parentSize, parentPivot;
    if (const UiBox* above = ParentBox()) {
        parentSize = above->Size();
        parentPivot = above->pivot;
    }
    // In a parent 400 wide, anchors 0.25 and 0.75 give 200, and a sizeDelta of 20 makes it 220.
    size = sizeDelta + parentSize * (anchorMax - anchorMin);
    const Vec2 anchor = anchorMin + (anchorMax - anchorMin) * pivot;
    // Counted from the parent's pivot: with anchor 0.5 and a parent 400 wide, pivot 0 gives 200
    // and pivot 0.5 gives 0.
    const Vec2 origin = parentSize * (anchor - parentPivot);
    const Vec3 old = Place().LocalPosition();
    // If the change of parent altered the local position, that position is kept and the anchored
    // one is derived from it. Otherwise the anchored position stays and the box is placed anew.
    if (checked && parent != parentSeen && Flat(old) != placed)
        anchoredPosition = Flat(old) - origin;   // kept its place in the world
    const Vec2 place = origin + anchoredPosition;
    if (Flat(old) != place) Place().SetLocalPosition({place.x, place.y, old.z});
    placed = place;
    parentSeen = parent;
    checked = changes;
}

void UiBox::SetAnchors(Vec2 min, Vec2 max) {
    if (min == anchorMin && max == anchorMax) return;
    TakeMoves();
    anchorMin = min;
    anchorMax = max;
    Changed();
}

void UiBox::SetPivot(Vec2 value) {
    if (value == pivot) return;
    TakeMoves();
    pivot = value;
    Changed();
}

Vec2 UiBox::AnchoredPosition() const {
    Refresh();
    TakeMoves();
    return anchoredPosition;
}

void UiBox::SetAnchoredPosition(Vec2 value) {
    Refresh();
    const Vec2 step = value - AnchoredPosition();
    anchoredPosition = value;
    // The origin is the same as before, so both move by one step: from 10 to 30 takes a place of
    // 210 to 230.
    placed += step;   // nobody's size depends on it, so no other box has to look
    const Vec3 old = Place().LocalPosition();
    Place().SetLocalPosition({placed.x, placed.y, old.z});
}

void UiBox::SetSizeDelta(Vec2 value) {
    if (value == sizeDelta) return;
    TakeMoves();
    sizeDelta = value;
    Changed();
}

void UiBox::SetOffsets(Vec2 min, Vec2 max) {
    // Has to come first: a move still pending would otherwise be added to the new position by
    // Refresh.
    TakeMoves();
    sizeDelta = max - min;
    // The offsets run from the anchors to the corners: 10 and -10 with pivot 0.5 give a sizeDelta
    // of -20 and position 0, a margin of 10 on each side.
    anchoredPosition = min + sizeDelta * pivot;
    Changed();
}

// The anchors are set directly, so that SetOffsets announces everything as one change.
void UiBox::Fill() {
    anchorMin = {0, 0};
    anchorMax = {1, 1};
    SetOffsets({}, {});
}

Vec2 UiBox::Size() const {
    Refresh();
    return size;
}

/// What only rounding leaves stays, or a layout that sets it again and again would never come to rest.
void UiBox::SetSize(Vec2 wanted) {
    constexpr float rounded = 0.001f;
    const Vec2 more = wanted - Size();
    // Keeps the share that comes from the parent: at size 220 with a sizeDelta of 20, a wanted 300
    // makes it 100.
    if (std::abs(more.x) > rounded || std::abs(more.y) > rounded) SetSizeDelta(sizeDelta + wanted - Size());
}

Rect UiBox::Area() const {
    const Vec2 whole = Size();
    return {-pivot.x * whole.x, -pivot.y * whole.y, whole.x, whole.y};
}

// Lower left, upper left, upper right, lower right; callers pick corners by index. Area refreshes
// the box first, so the transform is up to date when it is used.
std::array<Vec3, 4> UiBox::WorldCorners() const {
    const Rect area = Area();
    const Transform& place = Place();
    return {place.TransformPoint({area.x, area.y, 0}), place.TransformPoint({area.x, area.Top(), 0}),
            place.TransformPoint({area.Right(), area.Top(), 0}),
            place.TransformPoint({area.Right(), area.y, 0})};
}

Vec2 UiBox::WorldToLocal(Vec3 world) const {
    Refresh();
    return Flat(Place().InverseTransformPoint(world));
}

Vec2 UiBox::PixelToLocal(Vec2 pixel) const {
    const Canvas* canvas = Canvas::Above(Owner());
    // Without a canvas above, pixels are taken as world units.
    return WorldToLocal(canvas ? canvas->PixelToWorld(pixel) : Vec3{pixel.x, pixel.y, 0});
}

}   // namespace rt
