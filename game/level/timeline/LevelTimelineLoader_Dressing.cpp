#include "game/foundation/Later.h"
#include "game/level/timeline/LevelTimelineLoader.h"

void LevelTimelineLoader::Dress(rt::Scene&, bool) {
    Common::Later("LevelTimelineLoader::Dress");
}

void LevelTimelineLoader::ApplyAppearanceToShooter(const PlayerKitPathInfo&,
                                                   const PlayerAppearancePathInfo&) {
    Common::Later("PlayerAppearanceTool::ApplyAllInfo");
}

void LevelTimelineLoader::ApplyHero(rt::Object&, int, int, bool, bool) {
    Common::Later("HeroAvatarConfig::ApplyToHero");
}

void LevelTimelineLoader::ApplyPlayerAvatarInfo(rt::Object&, const PlayerKitPathInfo&,
                                                const PlayerAppearancePathInfo&, bool) {
    Common::Later("PlayerAppearanceTool::ApplyAllInfo");
}
