#pragma once

#include "football/world/State.h"

/// The referee and his two assistants: where they stand and run. They watch, and are in nobody's way.
namespace football {

void PlaceOfficials(State& state);

/// Once a frame, before bodies move.
void DirectOfficials(State& state);

}   // namespace football
