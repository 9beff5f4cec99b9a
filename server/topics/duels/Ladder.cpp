/*
 * Keeps each account's place among the duellists as one row of `ladder` and his last duels as
 * encoded entries in `duel_history`. `Book` is the way a finished duel gets in: it reads the
 * `Standing`, lets `Standing::Add` move it, writes it back, and builds from the two standings the
 * result he is told, of which a shorter copy goes into the history. Places are stored and reckoned
 * as a bare number of steps; `LadderPlace` turns that into tier, division and stars just for
 * messages and for the price of a star. The constructor defines the tables and registers the two
 * requests that a game can send here.
 */
#include "server/topics/duels/Ladder.h"

#include <algorithm>
#include <cmath>

#include "game/protocol/DuelRanks.h"
#include "game/protocol/message.pb.h"
#include "server/topics/duels/DuelRules.h"

namespace server {

namespace {

using namespace DuelRanks;
// With three stars a division and three divisions a tier this is 9.
constexpr int stepsATier = StarsADivision * DivisionsATier;
// The steps at which the top tier begins. From here on each step is one more star, without an
// upper end.
constexpr int topTierSteps = (Tiers - 1) * stepsATier;
// Both how many entries `Book` leaves for an account and the most that `SendHistory` gives.
constexpr int duelsInHistory = 20;
// These are the numbers that come in `type()` of the request, so they can't be renumbered on this
// side alone.
enum LadderCheat { setPlace = 1, resetRecord = 2 };

/// What the steps are called.
struct LadderPlace {
    // With 9 steps a tier, 14 steps below the top tier are tier 2 (14 / 9 = 1), division 2 (14 % 9
    // = 5, 5 / 3 = 1) and 2 stars (14 % 3). In the top tier the division stays 1 and the stars are
    // whatever exceeds `topTierSteps`.
    explicit LadderPlace(int steps)
        : tier(1 + std::min(steps, topTierSteps) / stepsATier),
          division(steps < topTierSteps ? 1 + steps % stepsATier / StarsADivision : 1),
          stars(steps < topTierSteps ? steps % StarsADivision : steps - topTierSteps) {}

    // Tiers count from 1, the table from 0; it needs an entry for every tier, and none may be 0,
    // since `Standing::Add` divides by it.
    int PointsAStar() const { return DuelRules::Get().pointsAStar[tier - 1]; }

    int tier, division, stars;
};

// The inverse of `LadderPlace`: tier 2, division 2, 2 stars give 9 + 3 + 2 = 14. Values out of
// range are clamped to the nearest place that exists, so the result is never negative.
int StepsOf(const Srv::PvpCheatRequest& place) {
    // The top tier has no divisions, so `sub_tier` is ignored there.
    if (place.tier() >= Tiers) return topTierSteps + std::clamp(place.stars(), 0, 9999);
    return (std::max(place.tier(), 1) - 1) * stepsATier +
           (std::clamp(place.sub_tier(), 1, DivisionsATier) - 1) * StarsADivision +
           std::clamp(place.stars(), 0, StarsADivision - 1);
}

/// Elo.
int RatingChange(int own, int opponent, Srv::PvpResult result) {
    // The share of the points that he was expected to get: 0.5 among equals, about 0.09 against
    // somebody rated 400 higher.
    const double expected = 1 / (1 + std::pow(10.0, (opponent - own) / 400.0));
    const double got = result == Srv::PVP_RESULT_WIN ? 1 : result == Srv::PVP_RESULT_DRAW ? 0.5 : 0;
    // At most 32 either way. Among equals a win gives 16, a draw 0 and a loss -16; against
    // somebody 400 higher a win gives 29 and a loss takes 3.
    return static_cast<int>(std::lround(32 * (got - expected)));
}

// A win earns its points however the duel ended; a loss or a draw earns some only if it was played
// to its normal end.
int RewardPointsFor(const Ladder::Outcome& outcome) {
    if (outcome.result == Srv::PVP_RESULT_WIN) return DuelRules::Get().pointsForWin;
    return outcome.reason == Srv::PVP_END_NORMAL ? DuelRules::Get().pointsForPlayingOn : 0;
}

// Takes the fields from the finished result, so the history can't differ from what he was told
// after the duel.
Srv::PvpHistoryEntry HistoryEntryOf(const Srv::PvpMatchResult& told) {
    Srv::PvpHistoryEntry entry;
    entry.set_match_id(told.match_id());
    entry.set_result(told.result());
    entry.set_reason(told.reason());
    entry.set_end_time_ms(told.end_time_ms());
    entry.set_my_score(told.my_score());
    entry.set_tier_before(told.tier_before());
    entry.set_sub_tier_before(told.sub_tier_before());
    entry.set_stars_before(told.stars_before());
    entry.set_tier_after(told.tier_after());
    entry.set_star_delta(told.star_delta());
    entry.set_reward_points_delta(told.reward_points_delta());
    entry.set_opponent_score(told.opponent_score());
    entry.set_opponent_is_bot(told.opponent_is_bot());
    entry.set_opponent_name(told.opponent().name());
    entry.set_opponent_tier(told.opponent().tier_id());
    entry.set_opponent_sub_tier(told.opponent().sub_tier());
    entry.set_opponent_stars(told.opponent().stars());
    *entry.mutable_opponent_profile() = told.opponent().profile();
    return entry;
}

}   // namespace

// `StandingOf` fills the fields by position, so their order must stay that of its SELECT. The
// defaults are the standing of somebody without a row.
struct Ladder::Standing {
    int steps = 0, points = 0, rating = 1000;
    int wins = 0, losses = 0, draws = 0, lossesInARow = 0;
    int heroGoals = 0, heroAssists = 0, totalScore = 0;

    // A loss takes no step here, which also keeps the steps from falling below 0. The top tier has
    // a foot only at its very start: 9 stars up, a loss costs a star again.
    bool IsAtFootOfTier() const { return steps <= topTierSteps && steps % stepsATier == 0; }

    void Add(const Outcome& outcome) {
        const bool hasWon = outcome.result == Srv::PVP_RESULT_WIN;
        const bool hasLost = outcome.result == Srv::PVP_RESULT_LOSS;
        // Taken before the steps change, so the points of this duel are exchanged at the price of
        // the tier in which it was played.
        const int pointsAStar = LadderPlace(steps).PointsAStar();
        if (hasWon) ++steps;
        if (hasLost && !IsAtFootOfTier()) --steps;
        points += RewardPointsFor(outcome);
        // Full stars are bought with the points and the rest is kept. If a star costs 100, 90
        // points and 30 new ones give one step and leave 20. A loss can thus win back the step it
        // has just cost.
        steps += points / pointsAStar;
        points %= pointsAStar;
        rating += RatingChange(rating, outcome.opponent.mmr(), outcome.result);

        // Whatever is neither a win nor a loss counts as a draw, and ends a row of losses too.
        ++(hasWon ? wins : hasLost ? losses : draws);
        lossesInARow = hasLost ? lossesInARow + 1 : 0;
        heroGoals += outcome.heroGoals;
        heroAssists += outcome.heroAssists;
        totalScore += outcome.score;
    }
};

Ladder::Ladder(World& world) : world(world) {
    world.store.Define("ladder", {R"(
        CREATE TABLE ladder (
            account INTEGER PRIMARY KEY,
            steps INTEGER NOT NULL,
            points INTEGER NOT NULL,
            rating INTEGER NOT NULL,
            wins INTEGER NOT NULL,
            losses INTEGER NOT NULL,
            draws INTEGER NOT NULL,
            losses_in_a_row INTEGER NOT NULL,
            hero_goals INTEGER NOT NULL,
            hero_assists INTEGER NOT NULL,
            total_score INTEGER NOT NULL);
        CREATE TABLE duel_history (
            account INTEGER NOT NULL,
            duel INTEGER NOT NULL,
            entry BLOB NOT NULL,
            PRIMARY KEY (account, duel)) WITHOUT ROWID)"});
    world.On(Srv::PVP_HISTORY_REQUEST, this, &Ladder::SendHistory);
    world.On(Srv::PVP_CHEAT_REQUEST, this, &Ladder::Cheat);
}

Ladder::Standing Ladder::StandingOf(AccountId account) const {
    const auto row = world.store.One(
        "SELECT steps, points, rating, wins, losses, draws, losses_in_a_row, hero_goals, hero_assists, "
        "total_score FROM ladder WHERE account = ?",
        {account});
    // No row is written for him until a duel is booked or his place is set.
    if (!row) return {};
    return {row->Int(0), row->Int(1), row->Int(2), row->Int(3), row->Int(4),
            row->Int(5), row->Int(6), row->Int(7), row->Int(8), row->Int(9)};
}

void Ladder::Keep(AccountId account, const Standing& his) {
    // The values go in by position, in the order of the columns of `CREATE TABLE ladder`.
    world.store.Run("REPLACE INTO ladder VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                    {account, his.steps, his.points, his.rating, his.wins, his.losses, his.draws,
                     his.lossesInARow, his.heroGoals, his.heroAssists, his.totalScore});
}

Srv::PvpPlayerStats Ladder::StatsOf(AccountId account) const {
    const Standing his = StandingOf(account);
    const LadderPlace place(his.steps);
    Srv::PvpPlayerStats stats;
    stats.set_tier_id(place.tier);
    stats.set_sub_tier(place.division);
    stats.set_stars(place.stars);
    stats.set_reward_points(his.points);
    stats.set_reward_points_per_star(place.PointsAStar());
    stats.set_mmr(his.rating);
    stats.set_total_wins(his.wins);
    stats.set_total_losses(his.losses);
    stats.set_total_draws(his.draws);
    stats.set_lose_streak(his.lossesInARow);
    stats.set_hero_goals(his.heroGoals);
    stats.set_hero_assists(his.heroAssists);
    stats.set_total_match_score(his.totalScore);
    return stats;
}

// To be called once for each player of a duel: account and duel are the key of the history.
Srv::PvpMatchResult Ladder::Book(AccountId account, const Outcome& outcome) {
    const Standing before = StandingOf(account);
    Standing after = before;
    after.Add(outcome);
    Keep(account, after);

    Srv::PvpMatchResult told;
    told.set_match_id(outcome.match);
    told.set_result(outcome.result);
    told.set_reason(outcome.reason);
    told.set_end_time_ms(world.Now().utc * 1000);
    told.set_my_score(outcome.score);
    told.set_opponent_score(outcome.opponentScore);
    told.set_opponent_is_bot(outcome.opponent.is_bot());
    *told.mutable_opponent() = outcome.opponent;

    const LadderPlace from(before.steps), to(after.steps);
    told.set_tier_before(from.tier);
    told.set_sub_tier_before(from.division);
    told.set_stars_before(from.stars);
    told.set_tier_after(to.tier);
    told.set_sub_tier_after(to.division);
    told.set_stars_after(to.stars);
    // In steps, so it also holds across tiers. It can be 2 when a win and the points each bring a
    // star, or 0 when the points make up for a loss.
    told.set_star_delta(after.steps - before.steps);
    // Asked of the standing before the duel, since that is where `Add` spared him the step.
    told.set_demotion_protected(outcome.result == Srv::PVP_RESULT_LOSS && before.IsAtFootOfTier());
    told.set_reward_points_before(before.points);
    told.set_reward_points_after(after.points);
    told.set_reward_points_delta(RewardPointsFor(outcome));
    told.set_reward_points_per_star(to.PointsAStar());
    told.set_mmr_before(before.rating);
    told.set_mmr_after(after.rating);
    told.set_mmr_delta(after.rating - before.rating);
    told.set_total_wins(after.wins);
    told.set_total_losses(after.losses);
    told.set_total_draws(after.draws);

    world.store.Run("INSERT INTO duel_history VALUES (?, ?, ?)",
                    {account, outcome.match, Store::Bytes{Record::Encode(HistoryEntryOf(told))}});
    // The highest duel numbers stay: with 20 kept, the 21st entry pushes out the lowest.
    world.store.Run(
        "DELETE FROM duel_history WHERE account = ?1 AND duel NOT IN "
        "(SELECT duel FROM duel_history WHERE account = ?1 ORDER BY duel DESC LIMIT ?2)",
        {account, duelsInHistory});
    return told;
}

/// Also when it is empty: the lobby asks for it to see whether the link still carries answers.
void Ladder::SendHistory(const Sender& sender, const Srv::PvpHistoryRequest& request) {
    Srv::PvpHistoryResponse history;
    // The clamp matters below as well as above: SQLite takes a negative LIMIT for none. An entry
    // that can't be parsed is left out and the others are still sent.
    for (const Store::Row& row :
         world.store.All("SELECT entry FROM duel_history WHERE account = ? ORDER BY duel DESC LIMIT ?",
                         {sender.account, std::clamp(request.count(), 0, duelsInHistory)}))
        if (Srv::PvpHistoryEntry entry; Record::Parse(row.Text(0), entry)) *history.add_entries() = entry;
    world.Send(sender.connection, Srv::PVP_HISTORY_RESPONSE, history);
}

void Ladder::Cheat(const Sender& sender, const Srv::PvpCheatRequest& request) {
    Srv::PvpCheatResponse answer;
    if (request.type() == resetRecord) {   // no cheat: every game asks for it when a season of duels is over
        // Without a row `StandingOf` falls back to the defaults, so deleting is the whole reset.
        world.store.Run("DELETE FROM ladder WHERE account = ?", {sender.account});
        world.store.Run("DELETE FROM duel_history WHERE account = ?", {sender.account});
    } else if (request.type() == setPlace && world.settings.pvpCheatEnable) {
        // Rating, wins and totals stay as they are; the points go because they were saved towards
        // a star of the old place.
        Standing his = StandingOf(sender.account);
        his.steps = StepsOf(request);
        his.points = 0;
        Keep(sender.account, his);
    } else {
        answer.set_code(Srv::PVP_ERR_BAD_STATE);
    }
    *answer.mutable_stats() = StatsOf(sender.account);
    world.Send(sender.connection, Srv::PVP_CHEAT_RESPONSE, answer);
}

}   // namespace server
