/*
 * Adds the event windows' paths to the same namespace as the general window ids, so callers write
 * one prefix for both and a name may not appear twice.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/WindowsActivity/
inline constexpr const char* Win_ChooseMatchSide1 = "UI/WindowsActivity/ChooseMatchSide1";
inline constexpr const char* Win_JigsawActivityInfo = "UI/WindowsActivity/JigsawActivityInfo";
// Opened by the help button of Win_OuterBuild.
inline constexpr const char* Win_OuterBuildInfo = "UI/WindowsActivity/OuterBuildInfo";
inline constexpr const char* Win_InstanceInfo = "UI/WindowsActivity/InstanceInfo";
inline constexpr const char* Win_PKInfo = "UI/WindowsActivity/PKInfo";
inline constexpr const char* Win_PKMatchResult = "UI/WindowsActivity/PKMatchResult";

}   // namespace Common::WindowID
