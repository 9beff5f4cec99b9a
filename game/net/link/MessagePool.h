#pragma once

#include <mutex>
#include <span>
#include <vector>

#include "game/net/link/ByteBuffer.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"

namespace Common {

/// A protobuf message that keeps its memory between uses.
template <class T>
struct RecycledMessage : IRecycleable {
    T content;
    void OnReleaseToPool() override { content.Clear(); }
};

/// One received message. Valid only while its handler runs: whoever needs it later parses or copies it.
class GameMessage {
public:
    GameMessage(uint16_t opCode, std::span<const uint8_t> body) : OpCode(opCode), body(body) {}

    uint16_t OpCode;
    static constexpr size_t Offset = 2;   // of the body, in the buffer of a pool

    std::span<const uint8_t> Body() const { return body; }
    std::vector<uint8_t> GetBufferBytes() const { return {body.begin(), body.end()}; }
    /// The body alone in a buffer of its own, aligned for FlatBuffers, which are read in place. Whoever keeps
    /// the handle keeps the content.
    PooledBuffer flatByteBuffer() const {
        PooledBuffer copy = ByteBufferPool::Instance().GetFromPool();
        copy->Put(body);
        return copy;
    }

    /// `T` is a protobuf message. Throws `rt::Error` when the body is none.
    template <class T>
    T Parse() const {
        T message;
        ParseInto(message);
        return message;
    }
    /// The same into a used message, which goes back by itself.
    template <class T>
    typename ObjectPool<RecycledMessage<T>>::Handle ParseFromPool() const {
        auto message = ObjectPool<RecycledMessage<T>>::Instance().GetFromPool();
        ParseInto(message->content);
        return message;
    }
    /// The same into a kept message, without new memory, for those that come many times a frame.
    template <class T>
    void ParseInto(T& message) const {
        if (!message.ParseFromArray(body.data(), static_cast<int>(body.size())))
            throw rt::Error(rt::Format("message {0} cannot be read as {1}", OpCode, message.GetTypeName()));
        message.DiscardUnknownFields();
    }

private:
    std::span<const uint8_t> body;
};

/// Messages on their way from another thread to the main thread.
/// A buffer holds the op code, two bytes with the low one first, then the body.
class MessagePool {
public:
    /// Any thread.
    void Append(PooledBuffer message);
    void Append(uint16_t opCode, std::span<const uint8_t> body);
    /// Any thread. What `Dispatch` is working on is not touched.
    void Clear();

    /// Main thread. Hands over, in order, what had arrived when it began; the lock is held only to take it.
    /// An error in `handle` is logged and costs only that message.
    template <class Handler>
    void Dispatch(Handler&& handle) {
        std::vector<PooledBuffer> batch = TakeBatch();
        for (PooledBuffer& message : batch) {
            const auto bytes = message->Bytes();
            const auto opCode = static_cast<uint16_t>(bytes[0] + 256 * bytes[1]);
            try {
                handle(GameMessage(opCode, bytes.subspan(GameMessage::Offset)));
            } catch (const std::exception& error) {
                rt::Log::Error("message {0} failed: {1}", opCode, error.what());
            }
            message.reset();   // back at once: the sender may need it
        }
        GiveBack(std::move(batch));
    }

private:
    std::vector<PooledBuffer> TakeBatch();
    void GiveBack(std::vector<PooledBuffer> batch);

    std::mutex lock;
    std::vector<PooledBuffer> arrived;
    std::vector<PooledBuffer> spare;   // empty, kept for its memory
};

}   // namespace Common
