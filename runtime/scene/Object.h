#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Ref.h"
#include "runtime/scene/Transform.h"

namespace rt {

class Component;
class Scene;
struct Class;
template <class T>
const Class& ClassOf();

/// A named node of the scene tree with a place and components.
///
/// `Create` makes one; it ends with its scene, its parent or by `Destroy`. Keep an `rt::Ref<rt::Object>`,
/// never a pointer, across frames. Its components' callbacks run inside the calls that create, switch or
/// copy.
class Object final : public Referable {
public:
    /// Without a parent it becomes a root of the active scene.
    static Object& Create(std::string_view name, Object* parent = nullptr);
    static Object& Create(std::string_view name, Object& parent) { return Create(name, &parent); }
    /// First active one of this name in all scenes; "a/b" walks down from a root.
    static Object* FindInScenes(std::string_view path);

    const std::string& Name() const { return name; }
    void SetName(std::string_view value) { name = value; }
    /// Unique in this run, never 0.
    int Id() const { return id; }
    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }
    void SetLayerBelow(int value);   // itself and everything below
    const std::string& Tag() const;
    void SetTag(std::string_view value);

    Transform& Place() const { return *transform; }

    // The tree. Sibling order is drawing order in the UI.
    Object* Parent() const { return parent; }
    /// `keepWorld`: stays where it is in the world; else it keeps its local values.
    void SetParent(Object* parent, bool keepWorld = true);
    void SetParent(Object& parent, bool keepWorld = true) { SetParent(&parent, keepWorld); }
    Object& Child(int place) const;   // throws outside the list
    int ChildCount() const { return static_cast<int>(children.size()); }
    /// Also those that wait for their destruction. Changes with the tree: copy it before a loop that moves
    /// any.
    std::span<Object* const> Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int place);   // clamped
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
    bool IsBelow(const Object& other) const;   // also true for itself
    Object& Root();

    /// By path from here, "a/b"; also finds inactive ones.
    Object* Find(std::string_view path) const;
    /// By exact name anywhere below, depth first.
    Object* FindBelow(std::string_view name) const;

    bool IsActive() const { return activeSelf; }   // its own switch
    bool IsActiveInScene() const { return activeInScene; }
    /// Runs the callbacks of the whole subtree before it returns.
    void SetActive(bool active);

    // Components. `T` may be any base or interface.
    template <class T>
    T& Add() {
        return static_cast<T&>(AddComponent(ClassOf<T>()));
    }
    /// By registered class.
    Component& AddComponent(const Class& type);
    template <class T>
    T* Get() const;
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T* GetAbove() const;   // itself first, then its parents
    template <class T>
    T* GetBelow(bool includeInactive = false) const;   // itself first, in tree order
    template <class T>
    std::vector<T*> AllBelow(bool includeInactive = false) const;
    template <class T>
    std::vector<T*> All() const;   // on this object
    std::span<Component* const> Components() const { return components; }

    /// A request, carried out in the destruction pass of this frame. Until then the object works.
    void Destroy();
    void DestroyAfter(float seconds);   // game time
    void DestroyNow();
    bool IsDestroyPending() const { return destroyPending; }
    /// Survives scene changes. Moves to the root first.
    void Persist();

    /// A copy of the whole tree, named "... (Clone)". References inside the tree lead to the copy.
    Object& Copy(Object* parent = nullptr) const;
    Object& Copy(Object& parent) const { return Copy(&parent); }

    Scene& InScene() const { return *scene; }
    /// "Stadium/Goal/Bar", for logs.
    std::string Path() const;

private:
    friend class Component;
    friend class Scenes;
    friend class TreeBuilder;
    friend class World;

    Object();
    ~Object() override;

    std::string name;
    std::vector<Object*> children;
    std::vector<Component*> components;
    Transform* transform;
    Object* parent = nullptr;
    Scene* scene = nullptr;
    int id = 0;
    int layer = 0;
    uint16_t tag = 0;
    bool activeSelf = true;
    bool activeInScene = false;
    bool destroyPending = false;
    bool ending = false;      // its last callbacks run
    bool destroyed = false;   // only its memory is left
    bool leaves = false;      // about to be taken from its parent's list
    bool asleep = false;      // part of a template: nothing in it ever runs
    mutable int siblingHint = 0;

    std::vector<Object*>& Siblings() const;
    void SetActiveInScene(bool active);
    void SetScene(Scene& scene);
};

}   // namespace rt

#include "runtime/scene/Component.h"
