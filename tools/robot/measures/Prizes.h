#pragma once

#include <string>

namespace robot {

class Figures;
class Notes;

/// What lies on the pitch to be taken (stars, coins, masks, and gates while they keep the goal closed) and
/// whether the open decision lets the player aim at it.
void NotePrizes(Notes& notes);
void TellPrizes(const std::string& file, Figures& figures);

}   // namespace robot
