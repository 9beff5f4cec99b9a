#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "runtime/scene/Asset.h"
#include "runtime/scene/Object.h"

namespace rt {

/// An object tree as data, ready to be copied into the scene.
///
///     {"name": "Bar",
///      "components": [{"type": "CrossbarTarget", "minSpeed": 12, "glow": "../Glow"}],
///      "children": [{"name": "Lamp", "active": false, "position": [0, 2, 0]}]}
///
/// A node may also have "layer", "tag", "rotation" (degrees) and "scale"; a component "enabled". References
/// are paths from their node: "Lamp", "../Glow", "." is the node itself and "/" the tree's root; a component
/// is found on the node by its class. An unknown class, field, method or node refuses the whole template and
/// names the place.
class Template : public Asset {
public:
    /// None, and a log line, when it is missing or broken.
    static std::shared_ptr<Template> Load(std::string_view path);
    /// Throws `rt::DataError`. `file` is for messages.
    static std::shared_ptr<Template> Read(std::string_view text, std::string_view file);
    ~Template() override;

    /// Its components have run `Created` and `Enabled` when this returns. Without a parent: in the active
    /// scene.
    Object& Copy(Object* parent = nullptr) const;
    Object& Copy(Object& parent) const { return Copy(&parent); }

    /// The sleeping tree: for looking things up, never to change.
    const Object& Tree() const { return *tree; }
    size_t Bytes() const override;

    /// A live or sleeping tree in the same form.
    static std::string Write(const Object& tree);

private:
    Object* tree = nullptr;
    size_t textSize = 0;
};

}   // namespace rt
