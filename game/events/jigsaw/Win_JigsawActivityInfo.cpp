#include "game/events/jigsaw/Win_JigsawActivityInfo.h"

#include "game/ui/controls/PopIn.h"

void Win_JigsawActivityInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    sequence = ui::PopIn(Owner()).SetTarget(*this);
}

void Win_JigsawActivityInfo::OnClose() {
    WindowBase::OnClose();
    sequence.Kill();
}
