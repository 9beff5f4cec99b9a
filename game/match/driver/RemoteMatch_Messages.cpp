/*
 * Takes what the engine sends and sorts it: some messages are handled on arrival, those in the
 * table join one buffer in their order, and the rest are dropped. The frame update later empties
 * that buffer through `ConsumeMessage`. A decision is looked at twice, early so that the camera
 * can prepare, and again when play reaches it. The early look shares `bufferedInput`,
 * `bufferedFrameForInput` and `setCameraTarget` with the camera code.
 */
#include <algorithm>

#include "game/gamedata/GameDataEffective.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/reports/DebugCineData.h"
#include "game/match/scene/Match.h"
#include "game/net/link/MessagePool.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"

namespace PZ {

namespace {

using Body = std::shared_ptr<const google::protobuf::MessageLite>;

// Instances of this fill the table as plain function pointers. The body is shared, so it outlives
// the buffer entry, for example in a routine that still waits with a copy.
template <class T>
Body ReadBody(const Common::GameMessage& message) {
    auto body = std::make_shared<T>();
    message.ParseInto(*body);
    return body;
}

struct BufferedOp {
    OpCode op;
    Body (*read)(const Common::GameMessage&) = nullptr;   // none: it has no body
};

/// What waits for its turn between the frames. All else is not the driver's, or is handled on arrival.
constexpr BufferedOp messageCodeToType[] = {
    {OpCode::FrameDetail},
    {OpCode::ScPzWaitInput, ReadBody<EngineMessages::PzInput>},
    {OpCode::ScPzReplay, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScPzRetry, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScPzGameOver, ReadBody<EngineMessages::PzGameOver>},
    {OpCode::ScPzDumpConfig, ReadBody<EngineMessages::String>},
    {OpCode::ScPzHeroBurstStart, ReadBody<EngineMessages::FloatValues>},
    {OpCode::ScLastTouchPlayer, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScOffside, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScPlayerDribblePast, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScSfxSliding, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScSfxDribble, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScSfxBallBounce, ReadBody<EngineMessages::IntValues>},
    {OpCode::ScCommPass, ReadBody<EngineMessages::FloatValues>},
    {OpCode::ScCommOneTouchShot, ReadBody<EngineMessages::FloatValues>},
    // clang-format off
    {OpCode::ScCineBallTouch}, {OpCode::ScPzCancelForceDesignate}, {OpCode::ScPzStartLastDitch},
    {OpCode::ScPzEndLastDitch}, {OpCode::ScPzStartEndPhase}, {OpCode::ScPzStopEndPhase},
    {OpCode::ScPzHeroBurstEnd},

    {OpCode::ScSfxHeader}, {OpCode::ScSfxShortPass}, {OpCode::ScSfxHighPass}, {OpCode::ScSfxShoot},
    {OpCode::ScSfxCollision}, {OpCode::ScSfxDeflect}, {OpCode::ScSfxWoodwork}, {OpCode::ScSfxGoalnet},
    {OpCode::ScSfxGoalScored}, {OpCode::ScSfxGoalMissed}, {OpCode::ScSfxDeflectCheer},
    {OpCode::ScSfxFoul}, {OpCode::ScSfxFoulCard}, {OpCode::ScSfxTouchTool}, {OpCode::ScSfxTouchGoal},

    {OpCode::ScCommNormalGoal}, {OpCode::ScCommLongGoal}, {OpCode::ScCommHeaderGoal},
    {OpCode::ScCommInterception}, {OpCode::ScCommClearance}, {OpCode::ScCommInterfere},
    {OpCode::ScCommWoodwork}, {OpCode::ScCommMissNear}, {OpCode::ScCommMissFar}, {OpCode::ScCommDeflect},
    {OpCode::ScCommCatch}, {OpCode::ScCommOwnGoal}, {OpCode::ScCommOverSideline}, {OpCode::ScCommOffside},
    // clang-format on
};

/// A shot that the player may aim while play still runs, in slow motion.
bool ComesInBulletTime(const EngineMessages::PzInput& input) {
    // A one-touch shot counts only while the trigger scene is 0; other shots count with any scene.
    // Where the score or a real opponent matters, play never slows for aiming.
    const GameDataEffective& context = GameDataEffective::Now();
    if (!ABTest::BulletTimeNew() || context.ScoreMode || context.RealPvP) return false;
    return input.func() == EngineMessages::SHOT &&
           !(input.onetouch() && ABTest::BulletTimeTriggerScene() != 0);
}

}   // namespace

void RemoteMatch::ReceiveMessage(const Common::GameMessage& message) {
    // In a rewind `UpdateFrame` does not empty the buffer, so whatever arrives then is dropped
    // instead of piling up.
    if (GamePhase == GamePhase::Retry) return;
    const OpCode op{message.OpCode};
    if (op == OpCode::ScCineSelectAnim) return NoteAnimation(message);
    // Only kept here: the op is not in the table, so the lookup below drops it. The foreseen input
    // that follows takes this frame up.
    if (op == OpCode::ScPzForeseenFrame) foreseenFrame = EngineFrame(message.Body());
    if (op == OpCode::ScPzForeseenInput) return Foresee(message);
    if (op == OpCode::ScCineBallTouch && DebugCineData::Enabled())
        DebugCineData::AddBallTouch(message.Parse<EngineMessages::CineBallTouch>());

    const BufferedOp* known = std::ranges::find(messageCodeToType, op, &BufferedOp::op);
    if (known == std::end(messageCodeToType)) return;
    gameMsgBuffer.push_back(
        {.Opcode = op,
         .Message = known->read ? known->read(message) : nullptr,
         .Frame = op == OpCode::FrameDetail ? EngineFrame(message.Body()) : EngineFrame()});
    // Must come after the push: the body is read from the back of the buffer, and the frame before
    // it is searched there. The cast holds because the table reads this op as `PzInput`.
    if (op == OpCode::ScPzWaitInput)
        HandOverEarly(std::static_pointer_cast<const EngineMessages::PzInput>(gameMsgBuffer.back().Message));
}

/// The engine has played ahead to the next decision. What the game tells it until then may change that.
void RemoteMatch::Foresee(const Common::GameMessage& message) {
    // An empty body takes the forecast back. The flag is asked before `ForgetDecision` clears it,
    // so the camera returns to play only if it had already set off.
    if (message.Body().empty()) {
        PitchcraftCamera::Instance()->ExpectNothing();
        if (setCameraTarget) PitchcraftCamera::Instance()->FollowPlay();
        return ForgetDecision();
    }
    if (!foreseenFrame) return;   // it was damaged
    auto input = std::make_shared<EngineMessages::PzInput>();
    message.ParseInto(*input);
    // The exchange uses the frame up, so the next forecast needs a frame of its own.
    Expect(std::move(input), std::exchange(foreseenFrame, {}));
    if (!setCameraTarget) _match.ballDestInput->Foresee(*bufferedInput, bufferedFrameForInput);
}

// Called for a forecast and again when the decision arrives. If both name frame 240, the same
// player and the same target, the camera keeps its course; with another target the flag falls and
// the camera is aimed anew. The newer input and frame are stored in either case.
void RemoteMatch::Expect(std::shared_ptr<const EngineMessages::PzInput> input, EngineFrame frame) {
    const bool isKnown =
        bufferedInput && bufferedInput->framecount() == input->framecount() &&
        bufferedInput->playerid() == input->playerid() &&
        bufferedInput->targetid() == input->targetid();   // else the goal has opened, or closed
    bufferedInput = std::move(input);
    bufferedFrameForInput = std::move(frame);
    if (isKnown) return;
    setCameraTarget = false;
    if (!pauseUpdate) FaceFirstDecision();
}

/// A decision has arrived, and play has not yet come to it. It stays in the buffer as well.
void RemoteMatch::HandOverEarly(std::shared_ptr<const EngineMessages::PzInput> input) {
    // Searched from the back, because the decision itself is already the last entry. With frames
    // 118 and 119, a pass comment and the decision waiting, this finds 119. If no frame waits,
    // there is nothing left to prepare for.
    const auto lastBefore = std::ranges::find(gameMsgBuffer.rbegin(), gameMsgBuffer.rend(),
                                              OpCode::FrameDetail, &BufferMessage::Opcode);
    if (lastBefore == gameMsgBuffer.rend()) {
        bufferedFrameForInput = {};
        return ForgetDecision();
    }
    if (!_match.IsCinematic()) DebugCineData::Reset();
    Expect(std::move(input), lastBefore->Frame);
    if (!ComesInBulletTime(*bufferedInput)) return;

    // Aiming starts now, while earlier frames still wait. The first waiting comment on a pass or
    // one-touch shot is brought forward with it.
    _match.ballDestInput->WaitInput(*bufferedInput, bufferedFrameForInput);
    const auto comment = std::ranges::find_if(gameMsgBuffer, [](const BufferMessage& waiting) {
        return waiting.Opcode == OpCode::ScCommPass || waiting.Opcode == OpCode::ScCommOneTouchShot;
    });
    if (comment == gameMsgBuffer.end()) return;
    const BufferMessage taken = std::move(*comment);
    // Taken out before it is consumed, so it does not run again in its old place, and a handler
    // may change the buffer freely.
    gameMsgBuffer.erase(comment);
    ConsumeMessage(taken);
}

// Holds a decision back until the hero time is over: with `heroTimeFrameCount` 300 and play at
// frame 280, it waits for frame 300. Messages behind it go on meanwhile. The message is taken by
// value because the caller's copy is gone after the first wait. A new level raises `levelCount`,
// and the old decision is dropped.
rt::Routine RemoteMatch::DelayConsumeWaitInput(BufferMessage message) {
    const int level = levelCount;
    while (level == levelCount && _match.FrameCount < _match.ballDestInput->heroTimeFrameCount)
        co_await rt::NextFrame();
    if (level == levelCount) ConsumeMessage(message);
}

void RemoteMatch::NoteAnimation(const Common::GameMessage& message) {
    if (!animation->ParseFromArray(message.Body().data(), static_cast<int>(message.Body().size()))) return;
    DebugCineData::AddAnimation(*animation);
    const std::string& name = animation->name();
    const int goalType = name.find("180_bicycle") != name.npos      ? 1
                         : name.find("000_headerdive") != name.npos ? 2
                                                                    : 0;
    // A name that matches neither leaves the entry alone, so a later ordinary animation does not
    // wipe out a kind already noted.
    if (goalType != 0) MatchLevels::CurrentEntry().ReplayGoalType = goalType;

    // The first two values are team and slot, checked because they index an array. A later
    // animation of the same man under the same input sequence replaces the earlier name.
    if (animation->info_size() < 2) return;
    const int team = animation->info(0), slot = animation->info(1);
    if (team >= 0 && team < Match::teamCount && slot >= 0 && slot < Match::teamPlayerCount)
        _match.CurrentAnimsBySequenceId[_match.ballDestInput->InputSequenceId()][team][slot] = name;
}

void RemoteMatch::ConsumeMessage(const BufferMessage& message) {
    Handle(message);
    // Handling may end the match and take the ball away; the listeners are then not called.
    if (_match.GetBall()) OnMessage.Invoke(message.Opcode, message.Message.get());
}

}   // namespace PZ
