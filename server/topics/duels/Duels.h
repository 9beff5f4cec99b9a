#pragma once

#include <map>
#include <memory>
#include <vector>

#include "server/topics/duels/Duel.h"
#include "server/world/World.h"

namespace Srv {
class PvpCancelMatch;
class PvpLoadInfoRequest;
class PvpMatchRequest;
class PvpMatchResult;
class PvpNextLevelRequest;
class PvpReconnectRequest;
}   // namespace Srv

namespace server {

/// Ranked duels: pairs those who ask, or one with the computer; carries the messages of each `Duel`; has the
/// `Ladder` book its end. Duels live in memory. The database only knows who is playing, for the day of a
/// kill.
class Duels : public Topic {
public:
    explicit Duels(World& world);

    void Tick() override;
    void StoodStill() override;
    void Left(const Sender& sender) override;

private:
    struct Seeker {
        Sender who;
        double since;
        int64_t computerDuel;   // his last one with the computer; 0: none
    };
    struct Settled {
        std::shared_ptr<const Srv::PvpMatchResult> result;
        double at;
    };

    // Before a duel
    void CloseInterrupted();
    void SendStats(const Sender& sender, const Srv::PvpLoadInfoRequest& request);
    void Seek(const Sender& sender, const Srv::PvpMatchRequest& request);
    void Cancel(const Sender& sender, const Srv::PvpCancelMatch& cancel);
    void CallOff(Duel& duel, const Seat& seat);
    bool IsSeeking(AccountId account) const;
    void StopSeeking(AccountId account);
    bool HopeForSomebodyElse(const Seeker& one, const Seeker& later) const;
    bool HadComputer(AccountId account) const;
    bool IsAwaited(AccountId account) const;
    double LongestWait() const;   // while somebody seeks
    void PairSeekers();
    int SecondsWithComputer() const;
    Seat SeatFor(const Sender& sender) const;
    void Pair(Seat first, Seat second);

    // In it
    Duel* DuelOf(AccountId account);
    /// His duel, if that is the one he names: then he is heard, and its pushes go to this connection.
    Duel* Named(const Sender& sender, int64_t id);
    /// `handle(duel, seat, message)` gets those that name the sender's duel; the others are ignored.
    template <class Message, class Handle>
    void OnInDuel(Srv::OpCode op, Handle handle);
    void MarkReady(Duel& duel, Seat& seat);
    void SendLevel(const Sender& sender, const Srv::PvpNextLevelRequest& request);
    void Reconnect(const Sender& sender, const Srv::PvpReconnectRequest& request);
    void SendStates(const Duel& duel);

    // Its end
    void ForfeitIfPlaying(AccountId account);
    void End(Duel& duel, const Verdict& verdict);
    void TellOwner(const Duel& duel, const Verdict& verdict);
    void Remember(AccountId account, const Srv::PvpMatchResult& result);

    double Now() const { return world.Now().steady; }

    World& world;
    int64_t lastId = 0;
    /// The last is left to the computer. So whoever had it most recently stands first, and among those who
    /// never had it whoever has waited longest.
    std::vector<Seeker> seekers;
    std::map<AccountId, int64_t> computerDuels;   // the last one of each; those called off don't count
    /// When one has last called off the other before the kick-off, by the links on which they were paired:
    /// who has lost his, or closed the window, has refused nobody.
    std::map<std::pair<ConnectionId, ConnectionId>, double> refusals;
    std::map<int64_t, Duel> duels;
    std::map<AccountId, int64_t> seated;
    std::map<AccountId, Settled> settled;   // his last result, for a game that has missed it
};

}   // namespace server
