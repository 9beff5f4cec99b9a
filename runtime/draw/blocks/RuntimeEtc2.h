#pragma once

#include <cstdint>

/// Our encoder of ETC2, made for pictures of flat inks. It keeps no state; any thread.
extern "C" {

int32_t RuntimeEtc2Version();

/// `rgba`: rows without gaps, both sides multiples of 4. Writes rows of blocks, 8 bytes each or 16 with
/// `alpha`, and returns their bytes; 0 when the sizes do not agree. It always works alone, whatever `workers`
/// allows. `colorMode` 0 keeps to the blocks that ETC1 knows, 1 adds gradients, 2 those of two hues.
int32_t RuntimeEtc2EncodeV3(const uint8_t* rgba, int32_t length, int32_t width, int32_t height, int32_t alpha,
                            int32_t workers, int32_t colorMode, uint8_t* output, int32_t capacity);
}
