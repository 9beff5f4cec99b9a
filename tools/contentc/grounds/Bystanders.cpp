/*
 * Models the mascot and the photographer, writes them as shared files and places them in a ground.
 * A puppet's bone numbers are places in the list of bones that `Skinned` receives, and the dance
 * moves the same nodes by path. Mesh, clip and node tree therefore have to change together. The
 * positions come from the ground's source and are checked before any node is added.
 */
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/grounds/Ground.h"

// Who stands between the goal line and the boards: a mascot that dances, and photographers. They look along
// -z.

using rt::Vec3;

namespace content {
namespace {

/// A mesh whose parts each follow one bone.
class Puppet {
public:
    MeshBuilder part;

    /// What was drawn into `part` since the last call.
    void Bind(uint8_t bone) {
        rt::MeshData added = part.Finish();
        // Each vertex of the newly drawn piece follows the one given bone, so joints are stiff and
        // pieces only overlap.
        added.bones.assign(added.positions.size(), {.bones = {bone}});
        whole.Append(added, {});
        // The whole puppet is shown with one material, so no division into parts is kept.
        whole.parts.clear();
    }
    void Ball(const Ink& ink, Vec3 at, Vec3 radii, int sides) {
        part.color = ink.color;
        part.Ball(at, radii, sides);
    }
    void Limb(const Ink& ink, Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides = 6) {
        part.color = ink.color;
        part.Tube(from, to, fromRadius, toRadius, sides, false);
    }

    rt::MeshData whole;
};

constexpr Vec3 MascotShoulder{0.4f, 1.3f, 0};

/// A big owl. Bones: its body, then a wing on either side.
rt::MeshData MascotMesh() {
    Puppet owl;
    owl.Ball(inks::Orange, {0, 0.95f, 0}, {0.5f, 0.6f, 0.44f}, 9);
    owl.Ball(inks::Straw, {0, 0.9f, -0.2f}, {0.34f, 0.42f, 0.3f}, 7);
    owl.Ball(inks::Orange, {0, 1.72f, 0}, {0.5f, 0.4f, 0.42f}, 9);
    owl.Limb(inks::Night, {0, 1.66f, -0.38f}, {0, 1.52f, -0.55f}, 0.08f, 0, 4);
    for (const float side : {-1.f, 1.f}) {
        owl.Limb(inks::Orange, {side * 0.3f, 1.95f, 0}, {side * 0.46f, 2.3f, 0}, 0.15f, 0, 4);
        owl.Limb(inks::Straw, {side * 0.22f, 0, -0.04f}, {side * 0.18f, 0.5f, 0}, 0.15f, 0.07f, 5);
        // The pupil lies 0.02 nearer to the viewer than the white of the eye, or the two discs
        // would share a plane.
        for (const auto& [ink, radius, depth] :
             {std::tuple{inks::Chalk, 0.19f, -0.42f}, {inks::Night, 0.08f, -0.44f}}) {
            owl.part.color = ink.color;
            owl.part.Disc({side * 0.19f, 1.78f, depth}, {0, 0, -1}, radius, 10);
        }
    }
    // Binds everything drawn so far to the body; it has to come before the first wing is drawn.
    owl.Bind(0);
    for (const float side : {-1.f, 1.f}) {
        // The factor mirrors the shoulder for the left wing. That wing's middle is at -0.4 - 0.36
        // = -0.76 and it reaches from -1.2 to -0.32, a little past the shoulder it turns about.
        owl.Ball(inks::Claret, MascotShoulder * Vec3{side, 1, 1} + Vec3{side * 0.36f, 0, 0},
                 {0.44f, 0.18f, 0.09f}, 6);
        owl.Bind(side < 0 ? 1 : 2);
    }
    return owl.whole;
}

/// On one knee, behind a long lens.
rt::MeshData PhotographerMesh() {
    Puppet man;
    man.Limb(inks::Night, {-0.12f, 0.45f, 0.1f}, {-0.14f, 0.03f, -0.05f}, 0.12f, 0.08f, 4);
    man.Limb(inks::Night, {0.12f, 0.45f, 0.1f}, {0.16f, 0.5f, -0.32f}, 0.12f, 0.08f, 4);
    man.Limb(inks::Night, {0.16f, 0.5f, -0.3f}, {0.16f, 0, -0.28f}, 0.08f, 0.06f, 4);
    man.Ball(inks::Stone, {0, 0.72f, 0.04f}, {0.25f, 0.36f, 0.18f}, 6);
    man.Ball(inks::Skins[1], {0, 1.16f, -0.04f}, {0.11f, 0.13f, 0.12f}, 6);
    for (const float side : {-1.f, 1.f})
        man.Limb(inks::Plum, {side * 0.27f, 0.8f, -0.08f}, {side * 0.06f, 1.1f, -0.25f}, 0.07f, 0.05f, 3);
    man.Limb(inks::Chalk, {0, 1.15f, -0.15f}, {0, 1.15f, -0.6f}, 0.06f, 0.1f);
    man.part.color = inks::Night.color;
    // Closes the front of the lens, with the radius and the six sides of the tube's wide end.
    man.part.Disc({0, 1.15f, -0.6f}, {0, 0, -1}, 0.1f, 6);
    // The figure never bends, so a single bone carries all of it.
    man.Bind(0);
    return man.whole;
}

Node MascotDance() {
    const auto track = [](const char* node, const char* property, Node keys) {
        return Node{{"node", node}, {"property", property}, {"isSmooth", true}, {"keys", std::move(keys)}};
    };
    const auto flap = [](float low, float high) {
        return Node{{0, 0, 0, low}, {0.3, 0, 0, high}, {0.6, 0, 0, low}, {0.9, 0, 0, high}, {1.2, 0, 0, low}};
    };
    return {
        {"length", 1.2},
        {"loops", true},
        {"tracks",
         {track("body", "position",
                {{0, 0, 0, 0}, {0.3, 0.12, 0.22, 0}, {0.6, 0, 0, 0}, {0.9, -0.12, 0.22, 0}, {1.2, 0, 0, 0}}),
          track("body", "rotation", {{0, 0, 0, 0}, {0.3, 0, 0, -8}, {0.9, 0, 0, 8}, {1.2, 0, 0, 0}}),
          track("body/left", "rotation", flap(50, -45)), track("body/right", "rotation", flap(-50, 45))}}};
}

// The order of `bones` gives them their numbers, and their paths start from this node.
Node Skinned(const std::string& name, const std::string& mesh, Node bones) {
    return ComponentNode(name, {{"type", "SkinnedMeshRenderer"},
                                {"mesh", SharedFolder + mesh},
                                {"materials", Node::array({SharedFolder + "prop.mat"})},
                                {"bones", std::move(bones)}});
}

/// None in another. And from a corner one looks along the boards: whoever has the mascot before or behind him
/// on that side of the goal seems to stand in it.
void CheckRoom(const Node& mascot, const Node& photographers) {
    constexpr float apart = 1.2f, lane = 1.5f;   // m
    for (const Node& man : photographers) {
        const auto refuse = [&](const char* why) {
            throw rt::Error(rt::Format("the photographer at {0} stands {1}", man.dump(), why));
        };
        // Compares addresses, not positions, so two entries with the same place are still refused.
        for (const Node& other : photographers)
            if (&other != &man &&
                std::hypot(float(man[0]) - float(other[0]), float(man[1]) - float(other[1])) < apart)
                refuse("in another");
        // Without a mascot the node is null and this test falls away. A product above 0 means the
        // same side of the goal: a mascot at z 8 rules out a man at z 12 within 1.5 along x, but
        // not one at z -12.
        if (mascot.is_array() && std::abs(float(man[0]) - float(mascot[0])) < lane &&
            float(man[1]) * float(mascot[1]) > 0)
            refuse("in one line with the mascot");
    }
}

/// On the grass at [x, z], looking at the nearer penalty spot.
Node Watching(Node node, const Node& place) {
    const Vec3 at{place.at(0), 0, place.at(1)};
    // The last argument points backwards, from the spot at x 40 or -40 to the figure. At [54, 8]
    // it is (14, 0, 8), and as the figures look along -z, this one faces the spot.
    return Placed(std::move(node), at, at - Vec3{at.x > 0 ? 40.f : -40.f, 0, 0});
}

}   // namespace

void WriteBystanders(Job& job) {
    WriteMesh(job, SharedFolder + "mascot.mesh", MascotMesh());
    WriteMesh(job, SharedFolder + "photographer.mesh", PhotographerMesh());
    WriteTemplate(job, SharedFolder + "mascot_dance.clip", MascotDance());
}

void AddBystanders(Ground& ground) {
    const Node places = ground.source.value("photographers", Node::array());
    // Done first, so a bad source throws before the ground has changed.
    CheckRoom(ground.source.value("mascot", Node()), places);
    if (ground.source.contains("mascot")) {
        // The wings hang at the shoulders used in `MascotMesh`, so that they turn there.
        const Node wings = {{{"name", "left"}, {"position", ToNode(MascotShoulder * Vec3{-1, 1, 1})}},
                            {{"name", "right"}, {"position", ToNode(MascotShoulder)}}};
        Node mascot = ComponentNode(
            "mascot", {{"type", "ClipPlayer"}, {"clips", Node::array({SharedFolder + "mascot_dance.clip"})}});
        mascot["children"] = {GroupNode("body", wings),
                              Skinned("costume", "mascot.mesh", {"../body", "../body/left", "../body/right"}),
                              ComponentNode("shadow", {{"type", "MeshBaker"}, {"bakeSource", "../costume"}})};
        ground.roots.push_back(Watching(mascot, ground.source.at("mascot")));
    }
    Node photographers = Node::array();
    for (const Node& place : places) {
        Node man = ComponentNode(rt::Format("photographer_{0}", photographers.size() + 1),
                                 {{"type", "SharedMeshBaker"},
                                  {"bakeSource", "source"},
                                  {"sharedTag", "photographer"},
                                  {"material", Node::array({SharedFolder + "prop.mat"})}});
        // The one bone is the node itself.
        man["children"].push_back(Skinned("source", "photographer.mesh", Node::array({"."})));
        photographers.push_back(Watching(man, place));
    }
    // Without photographers there is no empty group.
    if (!photographers.empty()) ground.roots.push_back(GroupNode("photographers", photographers));
}

}   // namespace content
