#pragma once

#include <string>

#include "tools/contentc/cutscenes/Bake.h"
#include "tools/contentc/effects/EffectBook.h"

namespace content {

/// The scripts in `assets/cutscenes/` become scenes with baked timelines.
void DeclareCutscenes(Build& build);
/// The table of those scenes' paths. It is built with the tables, as the game cannot load them without it.
void DeclareTimelinePaths(Build& build);

namespace cutscene {

/// The roots of a script's scene: its director, cameras, placeholders, props and effects.
Node SceneOf(const Script& script, const Baked& baked, const EffectBook& effects);

}   // namespace cutscene
}   // namespace content
