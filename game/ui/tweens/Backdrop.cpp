/*
 * Passes the darkness of a closing window's backdrop on to the next one through a single static
 * record: `Leave` writes it, `TakeOver` reads and empties it, so it is used once.
 */
#include "game/ui/tweens/Backdrop.h"

#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiGraphic.h"

namespace {

struct LeavingBackdrop {
    rt::Ref<rt::UiGraphic> graphic;   // none: its window has vanished
    float alpha = 0;
    double time = 0;
};
rt::Static<LeavingBackdrop> leavingBackdrop;

}   // namespace

void Backdrop::Leave(rt::UiGraphic* backdrop) {
    if (backdrop && backdrop->Alpha() < 1)
        *leavingBackdrop = {backdrop, backdrop->Alpha(), rt::Clock::UnscaledTime()};
}

float Backdrop::TakeOver() {
    constexpr double atOnce = 0.1;   // s
    const LeavingBackdrop last = std::exchange(*leavingBackdrop, {});
    // If the old graphic is gone, its recorded alpha still counts for 0.1 s; after that the new
    // backdrop begins clear.
    if (!last.graphic) return rt::Clock::UnscaledTime() - last.time < atOnce ? last.alpha : 0;
    const float alpha = last.graphic->Alpha();
    // Before the alpha is set, or a running fade would write over the 0.
    rt::Tweens::KillOf(*last.graphic);
    last.graphic->SetAlpha(0);
    return alpha;
}
