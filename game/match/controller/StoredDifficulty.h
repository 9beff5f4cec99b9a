#pragma once

/// How hard the game is between matches: what the save remembers of the player's failures, and how a win
/// changes it.
namespace PZ::StoredDifficulty {

/// Tenths for the opponents in this scene: the career's level, less 2 for every ten failures.
int LevelByFailures();
/// 0 for a player who does not fail, up to 6; 7 before the first judgement.
int Tier();
/// 0 or below: one step for each standard number of failures beyond the second.
int ReliefByFailures();

/// After every won match, before the progress moves on.
void CaculateDiffOnWin();   // sic
/// At a first win: adds how much better than the standard the player was to the sums that give his rank.
void RecordLevelStandard();
/// 2 to 10. Only `win` stores it; it rises only with `win` and `increase`.
int CalculateDailyChallengeDiff(bool win, bool increase);

}   // namespace PZ::StoredDifficulty
