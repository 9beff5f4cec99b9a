#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/foundation/Singleton.h"

namespace rt {
class Sprite;
class SpriteAtlas;
class Texture;
}   // namespace rt

/// Keeps the pictures that kits, flags and banners are made of, so that each is loaded once. The match
/// empties it: the temporary ones after loading, all when it is left.
class TexturePool : public Common::Singleton<TexturePool> {
public:
    /// None, and a log line, when it is missing; the next call tries again.
    std::shared_ptr<rt::Texture> LoadTexture2D(const std::string& path, bool preserve);
    static std::shared_ptr<rt::Texture> Loader(const std::string& path, bool preserve) {
        return Instance().LoadTexture2D(path, preserve);
    }
    /// Its atlas stays with the temporary pictures.
    std::shared_ptr<rt::Sprite> LoadSprite(const std::string& atlas, const std::string& name);
    void ClearPool(bool clearAll);

private:
    std::map<std::string, std::shared_ptr<rt::Texture>> tempCache, preserveCache;
    std::map<std::string, std::shared_ptr<rt::SpriteAtlas>> atlases;
};
