/*
 * Holds the pieces of one ground's scene and writes the mesh and material files they refer to. The
 * constructor parses the ground's file and writes the stand material, whose path later parts
 * reuse. Shown turns a finished MeshBuilder into a mesh file and a node that shows it, and the
 * free functions build plain nodes and pictures.
 */
#include "tools/contentc/grounds/Ground.h"

#include <cmath>
#include <filesystem>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "tools/contentc/pictures/Draw.h"

namespace content {

GroundSide GroundSide::Named(const std::string& name) {
    for (const GroundSide& side : GroundSides)
        if (side.name == name) return side;
    throw rt::Error("no side is called " + name);
}

Ground::Ground(Job& job, const std::string& file)
    : job(job),
      name(std::filesystem::path(file).stem()),
      source(Node::parse(job.Read(file), nullptr, true, true)) {
    // Set in the body, because Material and InkOf need `job`, `name` and `source` to be ready.
    standMaterial = Material("stands", "Pitchcraft/Stadium Diffuse", {{"_Color", ToNode(InkOf("stands"))}});
}

// Takes two steps: the ground's file names an ink for the part, and inks.json holds that ink's hex
// digits. A missing entry in either throws.
rt::Color Ground::InkOf(const char* part) const {
    const std::string hex =
        Node::parse(job.Read("assets/ui/inks.json")).at(source.at("inks").at(part).get<std::string>());
    return rt::Color::Hex(static_cast<uint32_t>(std::stoul(hex, nullptr, 16)));
}

std::string Ground::Mesh(const std::string& part, const rt::MeshData& mesh) {
    return WriteMesh(job, rt::Format("Scenes/stadiums/{0}_parts/{1}.mesh", name, part), mesh);
}

std::string Ground::Material(const std::string& part, const std::string& shader, const Node& values,
                             const Node& more) {
    Node material = {{"shader", shader}, {"values", values}};
    material.update(more);
    return WriteMaterial(job, rt::Format("Scenes/stadiums/{0}_parts/{1}.mat", name, part), material);
}

Node Ground::Shown(const std::string& part, MeshBuilder& mesh, const std::string& material, rt::Vec3 origin) {
    rt::MeshData form = mesh.Finish();
    form.uv.clear();
    // The node's position adds `origin` again, so the mesh is seen where it was drawn.
    for (rt::Vec3& corner : form.positions) corner -= origin;
    Node node = MeshNode(part, Mesh(part, form), material);
    node["position"] = ToNode(origin);
    return node;
}

// Box and prop share a name and an index. The box is made first, while the prop still has its name
// to read.
void Ground::AddHiding(Node prop, const rt::Bounds& box) {
    hidingBoxes.push_back(ComponentNode(
        prop.at("name"),
        {{"type", "SimpleBounds"}, {"center", ToNode(box.Center())}, {"extents", ToNode(box.Size() / 2)}}));
    hiding.push_back(std::move(prop));
}

Node ComponentNode(const std::string& name, Node component) {
    return {{"name", name}, {"components", Node::array({std::move(component)})}};
}

Node GroupNode(const std::string& name, Node children) {
    return {{"name", name}, {"children", std::move(children)}};
}

Node Placed(Node node, rt::Vec3 at, rt::Vec3 back) {
    node["position"] = ToNode(at);
    // In degrees about y: a `back` of {1, 0, 0} gives atan2(1, 0), a turn of 90.
    node["rotation"] = {0, std::atan2(back.x, back.z) * 57.29578f, 0};
    return node;
}

rt::Image DrawShapes(int width, int height, const std::string& shapes) {
    return DrawSvg(
        rt::Format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {0} {1}" font-family="Noto Sans" )"
                   R"(font-weight="900" font-stretch="extra-condensed" text-anchor="middle">{2}</svg>)",
                   width, height, shapes));
}

}   // namespace content
