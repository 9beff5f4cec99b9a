/*
 * Runs four weekly contests with one set of handlers, bound once for each kind, while `rulesOf`
 * holds what differs between them. A reported total goes through `TakeScore` into
 * `activity_scores`, and for teams its rise also goes into `team_shares`; boards, medals and
 * claims work on these two tables. No timer closes a round: the handlers compare its id with
 * `RunningId`, where equal means open and smaller means ended. The `turn` columns decide ties, so
 * the way in which rows are written affects the ranking.
 */
#include "server/topics/boards/Activities.h"

#include "game/protocol/message.pb.h"
#include "server/topics/Accounts.h"
#include "server/topics/guilds/Guilds.h"

namespace server {

namespace {

constexpr int64_t secondsOfAWeek = 7 * 86400;
// Week 0 starts on Monday, 29 December 1969, so second 0 lies in week 0, and 5 January 1970 begins
// week 1.
constexpr int64_t firstMonday = -3 * 86400;   // 1970 began on a Thursday
constexpr int highestScore = 1'000'000;

// Indexed by `Kind`, so the rows must keep the order of the enum. Rows that stop after the codes
// get ten levels and no entries.
constexpr struct {
    Srv::OpCode load, score, board, unclaimed, claim, settle;
    int levelLimit = 10;
    const char* entries = R"({"entries":[]})";
} rulesOf[Activities::KindCount] = {
    {Srv::CARNIVAL_LOAD, Srv::CARNIVAL_SCORE_CHANGE, Srv::CARNIVAL_LEADERBOARD, Srv::CARNIVAL_UNCLAIMED,
     Srv::CARNIVAL_CLAIM, Srv::CARNIVAL_FORCE_SETTLE, 10, R"({"entries":[
        {"objective":3,"rewards":[{"type":"medal","amount":30}]},
        {"objective":6,"rewards":[{"type":"medal","amount":50},{"type":"item_feint","amount":1}]},
        {"objective":10,"rewards":[{"type":"medal","amount":100},{"type":"item_targetmate","amount":1},
                                   {"type":"item_forceshoot","amount":1}]}]})"},
    {Srv::CHAMPION_LEAGUE_LOAD, Srv::CHAMPION_LEAGUE_SCORE_CHANGE, Srv::CHAMPION_LEAGUE_LEADERBOARD,
     Srv::CHAMPION_LEAGUE_UNCLAIMED, Srv::CHAMPION_LEAGUE_CLAIM, Srv::CHAMPION_LEAGUE_FORCE_SETTLE},
    {Srv::STAR_TOURNAMENT_LOAD, Srv::STAR_TOURNAMENT_SCORE_CHANGE, Srv::STAR_TOURNAMENT_LEADERBOARD,
     Srv::STAR_TOURNAMENT_UNCLAIMED, Srv::STAR_TOURNAMENT_CLAIM, Srv::STAR_TOURNAMENT_FORCE_SETTLE},
    {Srv::TEAM_TOURNAMENT_LOAD, Srv::TEAM_TOURNAMENT_SCORE_CHANGE, Srv::TEAM_TOURNAMENT_LEADERBOARD,
     Srv::TEAM_TOURNAMENT_UNCLAIMED, Srv::TEAM_TOURNAMENT_CLAIM, Srv::TEAM_TOURNAMENT_FORCE_SETTLE, 21},
};

// The row is the number of rewards before this one is added: rows 0, 1 and 2 bring 100, 60 and 40
// medals, every later one 10.
void AddRewardOfNextRow(Srv::CommonActivityLeaderboard& board) {
    constexpr int medals[] = {100, 60, 40, 10};
    const int row = board.rewards_size();
    Srv::Reward& reward = *board.add_rewards()->add_rewards();
    reward.set_type("medal");
    reward.set_amount(medals[std::min(row, 3)]);
}

}   // namespace

Activities::Activities(World& world) : world(world) {
    // The order of the scripts matters: the second moves the shares out of the column `guild` and
    // then drops it. Its join leaves out rows whose guild is not in `guilds`.
    world.store.Define("activities", {R"(
        CREATE TABLE activity_scores (
            turn INTEGER PRIMARY KEY AUTOINCREMENT,   -- anew with each rise: the earlier one wins a tie
            kind INTEGER NOT NULL,
            debug INTEGER NOT NULL,
            round INTEGER NOT NULL,
            account INTEGER NOT NULL,
            score INTEGER NOT NULL,
            guild INTEGER NOT NULL,   -- in which he first scored; 0 on the boards of players
            is_claimed INTEGER NOT NULL DEFAULT 0,
            UNIQUE (account, kind, debug, round));
        CREATE INDEX activity_scores_by_rank ON activity_scores (kind, debug, round, score DESC, turn);
        CREATE TABLE activity_early_ends (kind INTEGER PRIMARY KEY, count INTEGER NOT NULL))",
                                      R"(
        CREATE TABLE team_shares (   -- the part of his total that he has won in this guild
            turn INTEGER PRIMARY KEY AUTOINCREMENT,
            debug INTEGER NOT NULL,
            round INTEGER NOT NULL,
            guild INTEGER NOT NULL,
            account INTEGER NOT NULL,
            score INTEGER NOT NULL,
            name TEXT NOT NULL,   -- of the guild, like the flag: it keeps its rank when it ends
            flag TEXT NOT NULL,
            UNIQUE (debug, round, guild, account));
        INSERT INTO team_shares SELECT turn, debug, round, guild, account, score, name, flag
            FROM activity_scores JOIN guilds ON guilds.id = guild;
        ALTER TABLE activity_scores DROP COLUMN guild)"});
    for (int index = 0; index < KindCount; ++index) {
        const auto on = [&]<class Message>(Srv::OpCode op,
                                           void (Activities::*handle)(Kind, const Sender&, const Message&)) {
            world.On<Message>(op, std::bind_front(handle, this, static_cast<Kind>(index)));
        };
        on(rulesOf[index].load, &Activities::SendConfig);
        on(rulesOf[index].score, &Activities::TakeScore);
        on(rulesOf[index].board, &Activities::SendBoard);
        on(rulesOf[index].unclaimed, &Activities::SendUnclaimed);
        on(rulesOf[index].claim, &Activities::Claim);
        on(rulesOf[index].settle, &Activities::ForceSettle);
    }
}

int Activities::Week() const {
    return static_cast<int>((world.Now().utc - firstMonday) / secondsOfAWeek);
}

// Early ends add up and are never taken back, so test ids keep growing: in week 2900 with 2 early
// ends the id is 2902, and a week later 2903.
int Activities::RunningId(Kind kind, bool debug) const {
    if (!debug) return Week();
    const auto early = world.store.One("SELECT count FROM activity_early_ends WHERE kind = ?", {kind});
    return Week() + (early ? early->Int(0) : 0);
}

void Activities::SendConfig(Kind kind, const Sender& sender, const Srv::CommonActivityLoad& request) {
    // A test round that follows an early end has a new id, but still the times of the calendar
    // week.
    const int64_t monday = firstMonday + Week() * secondsOfAWeek;
    Srv::CommonActivityConfig config;
    config.set_id(RunningId(kind, request.debug() == 1));
    config.set_level_limit(rulesOf[kind].levelLimit);
    config.set_start_time(static_cast<uint32_t>(monday));
    config.set_end_time(static_cast<uint32_t>(monday + secondsOfAWeek));
    config.set_entries(rulesOf[kind].entries);
    config.set_rewards(R"({"rewards":[]})");
    world.Send(sender.connection, rulesOf[kind].load, config);
}

void Activities::TakeScore(Kind kind, const Sender& sender, const Srv::CommonActivityProgress& totals) {
    const bool debug = totals.debug() == 1;
    // The boards of players get 0, which counts as present; only a team score without a guild is
    // dropped for lack of one.
    const std::optional<int> guild = kind == Team ? world.Get<Guilds>().GuildOf(sender.account) : 0;
    if (!guild || totals.id() != RunningId(kind, debug)) return;
    const Round round{kind, debug, totals.id()};
    const auto before = world.store.One(
        "SELECT score FROM activity_scores WHERE account = ? AND kind = ? AND debug = ? AND round = ?",
        {sender.account, kind, debug, round.id});
    // The game sends a total, not a gain: after 120, a total of 150 is a rise of 30. The same or a
    // lower total changes nothing, and so keeps the earlier `turn`.
    const int score = std::clamp(totals.score(), 0, highestScore),
              rise = score - (before ? before->Int(0) : 0);
    if (rise <= 0) return;
    // REPLACE deletes the old row and inserts one with a new `turn`; an UPDATE would keep the old
    // `turn` and let a late riser win ties. That `is_claimed` falls back to 0 does no harm, since
    // only ended rounds can be claimed.
    world.store.Run(
        "REPLACE INTO activity_scores (account, kind, debug, round, score) VALUES (?, ?, ?, ?, ?)",
        {sender.account, kind, debug, round.id, score});
    if (kind == Team) AddToShare(sender.account, round, *guild, rise);
}

// Adds to what he already has for this guild: 40 and then 30 make 70. Selecting from `guilds`
// renews the stored name and flag with each gain, and writes nothing if the guild does not exist.
void Activities::AddToShare(AccountId account, Round round, int guild, int points) {
    constexpr const char* add = R"(
        REPLACE INTO team_shares (debug, round, guild, account, name, flag, score)
        SELECT ?1, ?2, id, ?4, name, flag, ?5 + IFNULL((
            SELECT score FROM team_shares WHERE debug = ?1 AND round = ?2 AND guild = ?3 AND account = ?4), 0)
        FROM guilds WHERE id = ?3)";
    world.store.Run(add, {round.debug, round.id, guild, account, points});
}

// --- Boards. A hundred rows of short names always fit into a frame.

void Activities::SendBoard(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request) {
    const Round round{kind, request.debug() == 1, request.id()};
    Srv::CommonActivityLeaderboard board;
    // Ranks count from 0, so -1 means that he is not on the board.
    board.set_self_rank(-1);
    board.set_self_team_rank(-1);
    if (kind == Team) {
        const std::optional<int> team = TeamOf(sender.account, round);
        if (team) ListPlayers(board, BestOfTeam(round, *team), sender.account);
        ListTeams(board, round, team);
    } else {
        ListPlayers(board, BestPlayers(round, rowsOfABoard), sender.account);
    }
    // One reward for each ranked row; on a team board these are the teams, however many players
    // are listed.
    while (board.rewards_size() < (kind == Team ? board.teams_size() : board.scores_size()))
        AddRewardOfNextRow(board);
    world.Send(sender.connection, rulesOf[kind].board, board);
}

/// After the end it is the one that he has won most for: joining the winners late pays nothing.
std::optional<int> Activities::TeamOf(AccountId account, Round round) const {
    // While the round runs it is his present guild, even if he has won nothing for it yet.
    if (round.id == RunningId(Team, round.debug)) return world.Get<Guilds>().GuildOf(account);
    // With 100 points for one guild and 50 for another, the first is his; equal shares go to the
    // one reached earlier.
    const auto row = world.store.One(
        "SELECT guild FROM team_shares WHERE debug = ? AND round = ? AND account = ? ORDER BY score DESC, "
        "turn",
        {round.debug, round.id, account});
    return row ? std::optional(row->Int(0)) : std::nullopt;
}

// Two players with 500 stand in the order in which they got there, since the later one has the
// higher `turn`.
std::vector<Store::Row> Activities::BestPlayers(Round round, int most) const {
    constexpr const char* best = R"(
        SELECT account, score FROM activity_scores WHERE kind = ? AND debug = ? AND round = ?
        ORDER BY score DESC, turn LIMIT ?)";
    return world.store.All(best, {round.kind, round.debug, round.id, most});
}

// Reads shares, not membership: whoever has left the guild still stands here with what he won for
// it.
std::vector<Store::Row> Activities::BestOfTeam(Round round, int guild) const {
    constexpr const char* best = R"(
        SELECT account, score FROM team_shares WHERE debug = ? AND round = ? AND guild = ?
        ORDER BY score DESC, turn LIMIT ?)";
    return world.store.All(best, {round.debug, round.id, guild, rowsOfABoard});
}

void Activities::ListPlayers(Srv::CommonActivityLeaderboard& board, const std::vector<Store::Row>& best,
                             AccountId asker) const {
    const Accounts& accounts = world.Get<Accounts>();
    const Guilds& guilds = world.Get<Guilds>();
    for (const Store::Row& row : best) {
        const AccountId player{row.Int(0)};
        // Has to come before the row is added, while the size is still the row's own index.
        if (player == asker) board.set_self_rank(board.scores_size());
        board.add_hero_ids(row.Int(0));
        board.add_hero_names(accounts.Name(player));
        board.add_hero_guilds(guilds.BaseInfo(guilds.GuildOf(player).value_or(-1)).name());
        *board.add_profilepics() = accounts.Card(player);
        board.add_scores(row.Int(1));
    }
}

void Activities::ListTeams(Srv::CommonActivityLeaderboard& board, Round round, std::optional<int> own) const {
    // `MAX(turn)` does two things: of equal totals, the one whose last gain is older comes first,
    // and SQLite takes the stored name and flag from the guild's newest share. The sum is capped
    // to fit an int, which 3000 shares of 1,000,000 would exceed.
    constexpr const char* best = R"(
        SELECT guild, shares.name, IFNULL(guilds.flag, shares.flag), MIN(SUM(score), 2000000000) AS total
        FROM team_shares AS shares LEFT JOIN guilds ON guilds.id = guild WHERE debug = ? AND round = ?
        GROUP BY guild ORDER BY total DESC, MAX(turn) LIMIT ?)";
    for (const Store::Row& row : world.store.All(best, {round.debug, round.id, rowsOfABoard})) {
        if (row.Int(0) == own) board.set_self_team_rank(board.teams_size());
        Srv::GuildBaseInfo& team = *board.add_teams();
        team.set_name(row.Text(1));
        team.set_flag(row.Text(2));
        board.add_team_scores(row.Int(3));
    }
}

/// Counted once a week: every snapshot of a guild asks for all its members.
std::array<int, 3> Activities::Medals(AccountId account) const {
    // Real rounds end only with the week, so the counts hold until then. `weekOfMedals` starts
    // empty, which makes the first call count.
    if (weekOfMedals != Week()) {
        medals = CountMedals();
        weekOfMedals = Week();
    }
    const auto found = medals.find(account);
    return found == medals.end() ? std::array<int, 3>{} : found->second;
}

Activities::MedalsByAccount Activities::CountMedals() const {
    constexpr const char* ended =
        "SELECT DISTINCT round FROM activity_scores WHERE kind = ? AND debug = 0 AND round < ?";
    MedalsByAccount counts;
    for (const Kind kind : {Carnival, League, Star})
        for (const Store::Row& round : world.store.All(ended, {kind, Week()}))
            for (int place = 0; const Store::Row& player : BestPlayers({kind, false, round.Int(0)}, 3))
                ++counts[AccountId{player.Int(0)}][place++];
    return counts;
}

// --- Ended rounds

void Activities::SendUnclaimed(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request) {
    constexpr const char* waiting = R"(
        SELECT round FROM activity_scores
        WHERE account = ? AND kind = ? AND debug = ? AND round < ? AND NOT is_claimed ORDER BY round)";
    const bool debug = request.debug() == 1;
    Srv::UnclaimedCommonActivities unclaimed;
    for (const Store::Row& row :
         world.store.All(waiting, {sender.account, kind, debug, RunningId(kind, debug)}))
        unclaimed.add_ids(row.Int(0));
    world.Send(sender.connection, rulesOf[kind].unclaimed, unclaimed);
}

void Activities::Claim(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request) {
    constexpr const char* claim = R"(
        UPDATE activity_scores SET is_claimed = 1
        WHERE account = ? AND kind = ? AND debug = ? AND round = ? AND NOT is_claimed)";
    const bool debug = request.debug() == 1;
    Srv::CommonActivityClaimResult result;
    // The id is checked first, so a running round is never marked. The UPDATE changes one row at
    // the first claim, and none at a second or without a score, so the number of changed rows
    // decides the answer.
    result.set_success(request.id() < RunningId(kind, debug) &&
                       world.store.Run(claim, {sender.account, kind, debug, request.id()}) == 1);
    world.Send(sender.connection, rulesOf[kind].claim, result);
}

void Activities::ForceSettle(Kind kind, const Sender& sender, const Srv::CommonActivityIdentity& request) {
    // Real rounds cannot be ended, and such a request gets no answer.
    if (request.debug() != 1) return;
    // Only the running id counts: if two players end round 2902, the first moves it on to 2903 and
    // the second changes nothing, though both are answered.
    if (request.id() == RunningId(kind, true))
        world.store.Run(
            "INSERT INTO activity_early_ends VALUES (?, 1) ON CONFLICT DO UPDATE SET count = count + 1",
            {kind});
    world.Send(sender.connection, rulesOf[kind].settle);
}

}   // namespace server
