#pragma once

#include <optional>
#include <string>

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

/// Shows on the raw image beside it a player in a team's kit, from the hips up unless it says otherwise. The
/// picture is taken at once: a poster must not open empty.
class UI_KitPortrait : public rt::Component {
public:
    struct Sitter {
        int kitId = 0;
        bool isHero = false;
        int heroNumber = -1;   // that of the match that is set up
        std::optional<rt::Color> vest;
    };
    static void Describe(rt::Fields<UI_KitPortrait>& saved);

    void Show(const Sitter& sitter);

private:
    std::string pose = "hips";
    float middle = 1.41f, metres = 0.93f;   // of the picture, as in `PortraitStudio::Shot`
    float turn = 0;   // degrees; above 0 he looks to the left of the picture, in Arabic to the right
};
