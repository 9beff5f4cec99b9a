/*
 * Draws the buildings of the event's picture and fits that picture to the screen. A building looks
 * up its current level in OuterBuildManager at each Refresh and keeps no level itself, so it must
 * be refreshed after an upgrade. PlayBuildEffect does that before it starts the motion.
 */
#include "game/events/build/UI_OuterBuildBuilding.h"

#include <algorithm>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/ui/images/UI_Confetti.h"
#include "runtime/core/Log.h"
#include "runtime/motion/ClipPlayer.h"

void UI_OuterBuildBuilding::Describe(rt::Fields<UI_OuterBuildBuilding>& saved) {
    saved("buildingId", &UI_OuterBuildBuilding::buildingId);
    saved("image", &UI_OuterBuildBuilding::image);
}

void UI_OuterBuildBuilding::Refresh() {
    const OuterBuildLevelConfig* level = OuterBuildManager::Instance().GetCurrentLevelConfig(buildingId);
    image->SetSprite(level ? Common::ResourcesManager::Instance().GetSprite("OuterBuildScene", level->Icon)
                           : nullptr);
    // Without a level or a sprite the image is switched off. Only a level whose sprite is missing
    // gets a warning, as an empty place is normal.
    image->SetEnabled(image->Sprite() != nullptr);
    if (level && !image->Sprite())
        rt::Log::Warning("[OuterBuild] PlayBuildEffect: sprite '{0}' not found for buildingId {1}",
                         level->Icon, buildingId);
}

float UI_OuterBuildBuilding::PlayBuildEffect() {
    Refresh();
    auto* motion = Get<rt::ClipPlayer>();
    // Zero tells the caller that there is nothing to wait for. The dust also stays away then.
    if (!image->Sprite() || !motion || !motion->Play("building_upgrade")) return 0;
    for (UI_Confetti* dust : Owner().AllBelow<UI_Confetti>(true)) dust->Play();
    return motion->Length();
}

void UI_OuterBuildSceneFit::Describe(rt::Fields<UI_OuterBuildSceneFit>& saved) {
    saved("designHeight", &UI_OuterBuildSceneFit::designHeight);
}

void UI_OuterBuildSceneFit::LateUpdate() {
    const float height = rt::UiBox::Of(Owner()).ParentBox()->Size().y;
    // A parent without a height yet gives 1, not a picture shrunk to nothing.
    const float factor = height > 0 ? height / designHeight : 1;
    // Skips the layout while the factor is unchanged. `lastF` starts at -1, which no factor
    // equals, so the first pass goes through.
    if (std::exchange(lastF, factor) == factor) return;
    constexpr float pier = 568, plates = 642;   // its end below the middle; what stands above the lower edge
    Place().SetLocalScale({factor, factor, 1});
    // The pier shrinks with the picture but the plates don't. At height 1344 the factor is 0.5 and
    // the lift is 284 + 642 - 672 = 254; at 2688 the sum is -134, so the picture stays at 0.
    rt::UiBox::Of(Owner()).SetAnchoredPosition({0, std::max(0.f, pier * factor + plates - height / 2)});
}
