#include "game/level/timeline/TimelineAutoBind.h"

bool TimelineAutoBind::Bind(const TimeLineLoadParameter&) {
    return false;
}
void TimelineAutoBind::UnBind() {}
