#include "runtime/draw/gpu/TextureChanges.h"

#include <array>

namespace rt::TextureChanges {

static uint32_t ofAny = 0;
static std::array<uint32_t, 1024> byName{};   // two that share a place only cost a picture too many

void NoteAny() {
    ++ofAny;
}

uint32_t OfAny() {
    return ofAny;
}

void Note(unsigned name) {
    ++byName[name % byName.size()];
}

uint32_t Of(unsigned name) {
    return byName[name % byName.size()];
}

}   // namespace rt::TextureChanges
