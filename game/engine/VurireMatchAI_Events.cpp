/*
 * Turns messages from the match engine into static events that the rest of the game can listen to.
 * ReceiveEngineMessage picks an event by op code, then Raise or RaiseFrame decodes the payload and
 * hands it on. An event's payload is not decoded while nobody listens. The events belong to the
 * class and not to one match, so listeners stay until they leave or ClearEvents drops them.
 */
#include "game/engine/VurireMatchAI.h"
#include "game/net/link/MessagePool.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"

namespace Common {

Event<const std::string&> VurireMatchAI::OnStartFailed;
Event<const EngineMessages::MatchScoreChanged&> VurireMatchAI::OnMatchScoreChanged;
Event<const EngineMessages::MatchPenaltiesChanged&> VurireMatchAI::OnMatchPenaltiesChanged;
Event<const EngineMessages::SwtichPlayer&> VurireMatchAI::OnSwitchedPlayer;
Event<const EngineMessages::GameOver&> VurireMatchAI::OnGameOver;
Event<const EngineMessages::MatchPhaseChanged&> VurireMatchAI::OnMatchPhaseChanged;
Event<const EngineMessages::FrameDetail&> VurireMatchAI::OnGetServerFrame;
Event<const EngineMessages::MatchStatistics&> VurireMatchAI::OnGetStatistics;
Event<> VurireMatchAI::OnMatchCreated;
Event<const EngineMessages::FoulEvent&> VurireMatchAI::OnFoulEvent;
Event<const EngineMessages::BallOverSideEvent&> VurireMatchAI::OnBallOverSideEvent;
Event<> VurireMatchAI::OnOffsideEvent;
Event<const EngineMessages::PrepareSetPieceEvent&> VurireMatchAI::OnPrepareSetPieceOver;
Event<const EngineMessages::AllFatigues&> VurireMatchAI::OnPushFatigue;
Event<const EngineMessages::IntValues&> VurireMatchAI::OnTeamOffDefTransition;
// The pointer is null for the op codes that carry no values, so a listener must test it before
// reading.
Event<OpCode, const EngineMessages::IntValues*> VurireMatchAI::OnSfx;

namespace {

template <class Message>
void Raise(Event<const Message&>& event, const GameMessage& message) {
    // The parsed message is a temporary that lasts until Invoke returns. Listeners get a reference
    // into it and must copy what they want to keep.
    if (event.HaveListener()) event.Invoke(message.ParseFromPool<Message>()->content);
}

void RaiseFrame(Event<const EngineMessages::FrameDetail&>& event, const GameMessage& message) {
    if (!event.HaveListener()) return;
    // The frame is read in place, so this handle must outlive Invoke: the FrameDetail reference
    // points straight into its bytes.
    const PooledBuffer frame = message.flatByteBuffer();
    event.Invoke(*flatbuffers::GetRoot<EngineMessages::FrameDetail>(frame->Bytes().data()));
}

}   // namespace

void VurireMatchAI::ClearEvents() {
    // The list below is kept by hand: an event left out of it would carry its listeners over into
    // the next match.
    const auto clear = [](auto&... events) { (events.Clear(), ...); };
    clear(OnStartFailed, OnMatchScoreChanged, OnMatchPenaltiesChanged, OnSwitchedPlayer, OnGameOver,
          OnMatchPhaseChanged, OnGetServerFrame, OnGetStatistics, OnMatchCreated, OnFoulEvent,
          OnBallOverSideEvent, OnOffsideEvent, OnPrepareSetPieceOver, OnPushFatigue, OnTeamOffDefTransition,
          OnSfx);
}

void VurireMatchAI::ReceiveEngineMessage(const GameMessage& message) {
    const OpCode op{message.OpCode};
    switch (op) {
        case OpCode::FrameDetail:
            return RaiseFrame(OnGetServerFrame, message);
        case OpCode::StartMatch: {
            const auto reply = message.Parse<EngineMessages::IntValues>();
            // The id is the second value, so {0, 77} gives 77. A shorter reply leaves the former
            // id in place.
            if (reply.values_size() >= 2) state.engineMatchId = reply.values(1);
            return;
        }
        case OpCode::MatchPhaseChanged:
            return Raise(OnMatchPhaseChanged, message);
        case OpCode::GameOver:
            return Raise(OnGameOver, message);
        case OpCode::MatchScoreChanged:
            return Raise(OnMatchScoreChanged, message);
        case OpCode::MatchPenaltiesChanged:
            return Raise(OnMatchPenaltiesChanged, message);
        case OpCode::MatchCreated:
            return OnMatchCreated.Invoke();
        case OpCode::SwitchPlayer:
            return Raise(OnSwitchedPlayer, message);
        case OpCode::CRequestStatistics:
            return Raise(OnGetStatistics, message);
        case OpCode::SNotifyFoulEvent:
            return Raise(OnFoulEvent, message);
        case OpCode::SNotifyOverSideEvent:
            return Raise(OnBallOverSideEvent, message);
        case OpCode::ScOffside:
            return OnOffsideEvent.Invoke();
        case OpCode::ScTeamOffDefTransition:
            return Raise(OnTeamOffDefTransition, message);
        case OpCode::SNotifyPrepareSetPieceEvent:
            return Raise(OnPrepareSetPieceOver, message);
        case OpCode::SPushFatigue:
            return Raise(OnPushFatigue, message);
        case OpCode::ScAutoPlay:
        case OpCode::ScSfxGoalScored:
        case OpCode::ScSfxGoalMissed:
        case OpCode::ScSfxFoul:
        case OpCode::ScSfxFoulCard:
        case OpCode::ScSfxSubstitution: {
            if (!OnSfx.HaveListener()) return;
            const auto values = message.Parse<EngineMessages::IntValues>();
            // `values` lives in this call, so listeners may not keep the pointer.
            return OnSfx.Invoke(op, &values);
        }
        default:
            break;
    }
    // Reached by codes without a case of their own, since the named cases all return. It relies on
    // the enum keeping these sound codes in one unbroken run; codes outside it are dropped
    // silently.
    if (op >= OpCode::ScSfxHeader && op <= OpCode::ScSfxTouchTool) OnSfx.Invoke(op, nullptr);
}

}   // namespace Common
