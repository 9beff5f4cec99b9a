/*
 * Runs one duel on times that the caller passes in as `now`. The state only goes forward: `Start`
 * takes it from waiting to playing, `Advance` from playing to finishing. What players report goes
 * into their seats, `Advance` writes the computer's score into the second one, and `Judge` reads
 * the seats without changing them. `Advance` must come before `Judge` in a round, or the computer
 * is judged by an old score.
 */
#include "server/topics/duels/Duel.h"

#include <algorithm>
#include <cmath>

#include "game/protocol/DuelLimits.h"
#include "game/protocol/message.pb.h"

namespace server {

namespace {

// Seconds. The game warns after 2.5 without a state, waits 40 for the kick-off and 6 for the result.
constexpr double stateEvery = 0.5;
constexpr double longestAbsence = 20;
constexpr double longestWaitWhenReady = 35, longestWaitAfterPairing = 90;
constexpr double finishingSeconds = 5;   // a kick may be in flight

// The server sees no play. It only refuses what nobody can have done.
constexpr int scoreAtOnce = 30, scoreASecond = 15;
constexpr int mostHeroDeeds = 100;

}   // namespace

void Seat::Hear(ConnectionId from, double now) {
    link = from;
    awayFrom = now + DuelLimits::LostSilence;
}

void Seat::LoseLink(double now) {
    link.reset();
    // A seat that had already fallen silent keeps its earlier time: away from 100, link lost at
    // 105, still away from 100.
    awayFrom = std::min(awayFrom, now);
}

Duel::Duel(int64_t id, std::array<Seat, 2> paired, int seconds, rt::Random& chance, double now)
    : id(id),
      seconds(seconds),
      course(chance.Bits()),
      seats(std::move(paired)),
      state(Srv::PVP_MATCH_STATE_WAITING),
      pairedAt(now),
      nextStateAt(now + stateEvery) {
    // `Tier` reads both briefs, so both must be set, the computer's too.
    if (!seats[1].account) computer.emplace(course, Tier(), chance.Bits());
}

int Duel::Tier() const {
    return std::min(seats[0].brief->tier_id(), seats[1].brief->tier_id());
}

double Duel::Played(double now) const {
    return HasStarted() ? now - startedAt : 0;
}

double Duel::SecondsLeft(double now) const {
    return std::max(seconds - Played(now), 0.0);
}

double Duel::UntilScoreDecides(double now) const {
    return seconds + finishingSeconds - Played(now);
}

double Duel::SecondsAway(const Seat& seat, double now) const {
    // Absence before the start does not count: whoever has been away for 30 seconds when the duel
    // starts has 0 against him then, and 3 after three seconds of play.
    return seat.IsAway(now) ? std::min(now - seat.awayFrom, Played(now)) : 0;
}

bool Duel::HasStarted() const {
    return state != Srv::PVP_MATCH_STATE_WAITING;
}

bool Duel::CanStart() const {
    return !HasStarted() && seats[0].readyAt && (computer || seats[1].readyAt);
}

void Duel::Start(double now) {
    state = Srv::PVP_MATCH_STATE_PLAYING;
    startedAt = now;
    nextStateAt = now + stateEvery;
}

void Duel::TakeScore(Seat& seat, const Srv::PvpScoreReport& report, double now) {
    // A repeated or overtaken report changes nothing. Its number is used up even before the start,
    // when the score is not taken.
    if (report.seq() <= seat.lastSeq) return;
    seat.lastSeq = report.seq();
    if (!HasStarted()) return;
    // After 10 seconds at most 30 + 15 * 10 = 180 is believed: a report of 500 gives 180. A lower
    // report later leaves the score as it is.
    const int most = scoreAtOnce + static_cast<int>(scoreASecond * Played(now));
    seat.score = std::max(seat.score, std::min(report.raw_score(), most));
    seat.hasKickedOff |= seat.score > 0;
}

void Duel::TakeFinish(Seat& seat, const Srv::PvpGameFinish& finish) {
    if (!HasStarted() || seat.isDone) return;
    seat.isDone = seat.hasKickedOff = true;
    seat.heroGoals = std::clamp(finish.hero_goals(), 0, mostHeroDeeds);
    seat.heroAssists = std::clamp(finish.hero_assists(), 0, mostHeroDeeds);
}

bool Duel::Advance(double now) {
    // True in one call only, since the state then moves on. The seats hear of it at once, even
    // between two beats.
    const bool timeRunsOut = state == Srv::PVP_MATCH_STATE_PLAYING && Played(now) >= seconds;
    if (timeRunsOut) state = Srv::PVP_MATCH_STATE_FINISHING;
    if (computer) {
        seats[1].score = computer->ScoreAfter(std::min<double>(Played(now), seconds));
        // The computer is done only when time is up, so a person who finishes early still waits
        // for the clock.
        seats[1].isDone = state == Srv::PVP_MATCH_STATE_FINISHING;
    }
    if (now < nextStateAt) return timeRunsOut;
    // Skips missed beats but keeps the rhythm: due at 10.0 and called at 11.2, the next is 10.0 +
    // 0.5 * (1 + 2) = 11.5.
    nextStateAt += stateEvery * (1 + std::floor((now - nextStateAt) / stateEvery));
    return true;
}

double Duel::CalledOffAt() const {
    // Paired at 100, the duel is called off at 190; if somebody is ready at 110, at 145 already.
    double deadline = pairedAt + longestWaitAfterPairing;
    for (const Seat& seat : seats)
        if (seat.readyAt) deadline = std::min(deadline, *seat.readyAt + longestWaitWhenReady);
    return deadline;
}

std::optional<Verdict> Duel::Judge(double now) const {
    if (!HasStarted())
        return now >= CalledOffAt() ? std::optional(Verdict::Void(Srv::PVP_END_DISCONNECT)) : std::nullopt;

    const auto isGone = [&](const Seat& seat) {
        return !seat.isDone && SecondsAway(seat, now) >= longestAbsence;
    };
    // Both must be looked at first: the loop below would name the first seat the loser and let the
    // other, just as absent, win.
    if (std::ranges::all_of(seats, isGone))
        return Verdict{Srv::PVP_END_DISCONNECT, {Srv::PVP_RESULT_LOSS, Srv::PVP_RESULT_LOSS}};
    for (const Seat& seat : seats)
        if (isGone(seat)) return Against(seat, Srv::PVP_END_DISCONNECT);
    if (UntilScoreDecides(now) <= 0 || std::ranges::all_of(seats, &Seat::isDone)) return ByScore();
    return std::nullopt;
}

Verdict Duel::Against(const Seat& loser, Srv::PvpEndReason reason) const {
    Verdict verdict{reason, {Srv::PVP_RESULT_WIN, Srv::PVP_RESULT_WIN}};
    // The index comes from the address, so `loser` must be an element of `seats`, not a copy.
    verdict.results[&loser - seats.data()] = Srv::PVP_RESULT_LOSS;
    return verdict;
}

Verdict Duel::ByScore() const {
    if (seats[0].score == seats[1].score)
        return {Srv::PVP_END_NORMAL, {Srv::PVP_RESULT_DRAW, Srv::PVP_RESULT_DRAW}};
    // A tie must be dealt with before, for `min_element` would pick the first seat.
    return Against(*std::ranges::min_element(seats, {}, &Seat::score), Srv::PVP_END_NORMAL);
}

Srv::PvpMatchFound Duel::Pairing(const Seat& seat) const {
    Srv::PvpMatchFound found;
    found.set_match_id(id);
    found.set_state(state);
    found.set_match_tier(Tier());
    found.set_time_limit(seconds);
    found.set_opponent_is_bot(!Opponent(seat).account);
    *found.mutable_opponent() = *Opponent(seat).brief;
    return found;
}

Srv::PvpGameState Duel::StateFor(const Seat& seat, double now) const {
    const Seat& other = Opponent(seat);
    Srv::PvpGameState told;
    told.set_match_id(id);
    told.set_state(state);
    told.set_remaining_ms(static_cast<int>(std::lround(1000 * SecondsLeft(now))));
    told.set_my_public_score(seat.score);
    told.set_my_trusted_score(seat.score);
    told.set_my_last_seq(seat.lastSeq);
    told.set_opponent_public_score(other.score);
    told.set_opponent_online(!other.IsAway(now));
    // Whatever comes first: away for 8 seconds with 3 left until the score decides gives 3, not
    // 12.
    const double left = HasStarted()
                            ? std::min(longestAbsence - SecondsAway(other, now), UntilScoreDecides(now))
                            : CalledOffAt() - now;
    if (other.IsAway(now))
        told.set_opponent_reconnect_seconds(static_cast<int>(std::ceil(std::max(left, 0.0))));
    return told;
}

}   // namespace server
