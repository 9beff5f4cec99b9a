#include "game/level/timeline/Register.h"

#include "game/level/timeline/CameraLookatTag.h"
#include "game/level/timeline/CutSceneSetting.h"
#include "game/level/timeline/EnableInTimeline.h"
#include "game/level/timeline/MainMenuCameraSwitch.h"
#include "game/level/timeline/SkipTimeline.h"
#include "game/level/timeline/TimelineAutoBind.h"
#include "game/level/timeline/TimelineBall.h"
#include "game/level/timeline/TimelineFigure.h"
#include "game/level/timeline/TimelineSelectGroup.h"
#include "game/level/timeline/TimelineShirt.h"
#include "game/level/timeline/TimelineSounds.h"

void RegisterTimelines() {
    rt::Register<admission_1>("admission_1");
    rt::Register<CutSceneSetting>("CutSceneSetting");
    rt::Register<MainMenuCameraSwitch>("MainMenuCameraSwitch");
    rt::Register<SkipTimeline>("SkipTimeline");
    rt::Register<TimelineAutoBind>("TimelineAutoBind");
    rt::Register<TimelineBall>("TimelineBall");
    rt::Register<TimelineFigure>("TimelineFigure");
    rt::Register<TimelineShirt>("TimelineShirt");
    rt::Register<TimelineSounds>("TimelineSounds");
    rt::Register<TimelineSelectGroup>("TimelineSelectGroup");

    // On no template that ships, and added by no code:
    rt::Register<CameraLookatTag>("CameraLookatTag");
    rt::Register<EnableInTimeline>("EnableInTimeline");
    rt::Register<TimelineSelectOneGroup>("TimelineSelectOneGroup");
}
