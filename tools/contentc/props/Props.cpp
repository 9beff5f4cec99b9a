// The props of the training ground: cone, mannequin, target board, hurdle. Each comes whole and in pieces, in
// Orange, and in Stone for levels in which the ball must not touch it.
#include <functional>

#include "tools/contentc/frame/Build.h"
#include "tools/contentc/frame/Job.h"
#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/models/Models.h"

namespace content {
namespace {

const std::string propFolder = "Assets/GameData/Tools/";
const rt::Color stripeInk = rt::Color::Hex(0xFFF6E4), footInk = rt::Color::Hex(0x2C2A57);

/// Drawn where it sits in the whole prop, around its own middle.
struct Piece {
    // Used twice: it shifts the drawing in the whole mesh and places the node of the loose piece.
    rt::Vec3 middle;
    std::function<void(MeshBuilder&)> draw;
    std::optional<rt::Color> ink{};   // none: the prop's
};

struct Prop {
    std::string name;
    rt::Vec3 body;   // the box that the engine knows, standing on the grass
    std::vector<Piece> pieces;
    bool hasGoal = false;
};

// The size is caught by value, because the drawing runs later, when this call has long returned.
Piece Block(rt::Vec3 middle, rt::Vec3 size, std::optional<rt::Color> ink = {}) {
    return {middle, [size](MeshBuilder& mesh) { mesh.Box({}, size); }, ink};
}

// A round post from `low` to `high` that may taper. From 0.19 to 0.3 the half height is 0.055 and
// the middle lies at 0.245, so the tube drawn from `-half` to `half` ends at the given heights.
Piece Column(float x, float low, float high, float lowRadius, float highRadius,
             std::optional<rt::Color> ink = {}) {
    const rt::Vec3 half{0, (high - low) / 2, 0};
    return {{x, low + half.y, 0},
            [=](MeshBuilder& mesh) { mesh.Tube(-half, half, lowRadius, highRadius, 16); },
            ink};
}

Piece Oval(rt::Vec3 middle, rt::Vec3 radii, std::optional<rt::Color> ink = {}) {
    return {middle, [radii](MeshBuilder& mesh) { mesh.Ball({}, radii, 16); }, ink};
}

// Measures are in metres from the grass up. Pieces must add up to the box of the prop: the
// mannequin's head reaches 1.64 + 0.16 = 1.8, its full height. Neighbouring columns of the cone
// share a radius where they meet, such as 0.092 at 0.19. The place of a piece in its list becomes
// its mesh name, so a new order renames files.
std::vector<Prop> AllProps() {
    return {
        {"cone",
         {0.3f, 0.45f, 0.3f},
         {Block({0, 0.015f, 0}, {0.34f, 0.03f, 0.34f}), Column(0, 0.03f, 0.19f, 0.13f, 0.092f),
          Column(0, 0.19f, 0.3f, 0.092f, 0.066f, stripeInk), Column(0, 0.3f, 0.45f, 0.066f, 0.03f)}},
        {"mannequin",
         {0.5f, 1.8f, 0.25f},
         {Block({0, 0.03f, 0}, {0.5f, 0.06f, 0.25f}, footInk), Column(-0.1f, 0.06f, 0.85f, 0.045f, 0.075f),
          Column(0.1f, 0.06f, 0.85f, 0.045f, 0.075f), Block({0, 0.96f, 0}, {0.38f, 0.26f, 0.12f}),
          Block({0, 1.16f, 0}, {0.44f, 0.14f, 0.12f}, stripeInk), Block({0, 1.35f, 0}, {0.5f, 0.24f, 0.12f}),
          Oval({0, 1.64f, 0}, {0.12f, 0.16f, 0.08f})}},
        {"board",
         {1.8f, 1.2f, 0.08f},
         {Block({-0.825f, 0.6f, 0}, {0.15f, 1.2f, 0.08f}), Block({0.825f, 0.6f, 0}, {0.15f, 1.2f, 0.08f}),
          Block({0, 1.125f, 0}, {1.5f, 0.15f, 0.08f}), Block({0, 0.075f, 0}, {1.5f, 0.15f, 0.08f}),
          Block({-0.375f, 0.6f, 0}, {0.75f, 0.9f, 0.05f}, stripeInk),
          Block({0.375f, 0.6f, 0}, {0.75f, 0.9f, 0.05f}, stripeInk),
          Oval({0, 0.6f, 0}, {0.24f, 0.24f, 0.06f})},
         true},
        {"hurdle",
         {1.2f, 0.5f, 0.08f},
         {Block({-0.57f, 0.19f, 0}, {0.06f, 0.38f, 0.08f}), Block({0.57f, 0.19f, 0}, {0.06f, 0.38f, 0.08f}),
          Block({-0.4f, 0.44f, 0}, {0.4f, 0.12f, 0.08f}),
          Block({0, 0.44f, 0}, {0.4f, 0.12f, 0.08f}, stripeInk),
          Block({0.4f, 0.44f, 0}, {0.4f, 0.12f, 0.08f})}},
    };
}

// `height` is that of the middle of the box. Half the size puts its foot on the grass: 0.9 for the
// mannequin of 1.8.
Node ColliderNode(const std::string& name, rt::Vec3 size, float height) {
    return {{"name", name},
            {"position", ToNode(rt::Vec3{0, height, 0})},
            {"components", Node::array({{{"type", "BoxCollider"}, {"size", ToNode(size)}}})}};
}

// Draws each piece twice, once into the joined mesh and once into a mesh of its own, and writes a
// template that holds both along with the colliders.
void WriteProp(Job& job, const Prop& prop, const std::string& name, rt::Color ink,
               const std::string& material) {
    MeshBuilder whole;
    Node pieces = Node::array();
    for (const Piece& piece : prop.pieces) {
        MeshBuilder alone;
        // A piece with an ink of its own keeps it in both versions of the prop; the others take
        // the ink passed in.
        whole.color = alone.color = piece.ink.value_or(ink);
        // Only the joined mesh is moved. The loose piece stays around its origin and gets the same
        // offset from its node below; moving its mesh too would count the offset twice.
        whole.move = rt::Matrix::Place(piece.middle, {}, {1, 1, 1});
        piece.draw(whole);
        piece.draw(alone);
        // Taken before the node is added, so numbers start at 0 and match the index among the
        // children.
        const std::string number = std::to_string(pieces.size());
        Node node = MeshNode(
            number, WriteMesh(job, propFolder + name + "/" + number + ".mesh", alone.Finish()), material);
        node["position"] = ToNode(piece.middle);
        pieces.push_back(node);
    }
    Node children = Node::array(
        {MeshNode("whole", WriteMesh(job, propFolder + name + "/whole.mesh", whole.Finish()), material),
         {{"name", "pieces"}, {"children", pieces}},
         ColliderNode("Body", prop.body, prop.body.y / 2)});
    // The goal fills the opening within the frame of the board, 1.5 by 0.9 around height 0.6. At
    // 0.5 deep it stands out 0.21 beyond each face of the 0.08 thick body.
    if (prop.hasGoal) children.push_back(ColliderNode("Goal", {1.5f, 0.9f, 0.5f}, prop.body.y / 2));
    // These two texts name the children made above; rename them together.
    const Node breaks = {{"type", "BrokenTool"}, {"unbrokenObj", "whole"}, {"brokenObj", "pieces"}};
    WriteTemplate(job, propFolder + name + ".json",
                  {{"name", name}, {"components", Node::array({breaks})}, {"children", children}});
}

}   // namespace

// One material serves both versions of each prop, since the inks are set on the meshes. The second
// version differs only in ink and in the ending `_untouchable` of its name, which also gives it a
// folder of its own.
void DeclareProps(Build& build) {
    build.Add("props", "", [](Job& job) {
        const std::string material = WriteMaterial(
            job, propFolder + "prop.mat",
            {{"shader", "Pz/Prop"}, {"values", {{"_DetailColor", ToNode(rt::Color::Hex(0xFFC01E))}}}});
        for (const Prop& prop : AllProps()) {
            WriteProp(job, prop, prop.name, rt::Color::Hex(0xF47B20), material);
            WriteProp(job, prop, prop.name + "_untouchable", rt::Color::Hex(0xA3AAB8), material);
        }
    });
}

}   // namespace content
