#pragma once

#include <array>
#include <vector>

#include "game/avatar/FigureLook.h"
#include "game/avatar/Skeleton.h"
#include "runtime/draw/Program.h"
#include "runtime/draw/Tables.h"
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
    rt::Vec3 BonePosition(int man, Bone bone) const;

    /// Bodies into the target in use. `sun` points towards the sun.
    void Draw(const rt::View& view, rt::Vec3 sun);
    /// Their shadows on the grass, flat and in one ink. After the bodies, before the pitch.
    void DrawShadows(const rt::View& view, rt::Vec3 sun, rt::Color ink);

private:
    struct Man {
        HairForm hair;
        float height, build;
        std::array<BonePlace, BoneCount> bones;
        bool isVisible = true;
        float pixelsTall = 0;
    };
    void Sort(const rt::View& view);
    void FillTable();
    void DrawMen(rt::Program& program, const rt::View& view, rt::Vec3 sun, int level, bool isShadow);

    std::vector<Man> men;
    std::vector<int> levels[3];   // men by level of detail, nearest first
    rt::ByteLayers sheets{1024, 512, Most};
    rt::Texture inkTable{64, Most, rt::PixelFormat::Rgba, {.filter = rt::Filter::Nearest, .isData = true}};
    rt::NumberTable table{64, Most};
};
