/*
 * Answers requests for team colours, pictures and shadow materials with simple results. The
 * directive at the end brings the names into every file that includes this one, so callers write
 * them without `awaited`.
 */
#pragma once

// Plain answers in place of the kit and shadow services, until those exist.

#include "game/foundation/Later.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/stadium/StadiumPicture.h"
#include "game/ui/Inks.h"
#include "runtime/draw/Material.h"
#include "runtime/text/TextDraw.h"

namespace awaited {

struct TeamAvatarHelper {
    // Both kits come back unchanged, so two of the same colour stay alike.
    static std::pair<int, int> FixTeamMyOppClothColor(int mine, int theirs, bool) { return {mine, theirs}; }
    static std::pair<rt::Color, rt::Color> GetTeamFlagColor(int kit) {
        // The last four digits pick the club: kit 20015 looks for `AvatarId` 15. The first match
        // that has flag colours wins; without one, both colours are default ones.
        for (const auto& club : PZ::GameData::Loaded().Clubs)
            if (club.AvatarId == kit % 10000 && club.TourFlagColor) return *club.TourFlagColor;
        return {};
    }
    static std::pair<rt::Color, rt::Color> GetTeamCoatShortColor(int kit) { return GetTeamFlagColor(kit); }
};
struct TexturePool {
    static std::shared_ptr<rt::Texture> LoadTexture2D(std::string_view path, bool) {
        return StadiumPicture(path);
    }
};
struct PlayerAppearanceTool {
    static std::shared_ptr<rt::Texture> CombineNameNumberTexture(int, int) {
        // Callers get a null texture and have to cope with it.
        Common::Later("PlayerAppearanceTool::CombineNameNumberTexture");
        return nullptr;
    }
};
struct RenderTextToTexture {
    struct Parameter {
        bool sloganFont, EnableOutLine;
        int fontSize;
        rt::Vec2 OutlineDistance;
    };
    // The parameter is ignored: font and size are fixed, and the texture is as large as the
    // unwrapped line of text.
    static std::shared_ptr<rt::Texture> GetTexture(const std::string& text, const Parameter*) {
        const rt::TextLayout layout(text, {.font = "headline", .size = 120, .wrap = false});
        return std::make_shared<rt::Texture>(
            rt::TextImage(layout, static_cast<int>(layout.Size().x), static_cast<int>(layout.Size().y)),
            rt::TextureOptions{.mips = true});
    }
};
struct CastPlaneShadow {
    // Empty, so a loop over the materials does nothing.
    static std::vector<std::shared_ptr<rt::Material>> shareMaterials() { return {}; }
};

}   // namespace awaited
using namespace awaited;
