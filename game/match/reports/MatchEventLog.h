#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "game/gamedata/career/SceneCode.h"
#include "runtime/scene/Component.h"

namespace PZ {
class Match;
}

/// Tells analytics how each level went. It sits beside `PZ::Match` and only listens; but it also counts the
/// failures that make a hard level easier.
class MatchEventLog : public rt::Component {
public:
    static void Describe(rt::Fields<MatchEventLog>& saved);

    static int SceneId() { return PZ::SceneCode(); }
    /// Real time of the last match's start; 0 before the first.
    static float StartTime();

    /// A route or its waiting times as one number: the first 16 digits, "F" for none.
    static int64_t Reported(std::string_view digits);

    // Hooks without effect
    static void AddMatchFailedLog() {}
    static void AddLog(std::string_view) {}

private:
    void Created() override;
    void OnMatchStart();
    void OnLevelStart(int levelId);
    void OnKick(bool withItem, float squaredLength, float secondsOfAiming);
    void AddStep(int who, int seconds);
    void ReportRank(const char* event, int levelId, int rank, int difference) const;
    void ReportResult(int levelId, bool isWon) const;

    rt::Ref<PZ::Match> match;
    int flick = 0, flickOfGoal = 0;   // kicks of the match, of the level
    std::string route, waitingTime;   // one hexadecimal digit a step
    double levelStartTime = 0;
};
