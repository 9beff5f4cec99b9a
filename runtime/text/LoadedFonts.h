#pragma once

// For the files of this folder only.

#include <hb.h>

#include <ft2build.h>
#include FT_FREETYPE_H

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "runtime/text/Fonts.h"

namespace rt {

/// A font file in memory, ready to measure (HarfBuzz, in font units) and to draw (FreeType). Lives until the
/// end.
struct LoadedFace {
    FontFace settings;
    hb_font_t* shaper = nullptr;
    FT_Face drawer = nullptr;
    float unitsPerEm = 1000;
    uint16_t number = 0;   // see `LoadedFaceAt`
};

/// The chain of a logical font, without the files that are missing or damaged. Unknown names get "words".
std::span<const LoadedFace* const> FaceChain(std::string_view font);
const LoadedFace& LoadedFaceAt(uint16_t number);
const std::string& FontLanguage();

}   // namespace rt
