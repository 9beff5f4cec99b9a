#pragma once

#include "runtime/core/Delegate.h"

struct ActivityConfig;
namespace Srv {
class CommonActivityClaimResult;
class CommonActivityLeaderboard;
class CommonActivityProgress;
enum OpCode : int;
}   // namespace Srv

/// What the activities ask of the server. Every request tells whether it means the test rounds.
namespace ActivityRequests {

/// Asks for the round that runs and for the unclaimed ones; the answers come as the server's own news.
void LoadActivity(const ActivityConfig& config);
void ActivityScoreChange(const ActivityConfig& config, Srv::CommonActivityProgress& progress);
void ActivityGetLeaderboardAsync(int id, Srv::OpCode op,
                                 rt::Delegate<Srv::CommonActivityLeaderboard> onAnswer);
void ActivityClaim(int id, Srv::OpCode op, rt::Delegate<Srv::CommonActivityClaimResult> onAnswer);
void ActivityForceSettle(int id, Srv::OpCode op);

}   // namespace ActivityRequests
