/*
 * Looks a picture up by its path in one of two caches and loads it only when that cache lacks it.
 * The caller's flag picks the cache, so a path asked for with both flags has an entry in each.
 */
#include "game/avatar/kits/TexturePool.h"

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Log.h"
#include "runtime/draw/Texture.h"
#include "runtime/ui/Sprite.h"

std::shared_ptr<rt::Texture> TexturePool::LoadTexture2D(const std::string& path, bool preserve) {
    if (path.empty()) return nullptr;
    auto& cache = preserve ? preserveCache : tempCache;
    if (const auto known = cache.find(path); known != cache.end()) return known->second;
    auto texture = TeamAvatarHelper::Ships(path)
                       ? Common::ResourcesManager::Instance().Load<rt::Texture>(path)
                       : nullptr;
    // Only a success is remembered, so a missing picture is looked for and logged again at each
    // call.
    if (texture)
        cache[path] = texture;
    else
        rt::Log::Error("failed to load texture {0}", path);
    return texture;
}

std::shared_ptr<rt::Sprite> TexturePool::LoadSprite(const std::string& atlas, const std::string& name) {
    // The reference is to the map's own slot, so the load below fills the cache; a slot left empty
    // by a failed load is tried again.
    auto& kept = atlases[atlas];
    if (!kept) kept = Common::ResourcesManager::Instance().LoadSpriteAtlas(atlas);
    return kept ? kept->Find(name) : nullptr;
}

void TexturePool::ClearPool(bool clearAll) {
    // Clearing drops the pool's own hold; a picture still held elsewhere lives on.
    tempCache.clear();
    atlases.clear();
    if (clearAll) preserveCache.clear();
}
