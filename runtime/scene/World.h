#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Scene.h"

namespace rt {

/// Who lives, in what order they are called and how they end. The inside of `Object`, `Component` and
/// `Frame`; the game uses those.
class World {
public:
    static World& Get();

    World();
    ~World();

    // Life. A component is "on" between its `Enabled` and `Disabled`.

    /// Calls `Created`, then `Enabled`, for all below that should be on and are not.
    void SwitchOn(Object& tree);
    void SwitchOn(std::span<Object* const> trees);   // as one
    void SwitchOn(Component& component);
    /// Calls `Disabled` for all below; routines end when their object is no longer active.
    void SwitchOff(Object& tree);
    void SwitchOff(Component& component);

    void TellParentChanged(const Object& tree);

    void RequestDestroy(Object& object);
    void RequestDestroy(Component& component);
    void DestroyNow(Object& object);
    void DestroyNow(Component& component);
    void DestructionPass();
    /// Runs the destructors of what has ended. Only between the steps of a frame.
    void FreeEnded();
    /// Itself or something above waits for its destruction.
    bool IsDoomed(const Object& object) const;

    // The steps of a frame.

    void RunStarts();
    enum Kind { Fixed, Plain, Late };
    void RunUpdates(Kind kind);

    /// Runs one callback; an error ends only that call.
    template <class Function>
    static void Guarded(const Component& component, Function function) {
        try {
            function();
        } catch (...) {
            LogError(component);
        }
    }
    static void LogError(const Component& component);   // inside a catch block

    /// Of all scenes, in scene order.
    template <class Visit>
    void EachRoot(Visit visit) const {
        for (const auto& scene : scenes)
            for (Object* root : scene->Roots()) visit(*root);
    }
    /// Every created component on an active object.
    void CallAll(void (*call)(Component& component));
    /// All objects end, with their callbacks.
    void Clear();

    std::vector<std::unique_ptr<Scene>> scenes;   // 0: for objects without a scene, 1: for persistent ones
    Scene* active;
    std::vector<std::string> tags;
    int lastId = 0;

private:
    /// Components of one order number, in the order of enabling. Switching off leaves a hole.
    struct UpdateList {
        std::vector<Component*> items;
        size_t holes = 0;
        size_t end = 0;   // of those that were there before the step
    };
    struct OrderLists {
        UpdateList lists[3];
    };
    /// Components of a tree at one moment. All share one buffer, which grows and shrinks like a stack.
    class Snapshot;

    void Collect(const Object& tree, bool activeOnly);
    void CreateMissing(Component& component);
    void EnterLists(Component& component);
    void LeaveLists(Component& component);
    template <Kind kind>
    void RunList(UpdateList& list);
    bool ShouldBeOn(const Component& component) const;
    void End(Object& object);
    void End(Component& component);
    void EndCallbacks(Component& component);
    void Bury(Object& object);
    void TakeFromLists(const std::vector<Ref<Object>>& objects);

    std::map<int, OrderLists> orders;
    std::vector<Component*> waitingStarts;
    std::vector<Component*> snapshots;
    std::vector<Ref<Object>> doomedObjects;
    std::vector<Ref<Component>> doomedComponents;
    std::vector<Referable*> ended;   // their memory lives until the destruction pass is over
    bool anyDoomed = false;
};

}   // namespace rt
