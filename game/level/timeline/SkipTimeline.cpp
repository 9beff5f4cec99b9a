#include "game/level/timeline/SkipTimeline.h"

#include "game/level/timeline/LevelTimelineLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"

bool SkipTimeline::IsTapped() {
    if (!rt::Profile::Current().isMobile) return rt::Input::WentUp(rt::Input::Button::Left);
    const auto touches = rt::Input::Playing();
    return !touches.empty() && touches[0].phase == rt::Touch::Phase::Ended;
}

void SkipTimeline::Update() {
    _timer += rt::Clock::DeltaTime();
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    if (_timer > MinSkipTime && IsTapped() && loader.CurrentDirector() == Get<rt::Director>())
        loader.StopTimeLine(false);
}
