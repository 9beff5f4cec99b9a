/*
 * Turns the match's events into analytics. Created subscribes to them; after that the start
 * handlers reset counts and clocks, kicks and rewinds add steps to `route` and `waitingTime`, and
 * ReportResult sends the sums when a level is won or lost. Both strings grow together in AddStep,
 * so the same index in each belongs to one step. `flick` runs on through the levels of a match,
 * while `flickOfGoal`, the strings and the level's clock begin anew with a level.
 */
#include "game/match/reports/MatchEventLog.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "game/foundation/GameStatus.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

using PZ::ABTest;

namespace {

constexpr int rewindStep = 13, shotStep = 14;   // in a route, beside the players' ids
constexpr int noWait = 15;

rt::Static<float> _startTime;

// Values outside 1 to 15 become "F", and that includes 0: 10 gives "A", while 0 and 40 both give
// "F". So a long wait looks the same as `noWait`.
char StepDigit(int value) {
    return "0123456789ABCDEF"[value >= 1 && value <= 15 ? value : 15];
}

/// 1 and 2: high to the left and right; 3 and 4: low; 0: he stays.
int SaveDirectionCode(rt::Vec3 dive) {
    // Height does not count here: a jump straight up is 0 too.
    if (std::abs(dive.x) <= 0.2f) return 0;
    // Left and low, as x = -0.5 and y = 0.2, gives 1 + 2 = 3; right and high gives 2 + 0 = 2.
    return (dive.x < 0 ? 1 : 2) + (dive.y > 0.5f ? 0 : 2);
}

}   // namespace

void MatchEventLog::Describe(rt::Fields<MatchEventLog>& saved) {
    saved("match", &MatchEventLog::match);
}

float MatchEventLog::StartTime() {
    return *_startTime;
}

int64_t MatchEventLog::Reported(std::string_view digits) {
    // Sixteen hexadecimal digits fill 64 bits. One more would overflow, and from_chars would then
    // leave `number` at 15.
    digits = digits.substr(0, 16);
    uint64_t number = 15;
    std::from_chars(digits.begin(), digits.end(), number, 16);
    // "7E" becomes 7 * 16 + 14 = 126. With 16 digits, a first digit of 8 or more makes the result
    // negative.
    return static_cast<int64_t>(number);
}

void MatchEventLog::Created() {
    match->OnMatchStartEvent.AddListener(this, &MatchEventLog::OnMatchStart);
    match->OnLevelStartEvent.AddListener(this, &MatchEventLog::OnLevelStart);
    match->OnLevelSucceedEvent.AddListener({this, [this](int levelId) { ReportResult(levelId, true); }});
    match->OnLevelFailedEvent.AddListener({this, [this](int levelId) { ReportResult(levelId, false); }});
    match->OnMatchRetryEvent.AddListener({this, [this] { AddStep(rewindStep, noWait); }});
    match->OnMatchSucceedEvent.AddListener(
        +[] { GameStatus::SetCurrentState(GameStatus::Status::MatchEnd); });
    match->ballDestInput->OnInputBallKick.AddListener(this, &MatchEventLog::OnKick);
}

void MatchEventLog::OnMatchStart() {
    flick = 0;
    *_startTime = static_cast<float>(rt::Clock::RealTime());
    GameStatus::SetCurrentState(GameStatus::Status::InMatch);
}

void MatchEventLog::OnLevelStart(int levelId) {
    EventLog::LogEvent("start_sub_level", "level_id", levelId);
    if (ABTest::RemoteAutoDifficulty()) {
        ReportRank("start_sub_level_first_rank3", levelId, ABTest::AutoDifficultyRank4Log(),
                   ABTest::SumLevelStandardDifference4Log());
        ReportRank("start_sub_level_first_rank4", levelId, ABTest::AutoDifficultyRank4LogMode2(),
                   ABTest::SumLevelStandardDifference4LogMode2());
    }
    flickOfGoal = 0;
    route = waitingTime = "";
    levelStartTime = rt::Clock::RealTime();
}

void MatchEventLog::ReportRank(const char* event, int levelId, int rank, int difference) const {
    EventLog::LogEvent(event, {{"sub_level_id", levelId},
                               {"player_rank", rank},
                               {"sum_level_standard_difference", difference},
                               {"Team1_ability", match->GetPlayerProperty(0, 1)},
                               {"Team2_ability", match->GetPlayerProperty(1, 1)},
                               {"GoalKeeper_ability", match->GetPlayerProperty(1, 0)}});
}

void MatchEventLog::OnKick(bool, float, float secondsOfAiming) {
    ++flick;
    ++flickOfGoal;
    const auto& input = match->ballDestInput->CurrentInput;
    // The kick is already counted, so without an input it is missing from the route alone.
    if (!input) return;
    AddStep(input->playerid(), rt::ToIntClamped(std::ceil(secondsOfAiming)));
    // A shot takes two steps. Player 7 shooting after 2.3 s adds "7E" to the route and "3F" to the
    // waiting times.
    if (input->func() == EngineMessages::SHOT) AddStep(shotStep, noWait);
}

void MatchEventLog::AddStep(int who, int seconds) {
    route += StepDigit(who);
    waitingTime += StepDigit(seconds);
}

void MatchEventLog::ReportResult(int levelId, bool isWon) const {
    // "moves" are the kicks of this level here, but those of the whole match so far in
    // "sub_level_result" below.
    EventLog::LogEvent(isWon ? "finish_sub_level" : "failed_sub_level",
                       {{"level_id", levelId}, {"moves", flickOfGoal}});
    if (!isWon && !PZ::CurrentMode().InPvP)   // the career eases off by this count
        EasySave::SetInt(saveKey::currentLevelFailedTime,
                         EasySave::GetInt(saveKey::currentLevelFailedTime, 0) + 1);
    // The driver must still be in place when a result is reported: Match::Stop moves it out of
    // `remoteMatch`.
    const PZ::Miss& miss = match->remoteMatch->miss;
    if (ABTest::RemoteSubLevelResult())
        EventLog::LogEvent("sub_level_result", {{"sub_level", levelId},
                                                {"moves", flick},
                                                {"route", Reported(route)},
                                                {"waiting_time", Reported(waitingTime)},
                                                {"fail_type", isWon ? 0 : static_cast<int>(miss.FailType)},
                                                {"fail_object_id", isWon ? 0 : miss.FailObjId}});
    // The log gets the strings uncut, while Reported drops what follows the 16th digit.
    rt::Log::Info("firelog:original_route:{0};original_waiting_time:{1}", route, waitingTime);
    if (ABTest::RemoteMark()) {
        // Started seconds count as whole ones, up to 100: 12.2 s is sent as 13.
        const int seconds =
            std::min(rt::ToIntClamped(std::ceil(rt::Clock::RealTime() - levelStartTime)), 100);
        EventLog::LogEvent("time_mark_sub_level", {{"time", seconds}, {"sub_level_id", levelId}});
    }
    if (ABTest::RemoteSubLevelResultGK() && PZ::GameDataEffective::Now().SavePenalty) {
        const rt::Vec2 drop = PZ::GameData::LastPenaltyLevelDropPoint();
        EventLog::LogEvent("sub_level_result_gk",
                           {{"sub_level", levelId},
                            {"result", isWon ? 1 : 0},
                            {"droppoint", rt::ToIntClamped((drop.x + 10) * 100 + drop.y + 10)},
                            {"save_dir", SaveDirectionCode(match->ballDestInput->LastSaveNormalDir)}});
    }
}
