#pragma once

#include <memory>
#include <string_view>
#include <variant>
#include <vector>

#include "runtime/draw/Texture.h"
#include "runtime/math/Matrix.h"

namespace rt {

/// Values for a shader by name: those of a material, of one renderer's block, or of the whole scene.
class ShaderValues {
public:
    using Value = std::variant<float, Vec4, Matrix, std::shared_ptr<const Texture>, std::vector<Vec4>>;

    void SetNumber(std::string_view name, float value) { Set(name, value); }
    void SetVector(std::string_view name, Vec4 value) { Set(name, value); }
    void SetVectors(std::string_view name, std::vector<Vec4> array) { Set(name, std::move(array)); }
    void SetColor(std::string_view name, Color value) { Set(name, Vec4{value.r, value.g, value.b, value.a}); }
    void SetMatrix(std::string_view name, const Matrix& value) { Set(name, value); }
    void SetTexture(std::string_view name, std::shared_ptr<const Texture> value) {
        Set(name, std::move(value));
    }
    /// How often a texture repeats and where it begins.
    void SetTiling(std::string_view texture, Vec2 tiling, Vec2 offset = {});

    // The zero of that kind when there is none.
    float Number(std::string_view name) const;
    Vec4 Vector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Matrix GetMatrix(std::string_view name) const;
    std::shared_ptr<const Texture> GetTexture(std::string_view name) const;

    bool Has(std::string_view name) const { return Find(NameId(name)); }
    void Remove(std::string_view name);
    void Clear() { values.clear(); }
    bool IsEmpty() const { return values.empty(); }

    /// Names become small numbers once, so that drawing compares no texts.
    static int NameId(std::string_view name);
    const Value* Find(int nameId) const;

private:
    void Set(std::string_view name, Value value);

    struct Entry {
        int name;
        Value value;
    };
    std::vector<Entry> values;
};

}   // namespace rt
