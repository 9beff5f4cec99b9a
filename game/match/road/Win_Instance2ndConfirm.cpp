#include "game/match/road/Win_Instance2ndConfirm.h"

#include "game/match/road/Win_InstanceSettlement.h"
#include "game/shop/video/RewardWithVideo.h"

void Win_Instance2ndConfirm::Describe(rt::Fields<Win_Instance2ndConfirm>& saved) {
    saved("quitBtn", &Win_Instance2ndConfirm::quitBtn);
    saved("rewindBtn", &Win_Instance2ndConfirm::rewindBtn);
}

void Win_Instance2ndConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto rewind = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    quitBtn->Clicked.Add(this, &Win_Instance2ndConfirm::GiveUp);
    rewindBtn->Get<RewardWithVideo>()->OnVideoSucceed.Add({this, [this, rewind](bool) {
                                                               if (!IsOpen()) return;
                                                               Close();
                                                               rewind();
                                                           }});
}

void Win_Instance2ndConfirm::GiveUp() {
    if (!IsOpen()) return;
    Close();
    Win_InstanceSettlement::Open(false, OnExitGame);
}
