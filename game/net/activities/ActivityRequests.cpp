/*
 * Builds the activities' messages and passes them to ServerLink, each stamped with the current
 * debug mode. Loading, score changes and forced settling are sent without a callback, while the
 * leaderboard and the claim hand their answer to a delegate.
 */
#include "game/net/activities/ActivityRequests.h"

#include "game/net/activities/ActivityConfig.h"
#include "game/net/link/ServerLink.h"
#include "game/protocol/message.pb.h"

// The identity is given only a round and the mode, so the opcode alone tells which activity is
// meant.
static Srv::CommonActivityIdentity IdentityOfRound(int id) {
    Srv::CommonActivityIdentity identity;
    identity.set_id(id);
    identity.set_debug(ActivityConfig::DebugMode());
    return identity;
}

void ActivityRequests::LoadActivity(const ActivityConfig& config) {
    Srv::CommonActivityLoad load;
    load.set_debug(ActivityConfig::DebugMode());
    // Unclaimed rounds first: results come before announcements
    ServerLink::SendMessage(config.CodeUnclaimed, IdentityOfRound(0));
    ServerLink::SendMessage(config.CodeLoad, load);
}

// Stamps the mode into the caller's own record, which for ScoreChanged is the one inside the save.
void ActivityRequests::ActivityScoreChange(const ActivityConfig& config,
                                           Srv::CommonActivityProgress& progress) {
    progress.set_debug(ActivityConfig::DebugMode());
    ServerLink::SendMessage(config.CodeScoreChange, progress);
}

// The opcode has to come from the config of the same activity as the id.
void ActivityRequests::ActivityGetLeaderboardAsync(int id, Srv::OpCode op,
                                                   rt::Delegate<Srv::CommonActivityLeaderboard> onAnswer) {
    ServerLink::Request(op, IdentityOfRound(id), std::move(onAnswer));
}

void ActivityRequests::ActivityClaim(int id, Srv::OpCode op,
                                     rt::Delegate<Srv::CommonActivityClaimResult> onAnswer) {
    ServerLink::Request(op, IdentityOfRound(id), std::move(onAnswer));
}

void ActivityRequests::ActivityForceSettle(int id, Srv::OpCode op) {
    ServerLink::SendMessage(op, IdentityOfRound(id));
}
