#pragma once

#include "tools/contentc/cutscenes/Script.h"
#include "tools/contentc/models/Models.h"

namespace content::cutscene {

/// The meshes and materials that all cutscenes share: cups, cloths, boxes, flags.
void WriteProps(Job& job);

/// The root that a prop's track moves. Its foot is at the origin and its front looks to -z. Throws
/// `rt::DataError` for an unknown form.
Node PropNode(const Script& script, const Prop& prop);

/// Beams and a floor round the stage, for a scene without a stadium; and the colour behind them.
Node PosterNode(const Script& script);
rt::Color PosterColor(const Script& script);

}   // namespace content::cutscene
