// What can be won on the pitch: stars, coins, masks, and the targets of a minigame. All face along z, both
// ways.

#include <cmath>
#include <numbers>

#include "game/ui/Inks.h"
#include "tools/contentc/frame/Build.h"
#include "tools/contentc/models/Models.h"

namespace content {
namespace {

/// Clockwise from the top, seen from -z.
rt::Vec3 OnDial(float share, float radius) {
    const float angle = share * 2 * std::numbers::pi_v<float>;
    return {radius * std::sin(angle), radius * std::cos(angle), 0};
}

/// Adds the same to the front and to the back.
template <class Add>
rt::MeshData BothFaces(Add add) {
    MeshBuilder mesh;
    add(mesh);
    rt::MeshData face = mesh.Finish(), both = face;
    both.Append(face, rt::Matrix::Place({}, rt::Quat::Euler({0, 180, 0}), {1, 1, 1}));
    return both;
}

/// Ten facets that rise to the middle, inside a Night rim that holds it against any crowd.
void AddStarFace(MeshBuilder& mesh) {
    const auto corner = [](int place, float size) {
        return OnDial(place / 10.f, place % 2 ? 0.47f * size : size);
    };
    for (int place = 0; place < 10; ++place) {
        mesh.color = inks::Sun.color;
        mesh.Triangle({0, 0, -0.16f}, corner(place, 0.46f), corner(place + 1, 0.46f));
        mesh.color = inks::Night.color;
        mesh.Quad(corner(place, 0.46f), corner(place, 0.54f), corner(place + 1, 0.54f),
                  corner(place + 1, 0.46f));
    }
}

void AddCoinFace(MeshBuilder& mesh) {
    constexpr rt::Vec3 front{0, 0, -1};
    mesh.color = inks::Sun.color;
    mesh.Tube({}, front * 0.05f, 0.42f, 0.42f, 24);
    mesh.color = inks::Night.color;
    mesh.Disc(front * 0.055f, front, 0.33f, 24, 0.28f);
    mesh.Disc(front * 0.055f, front, 0.16f, 5);
}

/// Two cheeks with pointed wings under three feathers, in a Night rim.
void AddMaskFace(MeshBuilder& mesh) {
    constexpr rt::Vec3 front{0, 0, -1};
    const auto oval = [&](const Ink& ink, rt::Vec3 place, float tilt, float width, float height) {
        mesh.color = ink.color;
        mesh.move = rt::Matrix::Place(place, rt::Quat::Euler({0, 0, tilt}), {width, height, 1});
        mesh.Disc({}, front, 1, 20);
    };
    const auto rimmed = [&](const Ink& ink, rt::Vec3 place, float tilt, float width, float height) {
        oval(inks::Night, place + front * 0.01f, tilt, width + 0.05f, height + 0.05f);
        oval(ink, place + front * 0.025f, tilt, width, height);
    };
    rimmed(inks::Flare, {0, 0.36f, 0}, 0, 0.085f, 0.3f);
    for (const float side : {-1.f, 1.f}) {
        rimmed(inks::Rose, {side * 0.2f, 0.3f, 0}, side * -28, 0.07f, 0.24f);
        rimmed(inks::Sun, {side * 0.28f, 0, -0.03f}, side * 16, 0.36f, 0.22f);
        oval(inks::Night, {side * 0.29f, 0, -0.07f}, side * 20, 0.15f, 0.08f);
    }
}

void AddTargetFace(MeshBuilder& mesh) {
    mesh.color = inks::Sun.color;
    mesh.Disc({}, {0, 0, -1}, 0.5f, 32, 0.38f);
    mesh.Disc({}, {0, 0, -1}, 0.14f, 16);
}

void BuildPrizes(Job& job) {
    const std::string folder = "Assets/GameData/GameItem/";
    WriteMaterial(job, folder + "prize.mat", {{"shader", "Pz/Prop"}});
    WriteMesh(job, folder + "star.mesh", BothFaces(AddStarFace));
    WriteMesh(job, folder + "coin.mesh", BothFaces(AddCoinFace));
    WriteMesh(job, folder + "mask.mesh", BothFaces(AddMaskFace));
    WriteMesh(job, folder + "target.mesh", BothFaces(AddTargetFace));
}

}   // namespace

void DeclarePrizes(Build& build) {
    build.Add("prizes", "", BuildPrizes);
}

}   // namespace content
