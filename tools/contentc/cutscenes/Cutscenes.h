#pragma once

#include <string>

#include "tools/contentc/cutscenes/Bake.h"
#include "tools/contentc/effects/EffectBook.h"

namespace content {

/// The scripts in `assets/cutscenes/` become scenes with baked timelines, and the table of their paths.
void DeclareCutscenes(Build& build);

namespace cutscene {

/// The roots of a script's scene: its director, cameras, placeholders, props and effects.
Node SceneOf(const Script& script, const Baked& baked, const EffectBook& effects);

}   // namespace cutscene
}   // namespace content
