#pragma once

#include <string_view>

struct BaseRewardConfig;

/// Pays all that a bag holds; the usages are the wallet's. It fills the energy too, even without minutes.
/// Gives the item that was unlocked, which is another than the bag's when that was owned; below 1: none.
int PayReward(const BaseRewardConfig& reward, std::string_view medalUsage, std::string_view energyUsage,
              bool onTop);
