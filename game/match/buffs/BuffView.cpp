/*
 * Fills the slot images found by name below the object, and on request closes them up into a
 * centred row with two badges. `Created` does this once; later changes show only after another
 * `Refresh`.
 */
#include "game/match/buffs/BuffView.h"

#include "game/level/activities/CarnivalManager.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/stars/HeroStarManager.h"
#include "runtime/ui/UiImage.h"

void BuffView::Refresh() {
    BuffManager& buffs = BuffManager::Instance();
    int held = 0;
    for (int slot = 0; slot < BuffManager::MAX_BUFF_COUNT; ++slot) {
        rt::Object* object = Owner().Find(rt::Format("Buff{0}", slot));
        auto* image = object ? object->Get<rt::UiImage>() : nullptr;
        // A missing object or image is skipped, so a layout may have fewer slots.
        if (!image) continue;
        const BuffID id = buffs.BuffSet[slot];
        object->SetActive(id != BuffID::None);
        if (id == BuffID::None) continue;
        image->SetSprite(buffs.GetIcon(id));
        image->isGrey = !buffs.HasBuff(id);
        if (!image->isGrey) ++held;
    }
    if (hideInactiveBuffs) LineUp(held);
}

void BuffView::LineUp(int held) {
    constexpr float step = 150;
    std::vector<rt::Object*> shown;
    // The order of the calls is the order from left to right; hidden or missing objects take no
    // place in the row.
    const auto offer = [&](const std::string& name, bool isShown) {
        rt::Object* object = Owner().Find(name);
        if (object) object->SetActive(isShown);
        if (object && isShown) shown.push_back(object);
    };
    for (int slot = 0; slot < BuffManager::MAX_BUFF_COUNT; ++slot)
        offer(rt::Format("Buff{0}", slot), slot < held);
    offer("Mask", CarnivalManager::Instance().CheckCollection());
    offer("HeroStar", HeroStarManager::Instance().CheckCollection());

    // Centres the row on 0: three objects stand at -150, 0 and 150, two at -75 and 75. Only x is
    // set; each keeps its own height.
    float x = step / 2 * (1 - static_cast<float>(shown.size()));
    for (const rt::Object* object : shown) {
        rt::UiBox& box = rt::UiBox::Of(*object);
        box.SetAnchoredPosition({x, box.AnchoredPosition().y});
        x += step;
    }
}
