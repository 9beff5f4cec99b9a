/*
 * Names windows by their asset paths; other headers add to the same namespace, so a constant's
 * name must not be used in two of them.
 */
#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/Windows/
inline constexpr const char* Win_Login = "UI/Windows/Login";
inline constexpr const char* Win_Register = "UI/Windows/Register";
inline constexpr const char* Win_Tips = "UI/Windows/Tips";
inline constexpr const char* Win_RealNameVerify = "UI/Windows/RealNameVerify";
inline constexpr const char* Win_SaveFile = "UI/Windows/SaveFile";
inline constexpr const char* Win_AutoSaveFileConfirm = "UI/Windows/AutoSaveFileConfirm";

}   // namespace Common::WindowID
