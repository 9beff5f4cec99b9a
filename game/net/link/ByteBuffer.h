/*
 * A byte row for pooled use: Put appends, and release empties it for the next user.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "game/foundation/ObjectPool.h"

namespace Common {

/// A growing row of bytes that keeps its memory between uses.
class ByteBuffer : public IRecycleable {
public:
    void Put(std::span<const uint8_t> bytes) { content.insert(content.end(), bytes.begin(), bytes.end()); }
    uint8_t operator[](size_t index) const { return content[index]; }
    size_t Length() const { return content.size(); }
    // A view of the buffer's own memory: a later Put may move the bytes, and release to the pool
    // ends their use.
    std::span<const uint8_t> Bytes() const { return content; }

    void OnReleaseToPool() override { content.clear(); }

private:
    std::vector<uint8_t> content;
};

using ByteBufferPool = ObjectPool<ByteBuffer>;
using PooledBuffer = ByteBufferPool::Handle;

}   // namespace Common
