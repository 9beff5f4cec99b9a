#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "runtime/draw/Image.h"
#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/math/Shapes.h"
#include "runtime/scene/Asset.h"

namespace rt {

/// Up to four bones of one vertex; the weights add up to 255.
struct BoneWeights {
    uint8_t bones[4] = {};
    uint8_t weights[4] = {255, 0, 0, 0};
};

/// A named change of form: what is added to each vertex at weight 100. Weights may lie outside 0 to 100.
struct BlendShape {
    std::string name;
    std::vector<Vec3> positions;
    std::vector<Vec3> normals;   // may be empty
};

/// Corners and triangles as plain lists. Each list of corners is empty or as long as `positions`.
/// **Clockwise triangles are front faces.**
struct MeshData {
    std::vector<Vec3> positions;
    std::vector<Vec3> normals;
    std::vector<Vec4> tangents;
    std::vector<Vec2> uv, uv2;
    std::vector<Color8> colors;
    std::vector<BoneWeights> bones;

    std::vector<uint32_t> indexes;
    enum class Shape : uint8_t { Triangles, Lines, Points };   // lines and points are one pixel wide
    Shape shape = Shape::Triangles;
    struct Part {
        uint32_t first = 0, count = 0;   // of the indexes; each part may have a material of its own
    };
    std::vector<Part> parts;   // empty = one part with everything

    std::vector<Matrix> bindPoses;   // model to bone, for each bone
    std::vector<BlendShape> shapes;

    /// Smooth ones from the triangles.
    void ComputeNormals();
    /// Puts another mesh behind this one, moved. The lists that only one of them has are filled with zeros.
    void Append(const MeshData& other, const Matrix& move);
    /// All of it but bones and shapes.
    MeshData AtRest() const {
        return {positions, normals, tangents, uv, uv2, colors, {}, indexes, shape, parts};
    }
};

/// A form for drawing, readable on the CPU. Works without a `Gpu`.
class Mesh : public Asset {
public:
    explicit Mesh(MeshData data);
    ~Mesh() override;
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    const MeshData& Data() const { return data; }
    const Bounds& Extent() const { return bounds; }
    size_t Bytes() const override;

    void Set(MeshData data);
    /// The same for forms that are built anew each frame: hands the old lists back, so that their memory is
    /// used again.
    void Swap(MeshData& other);
    /// As many as before; normals and bounds follow. Cheap enough for each frame.
    void SetPositions(std::span<const Vec3> positions, bool computeNormals = true);
    void SetPositions(std::span<const Vec3> positions, std::span<const Vec3> normals);

    /// Lends the positions and normals to be written in place. Leaves the bounds as they were.
    std::pair<std::span<Vec3>, std::span<Vec3>> EditCorners();

    int Parts() const { return data.parts.empty() ? 1 : static_cast<int>(data.parts.size()); }
    /// With the program in use. Corners arrive at fixed places: 0 position, 1 normal, 2 uv, 3 colour, 4
    /// tangent, 5 uv2, 6 bones, 7 weights.
    void Draw(int part = 0, int instances = 1) const;
    void DrawRange(uint32_t firstIndex, uint32_t count, int instances = 1) const;
    /// By all meshes so far.
    static size_t TrianglesDrawn();

private:
    void Upload() const;

    MeshData data;
    Bounds bounds;
    mutable bool isStale = true;       // the driver has older corners
    mutable bool hasNewLists = true;   // or even other lists
    mutable GpuObject vertexArray, corners, triangles;
};

}   // namespace rt
