/*
 * Carries messages between game and engine. Incoming ones are checked and pooled on the engine's
 * thread and reach the listeners from `OnUpdate`; outgoing ones go straight to `VurireMatchAI`.
 */
#include "game/engine/Connection.h"

#include <google/protobuf/message_lite.h>

#include <algorithm>

#include "game/engine/FrameCheck.h"
#include "game/engine/VurireMatchAI.h"
#include "runtime/core/Log.h"

namespace Common {

void Connection::WriteMessage(OpCode opCode) {
    VurireMatchAI::SendMessage(opCode, {});
}

void Connection::WriteMessage(OpCode opCode, const google::protobuf::MessageLite& message) {
    VurireMatchAI::SendMessage(opCode, message.SerializeAsString());
}

void Connection::Receive(uint16_t opCode, const void* body, int size) {
    // A negative size becomes 0; cast as it is, it would turn into a huge length.
    const std::span content(static_cast<const uint8_t*>(body), static_cast<size_t>(std::max(size, 0)));
    const bool isFrame = OpCode{opCode} == OpCode::FrameDetail || OpCode{opCode} == OpCode::ScPzForeseenFrame;
    if (isFrame && !IsWholeFrame(content)) {
        rt::Log::Error("a damaged frame of {0} bytes is left out", content.size());
        return;
    }
    messagePool.Append(opCode, content);
}

// Dropped messages are still counted. A `StartMatch` lost here would leave the counter above 0 and
// hold back the new match.
void Connection::Connect() {
    messagePool.Dispatch([this](const GameMessage& message) { IsOfThisMatch(message); });
}

void Connection::OnUpdate() {
    messagePool.Dispatch([this](const GameMessage& message) {
        if (IsOfThisMatch(message)) listeners.Deliver(message);
    });
}

// After two requests the counter is 2: the first `StartMatch` lowers it to 1 and is dropped, the
// second reaches 0 and is delivered.
bool Connection::IsOfThisMatch(const GameMessage& message) {
    if (matchesToConfirm > 0 && OpCode{message.OpCode} == OpCode::StartMatch) return --matchesToConfirm == 0;
    return matchesToConfirm == 0;
}

}   // namespace Common
