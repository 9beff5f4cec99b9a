#include "game/ui/texts/ReadingDirection.h"

#include <cmath>
#include <utility>

#include "game/ui/texts/TextFixer.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiPlate.h"

namespace {

/// How far its middle goes to the right.
float WayToMirrored(const rt::UiBox& box) {
    const float parent = box.ParentBox() ? box.ParentBox()->Size().x : 0;
    const float left = box.AnchorMin().x * parent + box.OffsetMin().x,
                right = box.AnchorMax().x * parent + box.OffsetMax().x;
    return parent - left - right;
}

void MirrorBox(rt::UiBox& box, float rise) {
    const rt::Vec2 min = box.AnchorMin(), max = box.AnchorMax(), at = box.AnchoredPosition();
    box.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    box.SetPivot({1 - box.Pivot().x, box.Pivot().y});
    box.SetAnchoredPosition({-at.x, at.y + rise});
}

void TurnOnTheSpot(rt::UiBox& box, bool isMirrored) {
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
    Follow();
}

void ReadingDirection::Follow() {
    if (std::exchange(isMirrored, LanguageSetting::IsRightToLeft()) == LanguageSetting::IsRightToLeft())
        return;
    const float up = isMirrored ? rise : -rise;
    if (itself)
        Mirror(Owner(), up);
    else
        TurnBelow(Owner(), up);
    TurnGraphic(Owner(), isMirrored);
}

void ReadingDirection::Mirror(const rt::Object& object, float up) const {
    rt::UiBox& box = rt::UiBox::Of(object);
    MirrorBox(box, up + (isOnSlope ? WayToMirrored(box) * rt::UiPlate::Slope : 0));
}

void ReadingDirection::TurnBelow(rt::Object& object, float up) {
    const bool isLaidOut = object.Get<rt::LayoutGroup>() != nullptr;
    for (rt::Object* child : object.Children()) {
        const auto* own = child->Get<ReadingDirection>();
        if (own && own->itself) continue;
        if (!isLaidOut) Mirror(*child, up);
        if (own) continue;
        if (deep) TurnBelow(*child, 0);
        TurnGraphic(*child, isMirrored);   // last: a bar places what fills it
    }
}
