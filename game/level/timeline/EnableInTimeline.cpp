/*
 * Ties a component to the running cutscene through the loader's callbacks. It listens to
 * `OnTimeLinePrepare` for its whole life, and there registers its two switches for the one
 * cutscene that is being prepared.
 */
#include "game/level/timeline/EnableInTimeline.h"

#include "game/level/timeline/LevelTimelineLoader.h"

void EnableInTimeline::Describe(rt::Fields<EnableInTimeline>& saved) {
    saved("light", &EnableInTimeline::light);
}

void EnableInTimeline::Created() {
    for (rt::Component* other : Owner().Components())
        if (!light && other != this) light = other;
    LevelTimelineLoader::Instance().OnTimeLinePrepare.Add(this, &EnableInTimeline::OnPrepare);
}

void EnableInTimeline::Destroyed() {
    LevelTimelineLoader::Instance().OnTimeLinePrepare.Remove(this, &EnableInTimeline::OnPrepare);
}

void EnableInTimeline::OnPrepare() {
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    // Added anew for each cutscene, since the loader empties these lists when one ends.
    loader.OnBeforeStart.Add(this, &EnableInTimeline::SwitchOn);
    loader.OnTimeLineOver.Add(this, &EnableInTimeline::SwitchOff);
    loader.OnTimeLineSkiped.Add(this, &EnableInTimeline::SwitchOff);
}

void EnableInTimeline::SwitchOn() {
    if (light) light->SetEnabled(true);
}

void EnableInTimeline::SwitchOff() {
    if (light) light->SetEnabled(false);
}
