#pragma once

/// How often interstitials follow matches, and which offer to remove them runs.
namespace PZ::GameData {

struct RemoveAdOffer {
    int buttonId = 0;   // 0: none
    int seconds = 0;    // how long it holds; 0: for ever
    int popup = 0;      // 1: its window opens by itself
};

void InitIVFrequencyFactorConfig();
void InitIAPRemoveAdConfig();

/// Matches for one interstitial, after a match that took so many seconds.
double GetIVFrequencyFactor(float time);
/// Of the last row that the career has passed.
RemoveAdOffer GetCurrentIAPRemoveAdConfig();

}   // namespace PZ::GameData
