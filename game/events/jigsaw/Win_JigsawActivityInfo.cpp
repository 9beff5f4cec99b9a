/*
 * Pops the rules in on opening and kills that animation on closing, so it does not run on
 * afterwards.
 */
#include "game/events/jigsaw/Win_JigsawActivityInfo.h"

#include "game/ui/controls/PopIn.h"
#include "runtime/ui/Controls.h"

void Win_JigsawActivityInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    sequence = ui::PopIn(*steps).SetTarget(*this);
}

void Win_JigsawActivityInfo::OnClose() {
    WindowBase::OnClose();
    sequence.Kill();
}
