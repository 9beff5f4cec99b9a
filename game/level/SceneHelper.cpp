// Showing, hiding and unloading.

#include "game/level/SceneHelper.h"

#include <algorithm>
#include <map>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneSetting.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/scene/Scene.h"

namespace {

// Loads scenes beside those already there and, once the last requested one has arrived, switches
// the picture in one step. LoadScenes and LoadScenesBackground pass their lists to
// LoadScenesAsync, which counts arrivals and then runs ChangeScenes or ChangeBackgroundScenes;
// these turn roots on and off through SetSceneRootActive and unload other scenes. A failed load
// leads to TellThatLoadFailed, unless the caller gave its own way out. All requests share two
// maps: the loads by path, so that two requests can wait for one load, and the first seen state of
// each root. Init makes the second map forget a scene that has been unloaded.
struct SwitchState {
    std::map<std::string, std::map<int, bool>> sceneRootObjectsActivable;   // by scene, by the root's id
    std::map<std::string, std::shared_ptr<rt::SceneLoad>> running;          // by path
};
rt::Static<SwitchState> switches;

/// The loads of one request.
struct Arrivals {
    // Starts at the number of requested paths, those already loaded included. With two paths of
    // which the first is there, it goes from 2 to 1 at once and to 0 when the second arrives, so
    // the switch cannot happen early.
    size_t missing = 0;
    // Empty as long as nothing has failed; with several failures, the last one to come in.
    std::string failedPath;
};

/// A copy: showing a scene may load or unload others.
std::vector<rt::Ref<rt::Scene>> LoadedScenes() {
    std::vector<rt::Ref<rt::Scene>> scenes;
    for (int place = 0; place < rt::Scenes::Count(); ++place) scenes.emplace_back(rt::Scenes::At(place));
    return scenes;
}

// Compares the end of the scene's path. Empty entries are skipped because every string ends with
// an empty one, and such an entry would match all scenes.
bool IsNamed(const rt::Scene& scene, const SceneHelper::Paths& paths) {
    return std::ranges::any_of(
        paths, [&](const std::string& path) { return !path.empty() && scene.Path().ends_with(path); });
}

bool HasPart(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

void MakeActive(std::string_view path) {
    if (rt::Scene* scene = rt::Scenes::Find(path)) rt::Scenes::SetActive(*scene);
}

/// A second request joins the load that runs.
std::shared_ptr<rt::SceneLoad> StartLoad(const std::string& path) {
    // Finished loads stay in the map until ForgetLeftScenes, so an entry may be a done one; it is
    // then replaced by a new load.
    std::shared_ptr<rt::SceneLoad>& load = switches->running[path];
    if (!load || load->IsDone()) load = rt::Scenes::Load(path, rt::Scenes::Mode::Additive);
    return load;
}

/// The map can do without them.
void PreloadAtlas(const char* atlas, const char* failure) {
    try {
        Common::ResourcesManager::Instance().PreloadAtlas(atlas);
    } catch (const std::exception&) {
        rt::Log::Error("{0}", failure);
    }
}

}   // namespace

void SceneHelper::Init() {
    // The record goes only when no scene of that path is left. A scene loaded again then has the
    // state of its roots recorded afresh.
    rt::Scenes::Unloaded().Add({nullptr, [](const std::string& path) {
                                    if (!rt::Scenes::Find(path))
                                        switches->sceneRootObjectsActivable.erase(path);
                                }});
}

SceneHelper::Progress SceneHelper::LoadScenes(const Paths& loads, const Paths& hides, Done completed,
                                              const Paths& keeps) {
    PreloadAtlas("LevelTourExtra", "load SpriteAtlasLevelTourExtra failed");
    PreloadAtlas("GloryRoom", "load GloryRoom failed");
    // The lists are captured by value: the loads may finish long after the caller's temporaries
    // are gone. The switch comes before `completed`, which can therefore rely on the new scenes
    // being shown.
    return LoadScenesAsync(loads, [=] {
        ChangeScenes(loads, hides, keeps);
        if (completed) completed();
    });
}

SceneHelper::Progress SceneHelper::LoadScenesBackground(const Paths& loads, const std::string& foreground,
                                                        Done completed) {
    return LoadScenesAsync(loads, [=] {
        ChangeBackgroundScenes(loads, foreground);
        if (completed) completed();
    });
}

SceneHelper::Progress SceneHelper::LoadScenesAsync(const Paths& loads, Done completed, bool loadBackground,
                                                   Done failed) {
    // With an empty list nothing would ever arrive, and neither `completed` nor `failed` would be
    // called.
    RT_ASSERT(!loads.empty());
    const auto progress = std::make_shared<LoadingSceneProgress>();
    const auto arrivals = std::make_shared<Arrivals>(Arrivals{loads.size(), {}});
    // Runs once per path. A failure does not end the request at once: the outcome is decided when
    // the last path has reported, so no load of this request is still under way when its scenes
    // are unloaded.
    const auto arrived = [=](const std::string& path, bool isThere) {
        if (!isThere) arrivals->failedPath = path;
        // Also hides a scene that was loaded before the call. ChangeScenes can bring it back,
        // since the state of its roots is recorded before they go off.
        if (isThere && loadBackground) SetSceneRootActive(path, false);
        if (--arrivals->missing > 0) return;
        if (arrivals->failedPath.empty()) return completed ? completed() : void();
        // `progress` knows just the loads added below, so scenes that were there before the
        // request are not in it.
        progress->UnloadAll();
        failed ? failed() : TellThatLoadFailed(arrivals->failedPath);
    };
    for (const std::string& path : loads) {
        if (rt::Scenes::Find(path)) {
            arrived(path, true);
            continue;
        }
        const auto load = StartLoad(path);
        progress->AddOperation(load, path);
        load->WhenDone({nullptr, [=](rt::Scene* const& scene) { arrived(path, scene != nullptr); }});
    }
    return progress;
}

bool SceneHelper::IsLoading() {
    return std::ranges::any_of(switches->running, [](const auto& entry) { return !entry.second->IsDone(); });
}

void SceneHelper::ForgetLeftScenes() {
    // Entries of running loads stay, as do those whose scene is still loaded.
    std::erase_if(switches->running, [](const auto& entry) {   // a load holds its scene's template
        return entry.second->IsDone() && !rt::Scenes::Find(entry.first);
    });
}

// The fallbacks end by themselves: an area that fails leads to the map, and a map that fails leads
// to the start page, not to another try at the map. Windows are closed first and the alert is
// opened last, so that it is not closed with them.
void SceneHelper::TellThatLoadFailed(const std::string& path) {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    windows.CloseAllWindow(false);
    const bool isMap = path == ScenePath::LevelTour || path == ScenePath::MainMenu;
    const bool isReward = path == ScenePath::OpenTourChest || path == ScenePath::CardCollectionOpen;
    if (isMap)   // then the start page is all that is left
        rt::Scenes::Load(ScenePath::MainMenuSimple, rt::Scenes::Mode::Only);
    else if (isReward)   // it stays due; the settlement would open it again at once
        LoadScenes({ScenePath::LevelTour}, {ScenePath::Stadiums});
    else
        SwitchToLevelSelect();
    // The text gets the last part of the path: "Scenes/UI/PvP" gives "PvP". Without a slash,
    // `rfind` gives npos, adding 1 wraps to 0, and the whole path is used.
    windows.OpenWindow(Common::WindowID::Win_AlertBox,
                       Win_AlertBox::AlertBoxParameter{.Title = "alert_title",
                                                       .Content = "scene_missing",
                                                       .ContentParam = path.substr(path.rfind('/') + 1)});
}

// `loads` wins over `keeps`, and `keeps` over `hides`. Kept scenes are not touched, whether their
// roots are on or off. `loads` and `keeps` match the end of a path, `hides` any part of it.
void SceneHelper::ChangeScenes(const Paths& loads, const Paths& hides, const Paths& keeps) {
    rt::PageTurn::Begin();
    for (const rt::Ref<rt::Scene>& scene : LoadedScenes()) {
        if (!scene || !scene->IsLoaded()) continue;
        const bool isShown = IsNamed(*scene, loads);
        if (!isShown && IsNamed(*scene, keeps)) continue;
        SetSceneRootActive(scene.Get(), isShown);
        const auto fits = [&](const std::string& part) { return HasPart(scene->Path(), part); };
        // Asked again because turning the roots off may already have caused the scene to be
        // unloaded.
        if (!isShown && scene->IsLoaded() && std::ranges::none_of(hides, fits)) rt::Scenes::Unload(*scene);
    }
    MakeActive(loads.at(0));
}

void SceneHelper::ChangeBackgroundScenes(const Paths& loads, std::string_view foreground) {
    for (const rt::Ref<rt::Scene>& scene : LoadedScenes()) {
        if (!scene || !scene->IsLoaded()) continue;
        // Tested before the stadium rule, so that a stadium among `loads` is shown and not
        // unloaded. Scenes that fit neither test stay as they are.
        if (IsNamed(*scene, loads))
            SetSceneRootActive(scene.Get(), true);
        else if (HasPart(scene->Path(), ScenePath::Stadiums))
            rt::Scenes::Unload(*scene);
    }
    MakeActive(foreground);
}

void SceneHelper::SetSceneRootActive(std::string_view path, bool active) {
    for (const rt::Ref<rt::Scene>& scene : LoadedScenes())
        if (scene && scene->Path() == path) SetSceneRootActive(scene.Get(), active);
}

void SceneHelper::SetSceneRootActive(rt::Scene* scene, bool active) {
    if (!scene) return rt::Log::Warning("scene is not valid");
    const std::string path = scene->Path();
    // A copy, since switching one root may add or remove others.
    for (const auto& root : std::vector<rt::Ref<rt::Object>>(scene->Roots().begin(), scene->Roots().end())) {
        if (!root) continue;
        // `try_emplace` stores the state at the first call and afterwards only reads it. With A on
        // and B off at first sight, hiding turns A off, and showing turns on A but not B. Reading
        // the present state instead would find A off and leave it so.
        const bool wasOn =
            switches->sceneRootObjectsActivable[path].try_emplace(root->Id(), root->IsActive()).first->second;
        if (HasPart(root->Name(), "Locker_room_") || HasPart(root->Name(), "fireworks")) continue;
        root->SetActive(active && wasOn);
    }
}

void SceneHelper::UnLoadScene(std::string_view path) {
    for (const rt::Ref<rt::Scene>& scene : LoadedScenes())
        if (scene->Path() == path) rt::Scenes::Unload(*scene);
}

void SceneHelper::UnloadScnesExcept(const Paths& kept) {
    for (const rt::Ref<rt::Scene>& scene : LoadedScenes())
        if (!IsNamed(*scene, kept)) rt::Scenes::Unload(*scene);
}

// The folder is cut only at the start, so a path already in load form comes back unchanged.
std::string SceneHelper::FullScenePathToLoadPath(std::string_view assetPath) {
    constexpr std::string_view folder = "Assets/";
    if (assetPath.starts_with(folder)) assetPath.remove_prefix(folder.size());
    return rt::Replace(assetPath, ".json", "");
}

void SceneHelper::DisableStadiumCameras() {
    const rt::Scene* stadium = rt::Scenes::Find(SceneSetting::currentStadiumName());
    if (!stadium) return;
    // Turns off the objects that carry the cameras, so whatever else sits on them goes off too.
    for (const rt::Object* root : stadium->Roots())
        for (rt::Camera* camera : root->AllBelow<rt::Camera>(true)) camera->Owner().SetActive(false);
}
