#pragma once

#include <memory>
#include <vector>

#include "game/match/driver/BufferMessage.h"
#include "game/match/driver/CrowdVoice.h"
#include "game/match/driver/Miss.h"

namespace EngineMessages {
class PzInput;
}

namespace PZ {

/// Where the frames on the screen come from.
enum class GamePhase {
    Normal,          // from the engine
    Replay,          // from a stored goal
    Retry,           // from the recording, backwards; the engine is not heard
    WaitUserRetry,   // the level is lost and the player has not yet chosen
};

/// What the driver holds of one level. The next begins with a new one, so what is noted here is never left
/// over.
class DrivenLevel {
public:
    PZ::GamePhase GamePhase = PZ::GamePhase::Normal;
    bool goalScored = false;
    bool HeroBurstBuff = false;   // the match runs at the burst's speed
    float pace = 1;               // in play a share of the usual speed; below 1 is slow motion
    bool gameOverReceived = false;
    Miss miss;   // of the last kick

protected:
    void BeginLevel() { *this = {}; }

    /// Received and not yet spent on frames. Single precision on purpose: 0.05 s must give exactly 5 frames.
    float gameTime = 0;
    std::vector<BufferMessage> gameMsgBuffer;   // in the order of arrival
    std::vector<EngineFrame> _frameBuffer;      // due, oldest first
    EngineFrame LastFrameDetail;                // on show, with what follows it blended in

    std::shared_ptr<const EngineMessages::PzInput> bufferedInput;   // the decision that is on its way
    bool setCameraTarget = false;                                   // the camera turns to it already
    CrowdVoice crowd;
};

}   // namespace PZ
