#pragma once

namespace content {
class Build;

/// Draws `assets/ui/pictures` and packs sprites into atlases, as `assets/ui/pictures.json` says.
void DeclarePictures(Build& build);

}   // namespace content
