#pragma once

#include <string>
#include <vector>

#include "game/engine/EngineLibrary.h"
#include "game/protocol/OpCode.h"

/// A match engine that plays from a readable list, on a thread of its own like the real one. Lines:
///
///     frames 140                          so many frames: everybody stands at his start, the ball rolls on
///     ScLastTouchPlayer IntValues { values: 9 values: 309 }
///     ScSfxShoot                          an op without a body
///     wait CsPzInput                      nothing more until the game has sent this
///
/// The list is played while the game asks for frames, from the start for each match.
class ScriptedEngine {
public:
    struct Sent {
        OpCode op;
        std::string body;
    };

    /// Also forgets what was sent. Only while no engine runs.
    static const EngineLibrary& Library(std::string script);
    /// What the game has sent so far, in order.
    static std::vector<Sent> Received();
    /// From now on `match_init` does not return after STOP, like an engine that hangs.
    static void Hang();
    /// Ends that and waits until the engine's thread has left. Call it before the next engine.
    static void LetGo();
};
