/*
 * Builds, copies, wakes and deletes object trees; component callbacks wait until Wake. A copy
 * takes three passes over the source: CopyNodes makes the nodes and components and notes the copy
 * of each in the shared table refPlaces, CopyFields copies the values and turns references by
 * those notes, and ForgetCopies clears them. Because the notes sit in the entries of the source,
 * two copies of one tree must not overlap. A new copy knows its parent, but the parent lists it
 * only after Wake.
 */
#include "runtime/scene/TreeBuilder.h"

#include <cstring>

#include "runtime/scene/TransformPool.h"
#include "runtime/scene/World.h"

namespace rt {

Object& TreeBuilder::NewSleeping(std::string_view name, Object* parent) {
    Object& made = *new Object;
    made.name = name;
    made.asleep = true;
    made.parent = parent;
    if (parent) {
        parent->children.push_back(&made);
        TransformPool::SetParent(*made.transform, parent->transform);
    }
    return made;
}

Component& TreeBuilder::NewComponent(Object& object, const Class& type) {
    Component* made = type.create();
    // Owner and type are set after `create`, so a component's constructor cannot use them.
    made->owner = &object;
    made->type = &type;
    object.components.push_back(made);
    return *made;
}

Object& TreeBuilder::CopyNodes(const Object& source, Object* parent, Scene& scene) {
    Object& copy = *new Object;
    // Noted in the entry of the source, where Remap looks it up. An index of 0 means that there is
    // no copy.
    detail::refPlaces[source.RefIndex()].copy = copy.RefIndex();
    copy.id = ++World::Get().lastId;
    copy.parent = parent;
    copy.scene = &scene;
    copy.layer = source.layer;
    copy.tag = source.tag;
    copy.activeSelf = source.activeSelf;

    const Transform& from = *source.transform;
    copy.transform->SetLocalPosition(from.LocalPosition());
    copy.transform->SetLocalRotation(from.LocalRotation());
    copy.transform->SetLocalScale(from.LocalScale());
    if (parent) TransformPool::SetParent(*copy.transform, parent->transform);

    copy.components.reserve(source.components.size());
    for (const Component* component : source.components) {
        if (component->destroyed) continue;
        Component& made = NewComponent(copy, *component->type);
        made.enabledSelf = component->enabledSelf;
        detail::refPlaces[component->RefIndex()].copy = made.RefIndex();
    }
    copy.children.reserve(source.children.size());
    for (const Object* child : source.children) {
        Object& made = CopyNodes(*child, &copy, scene);
        // CopyNodes leaves the name to its caller: children keep theirs, while the root gets the
        // one given to Copy.
        made.name = child->name;
        copy.children.push_back(&made);
    }
    return copy;
}

void TreeBuilder::CopyFields(const Object& source, Object& copy) {
    size_t place = 0;
    for (const Component* component : source.components) {
        if (component->destroyed) continue;
        const char* from = reinterpret_cast<const char*>(component);
        // `place` counts only the components that were copied. If the source has A, a destroyed B
        // and C, then C is at 2 there but at 1 in the copy. CopyNodes must skip the same ones, or
        // fields would land in the wrong component.
        char* to = reinterpret_cast<char*>(copy.components[place++]);
        const Class& type = *component->type;
        for (const auto& run : type.plainRuns) std::memcpy(to + run.offset, from + run.offset, run.size);
        // These fields need the copy function of their type. Afterwards their references still
        // lead into the source, so Remap follows.
        for (const uint32_t other : type.others) {
            const Field& field = type.fields[other];
            field.type->copy(to + field.offset, from + field.offset);
            Remap(to + field.offset, *field.type);
        }
    }
    for (size_t child = 0; child < source.children.size(); ++child)
        CopyFields(*source.children[child], *copy.children[child]);
}

// A note left behind would send a later copy of another tree that refers to this one to the old
// copy.
void TreeBuilder::ForgetCopies(const Object& source) {
    detail::refPlaces[source.RefIndex()].copy = 0;
    for (const Component* component : source.components) detail::refPlaces[component->RefIndex()].copy = 0;
    for (const Object* child : source.children) ForgetCopies(*child);
}

void TreeBuilder::Remap(void* value, const ValueType& type) {
    using Kind = ValueType::Kind;
    // Gives null for an empty reference and for a target outside the copied tree. The callers then
    // leave the value alone, so a reference to the outside keeps its target.
    const auto copyOf = [](const Referable* target) -> Referable* {
        const uint32_t copy = target ? detail::refPlaces[target->RefIndex()].copy : 0;
        return copy ? detail::refPlaces[copy].target : nullptr;
    };
    switch (type.kind) {
        case Kind::Object:
        case Kind::Component:
            if (Referable* copy = copyOf(type.target(value))) type.assign(value, copy);
            break;
        case Kind::Call: {
            auto& call = *static_cast<BoundCall*>(value);
            if (Referable* copy = copyOf(call.target.Get())) call.target = static_cast<Component*>(copy);
            if (auto* object = std::get_if<Ref<Object>>(&call.argument))
                if (Referable* copy = copyOf(object->Get())) *object = static_cast<Object*>(copy);
            break;
        }
        case Kind::Record:
            for (const Field& field : type.record()->fields)
                Remap(static_cast<char*>(value) + field.offset, *field.type);
            break;
        case Kind::List:
            // Such elements hold no references, so the walk through them is saved.
            if (type.element->isPlain || type.element->kind == Kind::Text) break;
            for (size_t place = 0, count = type.length(value); place < count; ++place)
                Remap(type.at(value, place), *type.element);
            break;
        case Kind::Map:
            if (type.element->isPlain || type.element->kind == Kind::Text) break;
            // `each` passes its context as a plain pointer, here the element type. The entries are
            // changed in place and the keys stay as they are.
            type.each(value, const_cast<ValueType*>(type.element),
                      [](void* element, const void*, const void* entry) {
                          Remap(const_cast<void*>(entry), *static_cast<const ValueType*>(element));
                      });
            break;
        default:
            break;
    }
}

Object& TreeBuilder::Copy(const Object& source, std::string_view name, Object* parent, Scene& scene) {
    Object& copy = CopyNodes(source, parent, scene);
    copy.name = name;
    // Only now does each node and component have its note, so a field may also refer to something
    // further down the tree.
    CopyFields(source, copy);
    ForgetCopies(source);
    return copy;
}

std::vector<Object*> TreeBuilder::CopyRoots(const Object& source, Scene& scene) {
    Object& whole = Copy(source, source.name, nullptr, scene);   // at once, so that roots find each other
    // Taken out before Delete, which would otherwise delete the roots together with the node that
    // held them.
    const std::vector<Object*> roots = std::exchange(whole.children, {});
    for (Object* root : roots) {
        root->parent = nullptr;
        TransformPool::SetParent(*root->transform, nullptr);
    }
    Delete(whole);
    return roots;
}

void TreeBuilder::Wake(Object& copy) {
    Object* const only = &copy;
    Wake(std::span(&only, 1));
}

void TreeBuilder::Wake(std::span<Object* const> copies) {
    for (Object* copy : copies) {
        std::vector<Object*>& siblings = copy->Siblings();
        // The size before the push is the index the copy is about to get.
        copy->siblingHint = static_cast<int>(siblings.size());
        siblings.push_back(copy);
        // Under an inactive parent the copy stays inactive in the scene, whatever its own flag
        // says.
        if (copy->activeSelf && (!copy->parent || copy->parent->activeInScene)) copy->SetActiveInScene(true);
    }
    // Called once for the whole group, after each copy has its place and active state.
    World::Get().SwitchOn(copies);
}

void TreeBuilder::Delete(Object& tree) {
    for (Object* child : tree.children) Delete(*child);
    for (Component* component : tree.components) delete component;
    delete &tree;
}

}   // namespace rt
