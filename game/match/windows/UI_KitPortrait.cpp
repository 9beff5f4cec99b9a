/*
 * Sizes a portrait to the image it will fill, has PortraitStudio take it and puts the texture on
 * that image. The studio calls back into DressSitter, which dresses the man as the hero or as one
 * of the team.
 */
#include "game/match/windows/UI_KitPortrait.h"

#include <algorithm>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/portrait/PortraitStudio.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

namespace {

void DressSitter(rt::Object& man, const UI_KitPortrait::Sitter& sitter) {
    // Each team sends another of its outfield players.
    std::vector<rt::Object*> squad(static_cast<size_t>(2 + std::abs(sitter.kitId) % 10));
    // Only the last place is filled, the rest stay null. Kit 23 makes a squad of 2 + 3 = 5 and
    // puts him at index 4; the index runs from 1 to 10.
    squad.back() = &man;
    if (sitter.isHero)
        HeroAvatarConfig::ApplyToHero(man, false, sitter.kitId, sitter.heroNumber, false, false);
    else
        TeamAvatarHelper::Apply(squad, sitter.kitId, {}, false, {}, -1, false);
    if (sitter.vest) PlayerAppearanceTool::ShowVest(man, *sitter.vest);
}

}   // namespace

void UI_KitPortrait::Describe(rt::Fields<UI_KitPortrait>& saved) {
    saved("pose", &UI_KitPortrait::pose);
    saved("middle", &UI_KitPortrait::middle);
    saved("metres", &UI_KitPortrait::metres);
    saved("turn", &UI_KitPortrait::turn);
}

void UI_KitPortrait::Show(const Sitter& sitter) {
    auto& image = *Get<rt::UiRawImage>();
    // Without a GPU no picture can be taken, so the image is switched off.
    image.SetEnabled(rt::Gpu::Current() != nullptr);
    if (!image.IsEnabled()) return;
    const float pixelsPerUnit = 1.4f * static_cast<float>(rt::Screen::Current().column.width) / 1242;
    const rt::Vec2 size = image.Box().Size();
    // On a column 1242 pixels wide, a box 500 units high asks for about 700 pixels. The width is
    // derived from the clamped height, which keeps the proportions of the box.
    const int height = std::clamp(static_cast<int>(pixelsPerUnit * size.y), 64, 1600);
    const PortraitStudio::Shot shot{.width = static_cast<int>(height * size.x / size.y),
                                    .height = height,
                                    .pose = pose,
                                    .middle = middle,
                                    .metres = metres,
                                    .turn = LanguageSetting::IsRightToLeft() ? -turn : turn};
    image.SetTexture(PortraitStudio::Take(shot, [&](rt::Object& man) { DressSitter(man, sitter); }));
}
