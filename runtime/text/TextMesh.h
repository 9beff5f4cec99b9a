#pragma once

#include "runtime/draw/Batch.h"
#include "runtime/draw/Renderer.h"
#include "runtime/text/TextDraw.h"

namespace rt {

/// A label that stands in the 3D world: names above players, numbers on walls. Read from its object's -z
/// side; its anchor is the object's place.
class TextMesh : public Renderer {
public:
    static void Describe(Fields<TextMesh>& saved);

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    const std::string& Font() const { return font; }
    void SetFont(std::string_view name);

    float size = 0.4f;   // metres
    rt::Color color;
    TextAlign align = TextAlign::Center;
    TextAnchor anchor = TextAnchor::Middle;
    bool isOneSided = false;   // not drawn from behind

    /// Metres, before the object's scale.
    Vec2 Size() const;

    Bounds WorldBounds() const override;
    void DrawPart(int part, const Material& material) const override;

private:
    void Created() override;
    const TextLayout& LaidOut() const;
    Vec2 Corner() const;   // of the label, from the anchor; units of the layout

    std::string text;
    std::string font{Fonts::Words};
    mutable TextLayout layout;
    mutable int laidOutFor = -1;   // `Fonts::Version()`
    mutable Batch batch;
};

}   // namespace rt
