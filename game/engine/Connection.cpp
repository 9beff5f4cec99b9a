#include "game/engine/Connection.h"

#include <google/protobuf/message_lite.h>

#include <algorithm>

#include "game/engine/VurireMatchAI.h"
#include "runtime/core/Log.h"

namespace Common {

void Connection::AddListener(Listener listener) {
    listeners.push_back(std::move(listener));
}

void Connection::RemoveListener(const Listener& listener) {
    if (delivering > 0) {
        removed.push_back(listener);
        return;
    }
    const auto found = std::find(listeners.begin(), listeners.end(), listener);
    if (found != listeners.end()) listeners.erase(found);
}

void Connection::WriteMessage(OpCode opCode) {
    VurireMatchAI::SendMessage(opCode, {});
}

void Connection::WriteMessage(OpCode opCode, const google::protobuf::MessageLite& message) {
    VurireMatchAI::SendMessage(opCode, message.SerializeAsString());
}

void Connection::Receive(uint16_t opCode, const void* body, int size) {
    messagePool.Append(opCode, {static_cast<const uint8_t*>(body), static_cast<size_t>(std::max(size, 0))});
}

void Connection::Connect() {
    messagePool.Dispatch([this](const GameMessage& message) { IsOfThisMatch(message); });
}

void Connection::OnUpdate() {
    messagePool.Dispatch([this](const GameMessage& message) {
        if (IsOfThisMatch(message)) Deliver(message);
    });
}

bool Connection::IsOfThisMatch(const GameMessage& message) {
    if (matchesToConfirm > 0 && OpCode{message.OpCode} == OpCode::StartMatch) return --matchesToConfirm == 0;
    return matchesToConfirm == 0;
}

void Connection::Deliver(const GameMessage& message) {
    ++delivering;
    for (size_t i = 0; i < listeners.size(); ++i) {
        const Listener listener = listeners[i];   // the list may grow meanwhile
        try {
            listener(message);
        } catch (const std::exception& error) {
            rt::Log::Error("{0} failed at engine message {1}: {2}", listener.MethodName(),
                           EnumText(OpCode{message.OpCode}), error.what());
        }
    }
    if (--delivering > 0) return;
    for (const Listener& listener : removed) RemoveListener(listener);
    removed.clear();
}

}   // namespace Common
