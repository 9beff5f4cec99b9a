/*
 * Holds shader texts with their built variants and turns a material into GL state ready for a
 * draw. `DrawMesh` calls `Material::Use`, which picks the program for the material's and the
 * scene's keywords, sets blending, culling and depth, then fills in the values; the matrix and the
 * mesh follow. Scene values and keywords are shared by all materials, so a change shows from the
 * next `Use` on.
 */
#include "runtime/draw/Material.h"

#include <GLES3/gl31.h>

#include "runtime/core/Statics.h"
#include "runtime/draw/Mesh.h"

namespace rt {

Shader::Shader(std::string name, std::string vertex, std::string fragment, SurfaceState state)
    : name(std::move(name)), vertex(std::move(vertex)), fragment(std::move(fragment)), state(state) {}

static Static<std::set<std::string, std::less<>>> sceneKeywords;
static Static<ShaderValues> sceneValues;

// Only keywords that occur in one of the texts become defines, so an unrelated scene keyword
// builds no new variant. Both sets are sorted, so the same keywords give the same string, which is
// the key: with only `FLAT` set, `TwoTone` is found under `#define FLAT` and a line break.
// `try_emplace` makes a program only for a new key, and map entries stay put, so the returned
// reference outlasts later additions.
Program& Shader::WithKeywords(const std::set<std::string, std::less<>>& keywords) {
    std::string defines;
    const std::set<std::string, std::less<>>* const lists[] = {&keywords, sceneKeywords.Get()};
    for (const auto* list : lists)
        for (const std::string& keyword : *list)
            if (vertex.find(keyword) != std::string::npos || fragment.find(keyword) != std::string::npos)
                defines += "#define " + keyword + "\n";
    return variants.try_emplace(defines, name, defines + vertex, defines + fragment).first->second;
}

const std::shared_ptr<Shader>& Shader::TwoTone() {
    static const auto shader = std::make_shared<Shader>("two tones", R"(
        uniform mat4 toWorld, worldToClip;
        uniform vec4 pictureTiling;
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec3 normal;
        layout(location = 2) in vec2 uv;
        layout(location = 3) in vec4 color;
        out vec3 direction;
        out vec2 place;
        out vec4 tint;
        void main() {
            direction = mat3(toWorld) * normal;
            place = uv * (pictureTiling.xy == vec2(0) ? vec2(1) : pictureTiling.xy) + pictureTiling.zw;
            tint = color;
            gl_Position = worldToClip * toWorld * vec4(position, 1);
        })",
                                                        R"(
        uniform sampler2D picture;
        uniform vec4 ink, shade;
        uniform vec3 sun;
        in vec3 direction;
        in vec2 place;
        in vec4 tint;
        out vec4 color;
        void main() {
        #ifdef FLAT
            float lit = 1.0;
        #else
            float lit = step(0.1, dot(normalize(direction), sun));
        #endif
            color = texture(picture, place) * tint * mix(shade, ink, lit);
        })");
    return shader;
}

const std::shared_ptr<Shader>& Shader::Flat() {
    static const auto shader = std::make_shared<Shader>(
        "flat", R"(
        uniform mat4 toWorld, worldToClip;
        layout(location = 0) in vec3 position;
        void main() { gl_Position = worldToClip * toWorld * vec4(position, 1); })",
        R"(
        uniform vec4 ink;
        out vec4 color;
        void main() { color = ink; })",
        SurfaceState{.sides = SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false});
    return shader;
}

Material::Material(std::shared_ptr<Shader> shader, std::string name)
    : name(std::move(name)), shader(std::move(shader)) {}

void Material::SetKeyword(std::string_view keyword, bool on) {
    if (on)
        keywords.emplace(keyword);
    else if (const auto found = keywords.find(keyword); found != keywords.end())
        keywords.erase(found);
}

void Material::CopyFrom(const Material& other) {
    // The assignment takes everything, `queue` included, so the name is put aside first. The
    // shader is shared, not copied, along with its built variants.
    const std::string ownName = name;
    *this = other;
    name = ownName;
}

ShaderValues& SceneValues() {
    return *sceneValues;
}

void SetSceneKeyword(std::string_view keyword, bool on) {
    if (on)
        sceneKeywords->emplace(keyword);
    else
        sceneKeywords->erase(std::string(keyword));
}

// Sets each of these states anew, whatever the last draw left behind.
void ApplyState(const SurfaceState& state) {
    using Mix = SurfaceState::Mix;
    using Sides = SurfaceState::Sides;
    (state.mix == Mix::Solid ? glDisable : glEnable)(GL_BLEND);
    // Colour must arrive multiplied by its alpha: (0.5, 0, 0, 0.5) over white gives (1, 0.5, 0.5)
    // when `Transparent`, while `Add` leaves the background at full strength.
    glBlendFunc(GL_ONE, state.mix == Mix::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    (state.sides == Sides::Both ? glDisable : glEnable)(GL_CULL_FACE);
    glCullFace(state.sides == Sides::Back ? GL_FRONT : GL_BACK);
    (state.testsDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
    // Equal depth passes, so the same surface can be drawn again over itself.
    glDepthFunc(GL_LEQUAL);
    glDepthMask(state.writesDepth);
}

Program* Material::Use(const ShaderValues* block) const {
    Program& program = shader->WithKeywords(keywords);
    if (!program.Use()) return nullptr;
    ApplyState(shader->State());
    const ShaderValues* const lists[] = {block, &values, &SceneValues()};
    program.SetAll(lists);
    return &program;
}

const Material& FlatShadow() {
    // Moves each corner against the sun until it meets the ground: 1.6 above it with a sun of
    // (0.6, 0.8, 0), the factor is 2 and x shifts by -1.2. The floor of 0.05 keeps a low sun from
    // stretching it without end, and 0.008 of height keeps the shadow off the ground's own depth.
    // Both sides are drawn, since flattening can turn triangles over.
    static const Material material = [] {
        Material shadow(std::make_shared<Shader>("flat shadow", R"(
            uniform mat4 toWorld, worldToClip;
            uniform vec3 sun;
            uniform float ground;
            layout(location = 0) in vec3 position;
            void main() {
                vec3 at = (toWorld * vec4(position, 1)).xyz;
                at -= sun * ((at.y - ground) / max(sun.y, 0.05));
                gl_Position = worldToClip * vec4(at.x, ground + 0.008, at.z, 1);
            })",
                                                 R"(
            uniform vec4 shadow;
            out vec4 color;
            void main() { color = shadow; })",
                                                 SurfaceState{.sides = SurfaceState::Sides::Both}),
                        "flat shadow");
        return shadow;
    }();
    return material;
}

void DrawMesh(const Mesh& mesh, int part, const Material& material, const Matrix& toWorld,
              const ShaderValues* block) {
    Program* program = material.Use(block);
    if (!program) return;
    program->Set("toWorld", toWorld);
    mesh.Draw(part);
}

}   // namespace rt
