#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "football/link/Setup.h"
#include "football/world/State.h"

/// The frame as the game reads it: a buffer that is laid out once for each level and then overwritten in
/// place, so that a frame allocates nothing.
namespace football {

class FrameWriter {
public:
    /// Lays the buffer out for this level.
    void Begin(const State& state, const Setup& setup);

    /// The frame of this state. Poses every body, so ask only for frames that somebody looks at.
    std::span<const std::byte> Write(const State& state, const Setup& setup);

private:
    std::vector<std::byte> buffer;
    std::vector<std::size_t> toolLengths;   // where in the buffer
};

}   // namespace football
