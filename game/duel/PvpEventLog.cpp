/*
 * Sends one "pvp_game_end" event for a duel and keeps the best rank, with the wins and losses
 * counted since it was reached, in the settings. A server result enters through LogGameEnd, which
 * takes ranks and scores from the message; a walk-out enters through LogGameEndQuit, which takes
 * them from the session and the player's stats. Both meet in LogEnd. The match ids in loggedDuels
 * are shared by the two paths and keep a second call from telling the same duel again.
 */
#include "game/duel/PvpEventLog.h"

#include <algorithm>
#include <optional>

#include "game/duel/PvpNet.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"

namespace {

// The values go out as the numbers of "result", from Lost as 0 to OpponentQuit as 5. Reordering
// them would change the meaning of events already collected, so a new end belongs after the last.
enum LoggedEnd { Lost, Drawn, Won, Quit, OpponentDropped, OpponentQuit };

struct LoggedDuels {
    int64_t lastGameEndMatchId = 0, lastQuitMatchId = 0;
};
rt::Static<LoggedDuels> loggedDuels;

/// None for a duel that is not told: a void one, or one that the own link has cost.
std::optional<LoggedEnd> EndOf(const Srv::PvpMatchResult& result) {
    const bool isWon = result.result() == Srv::PVP_RESULT_WIN,
               isLost = result.result() == Srv::PVP_RESULT_LOSS;
    if (result.result() == Srv::PVP_RESULT_NONE) return std::nullopt;
    // An escape names no side, so the result tells who left: a loss means the player did, anything
    // else the opponent.
    if (result.reason() == Srv::PVP_END_ESCAPE) return isLost ? Quit : OpponentQuit;
    // A lost or drawn disconnect gives none, and LogGameEnd then returns before
    // UpdateTierProgress, so such a duel moves none of the stored counts either.
    if (result.reason() == Srv::PVP_END_DISCONNECT)
        return isWon ? std::optional(OpponentDropped) : std::nullopt;
    return isWon ? Won : isLost ? Lost : Drawn;
}

int64_t RankOfOpponent(bool isBot, const Srv::PvpPlayerBrief* opponent) {
    // A bot counts as 99 whatever tier it shows. For a player of rank 5 the difference is then
    // -94, which is sent as 9906.
    return isBot ? 99 : opponent ? PvpEventLog::TierNumber(opponent->tier_id(), opponent->sub_tier()) : 0;
}

void LogEnd(int64_t rank, int64_t opponentRank, int64_t score, int64_t opponentScore, LoggedEnd end,
            int protection, std::optional<int> levels, int seconds) {
    const PvpSessionData& session = PvpNet::Session();
    std::vector<EventLog::Param> values = {{"tier_player", rank},
                                           {"tier_diff", PvpEventLog::EncodeDiff(rank - opponentRank)},
                                           {"score_player", score},
                                           {"score_diff", PvpEventLog::EncodeDiff(score - opponentScore)}};
    // Only a walk-out passes the number of levels; for a server result the parameter is left out
    // rather than sent as 0.
    if (levels) values.emplace_back("sub_level_number_player", *levels);
    values.emplace_back("sub_level_number_player_win", session.SubLevelWins);
    values.emplace_back("sub_level_number_player_lose", session.SubLevelLoses);
    values.emplace_back("result", static_cast<int>(end));
    values.emplace_back("protection", protection);
    values.emplace_back("time", seconds);
    EventLog::LogEvent("pvp_game_end", values);
}

void UpdateTierProgress(const Srv::PvpMatchResult& result) {
    // The comparison adds 1 for a win and 0 otherwise, so this duel is already in the counts that
    // the event below reports.
    int wins = rt::Settings::GetInt(PvpEventLog::KeyBestWin) + (result.result() == Srv::PVP_RESULT_WIN);
    int losses = rt::Settings::GetInt(PvpEventLog::KeyBestLose) + (result.result() == Srv::PVP_RESULT_LOSS);
    const int64_t after = PvpEventLog::TierNumber(result.tier_after(), result.sub_tier_after());
    // Only a rank above the stored best counts as a climb; winning back a lost rank sends nothing.
    // With a best of 6, reaching 7 sends the event, stores 7 and starts both counts again at 0.
    if (rt::Settings::GetInt(PvpEventLog::KeyBestTier) < after) {
        EventLog::LogEvent("pvp_real_tier_up", {{"tier", after},
                                                {"progress", GameProgress::Progress()},
                                                {"win_match", wins},
                                                {"lose_match", losses}});
        rt::Settings::SetInt(PvpEventLog::KeyBestTier, static_cast<int>(after));
        wins = losses = 0;
    }
    // A fall is measured against the rank before this duel, not against the best, so each drop is
    // told.
    if (after < PvpEventLog::TierNumber(result.tier_before(), result.sub_tier_before()))
        EventLog::LogEvent("pvp_real_tier_down");
    rt::Settings::SetInt(PvpEventLog::KeyBestWin, wins);
    rt::Settings::SetInt(PvpEventLog::KeyBestLose, losses);
}

}   // namespace

int64_t PvpEventLog::TierNumber(int tierId, int subTier) {
    // Three ranks a tier: tier 3 with sub-tier 2 is 3 * 2 + 2 = 8. The clamp also covers a tier
    // without sub-tiers: tier 6 with 0 counts as 16.
    return tierId < 1 ? 0 : int64_t{3} * (tierId - 1) + std::clamp(subTier, 1, 3);
}

void PvpEventLog::LogGameEnd(const Srv::PvpMatchResult& result) {
    const auto end = EndOf(result);
    // The end is tested first, so a duel that is not told leaves the stored id alone. The exchange
    // notes the id and compares the former one in a single step.
    if (!end || std::exchange(loggedDuels->lastGameEndMatchId, result.match_id()) == result.match_id())
        return;
    LogEnd(TierNumber(result.tier_before(), result.sub_tier_before()),
           RankOfOpponent(result.opponent_is_bot(), &result.opponent()), result.my_score(),
           result.opponent_score(), *end, result.low_score_protected() + 2 * result.fail_protect(),
           std::nullopt, PvpNet::Session().MatchSeconds);
    UpdateTierProgress(result);
}

void PvpEventLog::LogGameEndQuit() {
    const PvpSessionData& session = PvpNet::Session();
    // The exchange stands last: the id is noted as quit only for a running duel whose result has
    // not been told.
    if (!session.Active() || session.MatchId == loggedDuels->lastGameEndMatchId ||
        std::exchange(loggedDuels->lastQuitMatchId, session.MatchId) == session.MatchId)
        return;
    const Srv::PvpPlayerStats* stats = PvpNet::MyStats();
    LogEnd(stats ? TierNumber(stats->tier_id(), stats->sub_tier()) : 0,
           RankOfOpponent(session.MatchInfo && session.MatchInfo->opponent_is_bot(), session.Opponent.get()),
           session.MyPublicScore, session.OpponentPublicScore, Quit, 0,
           session.SubLevelWins + session.SubLevelLoses, session.CurrentMatchSeconds());
    // No result passes through UpdateTierProgress on this path, so the loss is added here. The
    // best rank stays as it is.
    rt::Settings::SetInt(KeyBestLose, rt::Settings::GetInt(KeyBestLose) + 1);
}
