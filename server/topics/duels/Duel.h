#pragma once

#include <array>
#include <memory>
#include <optional>

#include "server/topics/duels/Course.h"
#include "server/world/World.h"

namespace Srv {
enum PvpEndReason : int;
enum PvpMatchState : int;
enum PvpResult : int;
class PvpGameFinish;
class PvpGameState;
class PvpMatchFound;
class PvpPlayerBrief;
class PvpScoreReport;
}   // namespace Srv

namespace server {

/// One side of a duel. Times are steady seconds.
struct Seat {
    /// Any message of his that names the duel.
    void Hear(ConnectionId from, double now);
    void LoseLink(double now);
    bool IsAway(double now) const { return account && now >= awayFrom; }

    std::optional<AccountId> account;                   // none: the computer
    std::shared_ptr<const Srv::PvpPlayerBrief> brief;   // as he stood at the pairing
    std::optional<ConnectionId> pairedOn;
    std::optional<ConnectionId> link;   // that last named the duel
    double awayFrom = 0;                // unless he is heard before

    std::optional<double> readyAt;
    bool hasKickedOff = false, isDone = false;
    int lastSeq = 0, score = 0;
    int heroGoals = 0, heroAssists = 0;
};

/// How a duel ends.
struct Verdict {
    static Verdict Void(Srv::PvpEndReason reason) { return {reason}; }
    bool IsVoid() const { return results[0] == Srv::PvpResult{}; }

    Srv::PvpEndReason reason;
    std::array<Srv::PvpResult, 2> results{};   // by seat
};

/// The clock, the scores and the referee of one duel, from its pairing to its verdict. It sends and stores
/// nothing: `Duels` does.
class Duel {
public:
    /// Only the second seat may be the computer's.
    Duel(int64_t id, std::array<Seat, 2> seats, int seconds, rt::Random& chance, double now);

    Seat& SeatOf(AccountId account) { return seats[seats[0].account == account ? 0 : 1]; }
    const Seat& Opponent(const Seat& seat) const { return seats[&seat == &seats[0] ? 1 : 0]; }
    bool HasStarted() const;
    double SecondsLeft(double now) const;

    bool CanStart() const;
    void Start(double now);
    void TakeScore(Seat& seat, const Srv::PvpScoreReport& report, double now);
    void TakeFinish(Seat& seat, const Srv::PvpGameFinish& finish);
    /// Moves the clock and the computer on. True when the seats should hear the state.
    bool Advance(double now);

    /// None while it goes on.
    std::optional<Verdict> Judge(double now) const;
    Verdict Against(const Seat& loser, Srv::PvpEndReason reason) const;

    Srv::PvpMatchFound Pairing(const Seat& seat) const;
    Srv::PvpGameState StateFor(const Seat& seat, double now) const;

    const int64_t id;
    const int seconds;   // of play
    const Course course;
    std::array<Seat, 2> seats;
    bool hasEnded = false;

private:
    int Tier() const;
    double Played(double now) const;   // goes on beyond the time limit
    double UntilScoreDecides(double now) const;
    double SecondsAway(const Seat& seat, double now) const;
    double CalledOffAt() const;   // unless it begins before
    Verdict ByScore() const;

    std::optional<ComputerGame> computer;
    Srv::PvpMatchState state;
    double pairedAt, startedAt = 0, nextStateAt;
};

}   // namespace server
