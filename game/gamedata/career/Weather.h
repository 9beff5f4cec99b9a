#pragma once

namespace PZ::GameData {

/// A match names its weather by a number from 1 to this; 0 leaves it to chance. `SceneSetting` tells what
/// each is like.
inline constexpr int weatherCount = 7;

}   // namespace PZ::GameData
