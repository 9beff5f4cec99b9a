#pragma once

namespace PZ {

class GameView;

/// In the other style a lost attempt costs one energy. True when the next may begin at once. Else he is asked
/// to buy some: with it the match starts over, without it he comes to the menu.
[[nodiscard]] bool PayEnergyForRetry(GameView& view);

}   // namespace PZ
