#include "game/ui/pictures/FlagHelper.h"

#include "game/foundation/ResourcesManager.h"
#include "runtime/core/Log.h"

std::shared_ptr<rt::Sprite> FlagHelper::GetSprite(std::string_view atlasName, std::string_view spriteName) {
    const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(atlasName, false);
    auto sprite = atlas ? atlas->Find(spriteName) : nullptr;
    if (!sprite) rt::Log::Warning("cant get :{0} from altas:{1}", spriteName, atlasName);   // sic
    return sprite;
}

std::shared_ptr<rt::Sprite> FlagHelper::GetGuildBadge(std::string_view name) {
    auto badge = GetSprite(guildBadgeAltasName, name);
    return badge ? badge : GetSprite(guildBadgeAltasName, "England");
}

std::vector<std::shared_ptr<rt::Sprite>> FlagHelper::GetAllSprites(std::string_view atlasName) {
    std::vector<std::shared_ptr<rt::Sprite>> sprites;
    if (const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas(atlasName, false))
        for (const auto& [name, sprite] : atlas->Sprites()) sprites.push_back(atlas->Find(name));
    return sprites;
}
