#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>

#include "game/gamedata/looks/ProfilePicInfo.h"

namespace Srv {
class PvpGameState;
class PvpLevelInfo;
class PvpMatchFound;
class PvpMatchResult;
class PvpPlayerBrief;
}   // namespace Srv

/// The game's picture of the duel that runs or has just ended. `PvpNetManager` owns the only one and writes
/// it as the server's messages come; everybody else reads it through `PvpNet::Session`. It is never saved.
class PvpSessionData {
public:
    static constexpr double FreshState = 2;   // s; with a state no older than this the link counts as sound

    int64_t MatchId = 0;   // 0: there is no duel
    std::shared_ptr<const Srv::PvpMatchFound> MatchInfo;
    std::shared_ptr<const Srv::PvpMatchResult> Result;
    int State = 0;   // a `Srv::PvpMatchState`
    std::shared_ptr<const Srv::PvpPlayerBrief> Opponent;
    int RemainingMs = 0;   // as the server last said
    int MyPublicScore = 0, OpponentPublicScore = 0, MyTrustedScore = 0;
    bool OpponentOnline = false;
    int OpponentReconnectSeconds = 0;   // then the duel is over
    double HeardAt = 0;                 // the last word about this duel; real time
    bool WasCutOff = false;             // for so long that the server has missed this player
    int NextSeq = 0;                    // of the last score report
    int SubLevelWins = 0, SubLevelLoses = 0;
    std::optional<double> ReadyAt;             // real time
    std::optional<int64_t> PlayingStartUtc;    // ms
    int MatchSeconds = 0;                      // fixed by the result
    std::optional<double> StateReceivedAt;     // real time
    std::optional<int64_t> StateReceivedUtc;   // ms
    bool WasOfferedUnknownLevel = false;       // one that this game does not have

    bool Active() const { return MatchId != 0; }
    bool IsWaiting() const;
    bool IsPlaying() const;
    bool IsFinishing() const;
    bool IsSettled() const;
    /// Begun, and without a result.
    bool IsRunning() const { return Active() && !Result && (IsPlaying() || IsFinishing()); }
    /// Paired, and not yet settled.
    bool IsOpen() const { return Active() && !Result && !IsSettled(); }
    /// Text for a duel that came to nothing because somebody was gone.
    const char* WhoWasGone() const { return WasCutOff ? "own_line_gone" : "oppo_left"; }
    /// Won, drawn or lost: the result of a void duel is none.
    bool IsDecided() const;

    int CachedLevelCount() const { return static_cast<int>(levels.size()); }
    const Srv::PvpLevelInfo* GetLevel(int index) const;
    std::optional<ProfilePicInfo> OpponentLocalProfile() const;

    /// Counts down between two states, on the clock that nobody can set.
    int RemainingMsNow() const;
    /// Both are the largest number before the first state.
    double SecondsSinceStateRealtime() const;
    double SecondsSinceStateUtc() const;
    int CurrentMatchSeconds() const;

    /// For the same duel again, after a reconnect, counts and levels stay.
    void ApplyMatchFound(const Srv::PvpMatchFound& info);
    void ApplyState(const Srv::PvpGameState& state);   // ignores that of another duel
    void ApplyResult(const Srv::PvpMatchResult& result);
    void CacheLevel(const Srv::PvpLevelInfo& level);
    int TakeNextSeq();
    /// Ignores the index that it has counted last.
    void AddSubLevelResult(int index, bool success);
    void Reset() { *this = {}; }

private:
    int lastCountedSubLevelIndex = -1;
    std::map<int, std::shared_ptr<const Srv::PvpLevelInfo>> levels;
};
