/*
 * Shows a pointing hand on a button and takes it away on a click. SetupTarget starts Show, which
 * makes the hand from a template if there is none, sets up its removal and reveals it. Removal
 * comes from the button's own click or from one shared action.
 */
#include "game/ui/controls/LoadClickhint.h"

#include "runtime/core/Statics.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiBox.h"

namespace {
rt::Static<std::function<void()>> allClickAction;
}

/// It points down at the icon.
static void PutAbove(rt::Object& hand) {
    rt::UiBox& box = rt::UiBox::Of(hand);
    box.SetAnchors({0.5f, 1}, {0.5f, 1});
    box.SetPivot({0.5f, 0.5f});
    box.SetAnchoredPosition({0, 70});
    hand.Place().SetLocalEuler({0, 0, 180});
}

std::function<void()>& LoadClickhint::AllClickAction() {
    return *allClickAction;
}

void LoadClickhint::SetupTarget(rt::Button& target, From side, bool onlyThis, bool delay) {
    showing = StartCoroutine(Show(&target, side, onlyThis, delay));
    target.Clicked.Add(this, &LoadClickhint::StopShowing);
}

void LoadClickhint::StopShowing() {
    // A click during the delay ends the routine, so the hand does not appear afterwards.
    showing.Stop();
}

void LoadClickhint::DestroyHint() {
    if (hint) hint->Destroy();
}

void LoadClickhint::Hide() {
    if (hint) hint->SetActive(false);
    showing.Stop();
}

rt::Routine LoadClickhint::Show(rt::Ref<rt::Button> target, From side, bool onlyThis, bool delay) {
    if (!hint) {
        const auto origin = rt::Template::Load("Assets/GameData/ClickHint/ClickHint");
        if (!origin) co_return;
        rt::Object& made = origin->Copy(target->Owner());
        hint = made;
        if (side == From::Above) PutAbove(*made.Find("Hand"));
    }
    // The shared action holds a single hint, so a later one replaces it; it captures the hint and
    // not this component.
    if (onlyThis)
        target->Clicked.Add(this, &LoadClickhint::DestroyHint);
    else
        AllClickAction() = [shown = hint] {
            if (shown) shown->Destroy();
        };
    hint->SetActive(false);
    if (delay) co_await rt::Seconds(2);
    // Checked again, as a click may have destroyed the hint during the wait.
    if (hint) hint->SetActive(true);
}
