#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "runtime/draw/Image.h"
#include "runtime/draw/Mesh.h"
#include "tools/contentc/frame/Job.h"
#include "tools/contentc/models/MeshBuilder.h"

namespace content {

class Build;

/// Templates, scenes and materials as they are put together; keys keep their order.
using Node = nlohmann::ordered_json;

inline Node ToNode(rt::Vec3 vector) {
    return {vector.x, vector.y, vector.z};
}
inline Node ToNode(rt::Color color) {
    return {color.r, color.g, color.b, color.a};
}

// Each takes the whole path in the shipped tree and returns it, for the template or material that names it.

std::string WriteMesh(Job& job, const std::string& path, const rt::MeshData& mesh);   // ".mesh"
std::string WriteMaterial(Job& job, const std::string& path, const Node& material);   // ".mat"
std::string WritePicture(Job& job, const std::string& path,
                         const rt::Image& picture);                               // PNG, whatever its ending
std::string WriteTemplate(Job& job, const std::string& path, const Node& tree);   // ".json"

/// A node that shows a mesh in one material.
Node MeshNode(const std::string& name, const std::string& mesh, const std::string& material);

/// Ships `assets/shaders/` and `assets/materials/` as they are.
void DeclareModels(Build& build);

}   // namespace content
