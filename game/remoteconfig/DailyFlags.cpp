/*
 * Decides whether the daily challenge runs and keeps its saved state in step. DailyChallenge is a
 * question that also writes: it compares the saved event id with the current one, exchanges the
 * months' coins and results if they differ, clears the day's state while closed and then saves the
 * id. RefreshDailyChallengeSplash can set this off too. The training functions read a flag of
 * their own.
 */
#include "game/remoteconfig/DailyFlags.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/terms/EventKeys.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Text.h"

namespace PZ::DailyFlags {

namespace {

constexpr int oldestChallengeId = 12;   // of saves that hold none
constexpr int builtInChallengeId = 19;

void ForgetChallengeCoins() {
    EasySave::SetInt(DailyChallengeCoinString, 0);
    EasySave::SetInt(DailyChallengeUncollectCoinString, 0);
}

void ForgetChallengeDays() {
    EasySave::SetInt(saveKey::dailyChallengeProgress, -1);
    EasySave::SetInt(saveKey::dailyChallengeUsedStart, -1);
    EasySave::SetInt(saveKey::dailyChallengeActuallyProgress, 0);
}

/// The event's id follows the device's clock: a month is whole again when a wrong one has been put right.
/// What he has won on its last evening goes along, and is not put aside, too: it would be paid twice.
void SwitchChallenge(int from, int to) {
    // Taken out before the month is put aside, so these coins travel to the new month only.
    const int uncounted = EasySave::GetInt(DailyChallengeUncollectCoinString, 0);
    EasySave::SetInt(DailyChallengeUncollectCoinString, 0);
    // The results too: a calendar that begins with each month keeps their index at 0, which would keep them.
    const EventKeys month{"daily_challenge_aside",
                          {DailyChallengeCoinString, DailyChallengeUncollectCoinString},
                          {saveKey::dailyChallengeSaveMonthly}};
    if (!month.AreBlank()) month.PutAside(std::to_string(from));
    // The order matters: clearing before the old month is put aside would lose it, and clearing
    // after the return would wipe the month just taken back.
    month.Clear();
    month.TakeBack(std::to_string(to));
    // With 30 coins waiting, a least worth of 50 and 20 taken back, 20 + 50 = 70 are saved.
    if (uncounted > 0)
        EasySave::SetInt(DailyChallengeUncollectCoinString,
                         EasySave::GetInt(DailyChallengeUncollectCoinString, 0) +
                             std::max(uncounted, EasySave::GetInt(LeastUncollectCoinString, 0)));
    ForgetChallengeDays();
}

}   // namespace

bool DailyChallenge() {
    const Calendar calendar = Calendar::DailyChallenge();
    // Progress must be beyond the level; reaching it is not enough.
    const bool isOpen = GameProgress::Progress() > ABTest::DailyChallengeLevel() &&
                        calendar.start != std::chrono::sys_days{} && calendar.IsOpen();
    // Still holds the old id after the switch below, and the test for the built-in id relies on
    // that.
    const int storedId = EasySave::GetInt(saveKey::dailyChallengeEventId, oldestChallengeId);
    if (storedId != ABTest::DailyChallengeEventId())
        SwitchChallenge(storedId, ABTest::DailyChallengeEventId());
    if (!isOpen) {
        EasySave::DeleteInt(saveKey::dailyChallengeVariant);
        EasySave::SetInt(saveKey::gainedRewindTicket, 0);
        ForgetChallengeDays();
        // Under other ids the coins outlast a closed calendar.
        if (storedId == builtInChallengeId) ForgetChallengeCoins();
    }
    // Saved after the switch, so that the next call finds equal ids and does not exchange the
    // months again.
    EasySave::SetInt(saveKey::dailyChallengeEventId, ABTest::DailyChallengeEventId());
    return isOpen;
}

std::chrono::sys_days DailyChallengeStart() {
    return Calendar::DailyChallenge().start;
}

std::chrono::sys_days DailyChallengeEnd() {
    return Calendar::DailyChallenge().end;
}

std::string DailyChallengeRemain() {
    return Utils::FormatRemainingTime(DailyChallengeEnd(), true, false);
}

bool CanPopDCNewActivity() {
    return EasySave::GetInt(saveKey::newActivityStart, 0) == 0 &&
           (!ABTest::DailyChallengeWindowDelay() || EasySave::GetInt(saveKey::clickedDc, 0) == 1);
}

void RefreshDailyChallengeSplash() {
    // With the splash flag off, DailyChallenge is not called and its writes do not happen.
    if (ABTest::DailyChallengeSplash() && DailyChallenge()) return;
    rt::Settings::Delete("splash_style");
    rt::Settings::Delete("daily_challenge_splash");
}

bool DailyTraining() {
    if (GameProgress::Progress() <= DailyTrainingLevel() || !Calendar::DailyTraining().IsOpen()) {
        EasySave::SetInt(saveKey::dailyTrainingCoins, 0);
        EasySave::SetInt("daily_training_uncollect_coins", 0);
    }
    return false;
}

int DailyTrainingLevel() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(ABTest::CONFIG_NAME::DailyTraining), ',');
    // Needs the same three parts as Calendar::DailyTraining, so a short text gives level 0
    // together with a closed calendar.
    return parts.size() < 3 ? 0 : Common::IntUS::Parse(parts[0]);
}

std::string DailyTrainingRemain() {
    return Calendar::DailyTraining().Remain();
}

int DailyTrainingProgress() {
    const auto passed = Utils::GetUtcTime(Utils::GetUtcTime()) - Calendar::DailyTraining().start;
    // Whole days, cut off and not rounded: 36 hours after the start give 1. Without a valid
    // calendar the count runs from 1970.
    return static_cast<int>(std::chrono::duration_cast<std::chrono::days>(passed).count());
}

}   // namespace PZ::DailyFlags
