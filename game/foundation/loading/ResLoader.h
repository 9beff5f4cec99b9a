#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "game/foundation/Event.h"
#include "runtime/scene/Asset.h"

namespace rt {
class Bundle;
class Template;
}   // namespace rt

namespace Common {

/// Finds assets by their full path, "Assets/GameData/...". No call fails: what is missing is none.
class IResLoader {
public:
    virtual ~IResLoader() = default;

    /// Tells `callBack` true once assets can be loaded.
    virtual void Initialize(const Event<bool>& callBack) = 0;
    virtual std::shared_ptr<rt::Asset> Load(const std::type_info& kind, std::string_view path) = 0;
    template <class T>
    std::shared_ptr<T> Load(std::string_view path) {
        return std::dynamic_pointer_cast<T>(Load(typeid(T), path));
    }
    virtual std::shared_ptr<rt::Template> LoadPrefab(std::string_view path) = 0;
    virtual bool IsFileExist(std::string_view filepath) = 0;
    virtual std::vector<std::string> GetAllFilesInPath(std::string_view bundleName) = 0;
    /// Asking loads its bundle, or starts to fetch its pack.
    virtual bool CheckAssetIsReady(std::string_view assetName) = 0;
    virtual std::string GetAssetLoadDiagnostics(std::string_view assetName) = 0;
};

/// Which pack a bundle from outside the package comes in.
enum class RemotePackType { install_time, fast_follow, on_demand };

// Both bring bundles that are no files of the package. Names carry the bundles' file ending.

class ExternalAssetBundleLoader {
public:
    virtual ~ExternalAssetBundleLoader() = default;
    virtual std::shared_ptr<rt::Bundle> Load(std::string_view bundleName) = 0;
    virtual bool isExist(std::string_view bundleName) = 0;
};

class RemoteAssetBundleLoader {
public:
    virtual ~RemoteAssetBundleLoader() = default;
    /// None while it is on its way: ask again.
    virtual std::shared_ptr<rt::Bundle> Load(std::string_view bundleName, RemotePackType type) = 0;
    virtual bool isExist(std::string_view bundleName) = 0;
};

}   // namespace Common
