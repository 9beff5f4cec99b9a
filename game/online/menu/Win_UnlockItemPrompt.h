#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"

/// Announces an item that opens with the next match. Its parameter is the `ItemManager::ItemID`.
class Win_UnlockItemPrompt : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_UnlockItemPrompt>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<StringID> title, words;
    rt::Ref<rt::Button> closeBtn;
};
