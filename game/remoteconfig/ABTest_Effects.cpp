// What changed flags set off in the save, the stored settings and the clock. Features add their own effects.

#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

/// The next start shows this picture before any flag has arrived.
void CheckSplashPlan() {
    const int plan = ABTest::ReadIntFromPrefs(Flag::SplashPlan);
    if (plan < 1)
        rt::Settings::Delete("splash_plan");
    else
        rt::Settings::SetInt("splash_plan", plan);
}

void TransferTargetsSwitchChanged() {
    EasySave::SetInt(saveKey::transferTargetsEnableTmp,
                     ABTest::IntPart(Flag::TransferTargetsSwitch, ';', 2, 0, 0));
}

/// The news of the daily challenge may be shown again.
void ForgetChallengeNews() {
    EasySave::SetInt(saveKey::newActivityStart, 0);
    EasySave::SetInt(saveKey::clickedDc, 0);
}

}   // namespace

void ABTest::AddOwnEffects() {
    OnChanged(Flag::SplashPlan, CheckSplashPlan);
    OnChanged(Flag::TransferTargetsSwitch, TransferTargetsSwitchChanged);
    OnChanged(Flag::DailyChallengeUIPlan, ForgetChallengeNews);
    OnChanged(Flag::IAPRemoveAdEventId, [] { EasySave::SetInt(saveKey::removeadButtonid, 0); });
    OnChanged(Flag::TimeScale, [] { rt::Clock::SetTimeScale(TimeScale()); });
    OnChanged(Flag::ExtraLog, ForgetExtraLog);
}

}   // namespace PZ
