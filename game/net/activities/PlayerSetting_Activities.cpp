// What the activities ask of the server. Every request tells whether it means the test rounds.

#include "game/net/activities/ActivityConfig.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"

// Stamps the round with the mode at the moment of sending, so a switched DebugMode holds from the
// next request on.
static Srv::CommonActivityIdentity IdentityOfRound(int id) {
    Srv::CommonActivityIdentity identity;
    identity.set_id(id);
    identity.set_debug(ActivityConfig::DebugMode());
    return identity;
}

// Sends two messages and waits for neither. The unclaimed rounds are asked for with id 0 in place
// of a particular round.
void PlayerSetting::LoadActivity(const ActivityConfig& config) {
    Srv::CommonActivityLoad load;
    load.set_debug(ActivityConfig::DebugMode());
    SendMessage(config.CodeUnclaimed, IdentityOfRound(0));   // first: results come before announcements
    SendMessage(config.CodeLoad, load);
}

// Overwrites the debug field of the caller's record before sending, so the record must be one that
// may be changed.
void PlayerSetting::ActivityScoreChange(const ActivityConfig& config, Srv::CommonActivityProgress& progress) {
    progress.set_debug(ActivityConfig::DebugMode());
    SendMessage(config.CodeScoreChange, progress);
}

// The id does not say which activity it belongs to; the opcode does, so both must come from the
// same config.
void PlayerSetting::ActivityGetLeaderboardAsync(int id, Srv::OpCode op,
                                                rt::Delegate<Srv::CommonActivityLeaderboard> onAnswer) {
    Request(op, IdentityOfRound(id), std::move(onAnswer));
}

void PlayerSetting::ActivityClaim(int id, Srv::OpCode op,
                                  rt::Delegate<Srv::CommonActivityClaimResult> onAnswer) {
    Request(op, IdentityOfRound(id), std::move(onAnswer));
}

// Takes no delegate, so the caller learns nothing here of the outcome.
void PlayerSetting::ActivityForceSettle(int id, Srv::OpCode op) {
    SendMessage(op, IdentityOfRound(id));
}
