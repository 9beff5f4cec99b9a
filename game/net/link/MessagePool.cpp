/*
 * Collects messages under a lock and gives them out as whole batches, with two vectors taking
 * turns so that their memory is reused.
 */
#include "game/net/link/MessagePool.h"

#include <utility>

namespace Common {

void MessagePool::Append(PooledBuffer message) {
    const std::lock_guard guard(lock);
    arrived.push_back(std::move(message));
}

void MessagePool::Append(uint16_t opCode, std::span<const uint8_t> body) {
    PooledBuffer message = ByteBufferPool::Instance().GetFromPool();
    // Op 258 becomes the bytes 2 and 1, which `Dispatch` reads back as 2 + 256 * 1.
    const uint8_t code[2] = {static_cast<uint8_t>(opCode), static_cast<uint8_t>(opCode >> 8)};
    message->Put(code);
    message->Put(body);
    Append(std::move(message));
}

void MessagePool::Clear() {
    const std::lock_guard guard(lock);
    arrived.clear();
}

std::vector<PooledBuffer> MessagePool::TakeBatch() {
    const std::lock_guard guard(lock);
    return std::exchange(arrived, std::exchange(spare, {}));
}

void MessagePool::GiveBack(std::vector<PooledBuffer> batch) {
    // Emptied before the lock is taken; `clear` keeps the capacity for the next swap.
    batch.clear();
    const std::lock_guard guard(lock);
    spare = std::move(batch);
}

}   // namespace Common
