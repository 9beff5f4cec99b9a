#pragma once

#include "tools/contentc/cutscenes/Performance.h"

namespace content::cutscene {

/// The sounds of what the picture shows: steps, a slide over the turf, a ball that is caught, paper, hands.
std::vector<Marker> FoleyOf(const Performance& performance);

}   // namespace content::cutscene
