#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "runtime/draw/Image.h"
#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/math/Matrix.h"
#include "runtime/math/Vec.h"

namespace rt {

class RenderTarget;
class Texture;

struct BatchVertex {
    Vec2 position;
    Vec2 uv;
    Color8 color;
};

/// `Grey` takes the colours out: what one cannot have yet.
enum class Blend : uint8_t { Normal, Add, Grey };

/// Draws flat pictures: UI, sprites, text, strokes. Takes them in painting order and draws them in few calls:
/// a picture joins an earlier one of the same texture when nothing between them lies below it.
///
/// Fill it each frame, then `Draw`. Positions are pixels of the target from the bottom left, unless `Draw`
/// gets a matrix. Textures must live until then. Needs no `Gpu` while it is filled.
class Batch {
public:
    Batch();
    ~Batch();
    Batch(const Batch&) = delete;
    Batch& operator=(const Batch&) = delete;

    /// No texture = plain colour.
    void Quad(const Texture* texture, const Rect& place, Color8 color = {}, const Rect& uv = {0, 0, 1, 1},
              Blend blend = Blend::Normal);
    void Triangles(const Texture* texture, std::span<const BatchVertex> vertices,
                   std::span<const uint32_t> indexes, Blend blend = Blend::Normal);

    /// Cuts everything until the matching `PopClip`, within the clips around it. Costs no draw call.
    void PushClip(const Rect& area);
    /// Any convex outline, in either direction, like the leaning plates.
    void PushClip(std::span<const Vec2> outline);
    void PopClip();

    /// Masks by picture: what is drawn between the first two calls is the shape (where alpha is above 0.5),
    /// what follows shows only inside it. Masks nest. Each costs some draw calls: prefer a clip.
    void BeginMask();
    void UseMask();
    void PopMask();

    /// Draws everything and is empty again.
    void Draw(const RenderTarget& target);
    /// `toClip` takes positions to the target's clip space: a canvas that stands in the 3D world. `depthTest`
    /// hides it behind what was drawn before.
    void Draw(const RenderTarget& target, const Matrix& toClip, bool depthTest = false);
    /// The same into whatever target is in use.
    void DrawHere(const Matrix& toClip, bool depthTest = false);
    void Clear();

    /// Draw calls of the last `Draw`.
    int DrawCalls() const { return drawCalls; }

private:
    struct Run;
    struct Clip {
        size_t firstPlane = 0, planes = 0;
        Rect bounds;
    };
    enum class MaskStep : uint8_t { Content, Shape, Erase };

    Run& RunFor(const Texture* texture, bool isGrey, const Rect& bounds);
    bool IsInside(const Rect& bounds) const;
    void AddCut(Run& run, std::span<const BatchVertex> corners);
    void StartLayer(MaskStep step);
    void UploadVertices();
    void DrawTriangles(const std::vector<bool>& needed);

    std::vector<BatchVertex> vertices;   // colours already multiplied by alpha
    std::vector<Run> runs;
    std::vector<Clip> clips;
    std::vector<Vec3> planes;   // of all clips: a point is inside where x * X + y * Y + z >= 0
    size_t layerStart = 0;      // runs before it are closed: a mask changed
    MaskStep step = MaskStep::Content;
    int maskDepth = 0;
    int drawCalls = 0;
    GpuObject vertexArray, vertexBuffer, indexBuffer;
};

}   // namespace rt
