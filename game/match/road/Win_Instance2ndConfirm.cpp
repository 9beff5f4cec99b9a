/*
 * Offers a last way back before the run is given up. The free rewind and the watched video share
 * `takeBack`, and just one of their buttons shows; giving up leads to the settlement window, which
 * receives `OnExitGame` as its next step.
 */
#include "game/match/road/Win_Instance2ndConfirm.h"

#include "game/match/controller/Rewind.h"
#include "game/match/road/Win_InstanceSettlement.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"

void Win_Instance2ndConfirm::Describe(rt::Fields<Win_Instance2ndConfirm>& saved) {
    saved("quitBtn", &Win_Instance2ndConfirm::quitBtn);
    saved("rewindBtn", &Win_Instance2ndConfirm::rewindBtn);
    saved("videoBtn", &Win_Instance2ndConfirm::videoBtn);
}

void Win_Instance2ndConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto takeBack = [this, rewind = TryParameterAs<rt::Delegate<>>(parameter)] {
        // The video may end after the window has closed; rewinding then would undo a choice
        // already made.
        if (!IsOpen()) return;
        Close();
        if (rewind) (*rewind)();
    };
    quitBtn->Clicked.Add(this, &Win_Instance2ndConfirm::GiveUp);
    rewindBtn->Clicked.Add(this, takeBack);
    videoBtn->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [takeBack](bool) { takeBack(); }});
    ui::Show(rewindBtn, PZ::Rewind::HasFreeRewind());
    ui::Show(videoBtn, !PZ::Rewind::HasFreeRewind());
}

void Win_Instance2ndConfirm::GiveUp() {
    if (!IsOpen()) return;
    Close();
    Win_InstanceSettlement::Open(false, OnExitGame);
}
