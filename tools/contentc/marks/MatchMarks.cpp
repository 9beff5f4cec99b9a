// What points at men in a match: pointers over heads, rings on the grass.

#include <cmath>
#include <numbers>

#include "game/ui/Inks.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/models/Models.h"

namespace content {
namespace {

constexpr rt::Vec3 up{0, 1, 0};

/// Stands on its tip, at its object's place. The dark band keeps a pale one visible in snow.
rt::MeshData Pointer(const Ink& ink, float size) {
    MeshBuilder mesh;
    mesh.color = ink.color;
    mesh.Tube({}, up * size, 0, 0.62f * size, 4, false);
    mesh.color = inks::Night.color;
    mesh.Tube(up * size, up * (1.25f * size), 0.62f * size, 0.62f * size, 4);
    mesh.color = ink.color;
    mesh.Disc(up * (1.26f * size), up, 0.45f * size, 4);
    return mesh.Finish();
}

rt::MeshData Ring(const Ink& ink) {
    MeshBuilder mesh;
    mesh.color = ink.color;
    mesh.Disc({}, up, 0.8f, 32, 0.62f);
    return mesh.Finish();
}

/// In four arcs, so that one sees it turn.
rt::MeshData BrokenRing(const Ink& ink) {
    constexpr int sides = 32, sidesOfArc = sides / 4;
    const auto at = [](int side, float radius) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / sides;
        return rt::Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
    };
    MeshBuilder mesh;
    mesh.color = ink.color;
    for (int side = 0; side < sides; ++side)
        if (side % sidesOfArc < sidesOfArc - 2)
            mesh.Quad(at(side, 0.62f), at(side + 1, 0.62f), at(side + 1, 0.8f), at(side, 0.8f));
    return mesh.Finish();
}

/// A ring with a bar through it: no pass to him.
rt::MeshData StruckRing() {
    MeshBuilder mesh;
    mesh.color = inks::Flare.color;
    mesh.Disc({}, up, 0.9f, 32, 0.68f);
    mesh.Quad({-0.6f, 0, -0.44f}, {0.44f, 0, 0.6f}, {0.6f, 0, 0.44f}, {-0.44f, 0, -0.6f});
    return mesh.Finish();
}

/// Ahead of the ball, along +x.
rt::MeshData Chevron() {
    MeshBuilder mesh;
    mesh.color = inks::Chalk.color;
    mesh.Quad({0.5f, 0, 0.5f}, {0.75f, 0, 0.5f}, {1.25f, 0, 0}, {1, 0, 0});
    mesh.Quad({1, 0, 0}, {1.25f, 0, 0}, {0.75f, 0, -0.5f}, {0.5f, 0, -0.5f});
    return mesh.Finish();
}

/// Behind a name; one metre each way, slanted like the plates of the interface.
rt::MeshData NamePlate() {
    MeshBuilder mesh;
    mesh.color = inks::Night.color;
    mesh.Quad({-0.53f, -0.5f, 0}, {-0.47f, 0.5f, 0}, {0.53f, 0.5f, 0}, {0.47f, -0.5f, 0});
    return mesh.Finish();
}

void BuildMarks(Job& job) {
    const std::string folder = "Assets/GameData/Player/marks/";
    WriteMaterial(job, folder + "mark.mat", {{"shader", "Pz/Prop"}});
    const std::pair<const char*, rt::MeshData> meshes[] = {
        {"name_plate", NamePlate()},
        {"pointer_hero", Pointer(inks::Sun, 0.42f)},
        {"pointer_selecting", Pointer(inks::Chalk, 0.42f)},
        {"pointer_selected", Pointer(inks::Sky, 0.56f)},
        {"pointer_hinted", Pointer(inks::Chalk, 0.28f)},
        {"ring_hero", Ring(inks::Sun)},
        {"ring_kicker", BrokenRing(inks::Chalk)},
        {"ring_offside", StruckRing()},
        {"chevron", Chevron()},
    };
    for (const auto& [name, mesh] : meshes) WriteMesh(job, folder + name + ".mesh", mesh);
}

}   // namespace

void DeclareMatchMarks(Build& build) {
    build.Add("match marks", "", BuildMarks);
}

}   // namespace content
