#pragma once

namespace rt {
class Object;
class UiImage;
}   // namespace rt

/// A badge of the card event that sparkles.
namespace CardCollectionBadgeFx {

/// Shows it over the anchor, which holds its picture and draws no more. None for a badge without a template.
/// It plays whenever it is seen.
rt::Object* InstantiateBadge(int badgeId, rt::UiImage& anchor);

}   // namespace CardCollectionBadgeFx
