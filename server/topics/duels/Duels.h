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
    void LoggedIn(const Sender& sender) override;
    void Left(const Sender& sender) override;

private:
    struct Seeker {
        bool IsPartnerOf(const Seeker& other) const;

        Sender who;
        double since, firstSince;          // of this search, and of those of his machine that it goes on with
        std::vector<AccountId> partners;   // see `duel_partners`
        // As of the last look at the queue
        int disrepute = 0;
        bool isPartnerAround = false;
    };
    /// Of an account, a machine or an address: what is known of its last hour.
    struct Name {
        std::vector<double> letDowns;
        std::map<AccountId, double> ids;   // that have come from there
    };
    struct Searches {
        double first, last;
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
    void LetDown(const Duel& duel, const Seat& spoiler);
    void Blame(AccountId account, const Origin& from);
    bool WasCalledOffJustNow(AccountId account) const;
    void NoteHowItWasPlayed(const Duel& duel, const Verdict& verdict);
    std::vector<AccountId> PartnersOf(AccountId account) const;
    int DisreputeOf(const Sender& who) const;
    void ForgetOldNames();
    bool IsSeeking(AccountId account) const;
    void StopSeeking(AccountId account);
    bool HasWaitedLong(const Seeker& seeker) const;
    bool IsContentWith(const Seeker& one, const Seeker& other) const;
    bool MaySomebodyComeFor(const Seeker& one, const Seeker& other) const;
    void PairPartners();
    void PairStrangers();
    void PairSeekers();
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
    std::vector<Seeker> seekers;
    std::map<std::string, Searches> searches;   // of the last minutes, by machine
    std::map<std::string, Name> names;
    std::map<int64_t, Duel> duels;
    std::map<AccountId, int64_t> seated;
    std::map<AccountId, Settled> settled;   // his last result, for a game that has missed it
};

}   // namespace server
