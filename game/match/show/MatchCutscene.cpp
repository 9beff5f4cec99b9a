#include "game/match/show/MatchCutscene.h"

#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/input/PitchcraftCamera.h"

namespace PZ {

void MatchCutscene::Play() const {
    if (path.empty()) return over();
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    if (takesCamera) loader.OnBeforeStart.Add(PitchcraftCamera::Instance(), &PitchcraftCamera::DisableSelf);
    if (loaded) loader.OnTimeLineLoaded.Add(loaded);
    loader.OnTimeLineOver.Add(over);
    loader.OnTimeLineSkiped.Add(over);
    loader.LoadMatchTimeline({path}, std::make_shared<TimeLineLoadParameter>(options));
}

TimeLineLoadParameter MatchCutscene::Staying(const std::string& path, float skipTime) {
    return {.skipTime = skipTime,
            .AutoUnLoad = false,
            .EnableHeroHeight = LevelTimeLineConfig::KeepsHeroHeight(path)};
}

}   // namespace PZ
