/*
 * Shows one binder as a button with cover, name and progress, all read from the config and the
 * save. Bind gives it its id and fills everything; the two refresh methods can be called again
 * later for the same id. The cover is borrowed through a lease that is given back before each
 * refresh and on destruction. A tap is passed on with the id to the handler from Bind, if there is
 * one.
 */
#include "game/cardcollection/views/UI_CardCollectionBinderItem.h"

#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/ui/controls/Optional.h"

void UI_CardCollectionBinderItem::Describe(rt::Fields<UI_CardCollectionBinderItem>& saved) {
    saved("cover", &UI_CardCollectionBinderItem::cover);
    saved("nameText", &UI_CardCollectionBinderItem::nameText);
    saved("progressSlider", &UI_CardCollectionBinderItem::progressSlider);
    saved("progressText", &UI_CardCollectionBinderItem::progressText);
    saved("completedMark", &UI_CardCollectionBinderItem::completedMark);
    saved("newMark", &UI_CardCollectionBinderItem::newMark);
    saved("bonusChest", &UI_CardCollectionBinderItem::bonusChest);
    saved("clickBtn", &UI_CardCollectionBinderItem::clickBtn);
}

void UI_CardCollectionBinderItem::Created() {
    ui::OnClick(clickBtn, this, &UI_CardCollectionBinderItem::OnClicked);
}

void UI_CardCollectionBinderItem::Bind(int id, std::function<void(int)> clicked) {
    // Set before the refreshes, since both read it.
    binderId = id;
    onClick = std::move(clicked);
    ui::SetText(nameText, CardLook::BinderName(id));
    RefreshProgress();
    RefreshCover();
}

void UI_CardCollectionBinderItem::RefreshProgress() {
    // An item that is not bound yet has the id 0 and nothing to count.
    if (binderId < 1) return;
    const int total = CardCollectionConfig::GetBinderCardCount(binderId),
              collected = CardCollectionSave::CollectedCount(binderId);
    const bool isComplete = CardCollectionManager::IsBinderComplete(binderId);
    ui::Show(completedMark, isComplete);
    // The bar and the completed mark take turns: one of them shows, not both.
    ui::Show(progressSlider, !isComplete);
    ui::Show(newMark, CardCollectionSave::IsBinderNew(binderId));
    ui::SetText(progressText, CardLook::Share(collected, total));
    // 3 of 12 cards give 0.25. An empty binder divides by 1 instead of 0 and gives 0.
    progressSlider->SetValue(float(collected) / std::max(total, 1));
}

void UI_CardCollectionBinderItem::RefreshCover() {
    coverLease.Dispose();
    // The card back stands in for the cover and stays if the method returns early, for want of an
    // id or of the assets.
    cover->SetSprite(CardLook::Sprite("card_back"));
    if (binderId < 1 || !CardCollectionManager::IsCardCollectionAssetReady()) return;
    coverLease = CardCollectionSpriteCache::AcquireBinder(binderId);
    coverLease.Bind(*cover);
}

void UI_CardCollectionBinderItem::SetBonusChestVisible(bool isVisible) {
    ui::Show(bonusChest, isVisible);
}

// Touches the widgets alone, so a later RefreshProgress brings back what the save says.
void UI_CardCollectionBinderItem::SetCompletedForDisplay() {
    ui::Show(completedMark, true);
    ui::Show(progressSlider, false);
    ui::Show(newMark, false);
}

void UI_CardCollectionBinderItem::OnClicked() {
    if (onClick) onClick(binderId);
}
