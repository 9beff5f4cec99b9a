#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

/// A row for each cutscene, two frames a shot, with the band that windows leave free marked at the edges.
/// `words` are names, folders ("after") or "all"; with "film" a frame every 0.1 s, with "flip" on the other
/// side of the pitch, with "night" by night, with "packed" several in a row.
rt::Image DrawCutscenes(const std::vector<std::string>& words);

/// Every gesture that scripts can name, in the order of their file.
rt::Image DrawGestures();

/// Every effect early and late in its life, in the order of their file.
rt::Image DrawEffects();
