/*
 * Reads materials from JSON and makes them ready to draw. A draw picks the shader's program for
 * the joined keywords, puts it in use, sets the blend and depth state, then fills in the values
 * from block, material and scene. The mesh is drawn only when all of that has worked.
 */
#include "runtime/draw/shading/Material.h"

#include <nlohmann/json.hpp>

#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Mesh.h"

namespace rt {

static Static<ShaderValues> sceneValues;

ShaderValues& SceneValues() {
    return *sceneValues;
}

// `queue` is declared before the member `shader`, so it reads the parameter before that is moved
// away. The check for null only lets a missing shader get as far as the assertion.
Material::Material(std::shared_ptr<Shader> shader, std::string name)
    : name(std::move(name)), queue(shader ? shader->queue : 2000), shader(std::move(shader)) {
    RT_ASSERT(this->shader);
}

static void ReadMaterialValue(ShaderValues& values, const std::string& name, const nlohmann::json& value) {
    if (value.is_number()) return values.SetNumber(name, value);
    if (value.is_array()) {
        auto numbers = value.get<std::vector<float>>();
        // Short arrays are filled up with zeros and the fourth number is 1 unless given: [0, 2]
        // becomes (0, 2, 0, 1).
        numbers.resize(3);
        return values.SetVector(
            name, {numbers[0], numbers[1], numbers[2], value.size() > 3 ? value[3].get<float>() : 1});
    }
    const std::string text = value;
    if (text.starts_with('#'))
        return values.SetColor(name, Color::Hex(std::stoul(text.substr(1), nullptr, 16)));
    values.SetTexture(name, text.empty() ? nullptr : Assets::Load<Texture>(text));
}

std::shared_ptr<Material> Material::Read(std::string_view text, const std::string& file) try {
    const auto json = nlohmann::json::parse(text, nullptr, true, true);
    auto shader = Shader::Find(json.at("shader").get<std::string>());
    if (!shader) throw DataError(file, "no such shader");
    const size_t start = file.rfind('/') + 1;   // npos + 1 = 0
    // The name is what lies between the last slash and the next dot: "Assets/Pz/Shadow.mat" gives
    // "Shadow".
    auto material =
        std::make_shared<Material>(std::move(shader), file.substr(start, file.find('.', start) - start));
    for (const auto& [key, part] : json.items()) {
        if (key == "queue")
            material->queue = part;
        else if (key == "copies")
            material->copies = part;
        else if (key == "keywords")
            for (const auto& keyword : part) material->SetKeyword(keyword.get<std::string>(), true);
        else if (key == "values")
            for (const auto& [name, value] : part.items()) ReadMaterialValue(material->values, name, value);
        else if (key != "shader")
            throw DataError(file, key + ": no such part of a material");
    }
    return material;
} catch (const nlohmann::json::exception& error) {
    throw DataError(file, error.what());
} catch (const std::logic_error&) {
    throw DataError(file, "a colour is #RRGGBB");
}

void Material::CopyFrom(const Material& other) {
    // The assignment takes everything, also `queue` and `copies`, so the name has to be kept
    // aside.
    const std::string ownName = name;
    *this = other;
    name = ownName;
}

Program* Material::Use(const ShaderValues* block, Keywords more) const {
    Program& program = shader->WithKeywords(keywords.Bits() | more.Bits());
    // The program must be in use before values are set. A broken one returns here, before the
    // driver's state is touched.
    if (!program.Use()) return nullptr;
    ApplyState(shader->State());
    const ShaderValues* const lists[] = {block, &values, &SceneValues()};
    program.SetAll(lists);
    return &program;
}

void DrawMesh(const Mesh& mesh, int part, const Material& material, const Matrix& toWorld,
              const ShaderValues* block, Keywords keywords) {
    Program* program = material.Use(block, keywords);
    if (!program) return;
    // Must follow `Use`, whose `SetAll` also writes this uniform, with zero if no list holds it.
    program->Set("toWorld", toWorld);
    mesh.Draw(part, material.copies);
}

}   // namespace rt
