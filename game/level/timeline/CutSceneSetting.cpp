/*
 * Plays a list of named takes out of one timeline by moving the director's time by hand.
 * `SetParts` looks the names up and starts a coroutine, which evaluates frame by frame, raises the
 * callbacks around each take and at last asks the loader to stop. The timeline holds the takes
 * twice, and frames count from the start of the half that `playsSecondHalf` selects. `Created` has
 * to run first: it fetches the director and makes it manual, so that the loader does not play it
 * as well.
 */
#include "game/level/timeline/CutSceneSetting.h"

#include <algorithm>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CurrentStadium.h"
#include "game/level/SceneSetting.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/SkipTimeline.h"
#include "game/stadium/stands/TifoInMatch.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"

namespace {

// With a tifo up, a draw of 5 or more becomes 3, which makes the third take the likeliest. Without
// one, a trial starts at 2 and so leaves out the first take.
int DrawWalkInTake() {
    rt::Random& random = rt::Random::Shared();
    if (TifoInMatch::IsUp()) {   // the third looks at the stand
        const int drawn = random.Int(1, 7);
        return drawn < 5 ? drawn : 3;
    }
    const int ofTrial = PZ::GameData::IsTrial(PZ::CurrentMode().MatchSceneId) ? 2 : 1;
    return random.Int(std::max(CurrentStadium().firstTake, ofTrial), 5);
}

}   // namespace

void CutSceneSetting::Describe(rt::Fields<CutSceneSetting>& saved) {
    saved("needParts", &CutSceneSetting::needParts);
}

void CutSceneSetting::Created() {
    allParts = Get<TimelineParts>();
    director = Get<rt::Director>();
    director->isManual = true;
    director->playsOnLoad = false;
    FindParts();
}

void CutSceneSetting::OnStart(bool needPart1, bool isGuest) {
    playsSecondHalf = isGuest;
    std::vector<std::string> names;
    if (needPart1) {
        names.push_back(rt::Format("camera{0}", DrawWalkInTake()));
        const auto& next = PZ::GameDataEffective::Now();
        if (!next.IsLegendaryMatch && next.SeasonRank() == 1) names.emplace_back("camera5");
    }
    SetParts(std::move(names));
}

void CutSceneSetting::SetParts(std::vector<std::string> names) {
    needParts = std::move(names);
    FindParts();
    // Two routines at once would both move the same director.
    timelineCoroutine.Stop();
    timelineCoroutine = StartCoroutine(PlayParts());
}

void CutSceneSetting::FindParts() {
    parts.clear();
    const std::vector<TimelinePart> all = allParts ? allParts->GetAllParts() : std::vector<TimelinePart>{};
    for (const std::string& name : needParts) {
        // The order of `needParts` is the order of play; an unknown name is logged and left out,
        // and the others still play.
        const auto found = std::ranges::find(all, name, &TimelinePart::name);
        if (found != all.end())
            parts.push_back(*found);
        else
            rt::Log::Error("{0} has no part {1}", Owner().Path(), name);
    }
}

rt::Routine CutSceneSetting::PlayParts() {
    // For a guest and a duration of 20 s, `half` and `begin` are 10; a part from frame 60 to 120
    // at 30 frames per second then runs from 12 s to 14 s.
    const float half = director->Duration() / 2, begin = playsSecondHalf ? half : 0;
    director->SetTime(begin);
    director->Evaluate();   // without any part its first picture is seen until the next cutscene is in
    while (director->timeline && !parts.empty()) {
        // A copy, since the entry is erased before its name is reported for the last time.
        const TimelinePart part = parts.front();
        const float end = begin + std::min(float(part.endFrame) / director->timeline->frameRate, half);
        director->SetTime(begin + float(part.startFrame) / director->timeline->frameRate);
        OnPartStart.RaiseGuarded(part.name);
        for (bool isOver = false; !isOver;) {
            const float left = end - director->Time();   // a long frame must not reach into the next take
            isOver = left <= rt::Clock::DeltaTime();
            director->Evaluate(std::min(rt::Clock::DeltaTime(), left));
            co_await rt::NextFrame();
        }
        parts.erase(parts.begin());
        OnPartEnd.RaiseGuarded(part.name);
    }
    LevelTimelineLoader::Instance().StopTimeLine(false);
}

void CutSceneSetting::Update() {
    _timer += rt::Clock::DeltaTime();
    // Taps in the first second do not count.
    if (_timer > 1 && SkipTimeline::IsTapped()) ForceStop();
}

void CutSceneSetting::ForceStop() {
    timelineCoroutine.Stop();
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    // By now the loader may be showing another cutscene, which must not be ended from here.
    if (director == loader.CurrentDirector()) loader.StopTimeLine(false);
}
