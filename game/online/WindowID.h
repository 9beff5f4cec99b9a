/*
 * Gives the windows constants for the paths by which `ViewManager::OpenWindow` is asked for them,
 * grouped by folder.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/Windows/
inline constexpr const char* Win_BuffPrompt = "UI/Windows/BuffPrompt";
inline constexpr const char* Win_BuffDescription = "UI/Windows/BuffDescription";
inline constexpr const char* Win_CommonLeaderboard = "UI/Windows/CommonLeaderboard";
inline constexpr const char* Win_CommonReward = "UI/Windows/CommonReward";
inline constexpr const char* Win_UnlockItemPrompt = "UI/Windows/UnlockItemPrompt";
inline constexpr const char* Win_PlayerInfo = "UI/Windows/PlayerInfo";
inline constexpr const char* Win_MatchInfo = "UI/Windows/MatchInfo";
inline constexpr const char* Win_InGameSetting = "UI/Windows/InGameSetting";
// Here the last part of the path has the prefix `Win_` too, unlike its neighbours in this folder;
// a path cannot be derived from the constant's name.
inline constexpr const char* Win_ChestTip = "UI/Windows/Win_ChestTip";

// UI/Windows/Guild/
inline constexpr const char* Win_SelectGuildFlag = "UI/Windows/Guild/Win_SelectGuildFlag";
inline constexpr const char* Win_GuildDetailInfo = "UI/Windows/Guild/Win_GuildDetailInfo";
inline constexpr const char* Win_EditGuild = "UI/Windows/Guild/Win_EditGuild";
inline constexpr const char* Win_GuildMemberMenu = "UI/Windows/Guild/Win_GuildMemberMenu";
// Only the constant is misspelt. The path reads `Win_TeamUnlocked`, and the path is what is passed
// on.
inline constexpr const char* Win_TeamUnlokced = "UI/Windows/Guild/Win_TeamUnlocked";   // sic
inline constexpr const char* Win_MyPopUpChat = "UI/Windows/Guild/Win_MyPopUpChat";
inline constexpr const char* Win_RankPlayerMenu = "UI/Windows/Guild/Win_RankPlayerMenu";

// UI/WindowsActivity/
inline constexpr const char* Win_PvPHistory = "UI/WindowsActivity/PvPHistory";

}   // namespace Common::WindowID
