/*
 * Announces the building event and explains its rules. The announcement is an EventScreen with a
 * countdown, and its play button hands over to Win_OuterBuild along with any waiting AfterClose.
 * The explanation is a plain window that shows the step matching the current multiplier plan.
 */
#include "game/events/build/Win_NewOuterBuild.h"

#include "game/foundation/windows/WindowID.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/controls/PopIn.h"

void Win_NewOuterBuild::Describe(rt::Fields<Win_NewOuterBuild>& saved) {
    // Brings in the close button and the countdown, which the base class saves.
    saved.Inherit<EventScreen>();
    saved("playBtn", &Win_NewOuterBuild::playBtn);
    saved("words", &Win_NewOuterBuild::words);
}

void Win_NewOuterBuild::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    CountDown(PZ::EventFlags::OuterBuildRemain);
    playBtn->Clicked.Add(this, [this] { GiveWayTo(Common::WindowID::Win_OuterBuild); });
    // CareerOverText may write to the same label when it starts. The later write wins, so this one
    // waits.
    if (OuterBuildManager::TakeLapse())
        Schedule(&Win_NewOuterBuild::TellLapse, 0);   // after `CareerOverText`
}

void Win_NewOuterBuild::TellLapse() {
    words->SetString("outer_build_lapsed");
}

void Win_OuterBuildInfo::Describe(rt::Fields<Win_OuterBuildInfo>& saved) {
    saved("closeBtn", &Win_OuterBuildInfo::closeBtn);
    saved("steps", &Win_OuterBuildInfo::steps);
    saved("infoPlan0", &Win_OuterBuildInfo::infoPlan0);
    saved("infoPlan1", &Win_OuterBuildInfo::infoPlan1);
    saved("infoPlan2", &Win_OuterBuildInfo::infoPlan2);
}

void Win_OuterBuildInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    // The plans exclude each other, so at most one of the three steps shows. A plan other than 0,
    // 1 or 2 shows none of them.
    const int plan = PZ::ABTest::OuterBuildMultiplierPlan();
    ui::Show(infoPlan0, plan == 0);
    ui::Show(infoPlan1, plan == 1);
    ui::Show(infoPlan2, plan == 2);
    ui::PopIn(*steps).SetTarget(*this);
}
