#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "runtime/draw/shading/Keywords.h"
#include "runtime/draw/shading/Shader.h"
#include "runtime/draw/shading/ShaderValues.h"

namespace rt {

class Mesh;

/// A shader and its values. Shared: writing to it changes every user. A renderer makes a copy of its own when
/// asked.
///
/// As a file, "X.mat", of which only the shader is needed:
///
///     {"shader": "Pz/PlaneShadow", "queue": 1500, "copies": 3, "keywords": ["FLAT"],
///      "values": {"_Color": "#FFC01E", "_Place": [0, 1, 0], "_Cutoff": 0.5, "_MainTex":
///      "Assets/x.png?mips"}}
class Material : public Asset {
public:
    explicit Material(std::shared_ptr<Shader> shader, std::string name = {});
    /// Throws `rt::DataError`. Game code asks `rt::Assets`, with or without the ending.
    static std::shared_ptr<Material> Read(std::string_view text, const std::string& file);

    std::string name;
    ShaderValues values;
    int queue;        // lower ones are drawn first; from 3000 on back to front
    int copies = 1;   // of the mesh; the shader tells them apart by `gl_InstanceID`

    const std::shared_ptr<Shader>& GetShader() const { return shader; }
    void SetKeyword(std::string_view keyword, bool on) { keywords.Set(keyword, on); }
    bool HasKeyword(std::string_view keyword) const { return keywords.Has(keyword); }
    /// Shader, values and keywords of the other one; keeps its own name.
    void CopyFrom(const Material& other);

    /// Ready to draw: state, program and values. `block` goes before the material's own values, these before
    /// the scene's. None without a `Gpu` or when the shader is broken.
    Program* Use(const ShaderValues* block = nullptr, Keywords more = {}) const;

private:
    std::shared_ptr<Shader> shader;
    Keywords keywords;
};

/// Values that every shader sees.
ShaderValues& SceneValues();

void DrawMesh(const Mesh& mesh, int part, const Material& material, const Matrix& toWorld,
              const ShaderValues* block = nullptr, Keywords keywords = {});

}   // namespace rt
