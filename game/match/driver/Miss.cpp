/*
 * Gathers why the last kick lost the ball and what the player could learn from it. `Hear` takes in
 * the engine's messages as they come and starts afresh when the engine waits for a decision.
 * `EndLevel` then picks a lesson and fills in a reason if no message gave one. The table in
 * Comment.cpp supplies the words, the reason and the culprit; the recording serves only for a kick
 * that no opponent took.
 */
#include "game/match/driver/Miss.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/PlayerInfo.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/Court.h"
#include "game/match/driver/BufferMessage.h"
#include "game/match/driver/Comment.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/replay/MissStory.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/shop/ItemManager.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"

namespace PZ {

// No man gives 0, the same number as `FailObjId` has at the start. The object must carry a
// `PlayerInfo`.
static int PlaceOf(const rt::Object* man) {
    return man ? man->Get<PlayerInfo>()->PlayerId : 0;
}

/// What to call a kick that no opponent has taken; empty for any other.
static std::string UntakenWords(const Match& match) {
    const ReplayManager& recorded = ReplayManager::Instance();
    const auto& asked = match.ballDestInput->CurrentInput;
    if (!asked) return "";
    const auto story = MissStory::Read(recorded.GetBuffer(), recorded.Touches(), asked->playerid(), 0);
    if (story.kicker < 0 || !story.takers.empty()) return "";
    const bool isReached = recorded.Touches().back().frame > story.kick.Number();   // a mate was too slow
    return isReached ? "time_up" : "Unreached";
}

// Words and reason are kept apart: the first true call keeps the words, while each later one with
// a reason replaces `FailType`. A shot off the woodwork that is then cleared keeps "Woodwork_1"
// but ends as `TACKLE`, charged to the nearest opponent.
void Miss::Hear(const BufferMessage& message, const Match& match, int now) {
    // Must come before the rest, which writes into the fresh notes. It also puts `offsideLine`
    // back to 1000.
    if (message.Opcode == OpCode::ScPzWaitInput) *this = {};
    if (message.Opcode == OpCode::ScSfxTouchTool && propFrame == 0) propFrame = now;
    // The line arrives in hundredths: 1650 becomes 16.5.
    if (const auto* line = message.As<EngineMessages::IntValues>();
        line && message.Opcode == OpCode::ScOffside && line->values_size() > 0)
        offsideLine = static_cast<float>(line->values(0)) / 100;

    const Comment* comment = Comment::On(message.Opcode);
    if (!comment || comment->kind != Comment::Kind::Bad) return;
    if (GameDataEffective::Now().SavePenalty && comment->about == Comment::Man::Keeper) return;   // his own
    // Not of a rebound, unless that was whistled off.
    if (comment->IsTrue(match) && (words.empty() || message.Opcode == OpCode::ScCommOffside)) {
        // What an opponent has taken may be won back.
        const bool isFoughtFor = comment->culprit == Comment::Man::OpponentNearest;
        call = message.Opcode;
        words = comment->TextId(match, 1);
        frame = isFoughtFor ? 0 : now;
    }
    // The woodwork has no reason of its own, so what was noted before stays.
    if (comment->fail == MatchFailType::None) return;
    FailType = comment->fail;
    FailObjId =
        comment->culprit == Comment::Man::None ? theShot : PlaceOf(Comment::Find(match, comment->culprit));
}

// Holds for the first kick of the level only; later kicks are open play, though the config still
// names the free kick.
static bool IsFreeKick(const Match& match) {
    const EngineMessages::MatchState start = match.GetMatchConfig().matchstate();
    return match.ballDestInput->InputSequenceId() == 0 &&
           (start == EngineMessages::Placement_FreeKick ||
            start == EngineMessages::Placement_FreeKick_NoWall);
}

// `LessonOf` unpacks this table by position, so a change of order or number must be made there
// too.
static constexpr Miss::Lesson lessons[] = {{"Lesson_PassFirst", Miss::Advice::Pass},
                                           {"Lesson_Corner", Miss::Advice::Shot},
                                           {"Lesson_Curve", Miss::Advice::Shot},
                                           {"Lesson_Room", Miss::Advice::Pass},
                                           {"Lesson_Offside", Miss::Advice::Any}};

std::span<const Miss::Lesson> Miss::Lessons() {
    return lessons;
}

/// What would have helped; none where the commentator's word says it all. `football_bench shots` tells how
/// often a shot goes in, by its way and its aim.
static const Miss::Lesson* LessonOf(const Match& match, OpCode call, int culprit) {
    constexpr float afar = 25, daring = 45;   // m; a free kick dares him to shoot
    constexpr float central = 2.4f;           // m to each side of the goal's middle
    const auto& [passFirst, corner, curve, room, offside] = lessons;
    using enum OpCode;
    // `LastInput` is read at once, so a kick must have been made before the level ends.
    const BallDestInput& input = *match.ballDestInput;
    const EngineMessages::PzInput& kick = *input.LastInput;
    // A kick that was forced, or has no vector, was not aimed by the player and teaches nothing.
    // The check also guards the read of `vec(1)` at the end.
    const bool isHisKick = input.CurrentInput && !kick.vec().empty() && !kick.forceshoot();
    if (!isHisKick || GameDataEffective::Now().SavePenalty) return nullptr;
    if (kick.func() != EngineMessages::SHOT) {
        // Offside teaches something only if the man caught was already listed as offside when the
        // player decided.
        const bool wasMarked = std::ranges::count(input.CurrentInput->offsideplayers(), culprit) > 0;
        if (call == ScCommOffside) return wasMarked ? &offside : nullptr;
        return input.CurrentInput->targetid() >= 0 ? &room : nullptr;   // else nobody was free
    }

    if (call == ScCommOffside) return nullptr;
    // From 30 m in open play the lesson is to pass first, as 30 is above 25. From a free kick at
    // 30 m it is not, as the limit there is 45, nor where the input hinted at a shot.
    const float way = Length(Court::GoalCenter - input.LastHitBallPos);
    if (!input.HintsShot() && way > (IsFreeKick(match) ? daring : afar)) return &passFirst;
    if (call == ScCommInterception) return &curve;
    const bool isSaved = call == ScCommDeflect || call == ScCommCatch;
    // A saved shot 2 m from the middle gets the corner lesson; one at 3 m was placed well enough
    // and gets none.
    return isSaved && std::abs(kick.vec(1)) < central ? &corner : nullptr;
}

// Runs after the last message was heard, since it builds on `call`, `FailType` and `FailObjId`. A
// spent item takes the place of a lesson, and `advice` then stays `Any`.
void Miss::EndLevel(const Match& match) {
    const StringLoader& texts = StringLoader::Instance();
    if (const auto item = match.ballDestInput->spentItem) {   // no rewind gives it back
        lesson = rt::Format(texts.GetString("item_spent"),
                            texts.GetString("item_name_" + rt::ToLower(ItemManager::NameOf(*item))));
    } else if (const Lesson* taught = LessonOf(match, call, FailObjId)) {
        lesson = texts.GetString(taught->id);
        advice = taught->advice;
    }
    // A reason told by the engine stands. What follows is a guess from where the ball lies now.
    if (FailType != MatchFailType::None) return;
    // Star training blames the prop nearest to the ball, at the frame when the kick first met one,
    // or 0 if it met none.
    if (GameData::IsTrainingStar(CurrentMode().MatchSceneId)) {
        FailType = MatchFailType::OBSTACLES;
        FailObjId = match.tools->GetNearestToolsId(match.GetBallPos());
        frame = propFrame;
    } else {
        FailType = MatchFailType::TACKLE;
        FailObjId = PlaceOf(match.GetNearestPlayerToBall(1));
        // Words already heard are kept, as after a shot against the woodwork that nobody took.
        if (words.empty()) words = UntakenWords(match);
    }
}

}   // namespace PZ
