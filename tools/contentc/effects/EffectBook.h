#pragma once

#include <map>
#include <string>
#include <string_view>

#include "tools/contentc/models/Models.h"

namespace content {

/// The template of every effect, by name.
using EffectBook = std::map<std::string, Node>;

/// Of `assets/effects.txt`, which explains its lines. Throws `rt::DataError` with file and line.
EffectBook ReadEffectBook(Job& job);

void DeclareEffects(Build& build);

}   // namespace content
