/*
 * Finds the bundle that holds an asset, opens it together with the bundles it needs, and then lets
 * the runtime load the asset by its path. `Initialize` must come first: it reads the dependency
 * list and then the manifest that maps paths to bundles. Requests go through `GetAssetBundleName`,
 * which turns a path into a bundle name, and `LoadAssetBundle`, which answers from the record of
 * loaded bundles or opens a new one. The external and remote loaders take part in both steps when
 * they are set.
 */
#include "game/foundation/loading/AssetBundleLoader.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Registry.h"
#include "runtime/scene/Template.h"

namespace Common {

namespace {

// Records and files go by the name with its ending. A name that already has it is left alone, so
// this may be applied twice.
std::string WithEnding(std::string_view name) {
    return std::string(name) +
           std::string(name.ends_with(AssetBundleLoader::fileEnding) ? "" : AssetBundleLoader::fileEnding);
}

constexpr const char* templateEnding = ".json";

const char* Word(bool value) {
    return value ? "True" : "False";
}

bool IsScene(std::string_view path) {
    return path.starts_with("Scenes/") || path.starts_with("TimeLineResources/");
}

/// Scene paths carry no ending in code.
std::vector<std::string> ScenesOf(const rt::Bundle& bundle) {
    std::vector<std::string> scenes;
    for (const std::string& path : bundle.Paths())
        if (IsScene(path)) scenes.push_back(path.substr(0, path.rfind('.')));
    return scenes;
}

}   // namespace

// Manifest

std::shared_ptr<AssetsManifest> AssetsManifest::Read(std::string_view text, std::string_view file) {
    try {
        const auto json = nlohmann::json::parse(text);
        auto manifest = std::make_shared<AssetsManifest>();
        json.at("bundles").get_to(manifest->bundles);
        json.at("external").get_to(manifest->external);
        for (const auto& [path, index] : json.at("rest2Bundle").items()) manifest->rest2Bundle[path] = index;
        // JSON keys are texts, so the bundle index has to be converted back to a number.
        for (const auto& [index, type] : json.at("remote").items()) manifest->remote[rt::ToInt(index)] = type;
        return manifest;
    } catch (const nlohmann::json::exception& error) {
        // Broken JSON, a missing entry and a wrong type all leave as `rt::DataError` with the
        // file's name.
        throw rt::DataError(file, error.what());
    }
}

int AssetsManifest::RemoteIndex(std::string_view bundleName) const {
    // The list is compared with the bare name, so "shop.package" finds the entry "shop".
    const auto found = std::find(bundles.begin(), bundles.end(), AssetBundleLoader::StripEnding(bundleName));
    const int index = int(found - bundles.begin());
    return found != bundles.end() && remote.contains(index) ? index : -1;
}

bool AssetsManifest::IsRemote(std::string_view bundleName) const {
    return RemoteIndex(bundleName) >= 0;
}

RemotePackType AssetsManifest::GetRemotePackType(std::string_view bundleName) const {
    const int index = RemoteIndex(bundleName);
    // A bundle that is not remote is reported as `on_demand`; ask `IsRemote` to tell the two
    // apart.
    return index < 0 ? RemotePackType::on_demand : static_cast<RemotePackType>(remote.at(index));
}

// Loader

std::string AssetBundleLoader::StripEnding(std::string_view bundleName) {
    if (bundleName.ends_with(fileEnding)) bundleName.remove_suffix(fileEnding.size());
    return std::string(bundleName);
}

// The callback gets true even when reading the lists failed, so it means "finished", not
// "everything was found". After a failure without a manifest, lookups give empty names and `Load`
// returns null.
void AssetBundleLoader::Initialize(const Event<bool>& callBack) {
    m_LoadedAssetBundles.clear();
    folder = rt::Folders::Data() + "/bundles/";
    try {
        if (const auto bundle = rt::Bundle::Open(folder + "bundles")) {
            const auto json = nlohmann::json::parse(bundle->Read("AssetBundleManifest"));
            for (const auto& [name, needs] : json.items()) {
                m_AllManifest.push_back(name);
                dependencies[name] = needs.get<std::vector<std::string>>();
            }
            // Set before "bundleinfo" is loaded, because `LoadAssetBundle` goes through
            // `LoadDependencies`, which logs an error while this is false.
            hasDependencies = true;
        }
        if (const auto bundle = LoadAssetBundle("bundleinfo"))
            assetManifest = AssetsManifest::Read(bundle->Read(ManifestPath), ManifestPath);
    } catch (const std::exception& error) {
        rt::Log::Error("bundle list: {0}", error.what());   // built-in files still answer
    }
    callBack.Invoke(true);
}

std::shared_ptr<rt::Asset> AssetBundleLoader::Load(const std::type_info& kind, std::string_view path) {
    const std::string name = GetAssetBundleName(path);
    // The bundle has to be open before the next call, which is given only the asset's path. Bundle
    // names are put in lower case here and in `CheckAssetIsReady`, so that both use the same
    // record.
    if (name.empty() || !LoadAssetBundle(rt::ToLower(name))) return nullptr;
    return rt::Assets::Load(kind, path);
}

std::shared_ptr<rt::Template> AssetBundleLoader::LoadPrefab(std::string_view path) {
    // "Shop/Panel" is asked for as "Shop/Panel.json"; a path that has the ending is kept.
    return Load<rt::Template>(path.ends_with(templateEnding + 1) ? std::string(path)
                                                                 : std::string(path) + templateEnding);
}

// Answers from the manifest and the two loaders without opening a bundle. A yes is therefore no
// promise that the bundle will open; `CheckAssetIsReady` tries that.
bool AssetBundleLoader::IsFileExist(std::string_view filepath) {
    return !GetAssetBundleName(filepath).empty();
}

std::vector<std::string> AssetBundleLoader::GetAllFilesInPath(std::string_view bundleName) {
    std::vector<std::string> paths;
    if (!assetManifest) return paths;
    for (const auto& [path, index] : assetManifest->rest2Bundle)
        if (path.find(bundleName) != std::string::npos && !path.ends_with(".meta")) paths.push_back(path);
    return paths;
}

bool AssetBundleLoader::CheckAssetIsReady(std::string_view assetName) {
    const std::string name = GetAssetBundleName(assetName);
    // Not a mere question: it loads the bundle and its dependencies, and they stay loaded.
    return !name.empty() && LoadAssetBundle(rt::ToLower(name));
}

bool AssetBundleLoader::Holds(std::string_view path) const {
    // Needs the exact path, with its ending, and does not ask the loaders whether the bundle can
    // be had.
    return assetManifest && assetManifest->rest2Bundle.contains(path);
}

std::string AssetBundleLoader::GetAssetBundleName(std::string_view path) {
    if (!assetManifest) return {};
    auto found = assetManifest->rest2Bundle.find(path);
    // Code names scenes and templates without their ending
    if (found == assetManifest->rest2Bundle.end())
        found = assetManifest->rest2Bundle.find(std::string(path) + templateEnding);
    if (found == assetManifest->rest2Bundle.end()) return {};
    const int index = found->second;
    // The index comes from a file, so it is checked before it is used as a place in the list.
    if (index < 0 || index >= std::ssize(assetManifest->bundles)) return {};
    const std::string& name = assetManifest->bundles[size_t(index)];
    const auto& external = assetManifest->external;
    const bool isExternal = std::find(external.begin(), external.end(), index) != external.end();
    // Only a loader that is set can rule a bundle out. Without one the name is returned, and
    // opening it is left to `LoadAssetBundle`.
    if (isExternal && externalAssetBundleLoader && !externalAssetBundleLoader->isExist(name)) return {};
    if (assetManifest->remote.contains(index) && remoteAssetBundleLoader &&
        !remoteAssetBundleLoader->isExist(name))
        return {};
    return name;
}

// Returns null when no source has the bundle. A dependency that fails to load does not stop the
// bundle itself from being opened.
std::shared_ptr<rt::Bundle> AssetBundleLoader::LoadAssetBundle(std::string_view abname) {
    const std::string name = WithEnding(abname);
    if (const AssetBundleInfo* loaded = GetLoadedAssetBundle(name)) return loaded->m_AssetBundle;
    rt::Log::Info("LoadFile::>> {0}", folder + name);
    LoadDependencies(name);

    std::shared_ptr<rt::Bundle> bundle;
    // The external loader is asked first, for any bundle and not just those the manifest lists as
    // external. Then comes the remote loader, for bundles listed as remote, and last the package
    // folder.
    if (externalAssetBundleLoader && externalAssetBundleLoader->isExist(name))
        bundle = externalAssetBundleLoader->Load(name);
    else if (remoteAssetBundleLoader && assetManifest && assetManifest->IsRemote(name) &&
             remoteAssetBundleLoader->isExist(name))
        bundle = remoteAssetBundleLoader->Load(name, assetManifest->GetRemotePackType(name));
    else if (rt::Files::Exists(folder + name))
        bundle = rt::Bundle::Open(folder + name);
    // Only a success is recorded, so the next request after a failure goes through the whole
    // search again.
    if (bundle) m_LoadedAssetBundles[name] = {bundle, 0};
    return bundle;
}

void AssetBundleLoader::LoadDependencies(std::string_view name) {
    if (!hasDependencies) {
        rt::Log::Error("Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()");
        return;
    }
    const auto found = dependencies.find(name);
    if (found == dependencies.end()) return;
    // A bundle is recorded only after its dependencies, so the record cannot stop a circle. If A
    // needs B and B needs A, `loading` holds A while B loads; B skips A, is recorded first, and A
    // follows.
    loading.emplace_back(name);
    for (const std::string& needed : found->second) {
        rt::Log::Info("LoadDependency {0} for {1}", needed, name);
        // Two that need each other: the first is on its way already
        if (std::find(loading.begin(), loading.end(), needed) == loading.end()) LoadAssetBundle(needed);
    }
    loading.pop_back();
}

// Turns a short bundle name into the full one that records use. "Shop" becomes "shop.package" and
// matches "ui/shop.package" by its last part; if several match, the first in the list wins. A name
// with a "/" is taken as complete and is not looked up.
std::string AssetBundleLoader::GetRealAssetPath(std::string_view abName) {
    if (abName == folder) return folder;
    const std::string name = WithEnding(rt::ToLower(abName));
    if (name.find('/') != std::string::npos) return name;
    for (const std::string& known : m_AllManifest)
        if (known.substr(known.rfind('/') + 1) == name) return known;   // npos + 1 = 0
    rt::Log::Error("GetRealAssetPath Error:>>{0}", abName);
    return {};
}

// Expects the full name with its ending. The pointer goes into the map: it stays valid while other
// bundles come and go, but not after this one is unloaded or `Initialize` runs again.
AssetBundleInfo* AssetBundleLoader::GetLoadedAssetBundle(std::string_view abName) {
    const auto found = m_LoadedAssetBundles.find(abName);
    return found == m_LoadedAssetBundles.end() ? nullptr : &found->second;
}

void AssetBundleLoader::UnloadAssetBundle(std::string_view abName, bool /*isThorough*/) {
    const std::string name = GetRealAssetPath(abName);
    rt::Log::Info("{0} assetbundle(s) in memory before unloading {1}", m_LoadedAssetBundles.size(), name);
    AssetBundleInfo* loaded = GetLoadedAssetBundle(name);
    // A record starts with a count of 0, so unless a caller has raised it, the first unload takes
    // it to -1 and removes it. With a count of 2 it takes two calls.
    if (loaded && --loaded->m_ReferencedCount <= 0) {
        // This gives up only the loader's own share: the bundle lives on while others hold its
        // pointer. Its dependencies keep their records.
        m_LoadedAssetBundles.erase(name);
        rt::Log::Info("{0} has been unloaded successfully", name);
    }
    rt::Log::Info("{0} assetbundle(s) in memory after unloading {1}", m_LoadedAssetBundles.size(), name);
}

std::string AssetBundleLoader::GetAssetLoadDiagnostics(std::string_view assetName) {
    std::string line = "resourceLoader=AssetBundleLoader";
    try {
        // The line is filled in place, so whatever was written before an exception is kept and the
        // error is added behind it.
        Diagnose(assetName, line);
    } catch (const std::exception& error) {
        line +=
            rt::Format("; assetDiagnosticError={0}: {1}", rt::detail::TypeName(typeid(error)), error.what());
    }
    return line;
}

// Writes down the steps of a lookup and stops at the first one that cannot go on, so the last
// entry shows how far it got. It opens no bundle and leaves the loaded ones as they are.
void AssetBundleLoader::Diagnose(std::string_view assetName, std::string& line) {
    line += rt::Format("; bundleDir={0}; assetManifestLoaded={1}; dependencyManifestLoaded={2}", folder,
                       Word(assetManifest != nullptr), Word(hasDependencies));
    if (!assetManifest) return;
    // Looked up exactly as given, without the second try with ".json" that `GetAssetBundleName`
    // makes.
    const auto found = assetManifest->rest2Bundle.find(assetName);
    if (found == assetManifest->rest2Bundle.end()) {
        line += "; assetMapping=missing";
        return;
    }
    const int index = found->second;
    line += rt::Format("; bundleIndex={0}", index);
    if (index < 0 || index >= std::ssize(assetManifest->bundles)) {
        line += "; assetMapping=invalidIndex";
        return;
    }
    const auto& external = assetManifest->external;
    const bool isRemote = assetManifest->remote.contains(index);
    const std::string name = WithEnding(assetManifest->bundles[size_t(index)]);
    line += rt::Format("; bundleName={0}; external={1}; remote={2}", assetManifest->bundles[size_t(index)],
                       Word(std::find(external.begin(), external.end(), index) != external.end()),
                       Word(isRemote));
    if (isRemote) line += rt::Format("; remoteType={0}", assetManifest->remote[index]);

    // A loaded bundle lives as long as its record
    const AssetBundleInfo* loaded = GetLoadedAssetBundle(name);
    line += rt::Format("; bundleCached={0}; bundleAlive={0}", Word(loaded != nullptr));
    if (loaded) {
        const std::vector<std::string> scenes = ScenesOf(*loaded->m_AssetBundle);
        std::string names;
        bool isIn = false;
        for (const std::string& scene : scenes) {
            names += (names.empty() ? "" : ", ") + scene;
            // Scene names have no ending here, so the asset name matches only without one;
            // capitals do not matter.
            isIn |= rt::ToLower(scene) == rt::ToLower(assetName);
        }
        line += rt::Format("; streamedSceneBundle={0}; containsScene={1}; bundleScenes=[{2}]",
                           Word(!scenes.empty()), Word(isIn), names);
    }
    if (!hasDependencies) return;
    line += "; dependencies=[";
    // `[]` adds an empty list for a bundle that has none. `LoadDependencies` then finds nothing to
    // load, just as it would without the entry.
    for (const std::string& needed : dependencies[name]) {
        const char* isLoaded = Word(GetLoadedAssetBundle(needed) != nullptr);
        line += rt::Format("{0}(cached={1}, alive={1}), ", needed, isLoaded);
    }
    line += "]";
}

}   // namespace Common
