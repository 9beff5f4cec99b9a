#pragma once

#include <map>

#include "game/foundation/Singleton.h"

/// Decides where a foot leaves a print in the sand: in the picture, and a step away from its last one.
class FootprintManager : public Common::Singleton<FootprintManager> {
public:
    /// True: show one there.
    bool AttachFootprint(rt::Vec3 position, int playerId, bool isRightFoot);

private:
    std::map<int, rt::Vec3> lastFootprintPosesLeft, lastFootprintPosesRight;   // by player
};
