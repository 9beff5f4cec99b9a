/*
 * Brings players together, passes their messages to the `Duel` they sit in and settles how it
 * ends. `Seek` puts a player in `seekers`, `PairSeekers` picks who plays whom, and `Pair` enters
 * them in `seated`, through which later messages find the duel. `End` clears `seated` at once,
 * while erasing the duel and the entry in `settled` wait for the commit. So `duels` can hold one
 * that is over, marked by `hasEnded`. `Tick` moves the clocks and judges, but a message can end a
 * duel too.
 */
#include "server/topics/duels/Duels.h"

#include <algorithm>
#include <cmath>

#include "game/protocol/DuelVersion.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "server/topics/Accounts.h"
#include "server/topics/duels/Ladder.h"

namespace server {

namespace {

constexpr const char* computerName = "Computer";
constexpr double waitForNobody = 2, waitForAnybody = 15;         // s, then the computer plays
constexpr double waitForAwaited = 60;                            // s, for who is about to seek again:
constexpr double awaitedBeforeEnd = 20, awaitedAfterEnd = 100;   // s, of his duel
constexpr double refusalIsKept = 60, waitAfterRefusal = 4;       // s
constexpr double resultIsKept = 600;                             // s
constexpr double beforeKickOff = 10;                             // s, from the pairing
constexpr int shortestDuel = 40;                                 // s
constexpr int mostDuelLevels = 200;

/// It stands where its opponent stands, and has no face.
Seat ComputerAgainst(const Seat& person) {
    // A copy, since the person's brief is shared and constant. The tier stays in it, so
    // `Duel::Tier` gives the person's own.
    const auto brief = std::make_shared<Srv::PvpPlayerBrief>(*person.brief);
    brief->clear_uid();
    brief->set_name(computerName);
    brief->mutable_profile()->Clear();
    brief->set_is_bot(true);
    return {.brief = brief};
}

std::string NameOf(AccountId account) {
    return rt::Format("player {0}", account);
}

Srv::PvpMatchResult VoidResult(int64_t duel, Srv::PvpEndReason reason) {
    // Whether the opponent was a bot stays unset, so `HadComputer` does not count a void duel.
    Srv::PvpMatchResult result;
    result.set_match_id(duel);
    result.set_reason(reason);
    return result;
}

}   // namespace

template <class Message, class Handle>
void Duels::OnInDuel(Srv::OpCode op, Handle handle) {
    // `Named` has marked the sender as heard before `handle` runs. A message for another duel, or
    // from somebody without one, is dropped without an answer.
    world.On<Message>(op, [this, handle](const Sender& sender, const Message& message) {
        if (Duel* duel = Named(sender, message.match_id()))
            handle(*duel, duel->SeatOf(sender.account), message);
    });
}

Duels::Duels(World& world) : world(world) {
    world.store.Define("duels", {R"(
        CREATE TABLE duel_runs (count INTEGER NOT NULL);
        INSERT INTO duel_runs VALUES (0);
        CREATE TABLE duel_seats (
            account INTEGER PRIMARY KEY,
            duel INTEGER NOT NULL,
            opponent BLOB NOT NULL))",
                                 R"(
        CREATE TABLE duel_partners (   -- have played a duel to its end, and since then neither has let the other down
            one INTEGER NOT NULL,
            other INTEGER NOT NULL,
            PRIMARY KEY (one, other)) WITHOUT ROWID)",
                                 "DROP TABLE duel_partners"});
    // Each run of the server has ids of its own: none repeats, and a pairing costs no write.
    lastId = world.store.One("SELECT count FROM duel_runs").value().Long(0) << 32;
    // The count just read fills the upper 32 bits of the ids and `Pair` counts up in the lower: a
    // count of 3 gives 12884901889 first. Raising it here keeps the next run off these ids. Even a
    // count of 0 starts with id 1, so 0 is free to mean "no id" in `Cancel`.
    world.store.Run("UPDATE duel_runs SET count = count + 1");
    CloseInterrupted();

    world.On(Srv::PVP_LOAD_INFO_REQUEST, this, &Duels::SendStats);
    world.On(Srv::PVP_MATCH_REQUEST, this, &Duels::Seek);
    world.On(Srv::PVP_CANCEL_MATCH, this, &Duels::Cancel);
    world.On(Srv::PVP_NEXT_LEVEL_REQUEST, this, &Duels::SendLevel);
    world.On(Srv::PVP_RECONNECT_REQUEST, this, &Duels::Reconnect);

    const auto signOfLife = [](Duel&, Seat&, const auto&) {};
    // A kick-off reported before the start does not count. A later message cannot take an earlier
    // one back, since a started duel stays started.
    const auto kickOff = [](Duel& duel, Seat& seat, const auto&) { seat.hasKickedOff = duel.HasStarted(); };
    OnInDuel<Srv::PvpHeartbeat>(Srv::PVP_HEARTBEAT, signOfLife);
    OnInDuel<Srv::PvpSubLevelStart>(Srv::PVP_SUB_LEVEL_START, signOfLife);
    OnInDuel<Srv::PvpGameStarted>(Srv::PVP_GAME_STARTED, kickOff);
    OnInDuel<Srv::PvpSubLevelFinish>(Srv::PVP_SUB_LEVEL_FINISH, kickOff);
    OnInDuel<Srv::PvpReady>(Srv::PVP_READY,
                            [this](Duel& duel, Seat& seat, const auto&) { MarkReady(duel, seat); });
    OnInDuel<Srv::PvpScoreReport>(Srv::PVP_SCORE_REPORT, [this](Duel& duel, Seat& seat, const auto& report) {
        duel.TakeScore(seat, report, Now());
    });
    OnInDuel<Srv::PvpGameFinish>(Srv::PVP_GAME_FINISH, [](Duel& duel, Seat& seat, const auto& finish) {
        duel.TakeFinish(seat, finish);
    });
    OnInDuel<Srv::PvpEscape>(Srv::PVP_ESCAPE, [this](Duel& duel, Seat& seat, const auto&) {
        // Here the start decides between a loss and a call-off; in `Cancel` it is the player's own
        // kick-off.
        duel.HasStarted() ? End(duel, duel.Against(seat, Srv::PVP_END_ESCAPE)) : CallOff(duel, seat);
    });
}

void Duels::Tick() {
    // After an end and before its commit, `seated` no longer has the player and `settled` not yet,
    // so `IsAwaited` would miss him.
    PairSeekers();   // before any end: `settled` learns of one only with the commit
    // `End` may be called inside the loop because it leaves the duel in `duels` until the commit.
    for (auto& [id, duel] : duels) {
        if (duel.hasEnded) {   // and is still here: the database did not take its end
            // The first verdict is given up. A void end goes past the ladder, and `End` deletes no
            // rows on a second try, so it asks nothing more of the store itself.
            End(duel, Verdict::Void(Srv::PVP_END_VOID));
            continue;
        }
        if (duel.Advance(Now())) SendStates(duel);
        if (const auto verdict = duel.Judge(Now())) End(duel, *verdict);
    }
    std::erase_if(settled, [&](const auto& his) { return Now() - his.second.at > resultIsKept; });
    std::erase_if(refusals, [&](const auto& one) { return Now() - one.second >= refusalIsKept; });
}

/// Whoever was awake could not be heard. Inside a game that was its player's doing.
void Duels::StoodStill() {
    if (world.settings.isEmbedded) return;
    // Otherwise `Judge` could take the silence for absence and have the players lose.
    for (auto& [id, duel] : duels) End(duel, Verdict::Void(Srv::PVP_END_VOID));
}

void Duels::Left(const Sender& sender) {
    StopSeeking(sender.account);
    // He counts as away from now, without the usual silence first. The duel goes on, and he can
    // come back until `Judge` finds him gone for too long.
    if (Duel* duel = DuelOf(sender.account)) duel->SeatOf(sender.account).LoseLink(Now());
}

// --- Before a duel

/// Those that were being played when the server was killed. Inside a game that was its player's doing, and
/// his lobby tells him that he has lost.
void Duels::CloseInterrupted() {
    for (const Store::Row& row : world.store.All("SELECT account, duel, opponent FROM duel_seats")) {
        const AccountId account{row.Int(0)};
        const int64_t duel = row.Long(1);
        // Without a readable opponent there is nothing to book a loss against, so that duel is
        // void too.
        if (Srv::PvpPlayerBrief opponent; world.settings.isEmbedded && Record::Parse(row.Text(2), opponent))
            Remember(account, world.Get<Ladder>().Book(
                                  account, {duel, Srv::PVP_RESULT_LOSS, Srv::PVP_END_DISCONNECT, opponent}));
        else
            Remember(account, VoidResult(duel, Srv::PVP_END_VOID));
    }
    world.store.Run("DELETE FROM duel_seats");
}

void Duels::SendStats(const Sender& sender, const Srv::PvpLoadInfoRequest& request) {
    // Comes first, so that the statistics are read after the loss is booked.
    ForfeitIfPlaying(sender.account);
    world.Get<Accounts>().SetLevel(sender.account, request.level());
    Srv::PvpLoadInfoResponse answer;
    *answer.mutable_stats() = world.Get<Ladder>().StatsOf(sender.account);
    world.Send(sender.connection, Srv::PVP_LOAD_INFO_RESPONSE, answer);
}

void Duels::Seek(const Sender& sender, const Srv::PvpMatchRequest& request) {
    const auto answer = [&](Srv::PvpErrorCode code) {
        Srv::PvpMatchResponse response;
        response.set_code(code);
        world.Send(sender.connection, Srv::PVP_MATCH_RESPONSE, response);
    };
    // Checked before anything else, so a refused game neither forfeits a duel nor joins the queue.
    if (request.rule_version() != DuelVersion::Rules || request.level_pool_version() != DuelVersion::Levels) {
        world.TellOwner("version of " + NameOf(sender.account),
                        "{0} finds no duel: his game and this server are of different versions",
                        world.Get<Accounts>().NameForOwner(sender.account));
        return answer(Srv::PVP_ERR_VERSION);
    }
    if (IsSeeking(sender.account)) return answer(Srv::PVP_ERR_ALREADY_QUEUED);
    answer(Srv::PVP_ERR_NONE);
    ForfeitIfPlaying(sender.account);

    // Only a duel that has not started can still be found here, for a started one has just been
    // forfeited. He gets the same pairing again.
    if (Duel* duel = DuelOf(sender.account)) {   // he has missed the pairing, or begins again
        Seat& seat = duel->SeatOf(sender.account);
        seat.Hear(sender.connection, Now());
        // The duel must wait for a fresh ready from him; the shorter deadline that his first one
        // set falls away too.
        seat.readyAt.reset();
        return world.Send(sender.connection, Srv::PVP_MATCH_FOUND, duel->Pairing(seat));
    }
    world.Get<Accounts>().SetName(sender.account, request.hero_name());
    world.Get<Accounts>().SetCard(sender.account, request.profile());
    const Seeker seeker{sender, Now(), computerDuels[sender.account]};
    // Whoever played the computer most recently comes first, since ids rise; equals keep their
    // order of arrival. With 9, 5, 0 in the queue a new 7 goes between 9 and 5, and a new 0, which
    // stands for no such duel on record, to the end.
    seekers.insert(
        std::ranges::upper_bound(seekers, seeker.computerDuel, std::greater(), &Seeker::computerDuel),
        seeker);
}

/// Without an id it means whatever he is in: the pairing may be on its way to him.
void Duels::Cancel(const Sender& sender, const Srv::PvpCancelMatch& cancel) {
    if (cancel.match_id() == 0) StopSeeking(sender.account);
    Duel* duel = cancel.match_id() == 0 ? DuelOf(sender.account) : Named(sender, cancel.match_id());
    if (!duel) return;
    const Seat& seat = duel->SeatOf(sender.account);
    // Before his own kick-off he leaves without a loss, even if the clock already runs.
    seat.hasKickedOff ? End(*duel, duel->Against(seat, Srv::PVP_END_ESCAPE)) : CallOff(*duel, seat);
}

/// Whoever leaves somebody that is gone refuses nobody.
void Duels::CallOff(Duel& duel, const Seat& seat) {
    // The pair is sorted, so the entry is the same whoever refused. It holds the connections of
    // the pairing, not accounts, and `HopeForSomebodyElse` looks it up by those.
    if (const Seat& other = duel.Opponent(seat); other.account && !other.IsAway(Now()))
        refusals[std::minmax(*seat.pairedOn, *other.pairedOn)] = Now();
    End(duel, Verdict::Void(Srv::PVP_END_ESCAPE));
}

bool Duels::IsSeeking(AccountId account) const {
    return std::ranges::count(seekers, account, [](const Seeker& one) { return one.who.account; }) > 0;
}

void Duels::StopSeeking(AccountId account) {
    std::erase_if(seekers, [account](const Seeker& one) { return one.who.account == account; });
}

/// A third who calls off whomever he gets must not keep two others apart: they find each other meanwhile.
bool Duels::HopeForSomebodyElse(const Seeker& one, const Seeker& later) const {
    // The wait runs from the later of the two: seeking since 100 and 103, they are kept apart
    // until 107 at most.
    if (!refusals.contains(std::minmax(one.who.connection, later.who.connection)) ||
        Now() - std::max(one.since, later.since) >= waitAfterRefusal)
        return false;
    // Somebody else is whoever is online and in no duel, whether he seeks or not. With nobody like
    // that, the two may meet again at once.
    return std::ranges::any_of(world.Online(), [&](const auto& entry) {
        const AccountId who = entry.first;
        return who != one.who.account && who != later.who.account && !seated.contains(who);
    });
}

/// In his present duel, else in his last.
bool Duels::HadComputer(AccountId account) const {
    // `at` finds the duel, because `End` clears `seated` before the duel is erased.
    if (const auto his = seated.find(account); his != seated.end())
        return !duels.at(his->second).seats[1].account;
    const auto last = settled.find(account);
    return last != settled.end() && last->second.result->opponent_is_bot();
}

/// He is about to seek again.
bool Duels::IsAwaited(AccountId account) const {
    // Before the start `SecondsLeft` is the whole time, and once time is up it is 0, so the
    // finishing seconds count as awaited too.
    if (const auto his = seated.find(account); his != seated.end())
        return duels.at(his->second).SecondsLeft(Now()) <= awaitedBeforeEnd;
    const auto last = settled.find(account);
    return last != settled.end() && Now() - last->second.at <= awaitedAfterEnd && !IsSeeking(account);
}

double Duels::LongestWait() const {
    // Needs at least one seeker, for the minimum of an empty range is undefined. It looks at all
    // of them because the queue is not in order of arrival.
    return Now() - std::ranges::min(seekers, {}, &Seeker::since).since;
}

/// The two who come first play, at once, unless too few would be left for those who had to play the computer
/// and are about to come back. The computer is for whoever is alone.
void Duels::PairSeekers() {
    size_t awaited = 0, leftOut = 0, playing = 0;
    for (const auto& [account, connection] : world.Online()) {
        playing += seated.contains(account);
        if (!IsAwaited(account)) continue;
        ++awaited;
        leftOut += HadComputer(account);
    }
    for (size_t next = 0; next < seekers.size();) {
        const Seeker& one = seekers[next];
        // Decided anew for each pair. With one player left out, two seekers wait (2 < 3) and a
        // third sets them going (3 < 3 is false). With four seekers and two left out, one pair can
        // play (4 < 4 is false) and the other two wait (2 < 4), until one of them has sought for
        // 60 seconds.
        const bool waits = seekers.size() < 2 + leftOut && LongestWait() < waitForAwaited;
        const auto other = std::find_if(seekers.begin() + next + 1, seekers.end(), [&](const Seeker& later) {
            return !waits && !HopeForSomebodyElse(one, later);
        });
        // `SeatFor` copies what it needs before `Pair` takes both out of `seekers`, after which
        // `one` and `other` must not be used. `next` stays, as the following seeker has moved up
        // to it.
        other != seekers.end() ? Pair(SeatFor(one.who), SeatFor(other->who)) : void(++next);
    }
    // The one left over is the seeker: with three online and two playing, 2 + 1 = 3.
    const bool doAllOthersPlay = playing > 0 && playing + 1 == world.Online().size();
    const double patience = awaited > 0                                    ? waitForAwaited
                            : world.settings.isEmbedded || doAllOthersPlay ? waitForNobody
                                                                           : waitForAnybody;
    // The size is tested first, since `LongestWait` needs a seeker. While two or more are left,
    // nobody gets the computer.
    if (seekers.size() != 1 || LongestWait() < patience) return;
    const Seat person = SeatFor(seekers.front().who);
    Pair(person, ComputerAgainst(person));
}

/// About as long as others still play. Else he would miss them each time, all evening.
int Duels::SecondsWithComputer() const {
    int seconds = DuelRules::Get().seconds;
    for (const auto& [id, duel] : duels) {
        if (!duel.HasStarted()) continue;   // it begins when his does
        // A duel with 95 seconds left gives 85, rounded up to 90; one with 20 left gives 10,
        // raised to 40. The smallest result of all started duels counts.
        const double left = duel.SecondsLeft(Now()) - beforeKickOff;
        seconds = std::min(seconds, std::max(10 * static_cast<int>(std::ceil(left / 10)), shortestDuel));
    }
    return seconds;
}

Seat Duels::SeatFor(const Sender& sender) const {
    const Accounts& accounts = world.Get<Accounts>();
    const Srv::PvpPlayerStats stats = world.Get<Ladder>().StatsOf(sender.account);
    const std::string name = accounts.Name(sender.account);
    const auto brief = std::make_shared<Srv::PvpPlayerBrief>();
    brief->set_uid(std::to_string(static_cast<int>(sender.account)));
    // Keeps a person's name apart from the computer's in any spelling: "COMPUTER" becomes
    // "COMPUTER_".
    brief->set_name(rt::ToLower(name) == rt::ToLower(computerName) ? name + "_" : name);
    *brief->mutable_profile() = accounts.Card(sender.account);
    brief->set_tier_id(stats.tier_id());
    brief->set_sub_tier(stats.sub_tier());
    brief->set_stars(stats.stars());
    brief->set_mmr(stats.mmr());
    Seat seat{.account = sender.account, .brief = brief, .pairedOn = sender.connection};
    // Also sets `link`, which `Pair` needs to send him the pairing.
    seat.Hear(sender.connection, Now());
    return seat;
}

void Duels::Pair(Seat first, Seat second) {
    for (const Seat& seat : {first, second})
        if (seat.account) StopSeeking(*seat.account);
    const int seconds = second.account ? DuelRules::Get().seconds : SecondsWithComputer();
    const int64_t id = ++lastId;
    std::array seats{std::move(first), std::move(second)};
    const Duel& duel =
        duels.try_emplace(id, id, std::move(seats), seconds, world.chance, Now()).first->second;
    for (const Seat& seat : duel.seats) {
        if (!seat.account) continue;
        seated[*seat.account] = id;
        world.Send(*seat.link, Srv::PVP_MATCH_FOUND, duel.Pairing(seat));
    }
    // After the pairing, so that the game is told of the duel before its first state.
    SendStates(duel);
}

// --- In a duel

Duel* Duels::DuelOf(AccountId account) {
    const auto found = seated.find(account);
    return found == seated.end() ? nullptr : &duels.at(found->second);
}

Duel* Duels::Named(const Sender& sender, int64_t id) {
    Duel* duel = DuelOf(sender.account);
    // Only a message for his present duel is a sign of life; a late one for an earlier duel does
    // not keep him present in this one.
    if (!duel || duel->id != id) return nullptr;
    duel->SeatOf(sender.account).Hear(sender.connection, Now());
    return duel;
}

void Duels::MarkReady(Duel& duel, Seat& seat) {
    // A repeated ready does not put off the deadline of `CalledOffAt`.
    if (!seat.readyAt) seat.readyAt = Now();
    if (!duel.CanStart()) return;
    // From the start on the duel counts, so `CloseInterrupted` must be able to find it: each
    // person's row holds the opponent he would lose to. A duel that never starts leaves no row.
    for (const Seat& each : duel.seats)
        if (each.account)
            world.store.Run(
                "REPLACE INTO duel_seats VALUES (?, ?, ?)",
                {*each.account, duel.id, Store::Bytes{Record::Encode(*duel.Opponent(each).brief)}});
    duel.Start(Now());
    SendStates(duel);
}

void Duels::SendLevel(const Sender& sender, const Srv::PvpNextLevelRequest& request) {
    Srv::PvpNextLevelResponse answer;
    answer.set_index(request.index());
    const Duel* duel = Named(sender, request.match_id());
    if (!duel) {
        answer.set_code(Srv::PVP_ERR_NOT_IN_MATCH);
    } else if (request.index() < 0 || request.index() >= mostDuelLevels) {
        answer.set_code(Srv::PVP_ERR_BAD_INDEX);
    } else {
        // The course repeats, so each index up to 199 has a level: with 30 levels, index 31 gives
        // the second one.
        const auto& [id, gate] = duel->course.At(request.index());
        Srv::PvpLevelInfo& level = *answer.mutable_level();
        level.set_index(request.index());
        level.set_level_id(id);
        level.mutable_target()->set_position(gate.cell);
        level.mutable_target()->set_prop_type(gate.multiplies ? Srv::PVP_PROP_MULTIPLY : Srv::PVP_PROP_ADD);
        level.mutable_target()->set_value(gate.value);
    }
    world.Send(sender.connection, Srv::PVP_NEXT_LEVEL_RESPONSE, answer);
}

void Duels::Reconnect(const Sender& sender, const Srv::PvpReconnectRequest& request) {
    Srv::PvpReconnectResponse answer;
    const auto last = settled.find(sender.account);
    // The present duel goes first. `Named` also moves the seat to this connection, so later states
    // arrive here.
    if (Duel* duel = Named(sender, request.match_id())) {
        const Seat& seat = duel->SeatOf(sender.account);
        *answer.mutable_match() = duel->Pairing(seat);
        *answer.mutable_state() = duel->StateFor(seat, Now());
    } else if (last != settled.end() && last->second.result->match_id() == request.match_id()) {
        // The answer stays without `match`, which would make the game forget this result.
        world.Send(sender.connection, Srv::PVP_MATCH_RESULT, *last->second.result);
    } else {
        answer.set_code(Srv::PVP_ERR_MATCH_NOT_FOUND);
    }
    world.Send(sender.connection, Srv::PVP_RECONNECT_RESPONSE, answer);
}

void Duels::SendStates(const Duel& duel) {
    for (const Seat& seat : duel.seats)
        if (seat.link) world.Send(*seat.link, Srv::PVP_GAME_STATE, duel.StateFor(seat, Now()));
}

// --- The end of a duel

/// Only a lobby asks for statistics or an opponent: his game has been started anew.
void Duels::ForfeitIfPlaying(AccountId account) {
    Duel* duel = DuelOf(account);
    // A duel still waiting stays as it is: `Seek` sends its pairing again.
    if (duel && duel->HasStarted()) End(*duel, duel->Against(duel->SeatOf(account), Srv::PVP_END_DISCONNECT));
}

void Duels::TellOwner(const Duel& duel, const Verdict& verdict) {
    const auto nameOf = [this](const Seat& seat) {
        return seat.account ? world.Get<Accounts>().NameForOwner(*seat.account) : seat.brief->name();
    };
    // A void verdict has no loss in it, so nobody is said to have left. If both lost by absence,
    // both are named.
    std::string end = verdict.IsVoid() ? ", it does not count" : "";
    if (verdict.reason != Srv::PVP_END_NORMAL)
        for (size_t side = 0; side < duel.seats.size(); ++side)
            if (verdict.results[side] == Srv::PVP_RESULT_LOSS)
                end += ", " + nameOf(duel.seats[side]) + " has left";
    const auto& [one, other] = duel.seats;
    const auto idOf = [](const Seat& seat) { return seat.account ? NameOf(*seat.account) : computerName; };
    world.TellOwner(rt::Format("duel of {0} and {1}", idOf(one), idOf(other)), "duel: {0} {1} : {2} {3}{4}",
                    nameOf(one), one.score, other.score, nameOf(other), end);
}

/// The duel is forgotten only when its end is on the disk; else the next tick calls it off.
void Duels::End(Duel& duel, const Verdict& verdict) {
    const bool isFirstTry = !std::exchange(duel.hasEnded, true);
    // At once, not with the commit: no further message may reach this duel, and both players can
    // seek again.
    std::erase_if(seated, [&](const auto& his) { return his.second == duel.id; });
    if (isFirstTry) world.store.Run("DELETE FROM duel_seats WHERE duel = ?", {duel.id});

    for (size_t side = 0; side < duel.seats.size(); ++side) {
        const Seat &seat = duel.seats[side], &other = duel.Opponent(seat);
        if (!seat.account) continue;
        const Srv::PvpMatchResult result =
            verdict.IsVoid()
                ? VoidResult(duel.id, verdict.reason)
                : world.Get<Ladder>().Book(*seat.account,
                                           {duel.id, verdict.results[side], verdict.reason, *other.brief,
                                            seat.score, other.score, seat.heroGoals, seat.heroAssists});
        if (seat.link) world.Send(*seat.link, Srv::PVP_MATCH_RESULT, result);
        Remember(*seat.account, result);
    }
    TellOwner(duel, verdict);
    // Captures the id, not the duel, and leaves the erasing for later because callers such as
    // `Tick` are still walking `duels`.
    world.AfterCommit([this, id = duel.id] { duels.erase(id); });
}

void Duels::Remember(AccountId account, const Srv::PvpMatchResult& result) {
    // A copy, since `result` may be gone when the commit comes.
    const Settled his{std::make_shared<const Srv::PvpMatchResult>(result), Now()};
    world.AfterCommit([=, this] {
        settled[account] = his;
        // Ids rise, so the larger one is the later duel; `Seek` orders its queue by that.
        if (his.result->opponent_is_bot()) computerDuels[account] = his.result->match_id();
    });
}

}   // namespace server
