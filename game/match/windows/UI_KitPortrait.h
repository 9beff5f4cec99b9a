#pragma once

#include <optional>

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"

/// Shows on the raw image beside it a player from the hips up, in a team's kit. He is dressed as in a match,
/// photographed once and sent away.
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
    void Strike(rt::Object& man) const;

    bool foldsArms = false;   // else his hands are on his hips
    float turn = 0;           // degrees; above 0 he looks to the left of the picture
};
