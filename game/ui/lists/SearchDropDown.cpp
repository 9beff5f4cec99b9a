/*
 * Keeps the full list of choices and the part that contains the typed text, ignoring case. The
 * drop-down shows that part, so its index counts in `currentItems` and not in `allItems`.
 */
#include "game/ui/lists/SearchDropDown.h"

#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"

void SearchDropDown::Describe(rt::Fields<SearchDropDown>& saved) {
    saved("serachInput", &SearchDropDown::serachInput);
    saved("dropDown", &SearchDropDown::dropDown);
}

void SearchDropDown::Created() {
    serachInput->Changed.Add(this, &SearchDropDown::Narrow);
    dropDown->Changed.Add(this, &SearchDropDown::OnChosen);
}

void SearchDropDown::SetupAllItems(std::vector<std::string> items) {
    allItems = std::move(items);
    Narrow("");
}

void SearchDropDown::Narrow(const std::string& text) {
    const std::string wanted = rt::ToLower(text);
    currentItems.clear();
    // An empty text is found in each choice, so it brings the whole list back.
    for (const std::string& choice : allItems)
        if (rt::ToLower(choice).find(wanted) != std::string::npos) currentItems.push_back(choice);
    dropDown->SetOptions(currentItems);
    dropDown->SetIndex(0);
}

void SearchDropDown::SetValue(std::string_view text) {
    for (size_t index = 0; index < currentItems.size(); ++index)
        if (currentItems[index] == text) dropDown->SetIndex(static_cast<int>(index));
}

void SearchDropDown::OnChosen(int index) {
    // With no match the list is empty, and index 0 is refused here. The copy below outlives a
    // listener that sets up new items.
    if (index < 0 || index >= static_cast<int>(currentItems.size())) return;
    const std::string chosen = currentItems[static_cast<size_t>(index)];
    rt::Log::Info("Current Select:{0}", chosen);
    OnSelectVal.Raise(chosen);
}
