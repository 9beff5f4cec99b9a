/*
 * Turns a mesh into one run of bytes and back. `EachMeshList` calls the writer or the reader once
 * for each list, so both directions keep the same order; the blend shapes follow behind. Numbers
 * and elements are copied as they lie in memory, so a change to one of these structs changes the
 * format too. What was read is checked as a whole at the end.
 */
#include "runtime/draw/MeshFile.h"

#include <algorithm>
#include <cstring>

#include "runtime/core/Error.h"

namespace rt {

namespace {

constexpr std::string_view meshMark = "mesh 1\n";

struct MeshWriter {
    std::string bytes{meshMark};

    void Number(const uint32_t& number) {
        bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    template <class List>
    void operator()(const List& list) {
        Number(static_cast<uint32_t>(list.size()));
        if (!list.empty())
            bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof list[0]);
    }
};

struct MeshReader {
    std::string_view rest, file;

    // Cuts the next bytes off the front of `rest`. The result points into the caller's bytes;
    // nothing is copied.
    std::string_view Take(size_t size) {
        if (size > rest.size()) throw DataError(file, "the mesh is cut short");
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
    uint32_t Number() {
        uint32_t number = 0;
        // The mark is 7 bytes long, so the first number already lies at an odd offset. Copying
        // works at any alignment, reading through a cast pointer would not.
        std::memcpy(&number, Take(sizeof number).data(), sizeof number);
        return number;
    }
    template <class List>
    void operator()(List& list) {
        const size_t count = Number();
        // Taken before the list grows: a count of a million with a hundred bytes left throws here,
        // before memory is asked for.
        const std::string_view taken = Take(count * sizeof list[0]);
        list.resize(count);
        // An empty list may have no memory, and memcpy must not get a null pointer even for zero
        // bytes.
        if (count) std::memcpy(static_cast<void*>(list.data()), taken.data(), taken.size());
    }
};

/// The order of the file.
void EachMeshList(auto& mesh, auto& visit) {
    visit(mesh.positions), visit(mesh.normals), visit(mesh.tangents), visit(mesh.uv), visit(mesh.uv2);
    visit(mesh.colors), visit(mesh.bones), visit(mesh.indexes), visit(mesh.parts), visit(mesh.bindPoses);
}

bool ListsFit(const MeshData& mesh) {
    const size_t count = mesh.positions.size();
    const auto fits = [count](const auto&... lists) {
        return ((lists.empty() || lists.size() == count) && ...);
    };
    return fits(mesh.normals, mesh.tangents, mesh.uv, mesh.uv2, mesh.colors, mesh.bones) &&
           std::ranges::all_of(mesh.indexes, [&](uint32_t index) { return index < count; }) &&
           std::ranges::all_of(
               mesh.shapes, [&](const BlendShape& shape) { return fits(shape.positions, shape.normals); }) &&
           std::ranges::all_of(mesh.parts, [&](MeshData::Part part) {
               // Widened before adding: in 32 bits a `first` of 4294967295 and a `count` of 2
               // would wrap around to 1 and pass.
               return size_t{part.first} + part.count <= mesh.indexes.size();
           });
}

}   // namespace

std::string EncodeMesh(const MeshData& mesh) {
    MeshWriter write;
    write.Number(static_cast<uint32_t>(mesh.shape));
    EachMeshList(mesh, write);
    write.Number(static_cast<uint32_t>(mesh.shapes.size()));
    for (const BlendShape& shape : mesh.shapes)
        write(shape.name), write(shape.positions), write(shape.normals);
    // A member isn't moved by itself on return; without this the bytes would be copied.
    return std::move(write.bytes);
}

MeshData DecodeMesh(std::string_view bytes, std::string_view file) {
    MeshReader read{bytes, file};
    if (read.Take(meshMark.size()) != meshMark) throw DataError(file, "no mesh");
    MeshData mesh;
    const uint32_t kind = read.Number();
    mesh.shape = static_cast<MeshData::Shape>(kind);
    EachMeshList(mesh, read);
    for (uint32_t left = read.Number(); left > 0; --left) {
        BlendShape& shape = mesh.shapes.emplace_back();
        read(shape.name), read(shape.positions), read(shape.normals);
    }
    // The raw number is compared, not `mesh.shape`: that has one byte, in which 256 would have
    // become 0, a valid kind.
    if (kind > static_cast<uint32_t>(MeshData::Shape::Points) || !ListsFit(mesh))
        throw DataError(file, "the lists of the mesh do not fit each other");
    return mesh;
}

}   // namespace rt
