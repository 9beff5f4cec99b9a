#pragma once

#include "game/protocol/OpCode.h"
#include "game/ui/sound/SoundID.h"

namespace EngineMessages {
class PzInput;
}

namespace PZ {

class Match;

/// What the stands say to play: they rise with a chance, hold their breath before a penalty, and clap when
/// the ball is won back. A training ground has none.
class CrowdVoice {
public:
    /// Whether there is a crowd that cheers and groans.
    static bool IsLoud();
    static void Applaud();
    static SoundID RoarForGoal();
    /// Somebody has scored without the player. The stands are on the side of the hosts.
    static void OnUnseenGoal(bool isOurs);

    void Follow(OpCode op);
    void OnDecision(const EngineMessages::PzInput& input, const Match& match);

private:
    bool isBallLost = false;
};

}   // namespace PZ
