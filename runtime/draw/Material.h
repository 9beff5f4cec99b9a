#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "runtime/draw/Program.h"
#include "runtime/draw/ShaderValues.h"

namespace rt {

class Mesh;

/// How a surface mixes with what was drawn before.
struct SurfaceState {
    enum class Mix : uint8_t { Solid, Transparent, Add };
    enum class Sides : uint8_t { Front, Both, Back };
    Mix mix = Mix::Solid;
    Sides sides = Sides::Front;
    bool testsDepth = true;
    bool writesDepth = true;
};

/// For those who draw with a `Program` of their own.
void ApplyState(const SurfaceState& state);

/// A shader's text with its switches. Each set of keywords is built at first use.
class Shader {
public:
    /// GLSL ES 3.10. Corners arrive as `rt::Mesh::Draw` tells; `toWorld`, `worldToClip`, `eye` and the light
    /// of the scene are set. A keyword is a `#define`.
    Shader(std::string name, std::string vertex, std::string fragment, SurfaceState state = {});

    const std::string& Name() const { return name; }
    const SurfaceState& State() const { return state; }
    Program& WithKeywords(const std::set<std::string, std::less<>>& keywords);

    /// One ink or picture in two tones with a hard edge: `ink`, `shade`, `picture`, `pictureTiling`. The
    /// keyword "FLAT" leaves the light out.
    static const std::shared_ptr<Shader>& TwoTone();
    /// `ink` alone, from both sides, over whatever is there: what lies on the ground.
    static const std::shared_ptr<Shader>& Flat();

private:
    std::string name, vertex, fragment;
    SurfaceState state;
    std::map<std::string, Program> variants;
};

/// A shader and its values. Shared: writing to it changes every user. A renderer makes a copy of its own when
/// asked.
class Material : public Asset {
public:
    explicit Material(std::shared_ptr<Shader> shader, std::string name = {});

    std::string name;
    ShaderValues values;
    int queue = 2000;   // lower ones are drawn first; from 3000 on back to front

    const std::shared_ptr<Shader>& GetShader() const { return shader; }
    bool HasProperty(std::string_view property) const { return values.Has(property); }
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const { return keywords.contains(keyword); }
    /// Shader, values and keywords of the other one; keeps its own name.
    void CopyFrom(const Material& other);

    /// Ready to draw: state, program and values. `block` goes before the material's own values, these before
    /// the scene's. None without a `Gpu` or when the shader is broken.
    Program* Use(const ShaderValues* block = nullptr) const;

private:
    std::shared_ptr<Shader> shader;
    std::set<std::string, std::less<>> keywords;
};

/// Values and keywords that every shader sees.
ShaderValues& SceneValues();
void SetSceneKeyword(std::string_view keyword, bool on);

/// Lays whatever is drawn with it flat on the ground, away from the sun, in the scene's shadow ink.
const Material& FlatShadow();

void DrawMesh(const Mesh& mesh, int part, const Material& material, const Matrix& toWorld,
              const ShaderValues* block = nullptr);

}   // namespace rt
