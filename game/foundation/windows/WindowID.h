/*
 * Holds window ids as text constants that callers hand to `ViewManager`, which looks up templates
 * by that text. The text and not the constant's name decides what opens, so renaming a constant
 * changes nothing on the screen, while a changed text leads to another template. A text must
 * follow its template when that is moved or renamed: a wrong path still compiles and shows only
 * when `OpenWindow` returns none and logs a line. The constants are `inline`, so all sources that
 * include them share one definition.
 */
#pragma once

/// The windows of the game. An id is the path of the window's template below "Assets/GameData/", so looking
/// for its text in `assets/ui` finds the layout.
///
/// A window that only one feature opens is named in the WindowID.h of that feature's folder. Here stand those
/// that several open, or none.
namespace Common::WindowID {

// UI/Windows/
inline constexpr const char* Win_Loading = "UI/Windows/Loading";
// These are bare pointers: `==` between two of them compares addresses. Compare with a window's
// `WindowId`, a `std::string`, to compare the characters.
inline constexpr const char* Win_LoseBuffWarning = "UI/Windows/LoseBuffWarning";
inline constexpr const char* Win_CarnivalPrompt = "UI/Windows/CarnivalPrompt";
inline constexpr const char* Win_CarnivalProgress = "UI/Windows/CarnivalProgress";
inline constexpr const char* Win_BuyEnergy = "UI/Windows/BuyEnergy";
inline constexpr const char* Win_AutoSaveFile = "UI/Windows/AutoSaveFile";
inline constexpr const char* Win_LevelChestReward = "UI/Windows/LevelChestReward";
inline constexpr const char* Win_HeroStarReward = "UI/Windows/HeroStarReward";
inline constexpr const char* Win_Debriefing = "UI/Windows/Debriefing";
inline constexpr const char* Win_LegendaryMatchPrompt = "UI/Windows/LegendaryMatchPrompt";
inline constexpr const char* Win_StarTournamentPrompt = "UI/Windows/StarTournamentPrompt";
inline constexpr const char* Win_StarTournamentProgress = "UI/Windows/StarTournamentProgress";
inline constexpr const char* Win_TeamTournamentPrompt = "UI/Windows/TeamTournamentPrompt";
inline constexpr const char* Win_InGameSettingSimple = "UI/Windows/InGameSettingSimple";
inline constexpr const char* Win_ChooseClubNumberSimple = "UI/Windows/ChooseClubNumberSimple";
inline constexpr const char* Win_ChooseClubNumberSimpleNew = "UI/Windows/ChooseClubNumberSimpleNew";
inline constexpr const char* Win_ReviewSimple = "UI/Windows/ReviewSimple";
// Here the template's own name begins with `Win_`, unlike its neighbours. The prefix is part of
// the path and must stay.
inline constexpr const char* Win_EnterNameSimple = "UI/Windows/Win_EnterNameSimple";
// A separate id from `Win_PlayerInfoSimple`: asking whether one is open says nothing about the
// other.
inline constexpr const char* Win_PlayerInfoSimpleArabic = "UI/Windows/PlayerInfoSimpleArabic";
inline constexpr const char* Win_PlayerInfoSimple = "UI/Windows/PlayerInfoSimple";
inline constexpr const char* Win_ExitGameSimple = "UI/Windows/ExitGameSimple";
inline constexpr const char* Win_Interstitial = "UI/Windows/Interstitial";
inline constexpr const char* Win_MatchInfoSimple0 = "UI/Windows/MatchInfoSimple0";
// The path has the `Win_` prefix, but that of `Win_RemoveADNew` has not; neither can be derived
// from the other by adding "New".
inline constexpr const char* Win_RemoveAD = "UI/Windows/Win_RemoveAD";
inline constexpr const char* Win_MissionsTraining = "UI/Windows/MissionsTraining";
inline constexpr const char* Win_NewActivityTraining = "UI/Windows/NewActivityTraining";
inline constexpr const char* Win_DailyChallengeCalendar = "UI/Windows/DailyChallengeCalendar";
inline constexpr const char* Win_Instance = "UI/Windows/Instance";
inline constexpr const char* Win_LoadingInstance = "UI/Windows/LoadingInstance";
inline constexpr const char* Win_MatchInfoSimple1 = "UI/Windows/MatchInfoSimple1";
inline constexpr const char* Win_DebriefingSimple1 = "UI/Windows/DebriefingSimple1";
inline constexpr const char* Win_Subscription1 = "UI/Windows/Subscription1";
inline constexpr const char* Win_PrivacyPolicy = "UI/Windows/PrivacyPolicy";
inline constexpr const char* Win_RemoveADNew = "UI/Windows/RemoveADNew";
inline constexpr const char* Win_Store = "UI/Windows/Store";
// This path and the next keep the prefix as well.
inline constexpr const char* Win_NoAds = "UI/Windows/Win_NoAds";
inline constexpr const char* Win_AgeVerificationTips = "UI/Windows/Win_AgeVerificationTips";

// UI/Windows/Rewind/
inline constexpr const char* Win_LoseRetry = "UI/Windows/Rewind/LoseRetry";
inline constexpr const char* Win_RewindConfirmTraining = "UI/Windows/Rewind/RewindConfirmTraining";
inline constexpr const char* Win_RewindConfirmCountStep = "UI/Windows/Rewind/RewindConfirmCountStep";

// UI/Windows/Common/
inline constexpr const char* Win_NoConnection = "UI/Windows/Common/Win_NoConnection";
// In this folder the template names all begin with `Win_`, so constant and last path part are the
// same.
inline constexpr const char* Win_BlockLoading = "UI/Windows/Common/Win_BlockLoading";
inline constexpr const char* Win_AlertBox = "UI/Windows/Common/Win_AlertBox";
inline constexpr const char* Win_MessageBox = "UI/Windows/Common/Win_MessageBox";
inline constexpr const char* Win_Hint = "UI/Windows/Common/Win_Hint";

// UI/WindowsActivity/
inline constexpr const char* Win_ChooseMatchSide = "UI/WindowsActivity/ChooseMatchSide";
inline constexpr const char* Win_NewActivity = "UI/WindowsActivity/NewActivity";
inline constexpr const char* Win_Missions1 = "UI/WindowsActivity/Missions1";
// Lies with the activity windows, not in the `Rewind` folder where the other `RewindConfirm`
// templates are.
inline constexpr const char* Win_RewindConfirmChallenge1 = "UI/WindowsActivity/RewindConfirmChallenge1";
inline constexpr const char* Win_Minigame = "UI/WindowsActivity/Minigame";
// The template is called `CardCollectionMain`; a search for the constant's name without its prefix
// finds only the beginning of it.
inline constexpr const char* Win_CardCollection = "UI/WindowsActivity/CardCollectionMain";
inline constexpr const char* Win_OuterBuild = "UI/WindowsActivity/OuterBuild";
inline constexpr const char* Win_MatchInfoInstance = "UI/WindowsActivity/MatchInfoInstance";
inline constexpr const char* Win_ChapterInfoInstance = "UI/WindowsActivity/ChapterInfoInstance";
inline constexpr const char* Win_ChapterInfoInstance1 = "UI/WindowsActivity/ChapterInfoInstance1";
inline constexpr const char* Win_PvPMatching = "UI/WindowsActivity/PvPMatching";
// The words are swapped in the path: `DebriefingPvP`, not `PvPDebriefing`.
inline constexpr const char* Win_PvPDebriefing = "UI/WindowsActivity/DebriefingPvP";
inline constexpr const char* Win_QuitPvPConfirm = "UI/WindowsActivity/QuitPvPConfirm";
inline constexpr const char* Win_CheckConnection = "UI/WindowsActivity/CheckConnection";
inline constexpr const char* Win_PKShare = "UI/WindowsActivity/PKShare";

}   // namespace Common::WindowID
