#pragma once

/// Windows that only this folder opens.
namespace Common::WindowID {

// UI/WindowsActivity/
inline constexpr const char* Win_WeakConnection = "UI/WindowsActivity/WeakConnection";

}   // namespace Common::WindowID
