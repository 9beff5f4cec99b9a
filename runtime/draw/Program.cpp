/*
 * Compiles shader sources when a program is first used, and sends uniforms to it. The sources are
 * kept, so Use can build again whenever `program` is empty. A successful Use must come before Set,
 * because the glUniform calls go to the program that is current.
 */
#include "runtime/draw/Program.h"

#include <GLES3/gl31.h>

#include <utility>

#include "runtime/core/Log.h"
#include "runtime/draw/Gpu.h"

namespace rt {

Program::Program(std::string name, std::string vertex, std::string fragment)
    : name(std::move(name)), vertex(std::move(vertex)), fragment(std::move(fragment)) {}
Program::Program(std::string name, std::string compute)
    : name(std::move(name)), compute(std::move(compute)) {}

// Shaders and programs have separate GL functions of the same shape, so the caller passes the pair
// that fits `object`.
static std::string DriverWords(GLuint object, decltype(glGetShaderiv) length,
                               decltype(glGetShaderInfoLog) read) {
    GLint size = 0;
    length(object, GL_INFO_LOG_LENGTH, &size);
    std::string words(size, ' ');
    read(object, size, nullptr, words.data());
    return words;
}

static bool Attach(GLuint program, GLenum kind, const std::string& source, const std::string& name) {
    // The version must come first in a shader, so sources are written without it. Fragment shaders
    // also have no default precision for floats.
    const char* const parts[] = {"#version 310 es\nprecision highp float;\nprecision highp int;\n",
                                 source.c_str()};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    if (!isFine) Log::Error("Shader {0}: {1}", name, DriverWords(shader, glGetShaderiv, glGetShaderInfoLog));
    glAttachShader(program, shader);
    glDeleteShader(shader);   // lives as long as the program
    return isFine;
}

void Program::Build() {
    // Locations belong to one linked program and may differ in the next.
    locations.clear();
    program = GpuObject::Create(GpuObject::Kind::Program);
    const GLuint id = program.Name();
    // An empty `compute` marks a program that draws. The || stops at the first stage that fails,
    // so one error may hide another.
    isBroken = compute.empty() ? !Attach(id, GL_VERTEX_SHADER, vertex, name) ||
                                     !Attach(id, GL_FRAGMENT_SHADER, fragment, name)
                               : !Attach(id, GL_COMPUTE_SHADER, compute, name);
    if (isBroken) return;
    glLinkProgram(id);
    GLint isFine = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &isFine);
    isBroken = !isFine;
    if (isBroken) Log::Error("Shader {0}: {1}", name, DriverWords(id, glGetProgramiv, glGetProgramInfoLog));
}

bool Program::Use() {
    if (!Gpu::Current()) return false;
    if (!program) Build();
    // A failed build is remembered, so it is neither repeated nor logged at each use.
    if (isBroken) return false;
    glUseProgram(program.Name());
    return true;
}

int Program::Location(std::string_view uniform) {
    if (const auto known = locations.find(uniform); known != locations.end()) return known->second;
    std::string text(uniform);
    // A uniform that is missing or was optimized away gives -1, which is kept too; GL ignores
    // values set there.
    const int location = glGetUniformLocation(program.Name(), text.c_str());
    return locations.emplace(std::move(text), location).first->second;
}

bool Program::Has(std::string_view uniform) {
    // Before the first build there is nothing to ask, so the answer is false even for a uniform in
    // the source.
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
void Program::Set(std::string_view uniform, const Vec4* values, int count) {
    glUniform4fv(Location(uniform), count, &values->x);
}

}   // namespace rt
