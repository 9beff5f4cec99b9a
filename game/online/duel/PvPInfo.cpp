#include "game/online/duel/PvPInfo.h"

#include "runtime/ui/Controls.h"

void PvPInfo::Start() {
    Get<rt::Button>()->Clicked.Add({this, [this] { Owner().SetActive(false); }});
}

void PvPInfo::Enabled() {
    rt::Sequence parts;
    for (rt::Object* part : Owner().Children()) {
        part->Place().SetLocalScale({0, 0, 0});
        parts.Append(rt::ScaleTo(*part, 1, 0.2f).SetEase(rt::Ease::OutBack));
    }
    sequence = parts.SetTarget(*this);
}
