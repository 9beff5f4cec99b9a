/*
 * Gives the code names for the paths by which windows are opened, grouped by the folder they lie
 * in. The namespace is shared: the foundation's header of the same name adds to it, and
 * CardsEntry.cpp includes both. A name defined in both would therefore not compile there. Being
 * inline, each constant is one object for the whole program, however many files include it.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {
inline constexpr const char* Win_UnseenReward = "UI/Windows/UnseenReward";

// UI/Windows/
inline constexpr const char* Win_ChooseSeasonClub = "UI/Windows/ChooseSeasonClub";
inline constexpr const char* Win_ChooseClubNumber = "UI/Windows/ChooseClubNumber";
inline constexpr const char* Win_TransferCongratulation = "UI/Windows/TransferCongratulation";
inline constexpr const char* Win_ChooseLegendaryMatchClub = "UI/Windows/ChooseLegendaryMatchClub";
inline constexpr const char* Win_NewSeasonPrompt = "UI/Windows/NewSeasonPrompt";
// Here the path itself carries the prefix "Win_", unlike its neighbours, so a path cannot be
// derived from the constant's name by a fixed rule.
inline constexpr const char* Win_EnterName = "UI/Windows/Win_EnterName";
inline constexpr const char* Win_BonusItemPrompt = "UI/Windows/BonusItemPrompt";
inline constexpr const char* Win_ChooseSeasonClubSimple = "UI/Windows/ChooseSeasonClubSimple";
// An Arabic counterpart has a path of its own. Nothing here chooses by language, so the opener has
// to pick one of the pair.
inline constexpr const char* Win_ChooseSeasonClubSimpleArabic = "UI/Windows/ChooseSeasonClubSimpleArabic";
inline constexpr const char* Win_ChooseClubNumberSimple3x3 = "UI/Windows/ChooseClubNumberSimple3x3";
inline constexpr const char* Win_ChooseSeasonClubSimple1 = "UI/Windows/ChooseSeasonClubSimple1";
inline constexpr const char* Win_ChooseSeasonClubSimpleArabic1 = "UI/Windows/ChooseSeasonClubSimpleArabic1";
inline constexpr const char* Win_EnterNameSimple1 = "UI/Windows/Win_EnterNameSimple1";
// Read it as "Simple3x3" with a 1 added, the same ending as in Win_ChooseSeasonClubSimple1, and
// not as a grid of 3 by 31.
inline constexpr const char* Win_ChooseClubNumberSimple3x31 = "UI/Windows/ChooseClubNumberSimple3x31";
inline constexpr const char* Win_CMPAsk = "UI/Windows/CMPAsk";
inline constexpr const char* Win_TransferTargets = "UI/Windows/TransferTargets";
inline constexpr const char* Win_TransferTargetsArabic = "UI/Windows/TransferTargetsArabic";
inline constexpr const char* Win_PlayerInfoNew = "UI/Windows/PlayerInfoNew";
inline constexpr const char* Win_PlayerInfoNewArabic = "UI/Windows/PlayerInfoNewArabic";
inline constexpr const char* Win_SeasonAwardProgress = "UI/Windows/SeasonAwardProgress";
inline constexpr const char* Win_SeasonAwardInfo = "UI/Windows/SeasonAwardInfo";
// The spelling is part of the path too, so constant and path can be corrected separately, but the
// path only together with what it points to.
inline constexpr const char* Win_Subpackege = "UI/Windows/Subpackege";         // sic
inline constexpr const char* Win_SubpackegeTip = "UI/Windows/SubpackegeTip";   // sic
inline constexpr const char* Win_VideoSkipTicket = "UI/Windows/VideoSkipTicket";
inline constexpr const char* Win_Promote = "UI/Windows/Promote";

// UI/WindowsActivity/
inline constexpr const char* Win_Missions = "UI/WindowsActivity/Missions";
inline constexpr const char* Win_NewInstance = "UI/WindowsActivity/NewInstance";
inline constexpr const char* Win_NewActivity1 = "UI/WindowsActivity/NewActivity1";
inline constexpr const char* Win_JigsawActivity = "UI/WindowsActivity/JigsawActivity";
inline constexpr const char* Win_JigsawNewActivity = "UI/WindowsActivity/JigsawNewActivity";
inline constexpr const char* Win_NewMinigame = "UI/WindowsActivity/NewMinigame";
// CardsEntry announces with this one and passes the word that selects the text.
inline constexpr const char* Win_NewCardCollection = "UI/WindowsActivity/NewCardCollection";
inline constexpr const char* Win_NewOuterBuild = "UI/WindowsActivity/NewOuterBuild";
inline constexpr const char* Win_NewPvP = "UI/WindowsActivity/NewPvP";

// UI/WindowsGloryRoom/
inline constexpr const char* Win_SeasonStats = "UI/WindowsGloryRoom/SeasonStats";

}   // namespace Common::WindowID
