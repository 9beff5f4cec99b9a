#pragma once

#include <functional>
#include <vector>

#include "tools/contentc/players/Form.h"
#include "tools/contentc/players/Rig.h"

namespace content::figure {

/// One cut through a tube. Its corners lie where rays from the centre leave the form, but no farther than
/// `reach`; a ring without a form is that ellipse itself.
struct Ring {
    rt::Vec3 center;
    rt::Vec2 reach;                       // along the tube's side and depth
    Detail coarsest = Detail::Farthest;   // that still has it
};

struct Tube {
    rt::Vec3 along, side;   // towards the last ring; where the first corner is
    std::vector<Ring> rings;
    const Form* form = nullptr;    // corners lie on it
    const Form* shape = nullptr;   // normals come from it; none = from the rings
    std::function<rt::Vec2(rt::Vec3 point, bool isFirstHalf)> texel;
    std::function<rt::BoneWeights(rt::Vec3 point)> bones;
    bool closeEnd = false;
    float crowding = 0;         // up to 1: moves corners away from the first, to where the face is
    bool keepsOutline = true;   // rings of few sides grow until they look as wide as round ones
    float lift = 0;             // m above the form
};

/// All corners read one texel.
inline auto Patch(rt::Vec2 texel) {
    return [texel](rt::Vec3, bool) { return texel; };
}

// Which bones a point of the left side or the trunk follows.
rt::BoneWeights Between(Bone a, Bone b, float shareOfB);
rt::BoneWeights TrunkBones(rt::Vec3 p);
rt::BoneWeights ArmBones(rt::Vec3 p);
rt::BoneWeights LegBones(rt::Vec3 p);
rt::BoneWeights HeadBones(rt::Vec3 p);

/// Collects tubes into one skinned mesh, at one level of detail.
class Tubes {
public:
    explicit Tubes(Detail detail) : detail(detail) {}

    const Detail detail;
    int TrunkSides() const { return std::array{20, 14, 6, 6}[static_cast<int>(detail)]; }
    int LimbSides() const { return std::array{14, 10, 4, 4}[static_cast<int>(detail)]; }

    void Add(const Tube& tube, int sides) { AddOne(tube, sides, false, false); }
    /// A tube of the left side, on his left, his right or both.
    void AddLeft(const Tube& tube, int sides) { AddOne(tube, sides, true, false); }
    void AddRight(const Tube& tube, int sides) { AddOne(tube, sides, true, true); }
    void AddBoth(const Tube& tube, int sides) { AddLeft(tube, sides), AddRight(tube, sides); }
    /// A strip between two lines of corners; seen from where they run to the right with `first` on top.
    void AddRibbon(const std::vector<rt::Vec3>& first, const std::vector<rt::Vec3>& second, rt::Vec2 texel,
                   const std::function<rt::Vec3(rt::Vec3)>& normal, rt::BoneWeights (*bones)(rt::Vec3));

    const rt::MeshData& Mesh() const { return mesh; }
    /// With its bind poses.
    rt::MeshData Finish();

private:
    void AddOne(const Tube& tube, int sides, bool isOfSide, bool isMirrored);

    rt::MeshData mesh;
};

/// What a change of form adds to each corner.
rt::BlendShape ShapeOf(const rt::MeshData& mesh, std::string name,
                       const std::function<rt::Vec3(rt::Vec3)>& change);

}   // namespace content::figure
