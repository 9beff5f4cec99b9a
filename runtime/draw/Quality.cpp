#include "runtime/draw/Quality.h"

#include <algorithm>

#include "runtime/core/Statics.h"

namespace rt {

namespace {
struct State {
    int level = 5;
    Quality::Shadows ownShadows = Quality::Shadows::All;
    int textureLimit = 0;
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

int Quality::TextureLimit() {
    return state->textureLimit;
}
void Quality::SetTextureLimit(int levels) {
    state->textureLimit = std::clamp(levels, 0, 4);
}

}   // namespace rt
