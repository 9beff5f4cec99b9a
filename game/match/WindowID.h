/*
 * Names windows by path. The last part of a path repeats the constant's name without `Win_`,
 * except for `Win_Shop`, so use the constant and don't build a path from its name. The values are
 * plain `const char*`: `==` between two of them compares addresses, so compare them as text.
 * `inline` gives the whole program one object per constant, however many files include this
 * header.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/Windows/
inline constexpr const char* Win_Opening = "UI/Windows/Opening";
inline constexpr const char* Win_NewsDebriefing = "UI/Windows/NewsDebriefing";
inline constexpr const char* Win_ScoreBoard = "UI/Windows/ScoreBoard";
inline constexpr const char* Win_GoalBoard = "UI/Windows/GoalBoard";
inline constexpr const char* Win_DebriefingSimple = "UI/Windows/DebriefingSimple";
inline constexpr const char* Win_DebriefingTraining = "UI/Windows/DebriefingTraining";
inline constexpr const char* Win_DebriefingNew = "UI/Windows/DebriefingNew";
inline constexpr const char* Win_ScoreBoardMatch = "UI/Windows/ScoreBoardMatch";
inline constexpr const char* Win_LoginSimple = "UI/Windows/LoginSimple";
// The 1 is part of the path, so this is a different window from `Win_ScoreBoard`, not another name
// for it; the same goes for `Win_GoalBoard1`.
inline constexpr const char* Win_ScoreBoard1 = "UI/Windows/ScoreBoard1";
inline constexpr const char* Win_GoalBoard1 = "UI/Windows/GoalBoard1";
inline constexpr const char* Win_QuitLevelConfirm = "UI/Windows/QuitLevelConfirm";
// Quitting has one variant for a buff and one for a season award, but none for both at once,
// unlike the rewind windows below.
inline constexpr const char* Win_QuitLevelConfirmBuff = "UI/Windows/QuitLevelConfirmBuff";
inline constexpr const char* Win_QuitLevelConfirmSeasonAward = "UI/Windows/QuitLevelConfirmSeasonAward";
inline constexpr const char* Win_MatchRecorder = "UI/Windows/MatchRecorder";
inline constexpr const char* Win_FAQ = "UI/Windows/FAQ";
// Choosing between this and `Win_FAQ` is up to the caller; no fallback happens here.
inline constexpr const char* Win_FAQArabic = "UI/Windows/FAQArabic";
inline constexpr const char* Win_Social = "UI/Windows/Social";
// Not the same window as `Win_Shop` below, whose path ends in `Win_InGameShop`.
inline constexpr const char* Win_InGameStore = "UI/Windows/InGameStore";

// UI/Windows/Rewind/
inline constexpr const char* Win_RewindConfirm = "UI/Windows/Rewind/RewindConfirm";
inline constexpr const char* Win_RewindConfirmSimple = "UI/Windows/Rewind/RewindConfirmSimple";
inline constexpr const char* Win_RewindConfirmSeasonAward = "UI/Windows/Rewind/RewindConfirmSeasonAward";
inline constexpr const char* Win_RewindConfirmSeasonAwardAndBuff =
    "UI/Windows/Rewind/RewindConfirmSeasonAwardAndBuff";
inline constexpr const char* Win_RewindConfirmBuff = "UI/Windows/Rewind/RewindConfirmBuff";
inline constexpr const char* Win_RewindConfirmNew = "UI/Windows/Rewind/RewindConfirmNew";
inline constexpr const char* Win_RewindConfirmFree = "UI/Windows/Rewind/RewindConfirmFree";
inline constexpr const char* Win_RewindConfirmNoNetwork = "UI/Windows/Rewind/RewindConfirmNoNetwork";

// UI/Windows/Shop/
inline constexpr const char* Win_Shop = "UI/Windows/Shop/Win_InGameShop";

// UI/WindowsActivity/
inline constexpr const char* Win_DebriefingChallenge = "UI/WindowsActivity/DebriefingChallenge";
// The rewind questions of activities lie under `UI/WindowsActivity/`, not in the `Rewind` folder
// with the others.
inline constexpr const char* Win_RewindConfirmChallenge = "UI/WindowsActivity/RewindConfirmChallenge";
inline constexpr const char* Win_RewindConfirmJigsaw = "UI/WindowsActivity/RewindConfirmJigsaw";
inline constexpr const char* Win_RewindConfirmOuterBuild = "UI/WindowsActivity/RewindConfirmOuterBuild";
inline constexpr const char* Win_OuterBuildQuitConfirm = "UI/WindowsActivity/OuterBuildQuitConfirm";
inline constexpr const char* Win_Instance2ndConfirm = "UI/WindowsActivity/Instance2ndConfirm";
inline constexpr const char* Win_QuitInstanceConfirm = "UI/WindowsActivity/QuitInstanceConfirm";
inline constexpr const char* Win_InstanceSettlement = "UI/WindowsActivity/InstanceSettlement";
inline constexpr const char* Win_RewindConfirmInstance = "UI/WindowsActivity/RewindConfirmInstance";

}   // namespace Common::WindowID
