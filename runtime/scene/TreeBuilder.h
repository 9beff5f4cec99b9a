#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace rt {

/// Makes trees without running anything in them: for templates, scenes and copies.
class TreeBuilder {
public:
    /// A node that sleeps for ever: part of a template.
    static Object& NewSleeping(std::string_view name, Object* parent);
    static Component& NewComponent(Object& object, const Class& type);
    static void SetEnabled(Component& component, bool enabled) { component.enabledSelf = enabled; }
    static void SetActive(Object& object, bool active) { object.activeSelf = active; }

    /// Copies with all saved fields; references inside the tree lead to the copy. Nothing runs before `Wake`.
    static Object& Copy(const Object& source, std::string_view name, Object* parent, Scene& scene);
    /// The children of `source` become roots of the scene.
    static std::vector<Object*> CopyRoots(const Object& source, Scene& scene);
    /// Takes the copy into the scene: `Created` and `Enabled` run.
    static void Wake(Object& copy);
    static void Wake(std::span<Object* const> copies);   // as one tree: all `Created` before any `Enabled`

    /// Without callbacks.
    static void Delete(Object& tree);

private:
    static Object& CopyNodes(const Object& source, Object* parent, Scene& scene);
    static void CopyFields(const Object& source, Object& copy);
    static void ForgetCopies(const Object& source);
    static void Remap(void* value, const ValueType& type);
};

}   // namespace rt
