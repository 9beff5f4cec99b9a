#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Object.h"

namespace rt {

class Template;

/// A set of root objects that come and go together. Keep an `rt::Ref`: it ends with its unload.
class Scene final : public Referable {
public:
    const std::string& Path() const { return path; }   // of its asset
    const std::string& Name() const { return name; }   // last part of the path
    /// False from the request to unload it on.
    bool IsLoaded() const { return loaded; }
    std::span<Object* const> Roots() const { return roots; }
    Object* FindRoot(std::string_view name) const;

private:
    friend class Object;
    friend class SceneLoader;
    friend class Scenes;
    friend class TreeBuilder;
    friend class World;
    std::string path;
    std::string name;
    std::vector<Object*> roots;
    bool loaded = false;
};

/// A scene that is being loaded. Any number may be on their way; they become active in the order of the
/// requests.
class SceneLoad {
public:
    float Progress() const { return progress; }   // up to 0.9, then 1 when done
    bool IsDone() const { return done; }
    bool HasFailed() const { return failed; }
    Scene* Result() const { return scene.Get(); }

    /// Held at 0.9 until released; other loads pass it.
    void Hold() { held = true; }
    void Release() { held = false; }
    /// Runs when the scene's objects are there, before any `Start`. At once when that is over.
    void WhenDone(Delegate<Scene*> callback);

private:
    friend class SceneLoader;
    std::string path;
    std::shared_ptr<const Template> content;
    Ref<Scene> scene;
    float progress = 0;
    bool done = false;
    bool failed = false;
    bool held = false;
    bool onlyScene = false;
    bool inOneGo = false;
    std::vector<Delegate<Scene*>> callbacks;
};

class Scenes {
public:
    enum class Mode { Only, Additive };   // `Only` drops everything but persistent objects

    /// Objects come in a later frame. Fails with an error, never silently.
    static std::shared_ptr<SceneLoad> Load(std::string_view path, Mode mode);
    /// The same in one go: complete in the next frame.
    static std::shared_ptr<SceneLoad> LoadNow(std::string_view path, Mode mode);
    /// Objects die in a later frame, then `Unloaded` tells the path. Of two copies it takes the older.
    static void Unload(std::string_view nameOrPath);
    static void Unload(Scene& scene);
    static Callbacks<std::string>& Unloaded();

    /// Loaded ones, in the order of their loading.
    static int Count();
    static Scene* At(int place);
    static Scene* Find(std::string_view nameOrPath);   // the newest loaded copy
    /// Takes new root objects.
    static Scene& Active();
    static bool SetActive(Scene& scene);
    static Scene& Persistent();
};

}   // namespace rt
