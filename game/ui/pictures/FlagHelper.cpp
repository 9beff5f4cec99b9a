/*
 * Finds sprites by atlas and name, and holds on to an atlas once it is loaded, so that later calls
 * skip the loading.
 */
#include "game/ui/pictures/FlagHelper.h"

#include <map>
#include <string>

#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

rt::Static<std::map<std::string, std::shared_ptr<rt::SpriteAtlas>>> keptAtlases;

/// Lists ask for a flag in every row; the resources would let the atlas go in between.
std::shared_ptr<rt::SpriteAtlas> KeptAtlas(std::string_view name) {
    auto& atlas = (*keptAtlases)[std::string(name)];
    // A failed load leaves an empty entry, so the next call tries again.
    if (!atlas) atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(name, false);
    return atlas;
}

}   // namespace

std::shared_ptr<rt::Sprite> FlagHelper::GetSprite(std::string_view atlasName, std::string_view spriteName) {
    const auto atlas = KeptAtlas(atlasName);
    // A missing atlas and a missing sprite end alike: a warning and null.
    auto sprite = atlas ? atlas->Find(spriteName) : nullptr;
    if (!sprite) rt::Log::Warning("cant get :{0} from altas:{1}", spriteName, atlasName);   // sic
    return sprite;
}

std::shared_ptr<rt::Sprite> FlagHelper::GetGuildBadge(std::string_view name) {
    auto badge = GetSprite(guildBadgeAltasName, name);
    // An unknown name leaves its warning first. Null comes back if England's is missing too.
    return badge ? badge : GetSprite(guildBadgeAltasName, "England");
}

std::vector<std::shared_ptr<rt::Sprite>> FlagHelper::GetAllSprites(std::string_view atlasName) {
    std::vector<std::shared_ptr<rt::Sprite>> sprites;
    // Without the atlas the list stays empty.
    if (const auto atlas = KeptAtlas(atlasName))
        for (const auto& [name, sprite] : atlas->Sprites()) sprites.push_back(atlas->Find(name));
    return sprites;
}
