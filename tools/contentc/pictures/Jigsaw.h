#pragma once

#include <string>
#include <vector>

#include "tools/contentc/pictures/Draw.h"

namespace content {

/// Cuts a square picture into `count` by `count` pieces with knobs, numbered from 1 along its rows. Each
/// gives two sprites with their middle on the piece's: "piece1" and "slot1", the same shape in white, both
/// followed by `ending`.
std::vector<SpriteDrawing> CutJigsaw(const std::string& svg, int count, const std::string& ending);

}   // namespace content
