/*
 * Queues requests to load and unload scenes and carries them out in `FinishWork`. The functions of
 * `Scenes` mostly look up or queue, so objects are neither built nor destroyed inside such a call.
 * A load first gets its template, then `Activate` copies the objects into a new scene in the
 * world's list, and `End` tells the callbacks. The `loaded` flag decides what lookups see: it is
 * set when the objects are there and cleared with the request to unload, while the objects still
 * exist.
 */
#include "runtime/scene/Scene.h"

#include <algorithm>

#include "runtime/core/Log.h"
#include "runtime/scene/SceneLoader.h"
#include "runtime/scene/TreeBuilder.h"
#include "runtime/scene/World.h"

namespace rt {

namespace {

// The world must hold these two before any search, which starts at `begin() + firstLoaded`.
constexpr size_t firstLoaded = 2;   // behind the scene of loose objects and the persistent one
Static<SceneLoader> loader;

// "maps/Town.v2.scene" gives "Town": the name ends at the first dot, and without a dot it is all
// that follows the last slash.
std::string NameOf(std::string_view path) {
    path = path.substr(path.rfind('/') + 1);   // npos + 1 = 0
    return std::string(path.substr(0, path.find('.')));
}

}   // namespace

Object* Scene::FindRoot(std::string_view wanted) const {
    // Looks at roots only, not at their children; the first of several with the same name wins.
    const auto found =
        std::find_if(roots.begin(), roots.end(), [&](const Object* r) { return r->Name() == wanted; });
    return found == roots.end() ? nullptr : *found;
}

void SceneLoad::WhenDone(Delegate<Scene*> callback) {
    // After a failed load the callback gets null. An exception from a call made here reaches the
    // caller, while `End` catches those of queued callbacks.
    if (done)
        callback(scene.Get());
    else
        callbacks.push_back(std::move(callback));
}

// --- Requests.

SceneLoader& SceneLoader::Get() {
    return *loader;
}

/// A callback may hold its own load, and would keep both for ever when the game ends first.
SceneLoader::~SceneLoader() {
    for (const auto& load : loads) load->callbacks.clear();
}

std::shared_ptr<SceneLoad> SceneLoader::Request(std::string_view path, bool onlyScene, bool inOneGo) {
    auto load = std::make_shared<SceneLoad>();
    load->path = path;
    load->onlyScene = onlyScene;
    load->inOneGo = inOneGo;
    // Nothing is loaded yet, so the caller can still call `Hold` or `WhenDone` on the result in
    // time.
    loads.push_back(load);
    return load;
}

void SceneLoader::RequestUnload(Scene& scene) {
    // Cleared at once, so that lookups pass the scene over and a second request for it is refused.
    scene.loaded = false;
    unloads.emplace_back(scene);
}

// --- Their place in the frame.

void SceneLoader::FinishWork() {
    // Requests made while this runs go into the emptied list and wait for the next call. A queued
    // scene may be gone by now if an `Only` load dropped it.
    for (const auto& scene : std::exchange(unloads, {}))
        if (scene) Unload(*scene);
    // Works on a copy, since callbacks may request more loads and so move the list.
    for (const auto& load : std::vector(loads)) Advance(*load);
    std::erase_if(loads, [](const auto& load) { return load->done; });
    World::Get().FreeEnded();   // a subscription that is a member must not hear this frame's messages
}

bool SceneLoader::IsLoading() const {
    // A held load counts only until its content is there; after that, nothing happens before its
    // release.
    return std::ranges::any_of(loads, [](const auto& load) { return !load->held || !load->content; });
}

// Takes one step per call: the first gets the content, the next activates it. With `inOneGo`, both
// happen in the same call unless the load is held.
void SceneLoader::Advance(SceneLoad& load) {
    if (!load.content) {
        load.content = Template::Load(load.path);
        if (!load.content) {
            Log::Error("scene {0} cannot be loaded", load.path);
            load.failed = true;
            End(load);
            return;
        }
        load.progress = 0.9f;
        if (!load.inOneGo) return;
    }
    if (!load.held) Activate(load);
}

void SceneLoader::Activate(SceneLoad& load) {
    World& world = World::Get();
    Scene& scene = *world.scenes.emplace_back(std::make_unique<Scene>());
    scene.path = load.path;
    scene.name = NameOf(load.path);
    load.scene = scene;
    if (load.onlyScene) {
        // Set before the others are dropped, so that `Unload` need not choose a new active scene
        // each time.
        world.active = &scene;
        // The old objects go before the new ones are copied in, so the two sets never exist side
        // by side.
        DropOthers(scene);
    }
    TreeBuilder::Wake(TreeBuilder::CopyRoots(load.content->Tree(), scene));
    // Until here, lookups do not find the half-built scene.
    scene.loaded = true;
    End(load);
}

void SceneLoader::End(SceneLoad& load) {
    load.progress = 1;
    // Set before the callbacks run: a `WhenDone` called from one of them then runs at once instead
    // of joining a list that nobody reads again.
    load.done = true;
    for (const auto& callback : std::exchange(load.callbacks, {})) {
        // One callback that throws does not keep the others from running.
        try {
            callback(load.scene.Get());
        } catch (...) {
            detail::LogListenerError();
        }
    }
}

void SceneLoader::DropOthers(const Scene& kept) {
    World& world = World::Get();
    while (!world.scenes[0]->roots.empty()) world.scenes[0]->roots.back()->DestroyNow();
    // Each round removes one scene, until the two fixed ones and `kept` are left. The persistent
    // scene is not touched, and the one of loose objects is only emptied.
    while (world.scenes.size() > firstLoaded + 1) {
        const auto other = world.scenes.begin() + firstLoaded;
        // More than three scenes means at least two from here on, so `other[1]` exists when `kept`
        // comes first.
        Unload(other->get() == &kept ? *other[1] : **other);
    }
}

void SceneLoader::Unload(Scene& scene) {
    World& world = World::Get();
    while (!scene.roots.empty()) scene.roots.front()->DestroyNow();
    // Copied, because the listeners are told after the scene has been freed.
    const std::string path = scene.path;
    if (world.active == &scene) {
        const bool another = world.scenes.size() > firstLoaded + 1;
        const auto first = world.scenes.begin() + firstLoaded;
        // `active` must not point to a freed scene. With A and B loaded, unloading A makes B
        // active and unloading B makes A active; without another, the scene of loose objects takes
        // over.
        world.active = !another                 ? world.scenes[0].get()
                       : first->get() == &scene ? first[1].get()
                                                : first->get();
    }
    std::erase_if(world.scenes, [&](const auto& one) { return one.get() == &scene; });
    // Raised last, so listeners find the world without the scene. `scene` is dangling by now.
    unloaded.RaiseGuarded(path);
}

// --- What the game calls.

std::shared_ptr<SceneLoad> Scenes::Load(std::string_view path, Mode mode) {
    return loader->Request(path, mode == Mode::Only, false);
}

std::shared_ptr<SceneLoad> Scenes::LoadNow(std::string_view path, Mode mode) {
    return loader->Request(path, mode == Mode::Only, true);
}

void Scenes::Unload(std::string_view nameOrPath) {
    const auto& all = World::Get().scenes;
    const auto found = std::find_if(all.begin() + firstLoaded, all.end(), [&](const auto& scene) {
        // As a request clears `loaded`, calling this twice with one name unloads two copies.
        return scene->loaded && (scene->name == nameOrPath || scene->path == nameOrPath);
    });
    if (found == all.end())
        Log::Warning("no scene {0} to unload", nameOrPath);
    else
        Unload(**found);
}

void Scenes::Unload(Scene& scene) {
    if (!scene.loaded || &scene == &Persistent())
        Log::Warning("scene {0} cannot be unloaded", scene.name);
    else
        loader->RequestUnload(scene);
}

Callbacks<std::string>& Scenes::Unloaded() {
    return loader->unloaded;
}

int Scenes::Count() {
    const auto& all = World::Get().scenes;
    return static_cast<int>(
        std::count_if(all.begin() + firstLoaded, all.end(), [](const auto& scene) { return scene->loaded; }));
}

Scene* Scenes::At(int wanted) {
    const auto& all = World::Get().scenes;
    // Counts `wanted` down on loaded scenes only: if the second of three is being unloaded, place
    // 1 is the third. A negative or too large number gives null.
    for (size_t place = firstLoaded; place < all.size(); ++place)
        if (all[place]->loaded && wanted-- == 0) return all[place].get();
    return nullptr;
}

Scene* Scenes::Find(std::string_view nameOrPath) {
    const auto& all = World::Get().scenes;
    // The test comes before the decrement, so `place` runs from the last index down to
    // `firstLoaded` and cannot wrap below zero.
    for (size_t place = all.size(); place-- > firstLoaded;)
        if (all[place]->loaded && (all[place]->name == nameOrPath || all[place]->path == nameOrPath))
            return all[place].get();
    return nullptr;
}

Scene& Scenes::Active() {
    return *World::Get().active;
}

bool Scenes::SetActive(Scene& scene) {
    if (!scene.loaded) {
        Log::Warning("scene {0} is not loaded and cannot be active", scene.name);
        return false;
    }
    World::Get().active = &scene;
    return true;
}

Scene& Scenes::Persistent() {
    // Known by its position alone, so the order of the first two scenes must not change.
    return *World::Get().scenes[1];
}

}   // namespace rt
