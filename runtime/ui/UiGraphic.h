#pragma once

#include <vector>

#include "runtime/draw/Batch.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiBox.h"

namespace rt {

/// Triangles of one graphic in the coordinates of its box.
struct UiMesh {
    std::vector<BatchVertex> vertices;
    std::vector<uint32_t> indexes;

    void Clear();
    void Quad(const Rect& place, const Rect& uv, Color8 color);
    /// A convex shape. `feather` > 0 fades its edges over that length, so that slanted ones are smooth.
    void Polygon(std::span<const Vec2> corners, Color8 color, float feather);
    /// A line of that width along the inside of a convex shape.
    void Outline(std::span<const Vec2> corners, float width, Color8 color, float feather);
};

/// Edits the vertices of the graphic on the same object: gradients, tiling, shears.
class UiMeshEditor {
public:
    virtual ~UiMeshEditor() = default;
    virtual void EditMesh(UiMesh& mesh, const UiBox& box) = 0;
};

/// Decides whether a touch may hit the graphics of its object and those below: holes in a cover, masks.
class UiRayFilter {
public:
    virtual ~UiRayFilter() = default;
    virtual bool AcceptsRay(Vec2 screenPoint) const = 0;
};

/// Where the game's screen lies in the picture that is painted, in that one's pixels. A picture of the world
/// is wider: what covers the screen from edge to edge, such as the shade below a dialog, is carried on to the
/// edges of that one.
struct ScreenPlace {
    float zoom = 1;   // for one pixel of the screen
    float left = 0, width = 0;
    float whole = 0;   // width of the picture

    bool Carries(float from, float to) const;
    float Carried(float x) const;
};

/// What a graphic knows while it is painted.
struct UiPaint {
    Batch& batch;
    const Matrix& fromWorld;   // to the batch's coordinates
    float pixelsPerUnit;       // of the graphic's own coordinates
    Color tint;                // of its control and, as alpha, of the groups around it
    const ScreenPlace& screen;
};

/// Something that is seen. Painted in tree order: later siblings lie on top.
class UiGraphic : public Component {
public:
    static void Describe(Fields<UiGraphic>& saved);

    const rt::Color& Color() const { return color; }
    void SetColor(const rt::Color& value) { color = value; }
    void SetAlpha(float alpha) { color.a = alpha; }
    float Alpha() const { return color.a; }

    /// Multiplies the colour: states of controls, feedback. Not saved.
    void SetTint(const rt::Color& value) { tint = value; }

    UiBox& Box() const { return UiBox::Of(Owner()); }

    /// Whether it hides what lies below it from touches.
    bool takesRays = true;
    /// Without its picture's colours: what one cannot have yet. Letters keep theirs.
    bool isGrey = false;

    /// For canvas and masks.
    void Paint(UiPaint& paint);
    virtual bool IsHit(Vec2 local) const { return Box().Area().Contains(local); }
    /// Its convex outline in its own coordinates; what `UiClip` cuts at.
    virtual std::array<Vec2, 4> Outline() const;
    /// Whether it has no end beside the screen: its picture is repeated there, a plate drawn out.
    virtual bool GoesOn() const { return false; }

protected:
    /// Fills the mesh; the base draws it with `Picture`.
    virtual void FillMesh(UiMesh& mesh, float pixelsPerUnit) = 0;
    virtual const Texture* Picture() const { return nullptr; }
    /// For graphics that are no mesh.
    virtual void PaintWhole(UiPaint& paint);

    rt::Color color;

private:
    rt::Color tint;
};

}   // namespace rt
