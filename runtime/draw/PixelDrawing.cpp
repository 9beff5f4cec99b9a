/*
 * Converts places on paper into pixels of the target, whose y goes up, and gathers them as quads
 * in one batch. The destructor draws that batch, so the target must live until then. A quad with a
 * material is drawn at once, after the batch so far, so that the order of calls stays the order of
 * layers.
 */
#include "runtime/draw/PixelDrawing.h"

#include "runtime/draw/Mesh.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/shading/Material.h"

namespace rt {

PixelDrawing::PixelDrawing(RenderTarget& target)
    : PixelDrawing(target, {0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())}) {}

PixelDrawing::~PixelDrawing() {
    batch.Draw(target);
}

Rect PixelDrawing::InPixels(const Rect& place) const {
    const float across = static_cast<float>(target.Width()) / paper.width;
    const float down = static_cast<float>(target.Height()) / paper.height;
    // The lower edge is measured from the paper's bottom: with paper 512 high and a target of
    // 1024, a place at 100 with height 48 begins at (512 - 148) * 2 = 728.
    return {(place.x - paper.x) * across, (paper.Top() - place.Top()) * down, place.width * across,
            place.height * down};
}

void PixelDrawing::Add(const Texture& texture, const Rect& place, const Rect& source, Color8 color) {
    batch.Quad(&texture, InPixels(place), color, source);
}

void PixelDrawing::Fill(const Rect& place, Color8 color) {
    batch.Quad(nullptr, InPixels(place), color);
}

void PixelDrawing::Add(const Material& material, const Rect& place, const Rect& source) {
    batch.Draw(target);   // what came before lies below
    const Rect at = InPixels(place);
    // Both triangles run clockwise, as front faces must.
    const Mesh quad(MeshData{
        .positions = {{at.x, at.y, 0}, {at.x, at.Top(), 0}, {at.Right(), at.Top(), 0}, {at.Right(), at.y, 0}},
        .uv = {{source.x, source.y},
               {source.x, source.Top()},
               {source.Right(), source.Top()},
               {source.Right(), source.y}},
        .indexes = {0, 1, 2, 0, 2, 3}});
    ShaderValues block;
    block.SetMatrix("worldToClip", Matrix::Orthographic(0, static_cast<float>(target.Width()), 0,
                                                        static_cast<float>(target.Height()), -1, 1));
    const RenderTarget::Use use(target);
    DrawMesh(quad, 0, material, {}, &block);
}

}   // namespace rt
