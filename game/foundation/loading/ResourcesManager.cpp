/*
 * Finds assets by path, first through the bundle loader and then among the built-in files, and
 * remembers atlases and sprites through weak pointers. Initialize starts the coroutine
 * SkipExtract, which creates the loader; until then loader is null, so the methods test it before
 * use. A sprite request runs from GetSprite through LoadSpriteAtlas and the generic Load to
 * LoadAsset, where the path is checked.
 */
#include "game/foundation/loading/ResourcesManager.h"

#include "game/foundation/MonoHelper.h"
#include "game/foundation/data/Csv.h"
#include "game/foundation/loading/AssetBundleLoader.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Sprite.h"

namespace Common {

namespace {

/// Remote texts become parts of paths. One that would lead elsewhere counts as missing.
bool StaysInContent(std::string_view path) {
    // The test works on plain text, so any two dots in a row are refused: "a/../b" and also
    // "a..b". A colon could begin a drive or an address.
    const bool isRooted = path.starts_with('/') || path.find(':') != std::string_view::npos;
    if (!isRooted && path.find("..") == std::string_view::npos && path.find('\\') == std::string_view::npos)
        return true;
    rt::Log::Error("refused path {0}", path);
    return false;
}

/// "atlas#sprite" lies in the file of the atlas.
std::string_view FileOf(std::string_view path) {
    // "shop#coin" gives "shop"; without a '#', find returns npos and the whole path stays.
    return path.substr(0, path.find('#'));
}

}   // namespace

ResourcesManager::ResourcesManager() = default;
ResourcesManager::~ResourcesManager() = default;

void ResourcesManager::Initialize() {
    // Calls during or after the setup do nothing, so one loader is made.
    if (initing || inited) return;
    initing = true;
    MonoHelper::StartCoroutine(SkipExtract());
}

rt::Routine ResourcesManager::SkipExtract() {
    co_await rt::NextFrame();
    loader = std::make_unique<AssetBundleLoader>();
    initing = false;
    inited = true;   // listeners load assets
    // The answer is dropped; the call counts for the loading it sets off.
    Util::FetchTablesWith([](const std::string& path) { Instance().CheckAssetIsReady(path); });
    loader->Initialize(OnInitialized);
    OnInitialized.Clear();
}

void ResourcesManager::SetExternalAssetBundleLoader(ExternalAssetBundleLoader* l) {
    // Before SkipExtract has made the loader the cast yields null and l is dropped, so this has to
    // be called after the initialisation.
    if (auto* bundles = dynamic_cast<AssetBundleLoader*>(loader.get()))
        bundles->SetExternalAssetBundleLoader(l);
}
void ResourcesManager::SetRemoteAssetBundleLoader(RemoteAssetBundleLoader* l) {
    if (auto* bundles = dynamic_cast<AssetBundleLoader*>(loader.get()))
        bundles->SetRemoteAssetBundleLoader(l);
}

std::shared_ptr<rt::Asset> ResourcesManager::LoadBuiltIn(const std::type_info& kind, std::string_view path) {
    if (auto asset = rt::Assets::FindLoaded(kind, path)) return asset;
    const auto* bundles = dynamic_cast<AssetBundleLoader*>(loader.get());
    // A path that a bundle holds is not looked for among the built-in files, even if the bundle
    // has just failed to give it. The file test needs the part before '#', while the load below
    // gets the full path.
    if ((bundles && bundles->Holds(path)) || !rt::Content::Has(FileOf(path))) return nullptr;
    return rt::Assets::Load(kind, path);
}

std::shared_ptr<rt::Asset> ResourcesManager::LoadAsset(const std::type_info& kind, std::string_view path) {
    if (StaysInContent(path)) {
        if (auto asset = loader ? loader->Load(kind, path) : nullptr) return asset;
        if (auto asset = LoadBuiltIn(kind, path)) return asset;
    }
    if (!loader && path.starts_with("Assets/"))
        rt::Log::Error(
            "ResourcesManager not initialied then can only load file in Resources so failed on {0}", path);
    else
        rt::Log::Error("failed to load {0}", path);
    return nullptr;
}

std::shared_ptr<rt::Template> ResourcesManager::LoadPrefab(std::string_view path) {
    if (StaysInContent(path)) {
        if (auto found = loader ? loader->LoadPrefab(path) : nullptr) return found;
        // The unchecked cast relies on LoadBuiltIn giving an asset of the kind asked for.
        if (auto found = LoadBuiltIn(typeid(rt::Template), path))
            return std::static_pointer_cast<rt::Template>(found);
    }
    rt::Log::Error("failed to load template {0}", path);
    return nullptr;
}

// The file is asked for as a sprite, and the texture is the picture behind it.
std::shared_ptr<rt::Texture> ResourcesManager::LoadTexture(std::string_view path) {
    const auto whole = Load<rt::Sprite>(path);
    return whole ? whole->Picture() : nullptr;
}

bool ResourcesManager::IsFileExist(std::string_view filepath) {
    return loader && loader->IsFileExist(filepath);
}

std::vector<std::string> ResourcesManager::SearchAllFilesInPath(std::string_view bundleName) {
    return loader ? loader->GetAllFilesInPath(bundleName) : std::vector<std::string>();
}

bool ResourcesManager::CheckAssetIsReady(std::string_view assetName) {
    return loader && loader->CheckAssetIsReady(assetName);
}

std::string ResourcesManager::GetAssetLoadDiagnostics(std::string_view assetName) {
    return loader ? loader->GetAssetLoadDiagnostics(assetName) : "resourceLoader=null";
}

/// The atlases of the other style are the simple ones under a second name.
std::string ResourcesManager::GetAtlasPath(std::string_view name) {
    // "NormalShop" becomes "Assets/GameData/SpriteAtlas/SimpleShop.spriteatlas".
    return rt::Format("Assets/GameData/SpriteAtlas/{0}.spriteatlas", rt::Replace(name, "Normal", "Simple"));
}

std::shared_ptr<rt::SpriteAtlas> ResourcesManager::LoadSpriteAtlas(std::string_view name) {
    // The key is the name as asked, before GetAtlasPath changes it, so "NormalShop" and
    // "SimpleShop" have an entry each for the same file.
    if (const auto found = spriteAtlasCache.find(name); found != spriteAtlasCache.end()) {
        if (auto atlas = found->second.lock()) return atlas;
        spriteAtlasCache.erase(found);
    }
    auto atlas = Load<rt::SpriteAtlas>(GetAtlasPath(name));
    // A failed load stores an empty pointer, which cannot be locked, so the next call tries again.
    spriteAtlasCache[std::string(name)] = atlas;
    return atlas;
}

std::shared_ptr<rt::SpriteAtlas> ResourcesManager::GetSpriteAtlas(std::string_view name, bool localize) {
    // With localize, "shop" asks for "shopEN"; the plain atlas is not tried if that one is
    // missing.
    return LoadSpriteAtlas(localize ? std::string(name) + "EN" : std::string(name));
}

bool ResourcesManager::PreloadAtlas(std::string_view name) {
    return CheckAssetIsReady(GetAtlasPath(name));
}

std::shared_ptr<rt::Sprite> ResourcesManager::GetSprite(std::string_view Atlas, std::string_view name,
                                                        bool localize) {
    // A blank name gives none before any atlas is loaded and without a line in the log.
    if (name.find_first_not_of(" \t\r\n") == std::string_view::npos) return nullptr;
    const std::pair<std::string, std::string> key{Atlas, name};
    if (const auto found = spriteCache.find(key); found != spriteCache.end()) {
        if (auto sprite = found->second.lock()) return sprite;
        spriteCache.erase(found);
    }
    const auto atlas = GetSpriteAtlas(Atlas, localize);
    if (!atlas) return nullptr;
    auto sprite = atlas->Find(name);
    spriteCache[key] = sprite;
    return sprite;
}

std::pair<std::shared_ptr<rt::Texture>, rt::Rect> ResourcesManager::GetSpriteTexture(
    const std::shared_ptr<rt::Sprite>& sprite) {
    // No sprite gives no texture and a default rectangle, so GetSprite's result can be passed on
    // unchecked.
    if (!sprite) return {};
    return {sprite->Picture(), sprite->Uv()};
}

std::pair<std::shared_ptr<rt::Texture>, rt::Rect> ResourcesManager::GetSpriteTexture(std::string_view Atlas,
                                                                                     std::string_view name) {
    return GetSpriteTexture(GetSprite(Atlas, name));
}

}   // namespace Common
