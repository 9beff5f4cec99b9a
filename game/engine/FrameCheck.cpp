/*
 * Checks a serialized frame in two steps: the FlatBuffers verifier tests its structure, then
 * HasAllNumbers compares the lengths of its lists with the head counts. The order matters, since
 * the second step follows offsets that the first has checked. An absent list counts as length 0.
 */
#include "game/engine/FrameCheck.h"

#include "game/protocol/frame_generated.h"

namespace {

constexpr unsigned bonesOfMan = 16;
constexpr unsigned numbersOfOfficial = 6;   // his place, and as many spare

template <class Numbers>
unsigned SizeOf(const Numbers* numbers) {
    return numbers ? numbers->size() : 0;
}

bool HasAllNumbers(const EngineMessages::FrameDetail& frame) {
    unsigned men = 0;
    if (const auto* counts = frame.Playercount())
        for (const int count : *counts) {
            // A negative count would wrap around in the unsigned sum.
            if (count < 0 || count > 11) return false;
            men += static_cast<unsigned>(count);
        }
    const unsigned ball = SizeOf(frame.BallPosRotation()), officials = SizeOf(frame.OfficialPos());
    if (ball != 7 && ball != 10) return false;
    // Each man has 3 numbers of place and 64 of rotation, so 22 men need 66 and 1408.
    if (SizeOf(frame.PlayerPos()) != 3 * men || SizeOf(frame.PlayerRotation()) != 4 * bonesOfMan * men)
        return false;
    if (officials % numbersOfOfficial != 0 ||
        SizeOf(frame.OfficialRotation()) != 4 * bonesOfMan * (officials / numbersOfOfficial))
        return false;
    if (const auto* tools = frame.PhysicsObjs())
        for (const auto* tool : *tools)
            if (const unsigned size = SizeOf(tool->Trans()); size != 0 && size != 7) return false;
    return SizeOf(frame.GoalNetVertices()) % 6 == 0;
}

}   // namespace

bool IsWholeFrame(std::span<const uint8_t> body) {
    return flatbuffers::Verifier(body.data(), body.size())
               .VerifyBuffer<EngineMessages::FrameDetail>(nullptr) &&
           HasAllNumbers(*flatbuffers::GetRoot<EngineMessages::FrameDetail>(body.data()));
}
