/*
 * Draws the state of `BuffManager` into the images and texts a window refers to. It reads only at
 * the moment of the call, so the window has to refresh again after the wins or the event change.
 */
#include "game/match/buffs/BuffSlots.h"

#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/match/buffs/BuffManager.h"
#include "game/net/save/BuffSave.h"
#include "game/ui/controls/Optional.h"

void ShowWinCombo(const rt::Ref<rt::UiImage>& buffIcon, const rt::Ref<StringID>& buffCombo) {
    const int wins = BuffManager::Instance().WinCombo();
    if (buffIcon) {
        // The picture follows the capped number, the text below the full saved one: 5 wins show
        // "icon_win_streak3" with the number 5, and 0 wins show the first picture in grey.
        buffIcon->SetSprite(Common::ResourcesManager::Instance().GetSprite(
            PZ::Const::SpriteAtlas2DTexture(), rt::Format("icon_win_streak{0}", std::max(1, wins))));
        buffIcon->isGrey = wins == 0;
    }
    if (buffCombo) buffCombo->SetParam({BuffSave::WinCombo()});
}

void BuffSlots::Describe(rt::Fields<BuffSlots>& saved) {
    saved("buffIcons", &BuffSlots::buffIcons);
    saved("buffChecks", &BuffSlots::buffChecks);
    saved("buffNext", &BuffSlots::buffNext);
    saved("buffIcon", &BuffSlots::buffIcon);
    saved("buffCombo", &BuffSlots::buffCombo);
}

void BuffSlots::Refresh() const {
    BuffManager& buffs = BuffManager::Instance();
    for (int slot = 0; slot < BuffManager::MAX_BUFF_COUNT; ++slot) {
        const BuffID id = buffs.BuffSet[slot];
        // With 1 win slot 0 is held, slot 1 is next and slot 2 is grey. With 3 wins no slot is
        // next.
        const bool isHeld = buffs.HasBuff(id), isNext = slot == buffs.WinCombo();
        // `at` throws if the window lists fewer than three icons.
        rt::UiImage& icon = *buffIcons.at(slot);
        icon.Owner().Parent()->SetActive(id != BuffID::None);
        icon.SetSprite(buffs.GetIcon(id));
        icon.isGrey = !isHeld && !isNext;
        ui::Show(buffChecks.at(slot), isHeld);
        ui::Show(buffNext.at(slot), isNext);
    }
    ShowWinCombo(buffIcon, buffCombo);
}
