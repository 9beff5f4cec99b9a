#pragma once

#include "game/foundation/windows/WindowBase.h"

class StringID;
class UI_Bag;

/// Tells what it takes to open a bag that is not yet due. Opened with a `ContentType`.
class Win_ChestTip : public Common::WindowBase {
public:
    enum class ContentType { StarChest, LevelChest };

    static void Describe(rt::Fields<Win_ChestTip>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> continueBtn, closeBtn;
    rt::Ref<StringID> title, tip;
    rt::Ref<UI_Bag> bag;
};
