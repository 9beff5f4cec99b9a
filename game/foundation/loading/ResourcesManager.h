#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/foundation/loading/ResLoader.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Routine.h"

namespace rt {
class Sprite;
class SpriteAtlas;
class Texture;
}   // namespace rt

namespace Common {

/// Where game code asks for assets by path: windows, tables, sounds, atlases, single sprites.
///
/// The loader screen calls `Initialize` once; a frame later bundles answer. Before that, and for what no
/// bundle holds, built-in files do. A missing asset is none and one line in the log, never an error for the
/// caller. Caches keep nothing alive. Main thread.
class ResourcesManager : public Singleton<ResourcesManager> {
public:
    ResourcesManager();
    ~ResourcesManager();

    void Initialize();
    bool Initialized() const { return inited; }
    /// Tells whether it worked. A listener added after the initialisation is never called.
    Event<bool> OnInitialized;

    void SetExternalAssetBundleLoader(ExternalAssetBundleLoader* l);
    void SetRemoteAssetBundleLoader(RemoteAssetBundleLoader* l);

    /// `T` is any `rt::Asset`, or `rt::Texture`.
    template <class T>
    std::shared_ptr<T> Load(std::string_view path) {
        if constexpr (std::is_same_v<T, rt::Texture>)
            return LoadTexture(path);
        else
            return std::dynamic_pointer_cast<T>(LoadAsset(typeid(T), path));
    }
    std::shared_ptr<rt::Template> LoadPrefab(std::string_view path);
    bool IsFileExist(std::string_view filepath);
    std::vector<std::string> SearchAllFilesInPath(std::string_view bundleName);
    /// Asking loads its bundle. It fetches no pack that nobody has requested.
    bool CheckAssetIsReady(std::string_view assetName);
    std::string GetAssetLoadDiagnostics(std::string_view assetName);

    static std::string GetAtlasPath(std::string_view name);
    std::shared_ptr<rt::SpriteAtlas> LoadSpriteAtlas(std::string_view name);
    std::shared_ptr<rt::SpriteAtlas> GetSpriteAtlas(std::string_view name, bool localize);
    /// Like `CheckAssetIsReady`, by the atlas's name.
    bool PreloadAtlas(std::string_view name);

    std::shared_ptr<rt::Sprite> GetSprite(std::string_view Atlas, std::string_view name,
                                          bool localize = false);
    /// Its texture and its place there in shares of the texture.
    std::pair<std::shared_ptr<rt::Texture>, rt::Rect> GetSpriteTexture(
        const std::shared_ptr<rt::Sprite>& sprite);
    std::pair<std::shared_ptr<rt::Texture>, rt::Rect> GetSpriteTexture(std::string_view Atlas,
                                                                       std::string_view name);

private:
    std::shared_ptr<rt::Asset> LoadAsset(const std::type_info& kind, std::string_view path);
    std::shared_ptr<rt::Asset> LoadBuiltIn(const std::type_info& kind, std::string_view path);
    std::shared_ptr<rt::Texture> LoadTexture(std::string_view path);
    rt::Routine SkipExtract();

    std::unique_ptr<IResLoader> loader;
    bool initing = false;
    bool inited = false;
    std::map<std::string, std::weak_ptr<rt::SpriteAtlas>, std::less<>> spriteAtlasCache;
    std::map<std::pair<std::string, std::string>, std::weak_ptr<rt::Sprite>> spriteCache;   // atlas, sprite
};

}   // namespace Common
