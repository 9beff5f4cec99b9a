/*
 * Fills the sight with points to aim at, one for each gate that has not counted and would raise
 * the score. An open goal adds none, which lets the bots shoot.
 */
#pragma once

#include "game/engine/ScoreGates.h"
#include "game/protocol/level_generated.h"
#include "tools/common/bots/Bots.h"

namespace bots {

/// Adds the gates that still help to open the goal.
inline void SeeGates(Sight& sight, const ScoreGates& gates) {
    if (gates.IsGoalOpen()) return;
    for (const ScoreGates::Gate& gate : gates.Gates()) {
        if (gate.hasCounted || ScoreAfterGate(gates.Score(), gate.type, gate.value) <= gates.Score())
            continue;
        // A gate without a player stands on the pitch; its x and z become the engine's x and y.
        if (gate.player < 0)
            sight.gates.push_back({gate.area.place.x, gate.area.place.z});
        else if (gate.player != sight.question.player)
            sight.gates.push_back(sight.mates.at(gate.player));
    }
}

}   // namespace bots
