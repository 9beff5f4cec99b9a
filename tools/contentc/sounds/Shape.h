#pragma once

#include "tools/contentc/sounds/Recipe.h"
#include "tools/contentc/sounds/Wave.h"

namespace content {

/// What a layer is asked to play.
struct Asked {
    double note = 587.33;   // Hz; D5 unless somebody asks for another
    double length = 200;    // ms, for what lasts "as long as the note"
    double factor = 1;      // raises all pitches and filters
};

/// Moving pitches are worked out anew after so many samples, half a millisecond.
constexpr size_t tuneStep = 16;

double At(const Pitch& pitch, const Asked& asked, double ms);
double Length(const Envelope& envelope, const Asked& asked);   // ms

/// Runs one word of a recipe over a sound. `start` 0 to 1: where a trembling begins.
void Shape(Wave& wave, const Shaping& shaping, const Asked& asked, double start = 0);

}   // namespace content
