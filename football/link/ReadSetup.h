#pragma once

#include <string>

#include "football/link/Setup.h"

namespace EngineMessages {
class MatchConfig;
}

namespace football {

/// Understands the game's description of a level. Whatever is missing, too long or no number is left out: the
/// result can always be played.
Setup ReadSetup(const EngineMessages::MatchConfig& config);

}   // namespace football
