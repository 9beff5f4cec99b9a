#pragma once

#include <array>

#include "game/events/camp/CampSides.h"
#include "game/foundation/windows/WindowBase.h"
#include "game/ui/Inks.h"
#include "runtime/ui/Controls.h"

/// Lets the player choose the camp that he plays for today. Parameter: the one chosen at first, 0 or 1.
class Win_ChooseMatchSide : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ChooseMatchSide>& saved);
    void OnOpen(const std::any& parameter) override;

    /// He must choose.
    void DisableClose();
    rt::Delegate<> OnStart;   // the match is set up by then

private:
    static void ShowSide(rt::Object& toggle, const CampSide& side, const Ink& ink);
    void Choose();

    std::array<rt::Ref<rt::Toggle>, 2> clubToggles;
    rt::Ref<rt::Button> chooseBtn, closeBtn;
    int day = 0;
};
