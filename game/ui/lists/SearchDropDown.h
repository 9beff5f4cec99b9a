#pragma once

#include <string>
#include <vector>

#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"

/// A drop-down list with a field that narrows it.
class SearchDropDown : public rt::Component {
public:
    static void Describe(rt::Fields<SearchDropDown>& saved);

    void SetupAllItems(std::vector<std::string> items);
    /// Nothing when no shown choice has this text.
    void SetValue(std::string_view text);

    rt::Callbacks<std::string> OnSelectVal;

private:
    void Created() override;
    void Narrow(const std::string& text);
    void OnChosen(int index);

    rt::Ref<rt::TextField> serachInput;   // sic
    rt::Ref<rt::Dropdown> dropDown;
    std::vector<std::string> allItems, currentItems;
};
