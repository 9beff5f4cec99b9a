#pragma once

#include <set>
#include <string>

#include "runtime/scene/Ref.h"

namespace PZ {

class Match;
class RemoteMatch;

/// How a level begins: with the cutscene of its free kick or penalty, with the walk-in, or at once. Then it
/// shows the HUD. The controller owns it.
class SetPieces : public rt::Referable {
public:
    SetPieces(Match& match, RemoteMatch& driver) : match(match), driver(driver) {}

    void StartMatch() { shown.clear(); }
    /// After the wipe, and again after the kick-off.
    void StartLevelStartTimeline();

private:
    bool HasWall() const;
    static bool IsWalkInDue();
    void StartFreeKickTimeline(bool reverse);
    void StartPenaltyTimeline();
    void PlaySetPieceTimeline(const std::string& path);
    void OnSetPieceTimelineOver();

    Match& match;
    RemoteMatch& driver;
    std::set<int> shown;   // entries that have had their cutscene
};

}   // namespace PZ
