#pragma once

#include <string>
#include <vector>

#include "game/level/timeline/TimelineParts.h"
#include "runtime/motion/Director.h"

/// Plays chosen parts of the timeline on its object, one after another, and then stops the cutscene. Nothing
/// else moves that director. The walk-in uses it to show other takes from match to match.
class CutSceneSetting : public rt::Component {
public:
    static void Describe(rt::Fields<CutSceneSetting>& saved);

    /// Chooses the takes of the walk-in and plays them. Without `needPart1` it ends at once. `isGuest`: our
    /// men walk on the right.
    void OnStart(bool needPart1, bool isGuest);
    void SetParts(std::vector<std::string> names);
    void ForceStop();

    rt::Callbacks<std::string> OnPartStart, OnPartEnd;   // with the part's name

private:
    void Created() override;
    void Update() override;
    void FindParts();
    rt::Routine PlayParts();

    std::vector<std::string> needParts;
    std::vector<TimelinePart> parts;   // still to play
    bool playsSecondHalf = false;      // the same takes with the sides changed
    rt::Ref<TimelineParts> allParts;
    rt::Ref<rt::Director> director;
    float _timer = 0;
    rt::RoutineHandle timelineCoroutine;
};
