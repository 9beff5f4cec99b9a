#pragma once

#include <string>

namespace robot {

/// Notes what lies on the pitch to be taken (stars, coins, masks, and gates while they keep the goal closed)
/// and whether the open decision lets the player aim at it, in a file beside that of `Views`.
class Prizes {
public:
    static void Note(const std::string& views);
    static void Tell(const std::string& views);
};

}   // namespace robot
