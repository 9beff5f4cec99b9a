#pragma once

#include <chrono>
#include <string>

#include "game/net/save/SaveKeys.h"

/// When the daily challenge runs, and what it forgets when it does not.
namespace PZ::DailyFlags {

// Keys in `EasySave`
inline constexpr const char* DailyChallengeCoinString = saveKey::dailyChallengeCoins;
inline constexpr const char* DailyChallengeUncollectCoinString = saveKey::dailyChallengeUncollectCoins;
/// What those that wait are worth at least in a new month: a reward that they have reached is not lost.
inline constexpr const char* LeastUncollectCoinString = "daily_challenge_least_uncollect_coins";

/// **Writes the save:** a new event id clears counted coins and results, a closed calendar the day's state.
bool DailyChallenge();
std::chrono::sys_days DailyChallengeStart();
std::chrono::sys_days DailyChallengeEnd();
std::string DailyChallengeRemain();   // begins with "-" once it is over
/// The announcement is still due, and need not wait for the first tap on the entry.
bool CanPopDCNewActivity();
/// The next start shows the usual splash, unless the challenge runs and has one of its own.
void RefreshDailyChallengeSplash();

/// Always false: the mode was never switched on. Outside its calendar it clears its coins.
bool DailyTraining();
int DailyTrainingLevel();
std::string DailyTrainingRemain();
int DailyTrainingProgress();   // days since it began

}   // namespace PZ::DailyFlags
