#pragma once

#include <cstdint>
#include <span>
#include <utility>

namespace EngineMessages {
struct FrameDetail;
}

/// One frame of the match engine, read in place, or none. Copies share the bytes, which go back to a pool
/// with the last of them: so the driver, the scene and the recorder may all keep a frame at no cost.
///
/// To read it, include "game/protocol/frame_generated.h". Main thread.
class EngineFrame {
public:
    EngineFrame() = default;
    /// Copies a body that has passed `IsWholeFrame`.
    explicit EngineFrame(std::span<const uint8_t> body);
    EngineFrame(const EngineFrame& other);
    EngineFrame(EngineFrame&& other) noexcept : bytes(std::exchange(other.bytes, nullptr)) {}
    EngineFrame& operator=(EngineFrame other) noexcept {
        std::swap(bytes, other.bytes);
        return *this;
    }
    ~EngineFrame() {
        if (bytes) Release();
    }

    explicit operator bool() const { return bytes != nullptr; }
    const EngineMessages::FrameDetail& operator*() const;
    const EngineMessages::FrameDetail* operator->() const { return &**this; }

    /// Its place in the level: consecutive frames differ by 1 and stand 0.01 s apart.
    int Number() const;
    /// The same picture in bytes of its own, under another number.
    EngineFrame Renumbered(int number) const;

private:
    struct Bytes;
    void Release();

    Bytes* bytes = nullptr;
};
