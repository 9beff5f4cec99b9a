// Duels against the computer, from their announcement to the chest of a higher tier.
#include <algorithm>

#include "game/duel/PvPTierInfo.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "tools/robot/Player.h"

namespace robot {

namespace {

// Plays duels from the lobby until a tier is reached and a ticket has been paid by video, and
// gathers the numbers that DuelFigures tells. PlayDuels gives up one search, leaves one duel early
// and stays in the following ones to their end. Beneath it PlayDuel spends a ticket through
// StartDuel and returns through ReachLobby before it checks the tickets. The limit here is for one
// tier: a goal of tier 3 allows 180 full duels before the run fails.
constexpr int mostDuelsATier = 60;

// The scene must be this one alone and no window may be open, so a lobby behind a result or a
// chest does not count.
bool IsInLobby() {
    return SceneNames() == "PvP" && WindowName().empty();
}

// Without stats the answer is 0, so that PlayDuels can compare before the first duel.
int DuelsFought() {
    const Srv::PvpPlayerStats* own = PvpNet::MyStats();
    return own ? own->total_wins() + own->total_draws() + own->total_losses() : 0;
}

}   // namespace

/// On his way through the career he looks round the lobby, and goes on.
bool Player::LeaveDuelLobby() {
    return IsInLobby() && TapIfThere("Close");
}

/// Answers what comes between a duel and the lobby: a result, a chest, a prize.
void Player::ReachLobby() {
    // Something may still open during the second of waiting. Then he answers that too, and waits
    // again.
    do {
        ActUntil(IsInLobby);
        hand.Wait(1);
    } while (!IsInLobby());
}

void Player::StartDuel() {
    if (PvpTickets::Count() == 0) {
        session.PictureOnce("no_tickets");
        TapOrFail("TicketByVideo");
        hand.Wait(2.5f);
        Demand(PvpTickets::Count() == 1, "a video pays one ticket");
        ++ticketVideos;
    }
    TapOrFail("FindOpponent");
    hand.Wait(3.2f);
    session.PictureOnce("duel_found");
}

// Returns his own goals, or 0 when he leaves early. A duel that he leaves adds nothing to the
// figures.
int Player::PlayDuel(bool staysToItsEnd) {
    // With no ticket StartDuel first earns one by video, so 0 and 1 both end at 0 after the duel.
    const int tickets = std::max(PvpTickets::Count(), 1);
    const int refill = EasySave::GetInt(saveKey::pvpRefresh, 0);
    // These counters run on through the whole career; the duel's share is the difference from
    // here.
    const int kicks = footballer.kicks, won = levelsWon, lost = levelsLost;
    int score = 0;
    StartDuel();
    if (staysToItsEnd) {
        ActUntil([] { return WindowName() == "DebriefingPvP"; });
        const Srv::PvpMatchResult result = *PvpNet::Session().Result;
        score = result.my_score();
        kicksInDuels += footballer.kicks - kicks;
        duelLevelsWon += levelsWon - won;
        duelLevelsLost += levelsLost - lost;
        ++duelsPlayed;
        hand.Wait(2.5f);
        session.PictureOnce(
            rt::Format("result{0}_{1}{2}", result.result(), result.tier_after(), result.sub_tier_after()));
        // The last chance again
        if (duelsPlayed == 1 && (TapIfThere("OtherView") || TapIfThere("SwitchReplay")))
            for (const char* shot : {"again1", "again2", "again3", "again4", "again5", "again6"}) {
                hand.Wait(1.4f);
                session.PictureOnce(shot);
            }
    } else {
        LeaveMatch();
    }
    ReachLobby();
    footballer.misses = 0;
    // A refill during the duel shows as a changed time in the save and gives one ticket back: 3
    // tickets become 2 without it and 3 with it.
    const bool isRefilled = refill != 0 && EasySave::GetInt(saveKey::pvpRefresh, 0) != refill;
    Demand(PvpTickets::Count() == tickets - 1 + isRefilled, "a duel costs one ticket");
    return score;
}

void Player::EnterDuelLobby() {
    EnterEvent("Duel");
    ReachLobby();
}

void Player::PlayDuels(int tier) {
    EnterDuelLobby();
    TapOrFail("Rules");
    hand.Wait(1.5f);
    session.PictureOnce("duel_rules");
    hand.Tap(Hand::Screen() / 2);
    hand.Wait(0.5f);

    // Taken before the first search, since the check of the chests at the end covers the whole
    // visit.
    const int tickets = PvpTickets::Count(), firstTier = PvPTierInfo::CurrentTierId(), chestsBefore = chests;
    if (tickets > 0) {
        const int fought = DuelsFought();
        TapOrFail("FindOpponent");
        TapIfThere("Cancel");   // unless another player was waiting already: that duel is played
        ReachLobby();
        footballer.misses = 0;
        // Either the search was cancelled and the tickets are untouched, or the duel took place
        // and the number fought has grown.
        Demand(DuelsFought() > fought || PvpTickets::Count() == tickets,
               "a search that is given up costs nothing");
    }
    PlayDuel(false);
    // Goes on until both are true. A player who has the tier already still duels until his tickets
    // run out and a video pays for one.
    for (int duel = 0; PvPTierInfo::CurrentTierId() < tier || ticketVideos == 0; ++duel) {
        Demand(duel < mostDuelsATier * tier, "the tier is out of reach");
        PlayDuel(true);
    }
    // From tier 1 to tier 3 he must have opened two chests.
    Demand(chests - chestsBefore == PvPTierInfo::CurrentTierId() - firstTier, "each new tier pays one chest");
    session.PictureOnce("duel_tier");
    TapOrFail("History");
    hand.Wait(2);
    session.PictureOnce("duel_history");
    hand.PressBack();
    WinNextMatch();
}

// Needs the player's stats to be there, so it belongs after a duel. The divisors are at least 1,
// which keeps a run without finished duels from dividing by zero; 9 levels won and 3 lost give
// 75.0 %.
std::string Player::DuelFigures() const {
    const Srv::PvpPlayerStats& own = *PvpNet::MyStats();
    return rt::Format(
        "tier {0}-{1} after {2} duels won, {3} drawn, {4} lost; {5:F1} kicks in each; {6} tickets by video; "
        "{7:F1} % of {8} levels won",
        own.tier_id(), own.sub_tier(), own.total_wins(), own.total_draws(), own.total_losses(),
        static_cast<double>(kicksInDuels) / std::max(duelsPlayed, 1), ticketVideos,
        100. * duelLevelsWon / std::max(duelLevelsWon + duelLevelsLost, 1), duelLevelsWon + duelLevelsLost);
}

}   // namespace robot
