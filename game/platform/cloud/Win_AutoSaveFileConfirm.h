#pragma once

#include "game/platform/cloud/RecordsWindow.h"
#include "game/ui/texts/StringID.h"

/// Shows the career that is to go on: the automatic copy (parameter true), or the save.
class Win_AutoSaveFileConfirm : public RecordsWindow {
public:
    static void Describe(rt::Fields<Win_AutoSaveFileConfirm>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void Choose();

    rt::Ref<StringID> currentTitle, desc;
    bool backup = false;
};
