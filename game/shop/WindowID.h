#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/Windows/
inline constexpr const char* Win_HighlightBanner = "UI/Windows/HighlightBanner";
inline constexpr const char* Win_Subscription = "UI/Windows/Subscription";

// UI/Windows/Shop/
inline constexpr const char* Win_BuySucess = "UI/Windows/Shop/Win_BuySuccess";   // sic

}   // namespace Common::WindowID
