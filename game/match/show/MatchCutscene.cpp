/*
 * Hooks a cutscene's callbacks onto the timeline loader and starts it, and adds up the game time
 * spent on cutscenes to decide whether another one still fits.
 */
#include "game/match/show/MatchCutscene.h"

#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchOpening.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"

namespace PZ {
namespace {

struct Waiting {
    double seconds = 0;
};
rt::Static<Waiting> waitedForCutscenes;

}   // namespace

// Keeps room for the last goal's celebration: asking for 3.6 s needs 3.6 + 3.6 + 0.1 = 7.3 s, so
// at most 7.7 s may be spent already.
bool MatchCutscene::HasTimeFor(float seconds) {
    constexpr float loading = 0.1f;
    return MatchOpening::IsCeremony() ||
           waitedForCutscenes->seconds + seconds + longestCelebration + loading <= mostWaiting;
}

void MatchCutscene::ForgetWaiting() {
    *waitedForCutscenes = {};
}

void MatchCutscene::Play() const {
    // Leaves before any handler is added, as no timeline would come to fire them.
    if (path.empty()) return over();
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    Match* match = Match::GetMatch();
    if (takesCamera) loader.OnBeforeStart.Add({match, [match] { match->picture.LeaveToOthers(); }});
    if (loaded) loader.OnTimeLineLoaded.Add(loaded);
    // The start is taken when Play is called, so loading counts as waiting too.
    loader.OnTimeLineOver.Add({nullptr, [start = rt::Clock::GameTime()] {
                                   waitedForCutscenes->seconds += rt::Clock::GameTime() - start;
                               }});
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
