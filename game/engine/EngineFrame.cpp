/*
 * Keeps the bytes of a frame in a pooled buffer with a count of its holders. Copies raise the
 * count, `Release` lowers it, and the last holder returns or deletes the buffer.
 */
#include "game/engine/EngineFrame.h"

#include <vector>

#include "game/engine/FrameBall.h"
#include "game/foundation/Extentions.h"
#include "game/foundation/ObjectPool.h"
#include "game/protocol/frame_generated.h"
#include "runtime/core/Error.h"

// The count is a plain int, hence one thread only.
struct EngineFrame::Bytes : Common::IRecycleable {
    using Pool = Common::ObjectPool<Bytes>;

    std::vector<uint8_t> content;
    int holders = 0;
};

/// A second of play. A recording is dropped at once and may hold minutes.
static constexpr int mostIdleFrames = 100;

EngineFrame::EngineFrame(std::span<const uint8_t> body)
    : bytes(Bytes::Pool::Instance().GetFromPool().release()) {
    // Overwrites whatever a recycled buffer still holds.
    bytes->content.assign(body.begin(), body.end());
    bytes->holders = 1;
}

EngineFrame::EngineFrame(const EngineFrame& other) : bytes(other.bytes) {
    if (bytes) ++bytes->holders;
}

void EngineFrame::Release() {
    if (--bytes->holders > 0) return;
    Bytes::Pool& pool = Bytes::Pool::Instance();
    if (pool.Capacity() < mostIdleFrames)
        Bytes::Pool::Return{&pool}(bytes);
    else
        delete bytes;
}

// The result points into the buffer, so it must not outlive the last frame that holds it.
const EngineMessages::FrameDetail& EngineFrame::operator*() const {
    RT_ASSERT(bytes);
    return *flatbuffers::GetRoot<EngineMessages::FrameDetail>(bytes->content.data());
}

int EngineFrame::Number() const {
    return (**this).FrameCount();
}

// Copies the bytes first, since the number is overwritten in place and other holders share the
// original. The frame must not be empty.
EngineFrame EngineFrame::Renumbered(int number) const {
    EngineFrame copy(bytes->content);
    auto& table = *flatbuffers::GetMutableRoot<flatbuffers::Table>(copy.bytes->content.data());
    table.SetField<int32_t>(EngineMessages::FrameDetail::VT_FRAMECOUNT, number, 0);
    return copy;
}

rt::Vec3 BallIn(const EngineFrame& frame) {
    const auto& place = *frame->BallPosRotation();
    return Common::Extentions::ToSceneVector({place[0], place[1], place[2]});
}
