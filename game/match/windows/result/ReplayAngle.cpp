/*
 * Mirrors the picture's replay button on the page: a click here raises that button's own event,
 * and each Update decides which of the two is seen.
 */
#include "game/match/windows/result/ReplayAngle.h"

#include "game/match/controller/GameView.h"
#include "game/ui/controls/Optional.h"
#include "runtime/ui/WideForm.h"

void ReplayAngle::Created() {
    button->Clicked.Add(this, [] {
        if (const PZ::GameView* view = PZ::GameView::Current()) view->switchReplayBtn->Clicked.Raise();
    });
}

void ReplayAngle::Update() {
    const PZ::GameView* view = PZ::GameView::Current();
    const bool isOnPage = Get<rt::WideForm>()->Holds();
    ui::Show(button, isOnPage && view && ui::IsShown(view->switchReplayBtn));
    if (!view) return;
    auto* onPicture = view->switchReplayBtn->Get<rt::UiGroup>();
    onPicture->alpha = isOnPage ? 0 : 1;
    // Alpha alone would leave an invisible button that still catches clicks.
    onPicture->blocksRays = !isOnPage;
}
