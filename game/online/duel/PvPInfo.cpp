/*
 * Hides its object on a click and starts the children's entrance anew each time it is enabled.
 */
#include "game/online/duel/PvPInfo.h"

#include "game/ui/controls/PopIn.h"
#include "runtime/ui/Controls.h"

void PvPInfo::Start() {
    Get<rt::Button>()->Clicked.Add({this, [this] { Owner().SetActive(false); }});
}

void PvPInfo::Enabled() {
    sequence = ui::PopIn(Owner()).SetTarget(*this);
}
