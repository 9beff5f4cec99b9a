#pragma once

#include <memory>
#include <vector>

#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"

namespace rt {

/// Carries out the requests of `Scenes` at their place in the frame: unloads first, then loads.
class SceneLoader {
public:
    static SceneLoader& Get();
    ~SceneLoader();

    std::shared_ptr<SceneLoad> Request(std::string_view path, bool onlyScene, bool inOneGo);
    void RequestUnload(Scene& scene);
    void FinishWork();
    /// The next frame will load on.
    bool IsLoading() const;

    Callbacks<std::string> unloaded;

private:
    void Advance(SceneLoad& load);
    void Activate(SceneLoad& load);
    void End(SceneLoad& load);
    void DropOthers(const Scene& kept);
    void Unload(Scene& scene);

    std::vector<Ref<Scene>> unloads;

    std::vector<std::shared_ptr<SceneLoad>> loads;   // in the order of their requests
};

}   // namespace rt
