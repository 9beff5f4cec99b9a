#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/draw/shading/ShaderValues.h"
#include "runtime/math/Matrix.h"

namespace rt {

/// Shaders linked for the driver, with their numbers by name. Built at first use; a text that does not
/// compile logs the driver's words once and draws nothing.
class Program {
public:
    /// GLSL ES 3.10 without the `#version` and precision lines.
    Program(std::string name, std::string vertex, std::string fragment);
    Program(std::string name, std::string compute);

    /// False without a `Gpu` or after an error.
    [[nodiscard]] bool Use();

    // Of the program in use. Names that the shader lacks are ignored.
    void Set(std::string_view name, float value);
    void Set(std::string_view name, int value);   // also the unit of a texture
    void Set(std::string_view name, Vec2 value);
    void Set(std::string_view name, Vec3 value);
    void Set(std::string_view name, Vec4 value);
    void Set(std::string_view name, Color value) { Set(name, Vec4{value.r, value.g, value.b, value.a}); }
    void Set(std::string_view name, const Matrix& value);
    void Set(std::string_view name, const Vec4* values, int count);
    void Set(std::string_view name, const int* values, int count);
    void Set(std::string_view name, const Texture& texture) { SetTexture(name, texture.GlName()); }
    /// Sets every value that the shader knows from the first of the lists that has it; else to zero, textures
    /// to white. So nothing is left over from the last user.
    void SetAll(std::span<const ShaderValues* const> lists);
    bool Has(std::string_view name);

private:
    void Build();
    void ListInputs();
    void SetTexture(std::string_view name, unsigned texture);
    int Location(std::string_view name);

    std::string name, vertex, fragment, compute;
    GpuObject program;
    bool isBroken = false;
    struct Input {
        int location, nameId;
        unsigned type;
        int textureUnit;
    };
    std::vector<Input> inputs;
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, int, Hash, std::equal_to<>> locations;
};

}   // namespace rt
