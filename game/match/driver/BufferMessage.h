#pragma once

#include <memory>

#include "game/engine/EngineFrame.h"
#include "game/protocol/OpCode.h"

namespace google::protobuf {
class MessageLite;
}

/// A message of the match engine that waits for its turn between the frames.
struct BufferMessage {
    OpCode Opcode{};
    std::shared_ptr<const google::protobuf::MessageLite> Message;   // none for frames and ops without a body
    EngineFrame Frame;                                              // of op `FrameDetail` only

    /// The body; none when it is of another type.
    template <class T>
    const T* As() const {
        return dynamic_cast<const T*>(Message.get());
    }
};
