#pragma once

#include <memory>

#include "game/ui/Inks.h"
#include "runtime/draw/Texture.h"

/// Tells for every colour what it prints as, in the light and in the shade. Shaders ask it through
/// `Printed` (`assets/shaders/Inks.glsl`); a `PosterCamera` hands it to them.
///
/// A colour near an ink of `Inks.h`, or near what the kit limit has made of one, gives exactly that ink and
/// its shade; so do white and black, as Chalk and Night. Any other keeps itself and is darkened like its
/// neighbours. So dimmed kits and pictures of 16 bits print clean.
class InkTable {
public:
    static Ink Printed(rt::Color color);

    /// 32 x 32 x 32 colours: red runs along x within 32 blocks of blue, green along y; shades lie 32 rows up.
    static const std::shared_ptr<rt::Texture>& Picture();
};
