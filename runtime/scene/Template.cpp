/*
 * Turns JSON text into a sleeping object tree and writes an object tree back as JSON. Reading
 * makes two passes over one parsed document: the first creates the nodes and components and sets
 * the node values, the second fills the component fields, when paths between nodes can already be
 * followed. Reader and writer each keep a current node as the start of relative paths, and
 * override the hooks through which the generic value code handles references and calls. A failed
 * read leaves as a DataError, and the half-built tree goes with the Template that owns it.
 */
#include "runtime/scene/Template.h"

#include <algorithm>

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/TreeBuilder.h"
#include "runtime/scene/ValueJson.h"

namespace rt {

namespace {

// The root has depth 0, so a node at depth 200 is still read and one at 201 is refused. This
// bounds the recursion of ReadNode.
constexpr int deepestNode = 200;

// A component waiting for the second pass. `fields` points into the parsed document and is no
// copy, so the document must live until TemplateReader::Read returns.
struct Pending {
    Component* component;
    const JsonValue* fields;
};

/// Makes all nodes and components first, then reads the fields: so every reference finds its target.
class TemplateReader : ValueReader {
public:
    explicit TemplateReader(Object*& tree) : ValueReader(true), tree(tree) {}

    void Read(const JsonValue& from) {
        ReadNode(from, nullptr, 0);
        for (const Pending& pending : components) ReadComponent(pending);
    }
    /// "Goal/Bar", for messages.
    std::string Place() const { return node ? node->Path() : ""; }

private:
    void ReadNode(const JsonValue& from, Object* parent, int depth);
    void ReadNodePart(const std::string& key, const JsonValue& value, int depth);
    void ReadComponent(const Pending& pending);
    void ReadReference(const JsonValue& from, void* value, const ValueType& type) override;
    void ReadCall(const JsonValue& from, BoundCall& call) override;
    Object* FindNode(const std::string& path) const;

    // Reads a node value through the type description of T, so kinds and ranges are checked as for
    // component fields and an error carries the key.
    template <class T>
    T Part(const std::string& key, const JsonValue& from) {
        T value{};
        ReadField(key, from, &value, TypeOf<T>());
        return value;
    }

    Object*& tree;
    Object* node = nullptr;   // that is being read
    std::vector<Pending> components;
};

void TemplateReader::ReadNode(const JsonValue& from, Object* parent, int depth) {
    if (!from.is_object()) throw ValueError{"children", "a node expected"};
    if (depth > deepestNode) throw ValueError{"children", "nested too deeply"};
    // The name is looked up ahead of the loop because the node must exist before the other keys
    // can be applied to it. Without one the name is empty.
    const auto name = from.find("name");
    node = &TreeBuilder::NewSleeping(name == from.end() ? "" : Text(*name), parent);
    // `tree` refers to the Template's own pointer. With the root stored here and later nodes
    // linked to their parents on creation, an exception from any later step still leaves one
    // connected tree for ~Template to delete.
    if (!parent) tree = node;
    Object* const own = node;
    for (const auto& [key, value] : from.items()) {
        // Reading children moves `node` down the tree. Without setting it back, a key that follows
        // "children" would be applied to a descendant.
        node = own;
        ReadNodePart(key, value, depth);
    }
}

void TemplateReader::ReadNodePart(const std::string& key, const JsonValue& value, int depth) {
    // Bound once, because the loop over the children changes `node` while it still needs this node
    // as their parent.
    Object& own = *node;
    // Already used by ReadNode when it made the node.
    if (key == "name") return;
    if (key == "active") return TreeBuilder::SetActive(own, Part<bool>(key, value));
    if (key == "layer") return own.SetLayer(Part<int>(key, value));
    if (key == "tag") return own.SetTag(Part<std::string>(key, value));
    if (key == "position") return own.Place().SetLocalPosition(Part<Vec3>(key, value));
    if (key == "rotation") return own.Place().SetLocalEuler(Part<Vec3>(key, value));
    if (key == "scale") return own.Place().SetLocalScale(Part<Vec3>(key, value));
    if (key != "components" && key != "children") throw ValueError{key, "no such part of a node"};
    if (!value.is_array()) throw ValueError{key, "a list expected"};
    if (key == "children") {
        for (const JsonValue& child : value) ReadNode(child, &own, depth + 1);
        return;
    }
    for (const JsonValue& component : value) {
        // An entry that is not an object gets the end iterator, so the one test below covers both
        // a wrong kind and a missing type.
        const auto type = component.is_object() ? component.find("type") : component.end();
        if (type == component.end()) throw ValueError{key, "a component without a type"};
        const Class* known = FindClass(Text(*type));
        if (!known) throw ValueError{Text(*type), "no such component"};
        components.push_back({&TreeBuilder::NewComponent(own, *known), &component});
    }
}

// Makes the owner the current node first: relative paths in the fields start there, and Place
// names it in messages. A field that the text does not mention keeps the value the component was
// created with.
void TemplateReader::ReadComponent(const Pending& pending) {
    Component& component = *pending.component;
    node = &component.Owner();
    const Class& type = component.Type();
    for (const auto& [key, value] : pending.fields->items()) {
        if (key == "type") continue;
        if (key == "enabled") {
            TreeBuilder::SetEnabled(component, Part<bool>(type.name + ".enabled", value));
            continue;
        }
        const auto field = std::find_if(type.fields.begin(), type.fields.end(),
                                        [&, &key = key](const Field& f) { return f.name == key; });
        if (field == type.fields.end()) throw ValueError{type.name + "." + key, "no such field"};
        // The field is found by its byte offset from the Component pointer, so the offsets in the
        // class description must count from that same base.
        ReadField(type.name + "." + key, value, reinterpret_cast<char*>(&component) + field->offset,
                  *field->type);
    }
}

// Follows the path part by part, from the root if it begins with a slash, else from the current
// node. Empty parts and "." change nothing, so "/" ends at the root. "../Glow" steps to the parent
// and then looks for Glow among its children. The result is null when a name is not found or ".."
// climbs past the root.
Object* TemplateReader::FindNode(const std::string& path) const {
    Object* found = path.starts_with('/') ? tree : node;
    for (const std::string& part : Split(path, '/')) {
        if (part.empty() || part == ".") continue;
        if (part == "..") {
            found = found->Parent();
            if (!found) return nullptr;
            continue;
        }
        Object* match = nullptr;
        // The loop goes on after a match, so that a second child of the same name is reported
        // instead of the order of the children deciding.
        for (Object* child : found->Children()) {
            if (child->Name() != part) continue;
            if (match)
                throw ValueError{"", Format("\"{0}\" is ambiguous: two nodes are named {1}", path, part)};
            match = child;
        }
        if (!match) return nullptr;
        found = match;
    }
    return found;
}

void TemplateReader::ReadReference(const JsonValue& from, void* value, const ValueType& type) {
    // Null leaves the reference as the component was created with it.
    if (from.is_null()) return;
    const std::string& path = Text(from);
    Object* found = FindNode(path);
    if (!found) throw ValueError{"", Format("no such node, got \"{0}\"", path)};
    if (type.kind == ValueType::Kind::Object) {
        type.assign(value, found);
        return;
    }
    // The first component that `assign` accepts wins, so of two with a fitting class on one node
    // the earlier is taken.
    for (Component* component : found->Components())
        if (type.assign(value, component)) return;
    throw ValueError{"", Format("no component of this class on \"{0}\"", path)};
}

void TemplateReader::ReadCall(const JsonValue& from, BoundCall& call) {
    if (!from.is_object() || !from.contains("method")) throw ValueError{"", "a method expected"};
    for (const auto& [key, value] : from.items())
        if (key != "target" && key != "method" && key != "argument")
            throw ValueError{key, "no such part of a call"};
    const auto target = from.find("target");
    // Without a target the call goes to the node that owns the component. That node is never null
    // here, so a null result means a target was given and the message may read it.
    Object* found = target == from.end() ? node : FindNode(Text(*target));
    if (!found) throw ValueError{"", Format("no such node, got \"{0}\"", Text(*target))};

    const std::string& name = Text(from["method"]);
    const size_t dot = name.find('.');
    // With "Door.Open" the dot is at 4, so only components whose class is named Door are asked for
    // Open. A plain "Open" is asked of one component after the other until one has it.
    for (Component* component : found->Components()) {
        const Class& type = component->Type();
        if (dot != std::string::npos && name.substr(0, dot) != type.name) continue;
        call.method = type.FindMethod(name.substr(dot + 1));   // npos + 1 = 0
        call.target = component;
        if (call.method) break;
    }
    if (!call.method)
        throw ValueError{"", Format("no component on {0} has a method {1}", found->Path(), name)};

    const auto argument = from.find("argument");
    if (argument == from.end()) return;
    // The method's default argument comes first because it selects the type held by the variant.
    // The visit then reads the JSON into exactly that type; a method whose default is monostate
    // refuses an argument.
    call.argument = call.method->defaultArgument();
    std::visit(
        [&]<class T>(T& value) {
            if constexpr (std::is_same_v<T, std::monostate>)
                throw ValueError{"", Format("{0} takes no argument", name)};
            else
                ReadField("argument", *argument, &value, TypeOf<T>());
        },
        call.argument);
}

// --- Writing.

/// Path from one node to another of the same tree; empty when there is none.
std::string PathBetween(const Object& from, const Object& to) {
    // Climbs from `from`, adding "../" per step, until the node reached also holds `to`; then puts
    // the way down together backwards from `to`. From Bar's child Lamp to its child Glow: Lamp
    // does not hold Glow, so `up` becomes "../"; Bar does, `down` becomes "Glow", and the result
    // is "../Glow".
    std::string up;
    for (const Object* common = &from; common; common = common->Parent()) {
        if (to.IsBelow(*common)) {
            std::string down;
            for (const Object* above = &to; above != common; above = above->Parent())
                down = above->Name() + (down.empty() ? "" : "/") + down;
            if (up.empty() && down.empty()) return ".";
            // A climb alone ends in a slash, as in "../". FindNode accepts that, since it skips
            // empty parts.
            return up + down;
        }
        up += "../";
    }
    return "";
}

class TemplateWriter : ValueWriter {
public:
    // Leaves out what has its plain value: active, layer 0, no tag, zero position, no rotation, a
    // scale of 1.
    JsonValue Node(const Object& object) {
        JsonValue out = JsonValue::object();
        out["name"] = object.Name();
        if (!object.IsActive()) out["active"] = false;
        if (object.Layer()) out["layer"] = object.Layer();
        if (!object.Tag().empty()) out["tag"] = object.Tag();
        const Transform& place = object.Place();
        if (place.LocalPosition() != Vec3{}) out["position"] = Plain(place.LocalPosition());
        // Compared as a quaternion but written as Euler angles, the form that ReadNodePart hands
        // to SetLocalEuler.
        if (place.LocalRotation() != Quat{}) out["rotation"] = Plain(place.LocalEuler());
        if (place.LocalScale() != Vec3{1, 1, 1}) out["scale"] = Plain(place.LocalScale());
        for (const Component* component : object.Components()) {
            // Needed only while Describe runs. The children are written after this loop, so their
            // changes of `node` disturb nothing.
            node = &object;
            // The first push_back turns the missing entry into a list, so a node without
            // components gets no such key.
            out["components"].push_back(Describe(*component));
        }
        for (const Object* child : object.Children()) out["children"].push_back(Node(*child));
        return out;
    }

private:
    template <class T>
    JsonValue Plain(const T& value) const {
        return Write(&value, TypeOf<T>());
    }

    // Writes only the fields whose JSON differs from that of a newly created component. If a class
    // starts minSpeed at 12, a 12 is left out and a 15 is written. So a later change of a class's
    // starting values also changes what templates without that field read as.
    JsonValue Describe(const Component& component) const {
        const Class& type = component.Type();
        JsonValue out = {{"type", type.name}};
        if (!component.IsEnabled()) out["enabled"] = false;
        const std::unique_ptr<Component> fresh(type.create());
        for (const Field& field : type.fields) {
            const JsonValue value =
                Write(reinterpret_cast<const char*>(&component) + field.offset, *field.type);
            if (value != Write(reinterpret_cast<const char*>(fresh.get()) + field.offset, *field.type))
                out[field.name] = value;
        }
        return out;
    }

    JsonValue WriteReference(const void* value, const ValueType& type) const override {
        const Referable* target = type.target(value);
        if (!target) return {};
        const bool isObject = type.kind == ValueType::Kind::Object;
        // A component is written as the path of its node alone; on reading, the class in the
        // field's type picks it out again.
        return PathBetween(*node, isObject ? *static_cast<const Object*>(target)
                                           : static_cast<const Component*>(target)->Owner());
    }

    JsonValue WriteCall(const BoundCall& call) const override {
        if (!call.target || !call.method) return {};
        // The method is written with its class name, so ReadCall asks only components of that
        // class and not another one with a method of the same name.
        JsonValue out = {{"target", PathBetween(*node, call.target->Owner())},
                         {"method", call.target->Type().name + "." + call.method->name}};
        std::visit(
            [&]<class T>(const T& value) {
                if constexpr (!std::is_same_v<T, std::monostate>) out["argument"] = Plain(value);
            },
            call.argument);
        return out;
    }

    const Object* node = nullptr;
};

}   // namespace

std::shared_ptr<Template> Template::Load(std::string_view path) {
    return Assets::Load<Template>(path);
}

std::shared_ptr<Template> Template::Read(std::string_view text, std::string_view file) {
    auto made = std::make_shared<Template>();
    made->textSize = text.size();
    // Made outside the try block, so that the handler can still ask which node was being read.
    TemplateReader reader(made->tree);
    try {
        reader.Read(JsonValue::parse(text));
    } catch (const JsonValue::exception& error) {
        throw DataError(file, error.what());
    } catch (const ValueError& error) {
        throw DataError(file, Format("{0}: {1}: {2}", reader.Place(), error.place, error.why));
    }
    return made;
}

Template::~Template() {
    // Null when reading failed before the root was made.
    if (tree) TreeBuilder::Delete(*tree);
}

Object& Template::Copy(Object* parent) const {
    return tree->Copy(parent);
}

size_t Template::Bytes() const {
    // The length of the text that was read, not the memory the tree takes.
    return textSize;
}

std::string Template::Write(const Object& tree) {
    // Bytes that are not valid UTF-8 are replaced, where the library would otherwise throw. Other
    // characters beyond ASCII are written as they are.
    return TemplateWriter().Node(tree).dump(2, ' ', false, JsonValue::error_handler_t::replace) + "\n";
}

}   // namespace rt
