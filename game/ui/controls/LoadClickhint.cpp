#include "game/ui/controls/LoadClickhint.h"

#include "runtime/core/Statics.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiBox.h"

namespace {
rt::Static<std::function<void()>> allClickAction;
}

std::function<void()>& LoadClickhint::AllClickAction() {
    return *allClickAction;
}

void LoadClickhint::SetupTarget(rt::Button& target, rt::Vec2 offset, bool onlyThis, bool delay) {
    showing = StartCoroutine(Show(&target, offset, onlyThis, delay));
    target.Clicked.Add(this, &LoadClickhint::StopShowing);
}

void LoadClickhint::StopShowing() {
    showing.Stop();
}

void LoadClickhint::DestroyHint() {
    if (hint) hint->Destroy();
}

void LoadClickhint::Hide() {
    if (hint) hint->SetActive(false);
    showing.Stop();
}

rt::Routine LoadClickhint::Show(rt::Ref<rt::Button> target, rt::Vec2 offset, bool onlyThis, bool delay) {
    if (!hint) {
        const auto origin = rt::Template::Load("Assets/GameData/ClickHint/ClickHint");
        if (!origin) co_return;
        rt::Object& made = origin->Copy(target->Owner());
        hint = made;
        if (made.ChildCount() > 0) {
            rt::UiBox& hand = rt::UiBox::Of(made.Child(0));
            hand.SetAnchoredPosition(hand.AnchoredPosition() + offset);
        }
    }
    if (onlyThis)
        target->Clicked.Add(this, &LoadClickhint::DestroyHint);
    else
        AllClickAction() = [shown = hint] {
            if (shown) shown->Destroy();
        };
    hint->SetActive(false);
    if (delay) co_await rt::Seconds(2);
    if (hint) hint->SetActive(true);
}
