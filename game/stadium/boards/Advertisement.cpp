/*
 * Animates a board by shifting the texture offset of its first material. Update alternates between
 * starting a step, which picks a motion and the offset it leads to, and carrying that step out
 * until the motion falls back to None.
 */
#include "game/stadium/boards/Advertisement.h"

#include "runtime/core/Clock.h"
#include "runtime/draw/Renderer.h"

void Advertisement::Enabled() {
    if (const auto* board = Get<rt::Renderer>(); !material && board && !board->materials.empty()) {
        material = board->materials.front();
        const rt::Vec4 tiling = material->values.Vector("_MainTexTiling");
        textureScale = {tiling.x, tiling.y};
    }
    nextOffset = {};
    scheduleMotion = Motion::None;
}

void Advertisement::SetOffset(rt::Vec2 offset) {
    material->values.SetTiling("_MainTex", textureScale, offset);
}

void Advertisement::BeginStep() {
    currentOffset = nextOffset;
    SetOffset(currentOffset);
    material->values.SetNumber("_FadeOffset", 2);
    time = 0;
    // Steps cycle through sliding sideways, sliding vertically and wiping. The vertical slide and
    // the wipe shift y by opposite amounts, so three steps move the offset by one picture in x
    // alone.
    scheduleMotion = static_cast<Motion>(index++ % 3);
    dt = scheduleMotion == Motion::Vertical ? 1 : 4;
    if (scheduleMotion == Motion::Horizontal)
        nextOffset.x -= textureScale.x;
    else
        nextOffset.y += scheduleMotion == Motion::Vertical ? -textureScale.y : textureScale.y;
}

void Advertisement::Update() {
    constexpr float standing = 5;
    if (!material) return;
    if (scheduleMotion == Motion::None) return BeginStep();
    time += rt::Clock::DeltaTime();
    // Negative while the picture stands. With dt 4, 7 s into the step gives (7 - 5) / 4 = 0.5,
    // half way.
    const float done = (time - standing) / dt;
    if (done < 0) return;
    if (done >= 1) {
        scheduleMotion = Motion::None;
    } else if (scheduleMotion == Motion::HorizontalFadeIn) {
        SetOffset(nextOffset);
        material->values.SetNumber("_FadeOffset", 2 * done);
    } else {
        SetOffset(Lerp(currentOffset, nextOffset, done));
    }
}
