#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// In the place of a match's poster while the flag `simple_bonus_item` is on: a bag with one free help for
/// this match. It is locked until the hero's first real match.
class Win_BonusItemPrompt : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BonusItemPrompt>& saved);

    rt::Callbacks<> OnStartMatch;   // once

private:
    void Start() override;
    void OnCloseButton();
    void OnBag();
    void OnStartButton();
    rt::Routine GiveBonus();
    rt::Routine ShowLoadingText();

    rt::Ref<rt::Button> closeBtn, bagBtn, startBtn;
    rt::Ref<StringID> scene, lockedText;
    rt::Ref<rt::Object> light, lockedPanel, unlockedPanel, itemPanel, loadingMask;
    rt::Ref<rt::UiImage> icon;
};
