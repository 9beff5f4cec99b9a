#pragma once

#include <deque>
#include <functional>
#include <span>
#include <vector>

#include "game/net/link/MessagePool.h"
#include "game/protocol/OpCode.h"
#include "runtime/scene/Ref.h"

/// The running level as the engine tells it, played at the speed of the game.
///
/// The engine works ahead by some frames of 0.01 s. What it reports between two frames is told when the frame
/// before it has been seen. Only `Advance` moves time on.
class LevelFrames : public rt::Referable {
public:
    using Tell = std::function<void(OpCode op, std::span<const std::byte> body)>;

    LevelFrames();
    ~LevelFrames() override;

    /// Forgets the last level.
    void Begin();
    /// Asks the engine for more, takes what is due and tells everything but frames. While `isHeld` nothing is
    /// due and nothing asked for.
    void Advance(float seconds, bool isHeld, const Tell& tell);

    /// `FrameDetail`, the last one that was due; empty before the first.
    std::span<const std::byte> Frame() const { return frame; }

private:
    struct Message {
        OpCode op;
        std::vector<std::byte> body;
    };
    void Receive(const Common::GameMessage& message);
    void AskForMore();

    std::deque<Message> messages;
    std::vector<std::byte> frame;
    float due = 0;   // seconds of play not yet shown; in single precision, so that 0.05 s are five frames
};
