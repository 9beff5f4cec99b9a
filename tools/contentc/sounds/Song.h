#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/contentc/sounds/Synth.h"

namespace content {

/// Plays a tune written bar by bar:
///
///     112 D AB                               beats a minute, scale, sections of four bars
///      choir D3 room1700/-7: A 8856 8 B .    instrument, its note 1, words, then bars by section
///
/// Throws `rt::Error` with what makes no sense. `length` is the time of all sections, in samples.
Wave PlaySong(std::string_view head, const std::vector<std::string>& lines, const Instruments& instruments,
              std::string_view name, size_t& length);

}   // namespace content
