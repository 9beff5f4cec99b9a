#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/loading/ResLoader.h"

namespace Common {

/// Which bundle holds which asset. Written by the content build.
class AssetsManifest : public rt::Asset {
public:
    /// Throws `rt::DataError`.
    static std::shared_ptr<AssetsManifest> Read(std::string_view text, std::string_view file);

    // Names with or without their file ending
    bool IsRemote(std::string_view bundleName) const;
    RemotePackType GetRemotePackType(std::string_view bundleName) const;

    std::vector<std::string> bundles;                      // a place in this list is a bundle index
    std::map<std::string, int, std::less<>> rest2Bundle;   // asset path to bundle index
    std::vector<int> external;
    std::map<int, int> remote;   // bundle index to pack type

private:
    int RemoteIndex(std::string_view bundleName) const;   // -1 = none
};

struct AssetBundleInfo {
    std::shared_ptr<rt::Bundle> m_AssetBundle;
    int m_ReferencedCount = 0;
};

/// Loads assets from the bundles of the package and, through two pluggable loaders, from bundles that come
/// from outside it. Bundles stay loaded. One that could not be loaded is tried again at the next request: so
/// a pack that is still on its way is found later.
class AssetBundleLoader : public IResLoader {
public:
    static constexpr const char* ManifestPath = "Assets/Manifest.asset";
    /// Ending of bundle files. The content build uses the same.
    static constexpr std::string_view fileEnding = ".package";
    static std::string StripEnding(std::string_view bundleName);

    void Initialize(const Event<bool>& callBack) override;
    using IResLoader::Load;
    std::shared_ptr<rt::Asset> Load(const std::type_info& kind, std::string_view path) override;
    std::shared_ptr<rt::Template> LoadPrefab(std::string_view path) override;
    bool IsFileExist(std::string_view filepath) override;
    std::vector<std::string> GetAllFilesInPath(std::string_view bundleName) override;
    bool CheckAssetIsReady(std::string_view assetName) override;
    std::string GetAssetLoadDiagnostics(std::string_view assetName) override;

    void SetExternalAssetBundleLoader(ExternalAssetBundleLoader* loader) {
        externalAssetBundleLoader = loader;
    }
    void SetRemoteAssetBundleLoader(RemoteAssetBundleLoader* loader) { remoteAssetBundleLoader = loader; }

    /// Empty when no bundle holds it, or its bundle is not to be had.
    std::string GetAssetBundleName(std::string_view path);
    std::shared_ptr<rt::Bundle> LoadAssetBundle(std::string_view abname);
    void LoadDependencies(std::string_view name);
    std::string GetRealAssetPath(std::string_view abName);   // empty when unknown
    AssetBundleInfo* GetLoadedAssetBundle(std::string_view abName);
    /// Thorough: assets that nobody holds any more are gone at once, which is always so here.
    void UnloadAssetBundle(std::string_view abName, bool isThorough);

    bool Holds(std::string_view path) const;   // listed for a bundle, loaded or not

private:
    void Diagnose(std::string_view assetName, std::string& line);

    std::string folder;   // of the bundle files, with "/"
    std::vector<std::string> m_AllManifest;
    std::map<std::string, std::vector<std::string>, std::less<>> dependencies;
    bool hasDependencies = false;
    std::map<std::string, AssetBundleInfo, std::less<>> m_LoadedAssetBundles;
    std::vector<std::string> loading;   // bundles whose dependencies are being loaded now
    ExternalAssetBundleLoader* externalAssetBundleLoader = nullptr;
    RemoteAssetBundleLoader* remoteAssetBundleLoader = nullptr;
    std::shared_ptr<AssetsManifest> assetManifest;
};

}   // namespace Common
