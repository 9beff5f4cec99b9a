/*
 * Sends the window up by 2000 units in 0.3 s while its background fades; the base class still
 * supplies the mask, the count and the start at enabling.
 */
#include "game/ui/tweens/Tween_CloseMatchInfo.h"

#include "runtime/tween/Tween.h"

void Tween_CloseMatchInfo::Created() {
    Tween_Close::Created();
    DT = 0.3f;
}

rt::Routine Tween_CloseMatchInfo::DelayClose() {
    co_await rt::NextFrame();
    const rt::Vec3 place = Place().LocalPosition();
    rt::MoveTo(Owner(), rt::Vec3{place.x, place.y + 2000, place.z}, DT);
    FadeBackground();
}
