/*
 * Puts a copy of a badge's template in the place of a still picture, with the same parent, box and
 * sprite, and then switches the picture off. The checks come before the copy, so a null result
 * leaves the anchor as it was.
 */
#include "game/ui/effects/CardCollectionBadgeFx.h"

#include "runtime/assets/Bundle.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiImage.h"

rt::Object* CardCollectionBadgeFx::InstantiateBadge(int badgeId, rt::UiImage& anchor) {
    const std::string path = "Assets/UI/CardCollection/Badges/badge" + rt::ToText(badgeId);
    const rt::UiBox& place = anchor.Box();
    if (badgeId < 1 || !place.ParentBox() || !rt::Content::Has(path)) return nullptr;
    const auto origin = rt::Template::Load(path);
    if (!origin) return nullptr;

    rt::Object& badge = origin->Copy(anchor.Owner().Parent());
    badge.SetName(origin->Tree().Name());
    // With the anchor at index 2 the badge takes 3, ahead of the later siblings.
    badge.SetSiblingIndex(anchor.Owner().SiblingIndex() + 1);
    rt::UiBox& box = rt::UiBox::Of(badge);
    box.SetAnchors(place.AnchorMin(), place.AnchorMax());
    box.SetPivot(place.Pivot());
    box.SetAnchoredPosition(place.AnchoredPosition());
    box.SetSizeDelta(place.SizeDelta());
    badge.Find("Medal")->Get<rt::UiImage>()->SetSprite(anchor.Sprite());
    anchor.SetEnabled(false);
    return &badge;
}
