#pragma once

#include <cstdint>

/// Counts what may have changed the pixels of textures, so that a picture made of them is known to be still
/// true. Only differences mean something.
namespace rt::TextureChanges {

/// One of them was made or filled.
void NoteAny();
uint32_t OfAny();

/// The picture of a target, by the driver's name, is drawn into.
void Note(unsigned name);
uint32_t Of(unsigned name);

}   // namespace rt::TextureChanges
