#pragma once

#include <string>
#include <vector>

#include "runtime/math/Vec.h"

/// Where the next match is played, in what weather and in whose colours. Chosen just before its stadium is
/// loaded; the stadium reads it when it comes up.
class SceneSetting {
public:
    /// The stadium's scene for this scene of the match context. Also sets its name, light, weather and grass.
    static std::string GetStadiumbyLevel(int level);

    static std::string& currentStadiumName();
    /// Walls, stands, stairs, chairs of the last club that was at home; empty before the first.
    static std::vector<rt::Color>& CustomStadiumColors();
    static rt::Color CustomChairColor();    // of the chairs
    static rt::Color CustomChairColor1();   // of the stands

    /// For developers: this stadium whatever the match. Empty or "Default": none.
    static std::string& StadiumOverride();
};
