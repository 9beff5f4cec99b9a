#pragma once

#include <string>

#include "runtime/scene/Ref.h"
#include "runtime/scene/Routine.h"

namespace PZ {

class Match;
class RemoteMatch;

/// From entering a match to its kick-off: walk-in, choice of sides, kick-off. Each step is a cutscene, or is
/// left out, and begins the next one. The controller owns it; the driver shows no frames meanwhile.
class MatchOpening : public rt::Referable {
public:
    MatchOpening(Match& match, RemoteMatch& driver) : match(match), driver(driver) {}

    /// The device has the memory for cutscenes.
    static bool TimelineMemorySupprot();   // sic
    /// And this match is worth them.
    static bool NeedTimeline();
    /// It has begun as a final or a match of nations does.
    static bool IsCeremony();
    /// The next cutscene of the walk-in, which may have up to three; empty for none.
    static std::string GetAdmissionTimeLine();

    /// With the first cutscene.
    void Begin();
    /// With the next one.
    void StartAdmissionTimeline();

private:
    void OnAdmissionTimeLineLoad();
    void DressWalkIn();
    void OnAdmissionTimeLineOver();
    void StartChooseSideTimeline();
    void StartKickOffTimeline();
    void OnKickOffTimelineOver();
    void DoKickOff();
    rt::Routine CoRealPvPWaitPlayingThenKickOff();

    Match& match;
    RemoteMatch& driver;
};

}   // namespace PZ
