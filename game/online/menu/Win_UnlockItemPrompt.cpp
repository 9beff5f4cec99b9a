/*
 * Shows the name and description of a newly unlocked item, taking both texts by keys built from
 * the item's name.
 */
#include "game/online/menu/Win_UnlockItemPrompt.h"

#include "game/shop/ItemManager.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"

void Win_UnlockItemPrompt::Describe(rt::Fields<Win_UnlockItemPrompt>& saved) {
    saved("title", &Win_UnlockItemPrompt::title);
    saved("words", &Win_UnlockItemPrompt::words);
    saved("closeBtn", &Win_UnlockItemPrompt::closeBtn);
}

void Win_UnlockItemPrompt::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const std::string item = rt::ToLower(ItemManager::NameOf(ParameterAs<ItemManager::ItemID>(parameter)));
    // An item named Abc gives item_name_abc and item_desc_abc, so each item needs both keys in
    // lower case.
    title->SetString("item_name_" + item);
    words->SetString("item_desc_" + item);
    CloseOnClick(closeBtn);
}
