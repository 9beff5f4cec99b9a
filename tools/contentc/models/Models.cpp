/*
 * Writes meshes, materials, pictures and templates through a Job and returns each path unchanged,
 * so that a call can stand where the path is needed. DeclareModels is separate: it gives the Build
 * one copying step for each file found under two source folders.
 */
#include "tools/contentc/models/Models.h"

#include "runtime/draw/MeshFile.h"
#include "tools/contentc/frame/Build.h"

namespace content {

std::string WriteMesh(Job& job, const std::string& path, const rt::MeshData& mesh) {
    const std::string bytes = rt::EncodeMesh(mesh);
    rt::DecodeMesh(bytes, path);   // refuses lists that do not fit, here and not in the game
    job.Write(path, bytes);
    return path;
}

std::string WriteMaterial(Job& job, const std::string& path, const Node& material) {
    job.Write(path, material.dump(1) + "\n");
    return path;
}

std::string WritePicture(Job& job, const std::string& path, const rt::Image& picture) {
    const auto bytes = rt::EncodePng(picture);
    // The length goes along because PNG bytes contain zeros.
    job.Write(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    return path;
}

std::string WriteTemplate(Job& job, const std::string& path, const Node& tree) {
    job.Write(path, tree.dump() + "\n");
    return path;
}

Node MeshNode(const std::string& name, const std::string& mesh, const std::string& material) {
    // Node::array keeps a list of one a list; plain braces could be taken for the value itself.
    const Node renderer = {{"type", "MeshRenderer"}, {"mesh", mesh}, {"materials", Node::array({material})}};
    return {{"name", name}, {"components", Node::array({renderer})}};
}

void DeclareModels(Build& build) {
    // The first that fits takes a file.
    constexpr std::pair<std::string_view, std::string_view> folders[] = {
        {"assets/shaders/player/", "Assets/Models/player/Shader/"},
        {"assets/shaders/astc/", "Assets/Scripts/TextureCompression/Astc/Resources/RuntimeAstc/"},
        {"assets/shaders/etc2/", "Assets/Scripts/TextureCompression/Etc2/Resources/"},
        {"assets/shaders/", "Assets/Shaders/"},
        {"assets/materials/", "Assets/Models/"},
    };
    for (const char* sources : {"assets/shaders", "assets/materials"})
        for (const std::string& file : build.Sources().List(sources)) {
            // Order matters, as "assets/shaders/player/" also begins with "assets/shaders/". Both
            // source folders have an entry that takes the rest, so the search finds one for paths
            // that begin with them and its result is used at once.
            const auto& [from, to] =
                *std::ranges::find_if(folders, [&](auto folder) { return file.starts_with(folder.first); });
            const std::string path = std::string(to) + file.substr(from.size());
            // The step holds copies of file and path, as it may run after this loop is over.
            build.Add(file, "", [file, path](Job& job) { job.Write(path, job.Read(file)); });
        }
}

}   // namespace content
