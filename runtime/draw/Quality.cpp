/*
 * Keeps the drawing settings in one shared State that begins at full quality; setters clamp
 * numbers to their range and store them, without telling anyone.
 */
#include "runtime/draw/Quality.h"

#include <algorithm>

#include "runtime/core/Statics.h"

namespace rt {

namespace {
struct State {
    int level = 5;
    Quality::Shadows ownShadows = Quality::Shadows::All;
    int textureLimit = 0;
    float sharpness = 1;
};
Static<State> state;
}   // namespace

int Quality::Level() {
    return state->level;
}
void Quality::SetLevel(int level) {
    state->level = std::clamp(level, 0, 5);
}

Quality::Shadows Quality::OwnShadows() {
    return state->ownShadows;
}
void Quality::SetOwnShadows(Shadows shadows) {
    state->ownShadows = shadows;
}

float Quality::Sharpness() {
    return state->sharpness;
}
void Quality::SetSharpness(float share) {
    // Zero would leave no pixels to draw, so 0.1 becomes 0.25.
    state->sharpness = std::clamp(share, 0.25f, 1.0f);
}

int Quality::TextureLimit() {
    return state->textureLimit;
}
void Quality::SetTextureLimit(int levels) {
    state->textureLimit = std::clamp(levels, 0, 4);
}

}   // namespace rt
