/*
 * Gives the path of the bags' reward window as a constant.
 */
#pragma once

namespace Common::WindowID {

inline constexpr const char* Win_BagsReward = "UI/Windows/BagsReward";

}   // namespace Common::WindowID
