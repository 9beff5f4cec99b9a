/*
 * Paints the sprite and then, if the light has any alpha, a second coat of light without a
 * texture. PaintWhole runs the base painting twice and sets paintsLight for the second run;
 * Picture and FillMesh read that flag to choose texture and mesh. RepeatTexture, which SetSprite
 * derives from the sprite's size, decides between tiles and one stretched quad.
 */
#include "game/ui/images/LightImage.h"

#include <algorithm>

#include "game/ui/images/Fitted.h"
#include "runtime/scene/Fields.h"

void LightImage::Describe(rt::Fields<LightImage>& saved) {
    saved.Inherit<rt::UiGraphic>();
    saved("sprite", &LightImage::sprite);
    saved("lightColor", &LightImage::lightColor);
    saved("RepeatTexture", &LightImage::RepeatTexture);
}

void LightImage::SetSprite(std::shared_ptr<rt::Sprite> value) {
    sprite = std::move(value);
    // A 64 by 64 sprite sums to 128 and is tiled, a 60 by 60 one is stretched. Without a sprite
    // the old flag stays.
    if (sprite) RepeatTexture = sprite->Area().width + sprite->Area().height >= 128;
}

const rt::Texture* LightImage::Picture() const {
    return sprite && !paintsLight ? sprite->Picture().get() : nullptr;
}

void LightImage::PaintWhole(rt::UiPaint& paint) {
    UiGraphic::PaintWhole(paint);
    if (lightColor.a <= 0) return;
    paintsLight = true;
    UiGraphic::PaintWhole(paint);
    paintsLight = false;
}

void LightImage::FillMesh(rt::UiMesh& mesh, float) {
    const rt::Rect area = Box().Area();
    const rt::Vec2 tile = sprite && sprite->IsThere() ? sprite->Size() : rt::Vec2{};
    // The loops below step by the tile's size, so a zero would never end them.
    if (area.width <= 0 || area.height <= 0 || tile.x < 1 || tile.y < 1) return;
    if (paintsLight) return FillLight(mesh, area);
    const rt::Rect uv = sprite->Uv();
    if (!RepeatTexture) return mesh.Quad(area, uv, color);
    for (float x = 0; x < area.width; x += tile.x)
        for (float y = 0; y < area.height; y += tile.y) {
            // The last tile is cut, not squeezed: 100 units with tiles of 64 give 64 and 36, the
            // latter with 36/64 of the uv width.
            const float width = std::min(tile.x, area.width - x), height = std::min(tile.y, area.height - y);
            mesh.Quad({area.x + x, area.y + y, width, height},
                      {uv.x, uv.y, uv.width * width / tile.x, uv.height * height / tile.y}, color);
        }
}

/// Brightest at the upper left of a stretched sprite, even on tiles.
void LightImage::FillLight(rt::UiMesh& mesh, const rt::Rect& area) const {
    mesh.Quad(area, {0, 0, 1, 1}, {});
    for (rt::BatchVertex& vertex : mesh.vertices) {
        // Tiles get one value for all corners: a box centred on its origin gives -0.5 twice, and
        // so 0.1375 of the light's alpha.
        const rt::Vec2 at = RepeatTexture ? rt::Vec2{area.x / area.width, area.y / area.height}
                                          : ui::ShareIn(area, vertex.position);
        rt::Color light = lightColor;
        light.a *= 0.19f - 0.095f * at.x + 0.2f * at.y;
        vertex.color = light;
    }
}
