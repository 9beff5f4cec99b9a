#include "game/events/jigsaw/Win_JigsawActivityInfo.h"

void Win_JigsawActivityInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    rt::Sequence popping;
    for (rt::Object* child : Owner().Children()) {
        child->Place().SetLocalScale({0, 0, 0});
        popping.Append(rt::ScaleTo(*child, 1, 0.2f).SetEase(rt::Ease::OutBack));
    }
    sequence = popping.SetTarget(*this);
}

void Win_JigsawActivityInfo::OnClose() {
    WindowBase::OnClose();
    sequence.Kill();
}
