/*
 * Keeps the state of one duel by copying the server's messages into it, and works out times and
 * counts from them. A pairing opens the duel, states refresh it, and the result settles it; a
 * state is dropped while no duel is set. Silence and the countdown run on real time, while the
 * length of play is measured in UTC milliseconds.
 */
#include "game/duel/PvpSessionData.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "game/duel/PvpProtoUtil.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"

bool PvpSessionData::IsWaiting() const {
    return State == Srv::PVP_MATCH_STATE_WAITING;
}
bool PvpSessionData::IsPlaying() const {
    return State == Srv::PVP_MATCH_STATE_PLAYING;
}
bool PvpSessionData::IsFinishing() const {
    return State == Srv::PVP_MATCH_STATE_FINISHING;
}
bool PvpSessionData::IsSettled() const {
    return State == Srv::PVP_MATCH_STATE_SETTLED;
}
bool PvpSessionData::IsDecided() const {
    return Result && Result->result() != Srv::PVP_RESULT_NONE;
}

// Null for a level that has not been cached. The cache owns the object, so the pointer is good
// only until the same index is cached again or the session is reset.
const Srv::PvpLevelInfo* PvpSessionData::GetLevel(int index) const {
    const auto level = levels.find(index);
    return level == levels.end() ? nullptr : level->second.get();
}

// Copied without a look into the catalogue, so the ids may be ones that this game cannot draw.
std::optional<ProfilePicInfo> PvpSessionData::OpponentLocalProfile() const {
    if (!Opponent || !Opponent->has_profile()) return std::nullopt;
    return PvpProtoUtil::ToLocalProfile(Opponent->profile());
}

int PvpSessionData::RemainingMsNow() const {
    // Without a state there is no moment to count from, so the stored number is returned as it is.
    if (!StateReceivedAt) return RemainingMs;
    const auto passed = static_cast<int64_t>(static_cast<float>(SecondsSinceStateRealtime()) * 1000);
    // With 5000 ms left, 1.5 s later gives 3500, and after 6 s it stays at 0. The subtraction is
    // done in 64 bits, so a long silence cannot overflow it.
    return static_cast<int>(std::max<int64_t>(RemainingMs - passed, 0));
}

double PvpSessionData::SecondsSinceStateRealtime() const {
    return StateReceivedAt ? rt::Clock::RealTime() - *StateReceivedAt : std::numeric_limits<double>::max();
}

double PvpSessionData::SecondsSinceStateUtc() const {
    if (!StateReceivedUtc) return std::numeric_limits<double>::max();
    return static_cast<double>(rt::Clock::UtcMilliseconds() - *StateReceivedUtc) / 1000;
}

int PvpSessionData::CurrentMatchSeconds() const {
    if (!PlayingStartUtc) return 0;
    const bool isLimited = MatchInfo && MatchInfo->time_limit() > 0;
    // Rounds up to the second that has begun: 1 ms and 1000 ms give 1, 1001 ms gives 2. The clamp
    // below catches a UTC clock that was set back, and holds the time at the limit if there is
    // one.
    const int64_t begun = (rt::Clock::UtcMilliseconds() - *PlayingStartUtc + 999) / 1000;
    return static_cast<int>(std::clamp<int64_t>(begun, 0, isLimited ? MatchInfo->time_limit() : INT32_MAX));
}

void PvpSessionData::ApplyMatchFound(const Srv::PvpMatchFound& info) {
    // Only a new id clears the counts and the start of play; the same duel found again after a
    // reconnect goes on with them.
    if (info.match_id() != MatchId) {
        SubLevelWins = SubLevelLoses = MatchSeconds = 0;
        PlayingStartUtc.reset();
        lastCountedSubLevelIndex = -1;
        WasCutOff = false;
    }
    HeardAt = rt::Clock::RealTime();
    MatchInfo = std::make_shared<Srv::PvpMatchFound>(info);
    MatchId = info.match_id();
    Opponent = info.has_opponent() ? std::make_shared<Srv::PvpPlayerBrief>(info.opponent()) : nullptr;
    Result.reset();
    OpponentOnline = true;
    State = info.state();
    // Until the next state comes, RemainingMsNow gives the 0 set below and the last state counts
    // as endlessly old.
    StateReceivedAt.reset();
    StateReceivedUtc.reset();
    OpponentReconnectSeconds = RemainingMs = MyPublicScore = OpponentPublicScore = MyTrustedScore = 0;
}

void PvpSessionData::ApplyState(const Srv::PvpGameState& state) {
    if (!Active() || state.match_id() != MatchId) return;
    State = state.state();
    RemainingMs = state.remaining_ms();
    StateReceivedAt = HeardAt = rt::Clock::RealTime();
    StateReceivedUtc = rt::Clock::UtcMilliseconds();
    // Only the first state of play sets the start, so later ones do not shorten the measured time.
    if (IsPlaying() && !PlayingStartUtc) PlayingStartUtc = StateReceivedUtc;
    MyPublicScore = state.my_public_score();
    OpponentPublicScore = state.opponent_public_score();
    MyTrustedScore = state.my_trusted_score();
    OpponentOnline = state.opponent_online();
    OpponentReconnectSeconds = state.opponent_reconnect_seconds();
    // The number never goes down. With 7 here, a server that knows 5 changes nothing, while one
    // that knows 9 makes the next report number 10.
    NextSeq = std::max(NextSeq, state.my_last_seq());
}

void PvpSessionData::ApplyResult(const Srv::PvpMatchResult& result) {
    Result = std::make_shared<Srv::PvpMatchResult>(result);
    State = Srv::PVP_MATCH_STATE_SETTLED;
    MatchId = result.match_id();
    // Stored now, because CurrentMatchSeconds goes on counting with the clock after the end.
    MatchSeconds = CurrentMatchSeconds();
    // A result without an opponent leaves the one known from the pairing.
    if (result.has_opponent()) Opponent = std::make_shared<Srv::PvpPlayerBrief>(result.opponent());
    OpponentOnline = false;
    OpponentReconnectSeconds = 0;
}

void PvpSessionData::CacheLevel(const Srv::PvpLevelInfo& level) {
    levels[level.index()] = std::make_shared<Srv::PvpLevelInfo>(level);
}

int PvpSessionData::TakeNextSeq() {
    // At the largest value the number repeats, since one more step would overflow a signed int.
    if (NextSeq < INT32_MAX) ++NextSeq;   // the server can raise it to anything
    return NextSeq;
}

void PvpSessionData::AddSubLevelResult(int index, bool success) {
    // The exchange stores the index and compares the old one in a single step. Index 0 reported
    // twice in a row counts once, but 0, 1, 0 counts three times.
    if (std::exchange(lastCountedSubLevelIndex, index) != index) ++(success ? SubLevelWins : SubLevelLoses);
}
