/*
 * Builds a grid of 37 strips, one for the ground and 36 for the arcs, whose corners are numbers
 * and not places, and hands it to a shader. As such a mesh can't tell where the grass will lie,
 * WorldBounds answers with the court's corners, moved out by a fifth.
 */
#include "game/match/input/marks/SectorGrass.h"

#include "game/level/Court.h"

rt::Bounds SectorGrass::WorldBounds() const {
    return {-Court::CornerPos * 1.2f, Court::CornerPos * 1.2f};
}

/// A corner: x = how far round, 0 to 1; y = which arc, -1 for the ground of all; z = inner or outer edge.
void SectorGrass::Created() {
    const auto shader = rt::Shader::Find("Aim/Sector");
    if (!shader) return;
    constexpr int arcs = 36, pieces = 40;
    rt::MeshData numbers;
    for (int arc = -1; arc < arcs; ++arc)
        for (int piece = 0; piece <= pieces; ++piece) {
            const auto first = static_cast<uint32_t>(numbers.positions.size());
            for (const float edge : {0.f, 1.f})
                numbers.positions.push_back(
                    {static_cast<float>(piece) / pieces, static_cast<float>(arc), edge});
            // A quad reaches on to the two corners of the next piece. The last piece has none, so
            // a strip isn't joined to the one after it.
            if (piece < pieces)
                numbers.indexes.insert(numbers.indexes.end(),
                                       {first, first + 1, first + 3, first, first + 3, first + 2});
        }
    mesh = std::make_shared<rt::Mesh>(std::move(numbers));
    materials = {std::make_shared<rt::Material>(shader)};
}
