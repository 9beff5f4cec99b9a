#include "game/match/driver/Miss.h"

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

void Miss::Hear(const BufferMessage& message, const Match& match, int now) {
    if (message.Opcode == OpCode::ScPzWaitInput) *this = {};
    if (message.Opcode == OpCode::ScSfxTouchTool && propFrame == 0) propFrame = now;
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
    if (comment->fail == MatchFailType::None) return;
    FailType = comment->fail;
    FailObjId =
        comment->culprit == Comment::Man::None ? theShot : PlaceOf(Comment::Find(match, comment->culprit));
}

/// What nearly went in was no bad idea, and a flag had its own reason.
static bool HasMissedByDistance(OpCode call) {
    using enum OpCode;
    return call != ScCommMissNear && call != ScCommWoodwork && call != ScCommOffside;
}

/// Where a pass was meant. A free kick dares him to shoot, unless it lies beyond any reach.
static bool WasShotFromAfar(const Match& match) {
    constexpr float afar = 20, daring = 45;   // m
    const BallDestInput& input = *match.ballDestInput;
    const EngineMessages::PzInput& kick = *input.LastInput;
    const EngineMessages::MatchState start = match.GetMatchConfig().matchstate();
    const bool isFreeKick =
        input.InputSequenceId() == 0 &&
        (start == EngineMessages::Placement_FreeKick || start == EngineMessages::Placement_FreeKick_NoWall);
    return input.CurrentInput && !input.HintsShot() && kick.func() == EngineMessages::SHOT &&
           !kick.forceshoot() &&
           Length(Court::GoalCenter - input.LastHitBallPos) > (isFreeKick ? daring : afar);
}

void Miss::EndLevel(const Match& match) {
    const BallDestInput& input = *match.ballDestInput;
    const StringLoader& texts = StringLoader::Instance();
    advisesPass = !input.spentItem && WasShotFromAfar(match) && HasMissedByDistance(call);
    if (input.spentItem) {   // no rewind gives it back
        const std::string item = rt::ToLower(ItemManager::NameOf(*input.spentItem));
        lesson = rt::Format(texts.GetString("item_spent"), texts.GetString("item_name_" + item));
    } else {
        lesson = advisesPass ? texts.GetString("Lesson_PassFirst") : "";
    }
    if (FailType != MatchFailType::None) return;
    if (GameData::IsTrainingStar(CurrentMode().MatchSceneId)) {
        FailType = MatchFailType::OBSTACLES;
        FailObjId = match.tools->GetNearestToolsId(match.GetBallPos());
        frame = propFrame;
    } else {
        FailType = MatchFailType::TACKLE;
        FailObjId = PlaceOf(match.GetNearestPlayerToBall(1));
        if (words.empty()) words = UntakenWords(match);
    }
}

}   // namespace PZ
