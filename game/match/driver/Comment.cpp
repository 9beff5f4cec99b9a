/*
 * Turns messages of the engine into what the commentator says, by a fixed table with one row for
 * each op he reacts to. A caller gets the row from `On`, asks `IsTrue` whether the match bears the
 * claim out, and takes the text from `TextId`. `Find` resolves the man a row names into an object
 * on the pitch. Nothing is stored here, so each answer follows the match as it stands at the call.
 */
#include "game/match/driver/Comment.h"

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Text.h"

namespace PZ {

using Fail = MatchFailType;
using Man = Comment::Man;
using enum Comment::Kind;

// clang-format off
static constexpr Comment comments[] = {
    {OpCode::ScCommPass,         "Pass_{0}",         4, Good, Man::OwnNearest},
    {OpCode::ScCommOneTouchShot, "OneTouchShot_{0}", 2, Good, Man::OwnNearest},
    {OpCode::ScCommNormalGoal,   "NormalShot_{0}",   3, Goal},
    {OpCode::ScCommLongGoal,     "LongShot_{0}",     2, Goal},
    {OpCode::ScCommHeaderGoal,   "Heading_{0}",      1, Goal},
    {OpCode::ScCommOwnGoal,      "Owngoal_{0}",      1, Good},
    {OpCode::ScCommWoodwork,     "Woodwork_{0}",     1, Bad},
    {OpCode::ScCommMissNear,     "MissNear_{0}",     1, Bad, Man::None,            Fail::OUT},
    {OpCode::ScCommMissFar,      "MissFar_{0}",      1, Bad, Man::None,            Fail::OUT},
    {OpCode::ScCommOverSideline, "KickOut_{0}",      1, Bad, Man::None,            Fail::OUT,     Man::OwnNearest},
    {OpCode::ScCommOffside,      "Offside_{0}",      1, Bad, Man::OwnNearest,      Fail::OFFSIDE, Man::OwnNearest},
    {OpCode::ScCommDeflect,      "SaveNormal_{0}",   1, Bad, Man::Keeper,          Fail::TACKLE,  Man::Keeper},
    {OpCode::ScCommCatch,        "SaveSpecial_{0}",  1, Bad, Man::Keeper,          Fail::TACKLE,  Man::Keeper},
    {OpCode::ScCommInterfere,    "Tackle_{0}",       1, Bad, Man::OpponentNearest, Fail::TACKLE,  Man::OpponentNearest},
    {OpCode::ScCommClearance,    "Clearance",        1, Bad, Man::OpponentNearest, Fail::TACKLE,  Man::OpponentNearest},
    {OpCode::ScCommInterception, "Interception",     1, Bad, Man::OpponentNearest, Fail::TACKLE,  Man::OpponentNearest},
};
// clang-format on

const Comment* Comment::On(OpCode op) {
    // The pointer leads into the static table: nobody frees it, and it stays good for the whole
    // run.
    const Comment* comment = std::ranges::find(comments, op, &Comment::op);
    return comment == std::end(comments) ? nullptr : comment;
}

// Team 0 is the player's, team 1 the opponents', whose place 0 is the keeper. A caller must be
// ready for null, as with `Man::None` or a missing keeper.
rt::Object* Comment::Find(const Match& match, Man man) {
    if (man == Man::None) return nullptr;
    if (man != Man::Keeper) return match.GetNearestPlayerToBall(man == Man::OwnNearest ? 0 : 1);
    const PlayerInfo* keeper = match.GetPlayerInfo(1, 0);
    return keeper ? &keeper->Owner() : nullptr;
}

// Touches count only for the kick with the current id. If the keeper saved kick 2 and kick 2 is
// called a near miss, that is false; had he saved kick 1, it would stand. Ops other than the two
// misses and the two saves pass as true.
bool Comment::IsTrue(const Match& match) const {
    const BallDestInput& input = *match.ballDestInput;
    const int kick = input.InputSequenceId();
    const bool isBesideGoal = op == OpCode::ScCommMissNear || op == OpCode::ScCommMissFar;
    const bool isKeepersTouch = op == OpCode::ScCommDeflect || op == OpCode::ScCommCatch;
    const bool isIn = match.LastScorePlayerId >= 0 && match.LastScoreTeamId == 0;
    return !(isBesideGoal && (input.WoodworkInputSequenceId == kick || input.SavedInputSequenceId == kick)) &&
           !(isKeepersTouch && isIn);
}

// "Pass_{0}" with variant 3 gives "Pass_3"; a text without {0} stays as it is. The variant is not
// checked against `variants`. An interception reads `LastInput`, so there must have been a kick.
std::string Comment::TextId(const Match& match, int variant) const {
    const bool isBlocked =
        op == OpCode::ScCommInterception && match.ballDestInput->LastInput->func() == EngineMessages::SHOT;
    return isBlocked ? "Blocked" : rt::Format(text, variant);
}

}   // namespace PZ
