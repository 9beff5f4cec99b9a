#pragma once

#include <array>
#include <vector>

#include "game/avatar/FigureLook.h"
#include "game/avatar/Skeleton.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/Tables.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/View.h"

/// The men of one scene: all share one body and are drawn together, in a handful of calls.
///
/// Give each a look once (it paints his sheet, some milliseconds) and a pose every frame. Bone positions are
/// right at once, also without a `Gpu`: marks and labels hang from them.
class Figures {
public:
    static constexpr int Most = 32;

    /// Returns the man's number.
    int Add(const FigureLook& look);
    /// Paints him anew: another kit, another face.
    void SetLook(int man, const FigureLook& look);
    void Clear() { men.clear(); }
    int Count() const { return static_cast<int>(men.size()); }

    void SetPose(int man, const FigurePose& pose);
    void SetVisible(int man, bool visible) { men.at(man).isVisible = visible; }
    bool IsVisible(int man) const { return men.at(man).isVisible; }
    rt::Vec3 BonePosition(int man, Bone bone) const;

    /// Once a frame, before drawing: everybody takes his pose, as finely as this view needs. `sun` points
    /// towards it.
    /// A second light throws shadows only.
    void Pose(const rt::View& view, rt::Vec3 sun, const rt::Vec3* secondLight = nullptr);
    /// Bodies into the target in use.
    void Draw(const rt::View& view);
    /// Their shadows on the grass, flat and in one ink. Without depth: after the grass, before the bodies.
    void DrawShadows(const rt::View& view, rt::Color ink);

private:
    struct Man {
        HairForm hair;
        float height, build;
        std::array<BonePlace, BoneCount> bones;
        bool isVisible = true;
    };
    float PixelsTall(const Man& man, const rt::View& view) const;
    void AddMan(int number, float pixelsTall, const rt::View& view);
    void LayShadows(rt::MeshData& shadow, const rt::Vec3* secondLight) const;
    void AddPosed(rt::MeshData& mesh, const rt::MeshData& form, int number) const;
    std::vector<rt::Vec4> ShadeParts(const Man& man) const;

    std::vector<Man> men;
    rt::Vec3 sunPosedFor;
    std::vector<int> nearOnes;   // who has which part of `nearMen`
    rt::MeshData next[3];        // lists that are filled while the meshes hold the others
    rt::Mesh nearMen{{}}, farMen{{}}, shadows{{}};
    rt::ByteLayers sheets{1024, 512, Most};
    rt::Texture inkTable{
        64, Most, rt::PixelFormat::Rgba, {.filter = rt::Filter::Nearest, .isData = true, .readable = true}};
};
