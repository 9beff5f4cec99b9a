/*
 * Draws a sliced sprite as a grid of up to nine quads whose side borders follow the box's height.
 * FillMesh leaves other modes and absent sprites to UiImage, and draws a sprite without borders as
 * one plain quad. Otherwise it takes the drawn borders from GetAdjustedBorders and pairs them with
 * uv cuts made from the sprite's own, unscaled ones.
 */
#include "game/ui/images/SliceScaleCornerImage.h"

#include "runtime/scene/Fields.h"

void SliceScaleCornerImage::Describe(rt::Fields<SliceScaleCornerImage>& saved) {
    saved.Inherit<rt::UiImage>();
    saved("fillsCenter", &SliceScaleCornerImage::fillsCenter);
}

rt::SpriteBorder SliceScaleCornerImage::GetAdjustedBorders(const rt::Sprite& shown, rt::Vec2 size) const {
    const auto fit = [](float& first, float& second, float factor, float room) {
        if ((first + second) * factor > room && first + second > 0) factor = room / (first + second);
        first *= factor;
        second *= factor;
    };
    rt::SpriteBorder border = shown.border;
    // A sprite 100 high with side borders of 20 gets 10 each in a box 50 high. If that box is only
    // 15 wide, the factor drops from 0.5 to 15/40 and they get 7.5 each.
    fit(border.left, border.right, size.y / shown.Area().height, size.x);
    fit(border.bottom, border.top, 1 / shown.pixelsPerUnit, size.y);
    return border;
}

void SliceScaleCornerImage::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    if (!Sprite() || !Sprite()->IsThere() || mode != Mode::Sliced)
        return UiImage::FillMesh(mesh, pixelsPerUnit);
    const rt::Rect area = Box().Area(), uv = Sprite()->Uv(), pixels = Sprite()->Area();
    const rt::SpriteBorder& own = Sprite()->border;
    if (own == rt::SpriteBorder{}) return mesh.Quad(area, uv, color);

    const rt::SpriteBorder border = GetAdjustedBorders(*Sprite(), Box().Size());
    const rt::Vec2 texel{uv.width / pixels.width, uv.height / pixels.height};
    const float x[] = {area.x, area.x + border.left, area.Right() - border.right, area.Right()};
    const float y[] = {area.y, area.y + border.bottom, area.Top() - border.top, area.Top()};
    const float u[] = {uv.x, uv.x + own.left * texel.x, uv.Right() - own.right * texel.x, uv.Right()};
    const float v[] = {uv.y, uv.y + own.bottom * texel.y, uv.Top() - own.top * texel.y, uv.Top()};
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row)
            if (fillsCenter || column != 1 || row != 1)
                mesh.Quad({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                          {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, color);
}
