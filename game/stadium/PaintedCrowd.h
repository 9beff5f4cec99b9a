#pragma once

#include "runtime/draw/Mesh.h"
#include "runtime/draw/View.h"

/// Some ten thousand people in two tones, each a flat card. They stand in blocks; only those in the picture
/// are drawn.
class PaintedCrowd {
public:
    enum Tier { Upper, Lower };

    void SetInks(rt::Color light, rt::Color dark);
    /// Without depth: from the back row to the front one.
    void Draw(const rt::View& view, float seconds, Tier tier) const;

private:
    struct Block {
        int side;
        rt::Bounds bounds;
        uint32_t first, count;   // of the mesh's indexes
    };
    void AddPerson(rt::MeshData& mesh, rt::Vec3 at, rt::Vec3 along, uint32_t chance) const;

    rt::Color8 inks[2];
    rt::Mesh people{{}};
    std::vector<Block> blocks[2];   // neighbours follow each other
};
