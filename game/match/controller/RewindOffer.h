#pragma once

#include <string_view>

#include "game/level/boosts/Boost.h"

namespace PZ {

class Match;

/// Which window offers the rewind after a miss: the one that names what the player has at stake.
struct RewindOffer {
    enum Type { Plain, NewVideo, HighShot, LowShot };

    std::string_view window;
    bool isFree = true;
    int type = Plain;
    float value = 0;   // of the new video offer

    /// What an offer of that type adds to the next try.
    static BallCharge ChargeOf(int type);
    static RewindOffer GetRewindDialog(const Match& match);
};

}   // namespace PZ
