/*
 * Keeps shader values in a short list, keyed by numbers that stand for names. All lists share one
 * table of numbers, so an id found once fits the block, the material and the scene alike.
 */
#include "runtime/draw/shading/ShaderValues.h"

#include <string>
#include <unordered_map>

namespace rt {

int ShaderValues::NameId(std::string_view name) {
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    static std::unordered_map<std::string, int, Hash, std::equal_to<>> ids;
    if (const auto known = ids.find(name); known != ids.end()) return known->second;
    // Nothing is ever taken out, so the size is the next free id: with 3 names known, the new one
    // gets 3. Lookups of unknown names add them too.
    const int id = static_cast<int>(ids.size());
    return ids.emplace(name, id).first->second;
}

// The pointer leads into the vector, so it holds only until the list is next changed.
const ShaderValues::Value* ShaderValues::Find(int nameId) const {
    for (const Entry& entry : values)   // a handful
        if (entry.name == nameId) return &entry.value;
    return nullptr;
}

void ShaderValues::Set(std::string_view name, Value value) {
    const int id = NameId(name);
    for (Entry& entry : values)
        if (entry.name == id) {
            // The new value may be of another kind than the old one.
            entry.value = std::move(value);
            return;
        }
    values.push_back({id, std::move(value)});
}

void ShaderValues::SetTiling(std::string_view texture, Vec2 tiling, Vec2 offset) {
    // "picture" becomes "pictureTiling", with the repeats in x and y and the offset in z and w.
    SetVector(std::string(texture) + "Tiling", {tiling.x, tiling.y, offset.x, offset.y});
}

template <class T>
static T Read(const ShaderValues::Value* value) {
    // A value of another kind counts as missing: asking for a number where a vector is stored
    // gives 0.
    const T* found = value ? std::get_if<T>(value) : nullptr;
    return found ? *found : T{};
}

float ShaderValues::Number(std::string_view name) const {
    return Read<float>(Find(NameId(name)));
}
Vec4 ShaderValues::Vector(std::string_view name) const {
    return Read<Vec4>(Find(NameId(name)));
}
Color ShaderValues::GetColor(std::string_view name) const {
    const Vec4 v = Vector(name);
    return {v.x, v.y, v.z, v.w};
}
Matrix ShaderValues::GetMatrix(std::string_view name) const {
    return Read<Matrix>(Find(NameId(name)));
}
std::shared_ptr<const Texture> ShaderValues::GetTexture(std::string_view name) const {
    return Read<std::shared_ptr<const Texture>>(Find(NameId(name)));
}

void ShaderValues::Remove(std::string_view name) {
    std::erase_if(values, [id = NameId(name)](const Entry& entry) { return entry.name == id; });
}

}   // namespace rt
