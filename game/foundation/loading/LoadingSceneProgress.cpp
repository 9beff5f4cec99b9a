/*
 * Collects the scene loads of a switch, averages their progress for display and can drop all of
 * them again. AddOperation fills the list that GetProgress and UnloadAll read; UnloadAll leaves it
 * filled, and emptying it is left to Clear.
 */
#include "game/foundation/loading/LoadingSceneProgress.h"

#include "runtime/core/Log.h"
#include "runtime/scene/Scene.h"

static void HideAndUnload(rt::Scene* const& scene) {
    if (!scene || !scene->IsLoaded()) return;
    // Loops over a copy of the roots, as switching objects off may change the scene's own list.
    for (rt::Object* root : std::vector(scene->Roots().begin(), scene->Roots().end())) root->SetActive(false);
    rt::Scenes::Unload(*scene);
}

void LoadingSceneProgress::AddOperation(std::shared_ptr<rt::SceneLoad> operation, std::string name) {
    loadings.push_back({std::move(operation), std::move(name)});
}

float LoadingSceneProgress::GetProgress() const {
    if (loadings.empty()) return 1;
    float sum = 0;
    for (const Loading& loading : loadings) sum += loading.operation->Progress();
    return sum / static_cast<float>(loadings.size());
}

void LoadingSceneProgress::UnloadAll() const {
    for (const auto& [operation, name] : loadings) {
        rt::Log::Info(operation->IsDone() ? "unload now {0}" : "unload wait for {0}", name);
        operation->Release();
        operation->WhenDone(HideAndUnload);
    }
}
