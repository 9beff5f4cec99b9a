#pragma once

#include <string>
#include <utility>
#include <vector>

#include "tools/contentc/players/Form.h"
#include "tools/contentc/players/Rig.h"

namespace content::figure {

using NamedMeshes = std::vector<std::pair<std::string, rt::MeshData>>;

/// Everything below the neck at one level of detail, by the names that the game sorts renderers by. Uniforms
/// and skins have the shapes "strong" and "thin".
NamedMeshes BuildBodyParts(Detail detail);
/// The coach's: wide enough to cover shorts and socks.
rt::MeshData BuildTrousers();

/// Worn over any level: vests, armband, the Christmas suit.
NamedMeshes BuildOverclothes();
/// One coarse whole man, for his shadow.
rt::MeshData BuildShadowBody();

/// With the 29 shapes of `HeadMeshParamType`, where it is near enough to show them.
rt::MeshData BuildHead(Detail detail, bool isFemale);
/// A point of the head: to his left, up and forwards from its middle.
constexpr rt::Vec3 AtHead(float x, float up, float front) {
    return {x, 1.655f + up, -0.018f - front};
}
const Form& HeadForm(bool isFemale = false);

// What is put on the head bone, in that bone's axes. Hair comes plain and, with "_lod1", fine.
rt::MeshData OnHeadBone(rt::MeshData mesh);
/// Hair that swings has bones: a root, then for each tail an anchor and four that hang on one another.
inline constexpr int BonesOfTail = 5;
NamedMeshes BuildHairs();
std::vector<std::string> HairNames();
/// Worn in place of hair. They have one form only, and their inks in their corners.
NamedMeshes BuildHats();
NamedMeshes BuildBeards();
NamedMeshes BuildGlasses();

}   // namespace content::figure
