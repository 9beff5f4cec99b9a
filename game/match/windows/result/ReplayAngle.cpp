#include "game/match/windows/result/ReplayAngle.h"

#include "game/match/controller/GameView.h"
#include "game/ui/controls/Optional.h"
#include "runtime/ui/Canvas.h"

void ReplayAngle::Created() {
    button->Clicked.Add(this, [] {
        if (const PZ::GameView* view = PZ::GameView::Current()) view->switchReplayBtn->Clicked.Raise();
    });
}

void ReplayAngle::Update() {
    const PZ::GameView* view = PZ::GameView::Current();
    const bool isWide = rt::Canvas::IsWide();
    ui::Show(button, isWide && view && ui::IsShown(view->switchReplayBtn));
    if (!view) return;
    auto* onPicture = view->switchReplayBtn->Get<rt::UiGroup>();
    onPicture->alpha = isWide ? 0 : 1;
    onPicture->blocksRays = !isWide;
}
