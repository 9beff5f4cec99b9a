/*
 * Gives the card windows' identifiers their paths under UI/WindowsActivity. Being inline
 * constexpr, the constants can be included by several source files without clashing at link time.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/WindowsActivity/
inline constexpr const char* Win_CardCollectionBinderDetail = "UI/WindowsActivity/CardCollectionBinderDetail";
// The path drops the Win_ prefix that the constant carries, so one cannot be built from the other
// by simply joining it to the folder.
inline constexpr const char* Win_CardCollectionCardDetail = "UI/WindowsActivity/CardCollectionCardDetail";
inline constexpr const char* Win_CardCollectionStarStore = "UI/WindowsActivity/CardCollectionStarStore";
inline constexpr const char* Win_CardCollectionInfo = "UI/WindowsActivity/CardCollectionInfo";
inline constexpr const char* Win_CardCollectionBinderComplete =
    "UI/WindowsActivity/CardCollectionBinderComplete";
inline constexpr const char* Win_CardCollectionWildCardSelect =
    "UI/WindowsActivity/CardCollectionWildCardSelect";
inline constexpr const char* Win_CardCollectionWildCardAppear =
    "UI/WindowsActivity/CardCollectionWildCardAppear";
inline constexpr const char* Win_CardCollectionWildCardTransform =
    "UI/WindowsActivity/CardCollectionWildCardTransform";

}   // namespace Common::WindowID
