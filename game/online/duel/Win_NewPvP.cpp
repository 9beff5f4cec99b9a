/*
 * Shows a picture and two buttons, one that just closes and one that may first switch to the
 * duels, as the opening parameter decides.
 */
#include "game/online/duel/Win_NewPvP.h"

#include "game/level/SceneHelper.h"
#include "game/online/duel/SpecialPic.h"
#include "runtime/ui/Controls.h"

void Win_NewPvP::Describe(rt::Fields<Win_NewPvP>& saved) {
    saved("closeBtn", &Win_NewPvP::closeBtn);
    saved("playBtn", &Win_NewPvP::playBtn);
    saved("pic", &Win_NewPvP::pic);
}

void Win_NewPvP::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    // The parameter is read once, at opening; if it is missing or not a bool, it counts as false.
    playBtn->Clicked.Add({this, [this, start = TryParameterAs<bool>(parameter).value_or(false)] {
                              if (start && IsOpen()) SceneHelper::SwitchToPvP();
                              Close();
                          }});
    pic->Refresh();
}
