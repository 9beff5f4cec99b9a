/*
 * Hands derived components the match on their object.
 */
#include "game/match/input/BaseMatchCompo.h"

#include "game/match/scene/Match.h"

// Overrides call this before using `_match`.
void PZ::BaseMatchCompo::Enabled() {
    _match = Get<Match>();
}
