/*
 * Queues the engine's messages and releases them by the clock: `Receive` copies each one in,
 * `Advance` pays 0.01 s for every frame it takes, hands the rest to its caller in their order, and
 * asks for more while fewer than 20 messages wait.
 */
#include "game/match/LevelFrames.h"

#include <algorithm>

#include "game/engine/Connection.h"
#include "game/engine/VurireMatchAI.h"
#include "game/protocol/game.pb.h"

namespace {
constexpr float frameSeconds = 0.01f;
constexpr int framesAhead = 20;
constexpr int framesPerRequest = 4;
constexpr float longestStep = 0.08f;   // after a stall play goes on where it was
}   // namespace

LevelFrames::LevelFrames() {
    Common::Connection::Instance().AddListener({this, &LevelFrames::Receive});
}

LevelFrames::~LevelFrames() {
    Common::Connection::Instance().RemoveListener({this, &LevelFrames::Receive});
}

void LevelFrames::Begin() {
    messages.clear();
    frame.clear();
    due = 0;
}

void LevelFrames::Receive(const Common::GameMessage& message) {
    const auto body = std::as_bytes(message.Body());
    messages.push_back({OpCode{message.OpCode}, {body.begin(), body.end()}});
}

void LevelFrames::AskForMore() {
    if (std::ssize(messages) >= framesAhead) return;
    EngineMessages::InputData input;
    input.set_need_framecount(framesPerRequest);
    Common::VurireMatchAI::DoStep(&input);
}

void LevelFrames::Advance(float seconds, bool isHeld, const Tell& tell) {
    if (isHeld) return;
    due += std::min(seconds, longestStep);
    while (!messages.empty()) {
        // With 0.025 s due, two frames are taken and 0.005 s stay. Messages behind the second
        // frame are still told, since only a frame has to wait for time.
        if (messages.front().op == OpCode::FrameDetail && due < frameSeconds) break;
        Message message = std::move(messages.front());
        messages.pop_front();
        if (message.op == OpCode::FrameDetail) {
            due -= frameSeconds;
            frame = std::move(message.body);
            continue;
        }
        tell(message.op, message.body);
        // What follows a question stays queued, so the caller can hold play before it is seen.
        if (message.op == OpCode::ScPzWaitInput) break;
    }
    due = std::min(due, frameSeconds);   // an engine that is late does not make play rush afterwards
    AskForMore();
}
