#pragma once

#include <string_view>

#include "game/net/save/EasySave.h"

/// One more in a counter of the save.
inline void AddToAdCount(std::string_view key) {
    EasySave::SetInt(key, EasySave::GetInt(key, 0) + 1);
}
