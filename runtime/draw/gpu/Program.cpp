/*
 * Compiles shader texts when they are first used and feeds their uniforms. `Use` builds the
 * program if the current context has none yet, and `Build` then lists its active uniforms with a
 * texture unit for each known sampler. `SetAll` fills that list from sets of named values, while
 * the `Set` methods reach single uniforms by name. These all act on the program in use, so a
 * successful `Use` must come first.
 */
#include "runtime/draw/gpu/Program.h"

#include <GLES3/gl31.h>

#include <utility>

#include "runtime/core/Log.h"
#include "runtime/draw/gpu/Gpu.h"

namespace rt {

Program::Program(std::string name, std::string vertex, std::string fragment)
    : name(std::move(name)), vertex(std::move(vertex)), fragment(std::move(fragment)) {}
Program::Program(std::string name, std::string compute)
    : name(std::move(name)), compute(std::move(compute)) {}

// Serves shaders and programs alike, as the driver's functions for both have the same shape. The
// length includes the closing null character.
static std::string DriverWords(GLuint object, decltype(glGetShaderiv) length,
                               decltype(glGetShaderInfoLog) read) {
    GLint size = 0;
    length(object, GL_INFO_LOG_LENGTH, &size);
    std::string words(size, ' ');
    read(object, size, nullptr, words.data());
    return words;
}

static bool Attach(GLuint program, GLenum kind, const std::string& source, const std::string& name) {
    // GLSL demands `#version` at the very start, so it is put in front here and the sources must
    // not bring their own.
    const char* const parts[] = {"#version 310 es\nprecision highp float;\nprecision highp int;\n",
                                 source.c_str()};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (!isFine) Log::Error("Shader {0}: {1}", name, DriverWords(shader, glGetShaderiv, glGetShaderInfoLog));
    // Attached even when it failed to compile, so that the deletion below leaves it to the program
    // in either case.
    glAttachShader(program, shader);
    glDeleteShader(shader);   // lives as long as the program
    return isFine;
}

void Program::Build() {
    // Locations belong to one linked program and mean nothing in the next.
    locations.clear();
    program = GpuObject::Create(GpuObject::Kind::Program);
    const GLuint id = program.Name();
    // Stops at the first failure: with a broken vertex shader the fragment shader is not compiled,
    // and its errors show up once the first is mended. The broken program keeps its name, so `Use`
    // neither builds nor logs it again in this context.
    isBroken = compute.empty() ? !Attach(id, GL_VERTEX_SHADER, vertex, name) ||
                                     !Attach(id, GL_FRAGMENT_SHADER, fragment, name)
                               : !Attach(id, GL_COMPUTE_SHADER, compute, name);
    if (isBroken) return;
    glLinkProgram(id);
    GLint isFine = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &isFine);
    isBroken = !isFine;
    if (isBroken)
        Log::Error("Shader {0}: {1}", name, DriverWords(id, glGetProgramiv, glGetProgramInfoLog));
    else
        ListInputs();
}

void Program::ListInputs() {
    inputs.clear();
    GLint count = 0;
    glGetProgramiv(program.Name(), GL_ACTIVE_UNIFORMS, &count);
    // Samplers get units 0, 1, 2 and so on in the order the driver lists them; other uniforms get
    // -1. Array samplers get a unit here too, but `SetAll` passes them over and leaves them to
    // `SetTexture`.
    int units = 0;
    for (GLint i = 0; i < count; ++i) {
        char text[128];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program.Name(), i, sizeof text, nullptr, &size, &type, text);
        const bool isTexture = type == GL_SAMPLER_2D || type == GL_UNSIGNED_INT_SAMPLER_2D ||
                               type == GL_UNSIGNED_INT_SAMPLER_2D_ARRAY;
        const std::string_view whole = text;   // arrays are listed as "name[0]"
        // The location is asked for with the listed name, but values are looked up without the
        // brackets: "inks[0]" is found as "inks".
        inputs.push_back({glGetUniformLocation(program.Name(), text),
                          ShaderValues::NameId(whole.substr(0, whole.find('['))), type,
                          isTexture ? units++ : -1});
    }
}

void Program::SetAll(std::span<const ShaderValues* const> lists) {
    for (const Input& input : inputs) {
        const ShaderValues::Value* value = nullptr;
        // The first list that knows the name wins, so callers put the more particular values in
        // front. Null lists are skipped.
        for (const ShaderValues* list : lists)
            if (list && (value = list->Find(input.nameId))) break;

        const auto* number = value ? std::get_if<float>(value) : nullptr;
        const auto* vector = value ? std::get_if<Vec4>(value) : nullptr;
        // A single number fills all four parts, so 0.5 reaches a vec4 as 0.5 four times, while a
        // float takes the x of a vector. A missing value counts as zeros.
        const Vec4 numbers = vector ? *vector : number ? Vec4{*number, *number, *number, *number} : Vec4{};
        switch (input.type) {
            case GL_FLOAT:
                glUniform1f(input.location, numbers.x);
                break;
            case GL_INT:
                // Cuts towards zero: 2.9 becomes 2.
                glUniform1i(input.location, static_cast<GLint>(numbers.x));
                break;
            case GL_INT_VEC4:
                glUniform4i(input.location, static_cast<GLint>(numbers.x), static_cast<GLint>(numbers.y),
                            static_cast<GLint>(numbers.z), static_cast<GLint>(numbers.w));
                break;
            case GL_FLOAT_VEC2:
                glUniform2f(input.location, numbers.x, numbers.y);
                break;
            case GL_FLOAT_VEC3:
                glUniform3f(input.location, numbers.x, numbers.y, numbers.z);
                break;
            case GL_FLOAT_VEC4:
                // An array goes over in its full length, and the driver ignores elements past the
                // end of the shader's array. A plain vector sets the first element alone.
                if (const auto* array = value ? std::get_if<std::vector<Vec4>>(value) : nullptr)
                    glUniform4fv(input.location, static_cast<GLsizei>(array->size()),
                                 reinterpret_cast<const float*>(array->data()));
                else
                    glUniform4fv(input.location, 1, &numbers.x);
                break;
            case GL_FLOAT_MAT4:
                // Without a matrix the uniform keeps what it had, unlike numbers, which fall back
                // to zeros.
                if (const auto* matrix = value ? std::get_if<Matrix>(value) : nullptr)
                    glUniformMatrix4fv(input.location, 1, GL_FALSE, matrix->Data());
                break;
            case GL_UNSIGNED_INT_SAMPLER_2D:
            case GL_SAMPLER_2D: {
                const auto* texture = value ? std::get_if<std::shared_ptr<const Texture>>(value) : nullptr;
                // First: a picture's upload leaves another unit active.
                const GLuint picture = (texture && *texture ? **texture : *Texture::White()).GlName();
                glActiveTexture(GL_TEXTURE0 + input.textureUnit);
                glBindTexture(GL_TEXTURE_2D, picture);
                glUniform1i(input.location, input.textureUnit);
                break;
            }
            default:
                break;   // other kinds: set by who uses them
        }
    }
    // Leaves unit 0 active, as `TextureWork` does.
    glActiveTexture(GL_TEXTURE0);
}

bool Program::Use() {
    if (!Gpu::Current()) return false;
    // True at the first use and again after a change of context, as the old name then reads as 0.
    if (!program) Build();
    if (isBroken) return false;
    glUseProgram(program.Name());
    return true;
}

// Remembers -1 for unknown names as well, so the driver is asked once per name and build. Setting
// a uniform at -1 does nothing, which lets callers set names that a shader lacks.
int Program::Location(std::string_view uniform) {
    if (const auto known = locations.find(uniform); known != locations.end()) return known->second;
    std::string text(uniform);
    const int location = glGetUniformLocation(program.Name(), text.c_str());
    return locations.emplace(std::move(text), location).first->second;
}

void Program::Set(std::string_view uniform, const int* values, int count) {
    glUniform1iv(Location(uniform), count, values);
}

// Takes the driver's own texture name and binds it to the unit given out in `ListInputs`. A name
// that is no listed sampler changes nothing.
void Program::SetTexture(std::string_view uniform, unsigned texture) {
    const int id = ShaderValues::NameId(uniform);
    for (const Input& input : inputs) {
        if (input.nameId != id || input.textureUnit < 0) continue;
        glActiveTexture(GL_TEXTURE0 + input.textureUnit);
        glBindTexture(input.type == GL_UNSIGNED_INT_SAMPLER_2D_ARRAY ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D,
                      texture);
        glUniform1i(input.location, input.textureUnit);
        glActiveTexture(GL_TEXTURE0);
    }
}

// False until the program has been built. A uniform that the shader declares but does not use may
// count as absent, since the driver can drop it.
bool Program::Has(std::string_view uniform) {
    return program && Location(uniform) >= 0;
}
void Program::Set(std::string_view uniform, float value) {
    glUniform1f(Location(uniform), value);
}
void Program::Set(std::string_view uniform, int value) {
    glUniform1i(Location(uniform), value);
}
void Program::Set(std::string_view uniform, Vec2 value) {
    glUniform2f(Location(uniform), value.x, value.y);
}
void Program::Set(std::string_view uniform, Vec3 value) {
    glUniform3f(Location(uniform), value.x, value.y, value.z);
}
void Program::Set(std::string_view uniform, Vec4 value) {
    glUniform4f(Location(uniform), value.x, value.y, value.z, value.w);
}
void Program::Set(std::string_view uniform, const Matrix& value) {
    glUniformMatrix4fv(Location(uniform), 1, GL_FALSE, value.Data());
}
// `count` is in vectors, not floats. The driver reads on from the first x, so the vectors must lie
// in memory without gaps.
void Program::Set(std::string_view uniform, const Vec4* values, int count) {
    glUniform4fv(Location(uniform), count, &values->x);
}

}   // namespace rt
