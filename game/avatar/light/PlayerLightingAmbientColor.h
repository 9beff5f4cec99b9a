#pragma once

#include "runtime/scene/Component.h"

/// While it is active, its colour tints the shades of all players. The default changes nothing.
class PlayerLightingAmbientColor : public rt::Component {
public:
    static void Describe(rt::Fields<PlayerLightingAmbientColor>& saved);

    rt::Color _PlayerAmbient{0.212f, 0.227f, 0.259f, 1};
    void SetGloalProperties();   // sic

private:
    void Enabled() override { SetGloalProperties(); }
    void Disabled() override;
};
