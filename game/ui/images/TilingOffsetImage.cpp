/*
 * Builds an image's mesh either from its own sprite with scaled and shifted uv, or as the piece of
 * a reference image that its box covers. FillMesh asks Reference which way to go: null means the
 * base mesh followed by ShiftUv, otherwise Cover builds the polygon by itself. Cover takes its uv
 * from the reference's sprite, and they suit this image while it shows the same one, which
 * RefreshUv sees to when SyncReferenceSprite is set.
 */
#include "game/ui/images/TilingOffsetImage.h"

#include <algorithm>

#include "game/ui/images/Fitted.h"
#include "runtime/scene/Fields.h"

namespace {

/// Keeps what lies on the side of a line that `inwards` points to.
void CutPolygon(std::vector<rt::Vec2>& polygon, rt::Vec2 onEdge, rt::Vec2 inwards) {
    constexpr float ClipEpsilon = 0.0001f;
    std::vector<rt::Vec2> kept;
    for (size_t corner = 0; corner < polygon.size(); ++corner) {
        const rt::Vec2 from = polygon[(corner + polygon.size() - 1) % polygon.size()], to = polygon[corner];
        const float before = Dot(from - onEdge, inwards), now = Dot(to - onEdge, inwards);
        // The signed distances give the crossing: from 3 inside to 1 outside, the edge is cut at 3
        // / (3 + 1), three quarters of the way.
        if ((before >= -ClipEpsilon) != (now >= -ClipEpsilon))
            kept.push_back(Lerp(from, to, before / (before - now)));
        if (now >= -ClipEpsilon) kept.push_back(to);
    }
    polygon = std::move(kept);
}

}   // namespace

void TilingOffsetImage::Describe(rt::Fields<TilingOffsetImage>& saved) {
    saved.Inherit<rt::UiImage>();
    saved("SourceMode", &TilingOffsetImage::SourceMode);
    saved("UvTiling", &TilingOffsetImage::UvTiling);
    saved("UvOffset", &TilingOffsetImage::UvOffset);
    saved("ClampUvToSprite", &TilingOffsetImage::ClampUvToSprite);
    saved("ReferenceImage", &TilingOffsetImage::ReferenceImage);
    saved("SyncReferenceSprite", &TilingOffsetImage::SyncReferenceSprite);
    saved("ClipToReferenceRect", &TilingOffsetImage::ClipToReferenceRect);
}

void TilingOffsetImage::SetUv(rt::Vec2 tiling, rt::Vec2 offset) {
    UvTiling = tiling;
    UvOffset = offset;
}

const rt::UiImage* TilingOffsetImage::Reference() const {
    if (SourceMode != UvSourceMode::ReferenceImageCoverage) return nullptr;
    if (ReferenceImage) return ReferenceImage.Get();
    // The search starts at the parent, so that the image does not find itself.
    return Owner().Parent() ? Owner().Parent()->GetAbove<rt::UiImage>() : nullptr;
}

void TilingOffsetImage::RefreshUv() {
    const rt::UiImage* reference = Reference();
    if (SyncReferenceSprite && reference && reference->Sprite()) SetSprite(reference->Sprite());
}

void TilingOffsetImage::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    if (const rt::UiImage* reference = Reference()) return Cover(mesh, *reference);
    UiImage::FillMesh(mesh, pixelsPerUnit);
    ShiftUv(mesh);
}

void TilingOffsetImage::ShiftUv(rt::UiMesh& mesh) const {
    std::vector<rt::Vec2> coordinates;
    for (const rt::BatchVertex& vertex : mesh.vertices) coordinates.push_back(vertex.uv);
    const rt::Rect bounds = ui::BoundsOf(coordinates);
    if (bounds.width <= 0 || bounds.height <= 0) return;
    for (rt::BatchVertex& vertex : mesh.vertices) {
        // Tiling 0.5 with offset 0.25 maps the shares 0 to 1 onto 0.25 to 0.75, the middle half.
        // Tiling 2 without offset, if clamped, stays at the edge from share 0.5 on.
        const rt::Vec2 share = ui::ShareIn(bounds, vertex.uv) * UvTiling + UvOffset;
        vertex.uv = ui::PointIn(bounds, ClampUvToSprite ? ui::Clamped01(share) : share);
    }
}

void TilingOffsetImage::Cover(rt::UiMesh& mesh, const rt::UiImage& reference) const {
    const rt::Rect drawn = ui::DrawnArea(reference);
    if (drawn.width <= 0 || drawn.height <= 0) return;
    std::vector<rt::Vec2> polygon;
    // The cuts are made in the reference's space, where its drawn area is parallel to the axes
    // even if either box is turned.
    for (const rt::Vec3& corner : Box().WorldCorners())
        polygon.push_back(reference.Box().WorldToLocal(corner));
    if (ClipToReferenceRect) {
        CutPolygon(polygon, {drawn.x, 0}, {1, 0});
        CutPolygon(polygon, {drawn.Right(), 0}, {-1, 0});
        CutPolygon(polygon, {0, drawn.y}, {0, 1});
        CutPolygon(polygon, {0, drawn.Top()}, {0, -1});
    }
    if (polygon.size() < 3) return;
    const rt::Rect uv = reference.Sprite() ? reference.Sprite()->Uv() : rt::Rect{0, 0, 1, 1};
    for (const rt::Vec2& point : polygon)
        mesh.vertices.push_back({Box().WorldToLocal(reference.Place().TransformPoint({point.x, point.y, 0})),
                                 ui::PointIn(uv, ui::Clamped01(ui::ShareIn(drawn, point))), color});
    // A fan suits a convex polygon, and cutting a box along straight lines keeps it convex: four
    // corners give 0 1 2 and 0 2 3. The indexes count from zero, so the mesh has to arrive empty.
    for (uint32_t corner = 2; corner < polygon.size(); ++corner)
        mesh.indexes.insert(mesh.indexes.end(), {0, corner - 1, corner});
}
