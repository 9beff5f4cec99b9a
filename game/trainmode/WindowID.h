#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/Windows/TrainMode/
inline constexpr const char* Win_TrainModeWin = "UI/Windows/TrainMode/TrainModeWin";
inline constexpr const char* Win_TrainModeLose = "UI/Windows/TrainMode/TrainModeLose";
inline constexpr const char* Win_Fade = "UI/Windows/TrainMode/Win_Fade";

}   // namespace Common::WindowID
