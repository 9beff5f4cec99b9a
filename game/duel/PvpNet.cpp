/*
 * Fills in the duel's outgoing messages and hands them to PvpNetManager, which owns the session
 * and the link. Messages built by AboutDuel take their match id from the session unless one is
 * given, so they have to be sent before LeaveMatch empties it. Reports that may get lost go
 * through SendIgnoreFail, the others through Send.
 */
#include "game/duel/PvpNet.h"

#include "game/net/link/ServerLink.h"
#include "game/protocol/message.pb.h"

namespace {

// The numbers are sent as the request's type, 1 and 2, so they have to match what the server
// expects.
enum CheatType { SetTier = 1, ResetData };

template <class Message>
Message AboutDuel(int64_t matchId = 0) {
    Message message;
    // An empty session leaves the id at 0; only Reconnect checks for that after the message is
    // built.
    message.set_match_id(matchId != 0 ? matchId : PvpNet::Session().MatchId);
    return message;
}

}   // namespace

void PvpNet::CancelMatch(int64_t matchId) {
    Manager().Send(PvpOpCode::CancelMatch, AboutDuel<Srv::PvpCancelMatch>(matchId));
}

void PvpNet::History(int count) {
    // Returning here means that no history request is queued to wait for a link.
    if (!ServerLink::IsServerReachable())
        return rt::Log::Warning("PvP History skipped: server not reachable");
    Srv::PvpHistoryRequest request;
    request.set_count(count);
    Manager().Send(PvpOpCode::HistoryRequest, request);
}

void PvpNet::CheatSetTier(int tier, int subTier, int stars) {
    Srv::PvpCheatRequest request;
    request.set_type(SetTier);
    request.set_tier(tier);
    request.set_sub_tier(subTier);
    request.set_stars(stars);
    Manager().Send(PvpOpCode::CheatRequest, request);
}

void PvpNet::CheatResetData() {
    Srv::PvpCheatRequest request;
    request.set_type(ResetData);
    Manager().Send(PvpOpCode::CheatRequest, request);
}

void PvpNet::Ready(int64_t matchId) {
    // Noted before sending, whether or not the message gets through. WithdrawingCosts measures its
    // ten seconds from here, so a second call starts them anew.
    Session().ReadyAt = rt::Clock::RealTime();
    Manager().Send(PvpOpCode::Ready, AboutDuel<Srv::PvpReady>(matchId));
}

void PvpNet::GameStarted() {
    if (Session().Active())
        Manager().SendIgnoreFail(PvpOpCode::GameStarted, AboutDuel<Srv::PvpGameStarted>());
}

void PvpNet::RequestNextLevel(int index) {
    auto request = AboutDuel<Srv::PvpNextLevelRequest>();
    request.set_index(index);
    // The session's time can have run below zero; -250 ms is sent as 0.
    request.set_remaining_ms(std::max(Session().RemainingMs, 0));
    Manager().Send(PvpOpCode::NextLevelRequest, request);
}

void PvpNet::SubLevelStart(int index, int levelId) {
    auto start = AboutDuel<Srv::PvpSubLevelStart>();
    start.set_index(index);
    start.set_level_id(levelId);
    Manager().Send(PvpOpCode::SubLevelStart, start);
}

void PvpNet::SubLevelFinish(int index, int levelId, int levelScore, bool success, int heroGoals,
                            int heroAssists) {
    auto finish = AboutDuel<Srv::PvpSubLevelFinish>();
    finish.set_index(index);
    finish.set_level_id(levelId);
    finish.set_level_score(levelScore);
    finish.set_success(success);
    finish.set_hero_goals(heroGoals);
    finish.set_hero_assists(heroAssists);
    Manager().Send(PvpOpCode::SubLevelFinish, finish);
}

void PvpNet::ReportScore(int seq, int rawScore) {
    // The overload without a number takes a fresh one from the session; a caller of this one
    // brings its own.
    auto report = AboutDuel<Srv::PvpScoreReport>();
    report.set_seq(seq);
    report.set_raw_score(rawScore);
    Manager().SendIgnoreFail(PvpOpCode::ScoreReport, report);
}

void PvpNet::GameFinish(int heroGoals, int heroAssists) {
    auto finish = AboutDuel<Srv::PvpGameFinish>();
    finish.set_hero_goals(heroGoals);
    finish.set_hero_assists(heroAssists);
    Manager().Send(PvpOpCode::GameFinish, finish);
}

void PvpNet::Heartbeat() {
    if (Session().Active()) Manager().SendIgnoreFail(PvpOpCode::Heartbeat, AboutDuel<Srv::PvpHeartbeat>());
}

void PvpNet::Escape() {
    // Only tells the server. The session and the ticket stay as they are until LeaveMatch or a
    // result.
    Manager().Send(PvpOpCode::Escape, AboutDuel<Srv::PvpEscape>());
}

void PvpNet::Reconnect(int64_t matchId) {
    // Built first because AboutDuel turns 0 into the session's id. Only when that is 0 as well is
    // there no duel to ask for, and nothing is sent.
    const auto request = AboutDuel<Srv::PvpReconnectRequest>(matchId);
    if (request.match_id() != 0) Manager().SendIgnoreFail(PvpOpCode::ReconnectRequest, request);
}
