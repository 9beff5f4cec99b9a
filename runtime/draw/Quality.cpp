#include "runtime/draw/Quality.h"

#include <algorithm>

#include "runtime/core/Statics.h"

namespace rt {

namespace {
struct State {
    Quality current;
    int level = 5;
    int textureLimit = 0;
};
Static<State> state;
}   // namespace

Quality& Quality::Current() {
    return state->current;
}
int Quality::Level() {
    return state->level;
}

void Quality::SetLevel(int level) {
    state->level = std::clamp(level, 0, 5);
    state->current.pixelLights = std::min(state->level, 3);
    state->current.antiAliasing = state->level == 5 ? 2 : 0;
}

int Quality::TextureLimit() {
    return state->textureLimit;
}
void Quality::SetTextureLimit(int levels) {
    state->textureLimit = std::clamp(levels, 0, 4);
}

}   // namespace rt
