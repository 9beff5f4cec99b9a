/*
 * Swaps sides for an object, its children or everything below when the language changes between
 * the two reading directions. `Created` subscribes and calls `Follow`, which does nothing unless
 * the direction differs from the remembered one. Boxes are mirrored relative to where they stand,
 * so a second pass would undo the first; labels, groups, bars and arrows are simply set to the
 * wanted direction.
 */
#include "game/ui/texts/ReadingDirection.h"

#include <cmath>
#include <utility>

#include "game/ui/texts/TextFixer.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/WideForm.h"
#include "runtime/ui/WindowShape.h"
#include "runtime/ui/WindowSides.h"

namespace {

/// To the other side of its parent, along the slant of the plate on which both stand.
void MirrorBox(rt::Object& object, float rise) {
    rt::UiBox& box = rt::UiBox::Of(object);
    const rt::Vec2 parent = box.ParentBox() ? box.ParentBox()->Size() : rt::Vec2{},
                   from = parent * box.AnchorMin() + box.OffsetMin(),
                   to = parent * box.AnchorMax() + box.OffsetMax(), off = from + to - parent;
    const auto* plate = object.Parent()->GetAbove<rt::UiPlate>();
    // On a slanted plate the middle line shifts with height, so the distance is measured from that
    // line.
    const float aside = off.x - (plate ? plate->lean * off.y : 0);
    const bool isCentredButton = object.Get<rt::Button>() && std::abs(aside) <= 20;   // beside its shadow
    const float right = isCentredButton ? 0 : -aside;
    const bool isPanel = object.Get<rt::UiPlate>() && to.y - from.y >= parent.y;   // from edge to edge
    // A direct child also climbs with the plate's edges, by the gentler of the two: moved 200 to
    // the right with rises of 0.1 and 0.05, it goes up 10. Edges that fall add nothing.
    if (plate && &plate->Owner() == object.Parent() && !isPanel)
        rise += right * std::max(std::min(plate->riseTop, plate->riseBottom), 0.f);
    const rt::Vec2 min = box.AnchorMin(), max = box.AnchorMax(), at = box.AnchoredPosition();
    box.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    box.SetPivot({1 - box.Pivot().x, box.Pivot().y});
    // Anchors and pivot are mirrored by now, so `-at.x` alone would be the plain mirror image.
    // `right + off.x` adds the slant, or brings a centred button back to where it was.
    box.SetAnchoredPosition({right + off.x - at.x, at.y + rise});
}

/// In a wide window a head turns with what stands on it, so nothing has to rise.
void Mirror(rt::Object& object, float rise) {
    if (auto* form = object.Get<rt::WideForm>(); form && object.Get<rt::WindowSides>())
        form->ChangeBoth([&](bool isWide) { MirrorBox(object, isWide ? 0 : rise); });
    else
        MirrorBox(object, rise);
}

void TurnOnTheSpot(rt::UiBox& box, bool isMirrored) {
    // With the pivot in the middle, a scale of -1 flips the arrow in place. At 100 with pivot 0
    // and width 40, the position becomes 120; a later call finds the pivot at 0.5 and shifts
    // nothing.
    const rt::Vec2 middle = box.AnchoredPosition() + rt::Vec2{(0.5f - box.Pivot().x) * box.SizeDelta().x, 0};
    box.SetPivot({0.5f, box.Pivot().y});
    box.SetAnchoredPosition(middle);
    box.Place().SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
}

/// An arrow that points up or down stays.
bool PointsAcross(const rt::UiImage& image) {
    return image.Sprite() && (image.Sprite()->Name() == "icon_go" || image.Sprite()->Name() == "icon_back") &&
           std::abs(rt::TransformDirection(image.Place().LocalToWorld(), {1, 0, 0}).y) < 0.01f;
}

/// What shows by itself where reading begins.
void TurnGraphic(rt::Object& object, bool isMirrored) {
    if (auto* label = object.Get<TextFixer>()) label->SetMirrored(isMirrored);
    if (auto* group = object.Get<rt::LayoutGroup>()) group->SetFromRight(isMirrored);
    using Way = rt::Slider::Direction;
    if (auto* bar = object.Get<rt::Slider>();
        bar && (bar->Way() == Way::LeftToRight || bar->Way() == Way::RightToLeft))
        bar->SetDirection(isMirrored ? Way::RightToLeft : Way::LeftToRight);
    const auto* image = object.Get<rt::UiImage>();
    if (image && object.Children().empty() && PointsAcross(*image))
        TurnOnTheSpot(rt::UiBox::Of(object), isMirrored);
}

}   // namespace

void ReadingDirection::Created() {
    listening = {LanguageSetting::OnSetLanguage(), this, &ReadingDirection::OnSetLanguage};
    if (turnsSlope) rt::WindowShape::Changed().Add(this, &ReadingDirection::TurnSlope);
    Follow();
}

void ReadingDirection::Follow() {
    // `exchange` stores the new direction and returns the old one.
    if (std::exchange(isMirrored, LanguageSetting::IsRightToLeft()) == LanguageSetting::IsRightToLeft())
        return;
    // Turning back takes off the height that mirroring added.
    const float up = isMirrored ? rise : -rise;
    if (itself) Mirror(Owner(), up);
    if (turnsSlope) TurnSlope();
    if (keepsFoot) {
        rt::UiBox& box = rt::UiBox::Of(Owner());
        // With `itself`, `Mirror` has lifted both edges; this lowers the bottom one again, so the
        // box becomes taller by `up`.
        box.SetOffsets(box.OffsetMin() - rt::Vec2{0, up}, box.OffsetMax());
    }
    // If the object itself has risen, what lies below rises with it and must not add the height
    // again.
    if (!itself || deep) TurnBelow(Owner(), itself ? 0 : up);
    TurnGraphic(Owner(), isMirrored);
}

/// So that it is thick where reading begins.
void ReadingDirection::TurnSlope() {
    const bool turns =
        isMirrored && rt::WindowShape::HasSides() && Owner().GetBelow<rt::WindowSides>(true) != nullptr;
    float& rise = Get<rt::UiPlate>()->riseBottom;
    // Built from the absolute value because each change of the window's shape calls this again;
    // negating the present value would flip the slope back.
    rise = std::abs(rise) * (turns ? -1.f : 1.f);
}

void ReadingDirection::TurnBelow(rt::Object& object, float up) {
    const bool isLaidOut = object.Get<rt::LayoutGroup>() != nullptr;
    for (rt::Object* child : object.Children()) {
        const auto* own = child->Get<ReadingDirection>();
        // Such a child mirrors its own box in its own `Follow`, so moving it here would turn it
        // twice.
        if (own && own->itself) continue;
        // A layout group places its children itself and is reversed by `SetFromRight`, so their
        // boxes are left alone.
        if (!isLaidOut && !(own && own->stays)) Mirror(*child, up);
        // Its box has been moved here if needed, but its graphics and what lies below are left to
        // its own component.
        if (own) continue;
        if (deep) TurnBelow(*child, 0);
        TurnGraphic(*child, isMirrored);   // last: a bar places what fills it
    }
}
