/*
 * Names two atlases and looks up sprites in them, or in another one that the caller names.
 */
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "runtime/ui/Sprite.h"

/// Sprites of nations and guilds.
class FlagHelper {
public:
    static constexpr const char* nationAltasName = "NationIcons";      // sic
    static constexpr const char* guildBadgeAltasName = "GuildBadge";   // sic

    // Has no substitute: an unknown nation gives null and a warning.
    static std::shared_ptr<rt::Sprite> GetNationSprite(std::string_view name) {
        return GetSprite(nationAltasName, name);
    }
    /// Unknown ones get England's.
    static std::shared_ptr<rt::Sprite> GetGuildBadge(std::string_view name);
    static std::shared_ptr<rt::Sprite> GetSprite(std::string_view atlasName, std::string_view spriteName);
    // In the order of the atlas's own list; empty if the atlas cannot be had.
    static std::vector<std::shared_ptr<rt::Sprite>> GetAllSprites(std::string_view atlasName);
    static std::vector<std::shared_ptr<rt::Sprite>> GetAllBadges() {
        return GetAllSprites(guildBadgeAltasName);
    }
};
