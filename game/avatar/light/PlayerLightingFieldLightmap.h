#pragma once

#include <memory>

#include "runtime/draw/Texture.h"
#include "runtime/scene/Component.h"

/// While it is active, players are all shade where the red of this map of the pitch is below a half.
class PlayerLightingFieldLightmap : public rt::Component {
public:
    static void Describe(rt::Fields<PlayerLightingFieldLightmap>& saved);

    rt::Vec4 _uvTransform{1, 1, 0, 0};   // scale, offset
    rt::Vec4 _posMinMax;                 // what the map covers: least x and z, most x and z
    std::shared_ptr<rt::Texture> _lightmap;
    void SetGloalProperties();   // sic

private:
    void Enabled() override { SetGloalProperties(); }
    void Disabled() override;
};
