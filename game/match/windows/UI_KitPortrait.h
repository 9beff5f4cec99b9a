#pragma once

#include <optional>

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

/// Shows on the raw image beside it a player from the hips up, in a team's kit. The picture is taken at once:
/// a poster must not open empty.
class UI_KitPortrait : public rt::Component {
public:
    struct Sitter {
        int kitId = 0;
        bool isHero = false;
        std::optional<rt::Color> vest;
    };
    static void Describe(rt::Fields<UI_KitPortrait>& saved);

    void Show(const Sitter& sitter);

private:
    bool foldsArms = false;   // else his hands are on his hips
    float turn = 0;           // degrees; above 0 he looks to the left of the picture, in Arabic to the right
};
