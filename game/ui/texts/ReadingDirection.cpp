#include "game/ui/texts/ReadingDirection.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiPlate.h"
#include "runtime/ui/UiText.h"

namespace {

void MirrorBox(rt::UiBox& box, float rise) {
    const rt::Vec2 min = box.AnchorMin(), max = box.AnchorMax(), at = box.AnchoredPosition();
    box.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    box.SetPivot({1 - box.Pivot().x, box.Pivot().y});
    box.SetAnchoredPosition({-at.x, at.y + rise});
}

void MirrorLabel(const rt::Object& object) {
    auto* label = object.Get<rt::UiText>();
    if (!label || label->Style().align == rt::TextAlign::Center) return;
    rt::TextStyle style = label->Style();
    style.align = style.align == rt::TextAlign::Left ? rt::TextAlign::Right : rt::TextAlign::Left;
    label->SetStyle(style);
}

void TurnOnTheSpot(rt::UiBox& box, bool isMirrored) {
    const rt::Vec2 middle = box.AnchoredPosition() + rt::Vec2{(0.5f - box.Pivot().x) * box.SizeDelta().x, 0};
    box.SetPivot({0.5f, box.Pivot().y});
    box.SetAnchoredPosition(middle);
    box.Place().SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
}

}   // namespace

void ReadingDirection::Created() {
    listening = {LanguageSetting::OnSetLanguage(), this, &ReadingDirection::OnSetLanguage};
    Follow();
}

void ReadingDirection::Follow() {
    if (std::exchange(isMirrored, LanguageSetting::IsRightToLeft()) == LanguageSetting::IsRightToLeft())
        return;
    if (auto* row = Get<rt::RowLayout>()) row->align.x = 1 - row->align.x;
    const float up = isMirrored ? rise : -rise;
    if (itself) {
        MirrorBox(rt::UiBox::Of(Owner()), up);
        MirrorLabel(Owner());
        return;
    }
    const std::vector<rt::Object*> children(Owner().Children().begin(), Owner().Children().end());
    for (rt::Object* child : children) {
        if (Get<rt::RowLayout>())
            child->SetAsFirstSibling();
        else
            MirrorBox(rt::UiBox::Of(*child), up);
        MirrorLabel(*child);
        if (child->Name() == arrow) TurnOnTheSpot(rt::UiBox::Of(*child), isMirrored);
    }
    FollowSlope();
}

void ReadingDirection::FollowSlope() {
    constexpr float phone = 1242, share = 0.6f;   // the title needs room above, too
    const float above = std::max(rt::UiBox::Of(Owner()).Size().x - phone, 0.f) * rt::UiPlate::Slope * share;
    const float step = (isOnSlope && isMirrored ? above : 0) - lifted;
    if (step == 0) return;
    lifted += step;
    for (rt::Object* child : Owner().Children()) {
        rt::UiBox& box = rt::UiBox::Of(*child);
        box.SetAnchoredPosition(box.AnchoredPosition() + rt::Vec2{0, step});
    }
}
