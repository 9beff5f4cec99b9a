#pragma once

#include "game/avatar/collection/ChestRecords.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"

namespace rt {
class ScrollView;
}

/// All steps of the daily challenge's ladder along one track, and how far the player has come.
/// Parameter: true for the daily training.
class Win_Missions : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Missions>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void AddRow(const DailyChallengeBonus& step, int place, bool isReached);

    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::UiBox> missionOrigin;   // the first row; its height is that of all
    rt::Ref<rt::Slider> slider;         // from one row above the first to the last
    rt::Ref<rt::ScrollView> scrollRect;
    rt::Ref<rt::UiText> currentProgress;
    bool isTraining = false;
};
