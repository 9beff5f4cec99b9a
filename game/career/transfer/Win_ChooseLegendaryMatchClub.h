#pragma once

#include <vector>

#include "game/career/transfer/UI_ClubSlice.h"
#include "game/foundation/windows/WindowBase.h"

/// The teams of the next legendary tournament, in an order drawn by chance. It stores the chosen one.
class Win_ChooseLegendaryMatchClub : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ChooseLegendaryMatchClub>& saved);
    void OnOpen(const std::any& parameter) override;

    rt::Callbacks<int> OnClubConfirmed;   // with the slot

private:
    rt::Routine LetSign();
    void ConfirmClub();

    rt::Ref<rt::UiText> Title, Subtitle;
    std::vector<rt::Ref<UI_ClubSlice>> clubToggle;
    rt::Ref<rt::Button> chooseBtn;
    std::vector<int> ClubIndex;   // by slot: which of the tournament's choices it shows
};

/// The scene between two legendary tournaments. It ends in the main menu.
class UI_ChooseLegendaryMatchClub : public rt::Component {
private:
    void Start() override;
    static void Introduce();
    void OnClubConfirmed(int slot);
};
