/*
 * Decides when components are created, enabled, started, updated and destroyed. Switching a
 * component on puts it into the update lists and the queue for `Start`; switching it off takes it
 * out again. Destruction goes in stages: a request marks and queues, `DestructionPass` runs the
 * last callbacks, and `FreeEnded` frees the memory. Since a callback may switch, add or end
 * others, loops that run callbacks work on places, snapshots or references, and flags are set
 * before the call they belong to.
 */
#include "runtime/scene/World.h"

#include <algorithm>

#include "runtime/core/Format.h"
#include "runtime/scene/TreeBuilder.h"

namespace rt {

namespace {
Static<World> world;
}

World& World::Get() {
    return *world;
}

World::World() : tags{""} {
    for (const char* name : {"", "Persistent"}) {
        auto& scene = *scenes.emplace_back(std::make_unique<Scene>());
        scene.name = name;
        scene.loaded = true;
    }
    // Scenes live on the heap, so this pointer stays good when the vector grows.
    active = scenes.front().get();
}

World::~World() {
    // Whoever ends a game calls `Clear` first; here nobody is left to hear callbacks.
    for (const auto& scene : scenes)
        for (Object* root : scene->roots) TreeBuilder::Delete(*root);
    // What has ended before is in no list of roots or children any more, so the loop above does
    // not reach it.
    FreeEnded();
}

/// Components of a tree at one moment. All share one buffer, used like a stack.
class World::Snapshot {
public:
    Snapshot(World& world, std::span<Object* const> trees, bool activeOnly)
        : world(world), begin(world.snapshots.size()) {
        // With 5 entries in the buffer and 3 components in the trees, this snapshot covers places
        // 5 to 7, and a nested one starts at 8.
        for (const Object* tree : trees) world.Collect(*tree, activeOnly);
        end = world.snapshots.size();
    }
    Snapshot(World& world, const Object& tree, bool activeOnly)
        : world(world), begin(world.snapshots.size()) {
        world.Collect(tree, activeOnly);
        end = world.snapshots.size();
    }
    ~Snapshot() { world.snapshots.resize(begin); }

    template <class Visit>
    void Each(Visit visit) const {
        // By place, not by iterator: a visit may take a snapshot of its own and so move the
        // buffer. The pointers hold as long as `FreeEnded` does not run meanwhile.
        for (size_t place = begin; place < end; ++place) visit(*world.snapshots[place]);
    }

private:
    World& world;
    size_t begin, end;
};

// Parents come before children: the object's own components first, then each child's branch in
// turn. With `activeOnly`, an inactive object hides its whole branch.
void World::Collect(const Object& tree, bool activeOnly) {
    if (activeOnly && !tree.activeInScene) return;
    snapshots.insert(snapshots.end(), tree.components.begin(), tree.components.end());
    for (const Object* child : tree.children) Collect(*child, activeOnly);
}

void World::LogError(const Component& component) {
    const auto log = [&](const char* what) {
        Log::Error("{0} on {1}: {2}", component.Type().name, component.Owner().Path(), what);
    };
    try {
        // Throws the caught error once more to learn its type. Without an error in flight this
        // would terminate the program.
        throw;
    } catch (const std::exception& error) {
        log(error.what());
    } catch (...) {
        log("unknown error");
    }
}

// --- Switching. Every callback may change anything, so each call asks again whether it is still wanted.

bool World::ShouldBeOn(const Component& component) const {
    return component.wasCreated && component.enabledSelf && component.owner->activeInScene &&
           !component.destroyed && !component.destroyPending && !IsDoomed(*component.owner);
}

// Does not ask for `enabledSelf`: a disabled component on an active object gets its `Created` too,
// and only `Enabled` has to wait.
void World::CreateMissing(Component& component) {
    if (component.wasCreated || component.destroyed || !component.owner->activeInScene) return;
    component.wasCreated = true;
    Guarded(component, [&] { component.Created(); });
}

void World::SwitchOn(Component& component) {
    CreateMissing(component);
    if (component.isOn || !ShouldBeOn(component)) return;
    // Flag and lists come before the callback, so an `Enabled` that switches its component off
    // again finds everything there to undo.
    component.isOn = true;
    EnterLists(component);
    // `Start` comes once in a life. A component switched off before its turn loses its place and
    // queues again, at the end, when it is next switched on.
    if (component.type->hasStart && !component.wasStarted && component.startPlace < 0) {
        component.startPlace = static_cast<int>(waitingStarts.size());
        waitingStarts.push_back(&component);
    }
    Guarded(component, [&] { component.Enabled(); });
}

void World::SwitchOn(Object& tree) {
    Object* const only = &tree;
    SwitchOn(std::span(&only, 1));
}

void World::SwitchOn(std::span<Object* const> trees) {
    const Snapshot all(*this, trees, true);
    // One round creates and the next enables, so the first `Enabled` can already use what the
    // other components set up in `Created`.
    all.Each([&](Component& component) { CreateMissing(component); });
    all.Each([&](Component& component) {
        // Not created by now means that a callback has made its object inactive or destroyed it.
        // The call below would otherwise create it in the middle of the second round.
        if (component.wasCreated) SwitchOn(component);
    });
}

void World::SwitchOff(Component& component) {
    if (!component.isOn) return;
    component.isOn = false;
    LeaveLists(component);
    if (component.startPlace >= 0) {
        // Emptied, not erased: the other components remember their places as numbers, and
        // `RunStarts` may be walking the queue.
        waitingStarts[static_cast<size_t>(component.startPlace)] = nullptr;
        component.startPlace = -1;
    }
    Guarded(component, [&] { component.Disabled(); });
}

void World::SwitchOff(Object& tree) {
    Snapshot(*this, tree, false).Each([&](Component& component) {
        if (component.owner->activeInScene) return;   // switched on again by another callback
        SwitchOff(component);
        // Asked again, since `Disabled` may have made the object active. `SwitchOff` for a single
        // component does not stop coroutines itself.
        if (!component.owner->activeInScene) component.StopAllCoroutines();
    });
}

void World::TellParentChanged(const Object& tree) {
    Snapshot(*this, tree, true).Each([&](Component& component) {
        if (component.type->hasParentChanged && component.wasCreated && !component.destroyed)
            Guarded(component, [&] { component.ParentChanged(); });
    });
}

// --- The end.

bool World::IsDoomed(const Object& object) const {
    // Spares the walk up to the root while nothing waits for destruction.
    if (!anyDoomed) return false;
    for (const Object* above = &object; above; above = above->parent)
        if (above->destroyPending) return true;
    return false;
}

// Runs no callback and does not switch off, but from here on `ShouldBeOn` refuses everything in
// this tree.
void World::RequestDestroy(Object& object) {
    if (object.destroyPending || object.ending) return;
    object.destroyPending = anyDoomed = true;
    doomedObjects.emplace_back(object);
}

void World::RequestDestroy(Component& component) {
    if (component.destroyPending || component.destroyed) return;
    component.destroyPending = true;
    doomedComponents.emplace_back(component);
}

void World::EndCallbacks(Component& component) {
    if (component.destroyed) return;
    // Set before the callback, so a `Destroyed` that ends its own component again changes nothing.
    component.destroyed = true;
    component.StopAllCoroutines();
    component.CancelAllSchedules();
    if (component.wasCreated) Guarded(component, [&] { component.Destroyed(); });
}

void World::End(Component& component) {
    if (component.destroyed) return;
    SwitchOff(component);
    if (component.destroyed) return;   // by its own callback
    EndCallbacks(component);
    // `Bury` has then put the component into `ended` already; a second entry would be deleted
    // twice.
    if (component.owner->destroyed) return;   // the whole object went meanwhile
    std::erase(component.owner->components, &component);
    component.EndReferences();
    ended.push_back(&component);
}

void World::End(Object& object) {
    if (object.ending) return;
    object.ending = true;
    object.SetActiveInScene(false);   // what callbacks add to the tree from now on never runs
    {
        const Snapshot all(*this, object, false);
        // Two rounds again: `Disabled` runs throughout the tree before the first `Destroyed`,
        // while the tree is still whole.
        all.Each([&](Component& component) { SwitchOff(component); });
        all.Each([&](Component& component) { EndCallbacks(component); });
    }
    if (object.destroyed) return;   // a callback has ended a larger tree around this one
    // `TakeFromLists` has already removed those marked `leaves`; searching the siblings for each
    // would bring back the cost it saves.
    if (!object.leaves) std::erase(object.Siblings(), &object);
    Bury(object);
}

// Runs no callbacks. Children enter `ended` first, then the components, then the object, and
// `FreeEnded` deletes in that order, so an object goes after what it holds.
void World::Bury(Object& object) {
    object.ending = object.destroyed = true;
    for (Object* child : object.children) Bury(*child);
    for (Component* component : object.components) {
        component->destroyed = true;
        component->EndReferences();
        ended.push_back(component);
    }
    object.EndReferences();
    ended.push_back(&object);
}

void World::DestroyNow(Object& object) {
    End(object);
}

void World::DestroyNow(Component& component) {
    End(component);
}

/// Closes each list of siblings once: one by one, a parent with 10,000 children takes 34 ms.
void World::TakeFromLists(const std::vector<Ref<Object>>& objects) {
    std::vector<std::vector<Object*>*> lists;
    for (const auto& reference : objects) {
        Object* object = reference.Get();
        // Below a doomed parent the whole list goes with the parent, so it is not worth closing.
        // Should the child end first, `End` takes it out itself.
        if (!object || object->ending || (object->parent && IsDoomed(*object->parent))) continue;
        object->leaves = true;
        std::vector<Object*>& siblings = object->Siblings();
        // Neighbours in the queue often share a parent, so comparing with the last entry keeps
        // most repeats out; sorting finds the rest.
        if (lists.empty() || lists.back() != &siblings) lists.push_back(&siblings);
    }
    std::sort(lists.begin(), lists.end());
    lists.erase(std::unique(lists.begin(), lists.end()), lists.end());
    for (auto* list : lists) std::erase_if(*list, [](const Object* object) { return object->leaves; });
}

void World::DestructionPass() {
    while (!doomedObjects.empty() || !doomedComponents.empty()) {
        // The queue is taken away before the walk, because callbacks may request more. Those
        // requests land in a fresh queue and get another turn of the loop.
        const auto components = std::exchange(doomedComponents, {});
        for (const auto& component : components)
            if (component) End(*component);
        TakeFromLists(doomedObjects);
        const auto objects = std::exchange(doomedObjects, {});
        for (const auto& object : objects)
            if (object) End(*object);
    }
    // Not before the loop is done: until then `IsDoomed` has to find the marks.
    anyDoomed = false;
    FreeEnded();
}

void World::FreeEnded() {
    while (!ended.empty()) {
        const auto now = std::exchange(ended, {});
        for (Referable* one : now) delete one;   // a destructor may end others
    }
}

void World::Clear() {
    // What ends may ask for a singleton, which is then made anew. Two that ask for each other would go on for
    // ever.
    constexpr int mostRounds = 10;
    for (int round = 0; round < mostRounds; ++round) {
        std::vector<Ref<Object>> roots;
        // References, because the end of one root may take others with it, and the lists of the
        // scenes change with each.
        EachRoot([&](Object& root) { roots.emplace_back(root); });
        if (roots.empty()) break;
        for (auto root = roots.rbegin(); root != roots.rend(); ++root)
            if (*root) End(**root);
    }
    EachRoot([](const Object& root) { Log::Error("{0} was made again and again at the end", root.Path()); });
    DestructionPass();
}

// --- Updates.

void World::EnterLists(Component& component) {
    const Class& type = *component.type;
    const bool wanted[] = {type.hasFixedUpdate, type.hasUpdate, type.hasLateUpdate};
    // Leaves before `orders` is touched, which would make an entry for an order number without any
    // updates.
    if (!wanted[Fixed] && !wanted[Plain] && !wanted[Late]) return;
    OrderLists& order = orders[type.order];
    for (int kind = 0; kind < 3; ++kind) {
        if (!wanted[kind]) continue;
        component.updatePlaces[kind] = static_cast<int>(order.lists[kind].items.size());
        order.lists[kind].items.push_back(&component);
    }
}

void World::LeaveLists(Component& component) {
    for (int kind = 0; kind < 3; ++kind) {
        int& place = component.updatePlaces[kind];
        if (place < 0) continue;
        UpdateList& list = orders[component.type->order].lists[kind];
        // A hole keeps the places of the others valid while `RunList` walks this list;
        // `RunUpdates` closes it before the next step of this kind.
        list.items[static_cast<size_t>(place)] = nullptr;
        ++list.holes;
        place = -1;
    }
}

void World::RunStarts() {
    // The size is read anew each time, so a component switched on by a `Start` gets its own in the
    // same run.
    for (size_t place = 0; place < waitingStarts.size(); ++place) {
        Component* component = std::exchange(waitingStarts[place], nullptr);
        if (!component) continue;
        component->startPlace = -1;
        component->wasStarted = true;
        Guarded(*component, [&] { component->Start(); });
    }
    waitingStarts.clear();
}

template <World::Kind kind>
void World::RunList(UpdateList& list) {
    // `place` lives outside the `try`, which is entered once and then again after each error, not
    // for each component. If the one at place 4 throws, the walk goes on at 5.
    size_t place = 0;
    while (place < list.end) {
        try {
            for (; place < list.end; ++place) {
                Component* component = list.items[place];   // the list may grow and move meanwhile
                if (!component) continue;
                if constexpr (kind == Fixed) component->FixedUpdate();
                if constexpr (kind == Plain) component->Update();
                if constexpr (kind == Late) component->LateUpdate();
            }
        } catch (...) {
            if (list.items[place])
                LogError(*list.items[place]);
            else
                Log::Error("{0}", "an update failed after it had switched itself off");
            ++place;
        }
    }
}

void World::RunUpdates(Kind kind) {
    for (auto& [order, all] : orders) {
        UpdateList& list = all.lists[kind];
        if (list.holes) {
            // Moves the rest forward in the same order: A, hole, C becomes A, C, and the place of
            // C changes from 2 to 1.
            size_t end = 0;
            for (Component* component : list.items) {
                if (!component) continue;
                component->updatePlaces[kind] = static_cast<int>(end);
                list.items[end++] = component;
            }
            list.items.resize(end);
            list.holes = 0;
        }
        list.end = list.items.size();   // who comes during the step waits for the next frame
    }
    // Runs from the lowest order number up. A number that first appears during the step has `end`
    // 0, so its list stays silent this time.
    for (auto& [order, all] : orders) {
        UpdateList& list = all.lists[kind];
        if (kind == Fixed) RunList<Fixed>(list);
        if (kind == Plain) RunList<Plain>(list);
        if (kind == Late) RunList<Late>(list);
        list.end = 0;
    }
}

void World::CallAll(void (*call)(Component& component)) {
    // Collected from all scenes before the first call, so calls that add or end objects do not
    // disturb the walk. What is gone or inactive by its turn is skipped.
    std::vector<Ref<Component>> all;
    EachRoot([&](const Object& root) {
        Snapshot(*this, root, true).Each([&](Component& component) { all.emplace_back(component); });
    });
    for (const auto& component : all)
        if (component && component->wasCreated && component->owner->activeInScene)
            Guarded(*component, [&] { call(*component); });
}

}   // namespace rt
