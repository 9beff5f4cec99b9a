#pragma once

#include <cstdint>
#include <span>

/// Whether a body is a `FrameDetail` with as many numbers as its players, officials and tools need. Behind
/// this check frames are read in place and trusted. Any thread; `body` must be aligned for numbers.
bool IsWholeFrame(std::span<const uint8_t> body);
