/*
 * Finds and parses shader files, and keeps one program for each set of keywords that matters to a
 * shader's text. `Find` reads a file once and remembers the result, even a failure; `Read` splits
 * the text into settings and two stages, with includes pasted in. `WithKeywords` then chooses or
 * adds a variant, and `ForgetUnused` drops those that were not asked for since its last call.
 */
#include "runtime/draw/shading/Shader.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/assets/Bundle.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/draw/shading/Keywords.h"
#include "runtime/scene/Asset.h"

namespace rt {

static Static<Keywords> sceneKeywords;
static Static<std::map<std::string, std::shared_ptr<Shader>, std::less<>>> foundShaders;

void SetSceneKeyword(std::string_view keyword, bool on) {
    sceneKeywords->Set(keyword, on);
}

// Sets every one of these switches each time, so nothing depends on the surface drawn before. The
// state stays after the draw: with depth writes off, a later `glClear` leaves the depth buffer as
// it was.
void ApplyState(const SurfaceState& state) {
    using Mix = SurfaceState::Mix;
    using Sides = SurfaceState::Sides;
    (state.mix == Mix::Solid ? glDisable : glEnable)(GL_BLEND);
    // The source counts in full, so a shader must multiply its colour by alpha itself. Red at half
    // alpha, (0.5, 0, 0, 0.5), over blue gives (0.5, 0, 0.5).
    glBlendFunc(GL_ONE, state.mix == Mix::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    (state.sides == Sides::Both ? glDisable : glEnable)(GL_CULL_FACE);
    // Names the side to drop, hence the opposite of the side to show.
    glCullFace(state.sides == Sides::Back ? GL_FRONT : GL_BACK);
    (state.testsDepth ? glEnable : glDisable)(GL_DEPTH_TEST);
    // Equal depth passes, so the same surface can be drawn again over itself.
    glDepthFunc(GL_LEQUAL);
    glDepthMask(state.writesDepth);
}

Shader::Shader(std::string name, std::string vertex, std::string fragment, SurfaceState state)
    : name(std::move(name)), vertex(std::move(vertex)), fragment(std::move(fragment)), state(state) {}

// The reference stays good while other variants are added, as a map does not move its entries, but
// `ForgetUnused` may end it.
Program& Shader::WithKeywords(uint64_t keywords) {
    const std::vector<std::string>& known = Keywords::Known();
    // Looks only for keywords that became known since the last call, so both texts must be final
    // before the first one. A match inside a longer word counts too, which costs at most a
    // needless variant.
    for (; searchedKeywords < known.size(); ++searchedKeywords) {
        const std::string& keyword = known[searchedKeywords];
        if (vertex.find(keyword) != std::string::npos || fragment.find(keyword) != std::string::npos)
            namedKeywords |= uint64_t{1} << searchedKeywords;
    }
    // Keywords that the text lacks are masked out, so they share a program. With "FLAT" as bit 1
    // and "FOG" as bit 2, a text that holds only "FLAT" turns 3 into 1.
    const std::pair key((keywords | sceneKeywords->Bits()) & namedKeywords,
                        maximumLod >= 0 && maximumLod <= 100);
    if (const auto found = variants.find(key); found != variants.end()) {
        found->second.isUsed = true;
        return found->second.program;
    }

    std::string defines = key.second ? "#define LOW_DETAIL\n" : "";
    for (size_t bit = 0; bit < known.size(); ++bit)
        if (key.first >> bit & 1) defines += "#define " + known[bit] + "\n";
    // The defines go ahead of both stages, so that each `#ifdef` sees them.
    return variants.emplace(key, Variant{{name, defines + vertex, defines + fragment}}).first->second.program;
}

void Shader::ForgetUnused() {
    for (const auto& [path, shader] : *foundShaders) {
        if (!shader) continue;
        // Erase first, then clear the marks: a variant goes only if no call of `WithKeywords`
        // asked for it between two calls of this. Only shaders in `foundShaders` are visited, so
        // the built-in ones keep theirs.
        std::erase_if(shader->variants, [](const auto& entry) { return !entry.second.isUsed; });
        for (auto& [keywords, variant] : shader->variants) variant.isUsed = false;
    }
}

static std::string ShaderPath(std::string_view name) {
    return name.starts_with("Assets/") ? std::string(name) : Format("Assets/Shaders/{0}.shader", name);
}

bool Shader::Exists(std::string_view name) {
    return Content::Has(ShaderPath(name));
}

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
    // The built-in names win over a file of the same name.
    for (const auto& builtIn : {TwoTone(), Flat()})
        if (builtIn->name == name) return builtIn;
    // The empty entry goes in before the file is read. If shaders name each other by `like`, the
    // inner search gets this null and the reading ends with an error instead of running forever.
    // Nested searches may add entries, since `place` stays valid in a map.
    const auto [place, isNew] = foundShaders->try_emplace(std::string(name));
    if (!isNew) return place->second;
    try {
        place->second = Read(ReadContentText(ShaderPath(name)), std::string(name));
    } catch (const DataError& error) {
        Log::Error("Shader {0}", error.what());
    }
    return place->second;
}

/// Adds a line to a shader's text, or the file that it includes.
static void AddShaderLine(std::string& text, std::string_view line, const std::string& shader, int depth) {
    const std::string_view trimmed = Trim(line);
    if (!trimmed.starts_with("#include")) {
        text.append(line).push_back('\n');
        return;
    }
    const auto parts = Split(trimmed, '"');
    // There must be exactly one pair of quotes. The depth limit ends a file that includes itself.
    if (parts.size() != 3 || depth > 8) throw DataError(shader, Format("cannot follow {0}", trimmed));
    for (const std::string& included : Split(ReadContentText("Assets/Shaders/" + parts[1] + ".glsl"), '\n'))
        AddShaderLine(text, included, shader, depth + 1);
}

static bool ReadShaderSetting(std::string_view line, Shader& shader, SurfaceState& state) {
    const std::string_view setting = Trim(line.substr(0, line.find("//")));
    if (setting.empty()) return true;
    const std::string_view key = setting.substr(0, setting.find(' ')),
                           value = Trim(setting.substr(key.size()));
    // The position in the list becomes the value, so the names must stand in the order of the
    // enum. An unknown name leaves a value past the end, but the false result makes `Read` throw.
    const auto choose = [value]<class T>(T& chosen, std::initializer_list<std::string_view> names) {
        const auto found = std::ranges::find(names, value);
        chosen = static_cast<T>(found - names.begin());
        return found != names.end();
    };
    if (key == "mix") return choose(state.mix, {"Solid", "Transparent", "Add"});
    if (key == "sides") return choose(state.sides, {"Front", "Both", "Back"});
    if (key == "queue") return TryParse(value, shader.queue);
    if (key == "reach") return TryParse(value, shader.reach);
    int depth = 0;
    if (key != "depth" || !choose(depth, {"None", "Test", "Write"})) return false;
    // "None" is 0, "Test" 1 and "Write" 2, so "Test" compares without writing and "Write" does
    // both.
    state.testsDepth = depth >= 1;
    state.writesDepth = depth == 2;
    return true;
}

// Lines before the first stage mark are settings; after it each line is shader text, so `like`
// only works in the head. It copies the two stages but not the state, queue or reach. When the
// other shader is not found, the line falls through to the settings and is refused there.
std::shared_ptr<Shader> Shader::Read(std::string_view text, std::string name) {
    auto shader = std::make_shared<Shader>(std::move(name), "", "");
    std::string* stage = nullptr;
    size_t row = 0;
    for (const std::string& line : Split(text, '\n')) {
        ++row;
        if (Trim(line) == "#vertex")
            stage = &shader->vertex;
        else if (Trim(line) == "#fragment")
            stage = &shader->fragment;
        else if (stage)
            AddShaderLine(*stage, line, shader->name, 0);
        else if (const auto other = line.starts_with("like ") ? Find(Trim(line).substr(5)) : nullptr)
            shader->vertex = other->vertex, shader->fragment = other->fragment;
        else if (!ReadShaderSetting(line, *shader, shader->state))
            throw DataError(shader->name, row, "", "no such setting");
    }
    if (shader->vertex.empty() || shader->fragment.empty())
        throw DataError(shader->name, "#vertex and #fragment expected");
    return shader;
}

// Values that nobody set arrive as zero, so a tiling of (0, 0) is read as one repeat. The light is
// a hard step: a dot product of 0.1 or more gives `ink`, anything less `shade`.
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

}   // namespace rt
