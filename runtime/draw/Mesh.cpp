/*
 * Keeps a mesh's lists in memory and copies them to the driver at the first draw after a change.
 * Setters check and store the data and raise `isStale`; `hasNewLists` is raised as well when
 * counts may differ, and `Upload` then lays out the buffer anew instead of overwriting positions
 * and normals. So meshes can be built and changed without a `Gpu`. `MeshData` works on the lists
 * alone: it computes normals and joins meshes.
 */
#include "runtime/draw/Mesh.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/draw/gpu/Gpu.h"

namespace rt {

// Sums up the cross products of the triangles around each corner, so larger ones weigh more: sides
// of 3 and 4 at a right angle count 12, sides of 1 and 1 count 1. An incomplete triple at the end
// is skipped.
void MeshData::ComputeNormals() {
    normals.assign(positions.size(), {});
    for (size_t i = 0; i + 2 < indexes.size(); i += 3) {
        const uint32_t a = indexes[i], b = indexes[i + 1], c = indexes[i + 2];
        const Vec3 normal =
            Cross(positions[b] - positions[a], positions[c] - positions[a]);   // as long as the area
        for (uint32_t corner : {a, b, c}) normals[corner] += normal;
    }
    for (Vec3& normal : normals) {
        const float length = Length(normal);
        // Corners without a triangle, or whose triangles cancel out, point up rather than divide
        // by zero.
        normal = length > 0 ? normal / length : Vec3{0, 1, 0};
    }
}

// Keeps a list as long as the positions when one mesh lacks it. With 4 corners before and 3 added,
// a missing list first grows to 4 defaults, then takes the other's 3; if the other lacks it, the
// last step fills up to 7. Colours default to white.
template <class T>
static void Join(std::vector<T>& list, size_t before, const std::vector<T>& other, size_t added) {
    if (list.empty() && other.empty()) return;
    list.resize(before);
    list.insert(list.end(), other.begin(), other.end());
    list.resize(before + added);
}

void MeshData::Append(const MeshData& other, const Matrix& move) {
    const size_t before = positions.size(), added = other.positions.size();
    Join(normals, before, other.normals, added);
    Join(tangents, before, other.tangents, added);
    Join(uv, before, other.uv, added);
    Join(uv2, before, other.uv2, added);
    Join(colors, before, other.colors, added);
    Join(bones, before, other.bones, added);
    for (Vec3 position : other.positions) positions.push_back(TransformPoint(move, position));
    for (size_t i = before; i < normals.size(); ++i)
        normals[i] = Normalized(TransformDirection(move, normals[i]));

    // No parts means one part with all indexes; it is written down before the other's follow. 6
    // indexes without parts, joined by parts {0, 3} and {3, 9}, become {0, 6}, {6, 3}, {9, 9}.
    if (parts.empty() && !indexes.empty()) parts.push_back({0, static_cast<uint32_t>(indexes.size())});
    const auto firstIndex = static_cast<uint32_t>(indexes.size());
    for (uint32_t index : other.indexes) indexes.push_back(index + static_cast<uint32_t>(before));
    if (parts.empty()) return;
    for (Part part : other.parts) parts.push_back({part.first + firstIndex, part.count});
    if (other.parts.empty()) parts.push_back({firstIndex, static_cast<uint32_t>(other.indexes.size())});
}

Mesh::Mesh(MeshData data) {
    Set(std::move(data));
}
Mesh::~Mesh() = default;

void Mesh::Set(MeshData newData) {
    Swap(newData);
}

// The caller gets the old lists back. Each list must be empty or have one entry per position, and
// each index must name a position.
void Mesh::Swap(MeshData& other) {
    std::swap(data, other);
    const size_t count = data.positions.size();
    const auto fits = [count](const auto& list) { return list.empty() || list.size() == count; };
    RT_ASSERT(fits(data.normals) && fits(data.tangents) && fits(data.uv) && fits(data.uv2) &&
              fits(data.colors) && fits(data.bones));
    for (uint32_t index : data.indexes) RT_ASSERT(index < count);
    bounds = {};
    for (Vec3 position : data.positions) bounds.Add(position);
    isStale = hasNewLists = true;
}

// The count cannot change, so the buffer keeps its layout and only positions and normals are sent
// again.
void Mesh::SetPositions(std::span<const Vec3> positions, bool computeNormals) {
    RT_ASSERT(positions.size() == data.positions.size());
    std::copy(positions.begin(), positions.end(), data.positions.begin());
    if (computeNormals && !data.normals.empty()) data.ComputeNormals();
    bounds = {};
    for (Vec3 position : positions) bounds.Add(position);
    isStale = true;
}

void Mesh::SetPositions(std::span<const Vec3> positions, std::span<const Vec3> normals) {
    RT_ASSERT(normals.size() == data.normals.size());
    std::copy(normals.begin(), normals.end(), data.normals.begin());
    // False, or the normals just copied would be computed anew.
    SetPositions(positions, false);
}

// Write to the spans before the next draw, since that clears the flag. `bounds` stays as it was.
std::pair<std::span<Vec3>, std::span<Vec3>> Mesh::EditCorners() {
    isStale = true;
    return {data.positions, data.normals};
}

static size_t trianglesDrawn = 0;   // only differences mean something

size_t Mesh::TrianglesDrawn() {
    return trianglesDrawn;
}

size_t Mesh::Bytes() const {
    const auto& d = data;
    return d.positions.size() * sizeof(Vec3) + d.normals.size() * sizeof(Vec3) +
           d.tangents.size() * sizeof(Vec4) + (d.uv.size() + d.uv2.size()) * sizeof(Vec2) +
           d.colors.size() * sizeof(Color8) + d.bones.size() * sizeof(BoneWeights) +
           d.indexes.size() * sizeof(uint32_t);
}

/// Where the normals stand behind the positions. Nearer lists with the same step are one record to the
/// driver, and a software driver builds a shader for each form of record: one for each small mesh.
static size_t NormalsStart(size_t corners) {
    constexpr size_t farthestInRecord = 2047;
    // With 12 bytes a position, 100 corners take 1200 bytes and normals start at 2048; 171 corners
    // take 2052 and normals follow at once.
    return std::max(corners * sizeof(Vec3), farthestInRecord + 1);
}

/// The lists stand one behind the other in one buffer, so that positions can change alone.
void Mesh::Upload() const {
    if (!vertexArray) {
        vertexArray = GpuObject::Create(GpuObject::Kind::VertexArray);
        corners = GpuObject::Create(GpuObject::Kind::Buffer);
        triangles = GpuObject::Create(GpuObject::Kind::Buffer);
        hasNewLists = isStale = true;
    }
    glBindVertexArray(vertexArray.Name());
    if (!isStale) return;
    isStale = false;
    glBindBuffer(GL_ARRAY_BUFFER, corners.Name());
    const size_t count = data.positions.size();
    if (!hasNewLists) {
        glBufferSubData(GL_ARRAY_BUFFER, 0, count * sizeof(Vec3), data.positions.data());
        if (!data.normals.empty())
            glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(NormalsStart(count)), count * sizeof(Vec3),
                            data.normals.data());
        return;
    }
    hasNewLists = false;
    const size_t gap = NormalsStart(count) - count * sizeof(Vec3);
    // Only reserves room, `gap` included; `add` fills it list by list and moves `offset` on.
    glBufferData(GL_ARRAY_BUFFER, Bytes() - data.indexes.size() * sizeof(uint32_t) + gap, nullptr,
                 GL_DYNAMIC_DRAW);
    size_t offset = 0;
    const auto add = [&](GLuint place, const auto& list, GLint numbers, GLenum type, bool isPart,
                         bool isWhole = false) {
        if (list.empty()) {
            glDisableVertexAttribArray(place);
            return;
        }
        constexpr size_t size = sizeof(list[0]);
        glBufferSubData(GL_ARRAY_BUFFER, offset, count * size, list.data());
        glEnableVertexAttribArray(place);
        // Bone indexes reach the shader as integers; `isPart` maps bytes to 0 to 1 instead.
        if (isWhole)
            glVertexAttribIPointer(place, numbers, type, size, reinterpret_cast<void*>(offset));
        else
            glVertexAttribPointer(place, numbers, type, isPart, size, reinterpret_cast<void*>(offset));
        offset += count * size;
    };
    add(0, data.positions, 3, GL_FLOAT, false);
    offset += gap;
    add(1, data.normals, 3, GL_FLOAT, false);
    add(2, data.uv, 2, GL_FLOAT, false);
    add(3, data.colors, 4, GL_UNSIGNED_BYTE, true);
    add(4, data.tangents, 4, GL_FLOAT, false);
    add(5, data.uv2, 2, GL_FLOAT, false);
    // Indexes and weights share one record, so both attributes start from here, before `add` moves
    // `offset`.
    const size_t bonesStart = offset;
    add(6, data.bones, 4, GL_UNSIGNED_BYTE, false, true);
    if (!data.bones.empty()) {
        glEnableVertexAttribArray(7);
        glVertexAttribPointer(7, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(BoneWeights),
                              reinterpret_cast<void*>(bonesStart + offsetof(BoneWeights, weights)));
    }
    // The vertex array remembers this binding, so it has to be bound by now.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangles.Name());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, data.indexes.size() * sizeof(uint32_t), data.indexes.data(),
                 GL_STATIC_DRAW);
}

void Mesh::Draw(int part, int instances) const {
    const MeshData::Part drawn = data.parts.empty()
                                     ? MeshData::Part{0, static_cast<uint32_t>(data.indexes.size())}
                                     : data.parts.at(part);
    DrawRange(drawn.first, drawn.count, instances);
}

void Mesh::DrawRange(uint32_t firstIndex, uint32_t count, int instances) const {
    if (!Gpu::Current() || !count) return;
    constexpr GLenum shapes[] = {GL_TRIANGLES, GL_LINES, GL_POINTS};
    if (data.shape == MeshData::Shape::Triangles) trianglesDrawn += size_t{count} / 3 * instances;
    Upload();
    // Counts only while the colour array is off, and belongs to the context, not the vertex array,
    // so it is set for each draw.
    glVertexAttrib4f(3, 1, 1, 1, 1);   // corners without colours are white
    glDrawElementsInstanced(shapes[static_cast<int>(data.shape)], static_cast<GLsizei>(count),
                            GL_UNSIGNED_INT, reinterpret_cast<void*>(firstIndex * sizeof(uint32_t)),
                            instances);
    // Keeps later buffer bindings elsewhere from changing this mesh.
    glBindVertexArray(0);
}

}   // namespace rt
