#pragma once

#include "game/platform/cloud/RecordsWindow.h"

/// Shows the career that is to go on: the older copy (parameter true), or the save.
class Win_AutoSaveFileConfirm : public RecordsWindow {
public:
    static void Describe(rt::Fields<Win_AutoSaveFileConfirm>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void Choose();
    void Restore();

    bool backup = false;
};
