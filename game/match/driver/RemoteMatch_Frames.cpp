#include <algorithm>

#include "game/engine/FrameBall.h"
#include "game/engine/VurireMatchAI.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/RetryEffectManager.h"
#include "game/match/reports/MatchThumbnail.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/physics/RigidBody.h"

namespace PZ {

namespace {

constexpr int backlogWhileAiming = 4, backlogBeforeDive = 40;   // messages
constexpr int hurry = 4;   // times as many frames as are shown, until enough wait

/// After a stall the picture jumps over this many at once.
int MostFramesInOneUpdate() {
    if (!ABTest::BulletTimeNew()) return 20;
    return Common::AutoGraphicQuality::IsLowDevice() ? 4 : 2;
}

template <class T>
T TakeFirst(std::vector<T>& queue) {
    T first = std::move(queue.front());
    queue.erase(queue.begin());
    return first;
}

}   // namespace

float RemoteMatch::TimeScale() const {
    const bool isShownAgain = GamePhase == GamePhase::Replay || GamePhase == GamePhase::Retry;
    return isShownAgain ? pace : pace * _match.DefaultTimeScale();
}

void RemoteMatch::UpdateFrame(float dt) {
    const bool isOpening = pauseUpdate && _match.FrameCount == 0;   // the first frames wait for the kick-off
    if (GamePhase != GamePhase::Retry && !isOpening) ConsumeMessageBuffer(dt);
    if (GamePhase == GamePhase::Replay && !pauseUpdate) return ShowReplay(dt);
    if (!pauseUpdate) ShowMoment(GamePhase == GamePhase::Retry ? TakeRetryFrames(dt) : TakeFrames());
    if (!_match.GetBall()) return;   // a message has ended the match
    PitchcraftCamera::Instance()->UpdateFromFrame(dt);
    if (!pauseUpdate) Refill(dt);
}

/// Game time never runs ahead of the frames that have come, so a late engine does not make play rush.
void RemoteMatch::ConsumeMessageBuffer(float dt) {
    const auto frames = std::ranges::count(gameMsgBuffer, OpCode::FrameDetail, &BufferMessage::Opcode);
    gameTime = frames == 0 ? 0 : gameTime + std::min(dt, static_cast<float>(frames) * FrameDt);
    while (!gameMsgBuffer.empty()) {
        if (gameMsgBuffer.front().Opcode == OpCode::FrameDetail) {
            if (gameTime < FrameDt) return;
            gameTime -= FrameDt;
        }
        const BufferMessage message = TakeFirst(gameMsgBuffer);   // its handler may empty the buffer
        if (message.Opcode == OpCode::ScPzWaitInput &&
            _match.FrameCount < _match.ballDestInput->heroTimeFrameCount)
            _match.StartCoroutine(DelayConsumeWaitInput(message));
        else
            ConsumeMessage(message);
    }
}

void RemoteMatch::VurireMatchAI_OnGetServerFrame(const EngineFrame& frame) {
    if (GamePhase != GamePhase::Normal) return;
    _frameBuffer.push_back(frame);
    if (auto* thumbnail = _match.Get<MatchThumbnail>()) thumbnail->UpdateFrame(frame);
    _match.RecordOrRelease(frame);
    RecordFrameCount = frame.Number();
}

/// Gives their number.
int RemoteMatch::TakeFrames() {
    const int most = _match.Running() ? MostFramesInOneUpdate() : 1;
    int taken = 0;
    for (; taken < most && !_frameBuffer.empty(); ++taken) LastFrameDetail = TakeFirst(_frameBuffer);
    return taken;
}

int RemoteMatch::TakeRetryFrames(float dt) {
    int taken = 0;
    gameTime += std::min(dt, static_cast<float>(_frameBuffer.size()) * FrameDt);
    while (gameTime >= FrameDt && !_frameBuffer.empty()) {
        gameTime -= FrameDt;
        LastFrameDetail = TakeFirst(_frameBuffer);
        ++taken;
        if (!_match.Running()) break;
    }
    return taken;
}

/// The one that follows the frame on show, if it has come.
EngineFrame RemoteMatch::NextFrame() const {
    if (!LastFrameDetail || GamePhase != GamePhase::Normal) return {};
    const EngineFrame next = !_frameBuffer.empty()    ? _frameBuffer.front()
                             : !gameMsgBuffer.empty() ? gameMsgBuffer.front().Frame
                                                      : EngineFrame();
    return next && next.Number() == LastFrameDetail.Number() + 1 ? next : EngineFrame();
}

/// Pictures and frames keep different time: each picture shows its own moment, which lies between two frames.
void RemoteMatch::ShowMoment(int framesTaken) {
    const EngineFrame frame = LastFrameDetail, next = NextFrame();
    if (framesTaken == 0 && !next) return;
    PlayerReady = true;
    _match.UpdateFrame(frame, next, gameTime / FrameDt);
    if (_match.matchConfig->mode() == EngineMessages::PlayCine && _match.cineCameraGroup)
        _match.cineCameraGroup->UpdateCamera();
    if (framesTaken == 0) return;
    if (GamePhase == GamePhase::Retry && ABTest::ShowReplayPlayerEffect())
        _retryEffectManager->Update(static_cast<float>(framesTaken) * FrameDt);
    LerpCamera(frame);
}

/// As many frames as this update has lasted, and more: the backlog tells the camera what comes.
void RemoteMatch::Refill(float dt) {
    // Whatever the backlog: messages stand still during a rewind, so it would never shrink.
    if (GamePhase == GamePhase::Retry) return RequestRetryBuff();

    const bool mayDive = GameDataEffective::Now().SavePenalty;   // which must reach the engine in time
    const int watermark = _match.ballDestInput->Waitinput ? backlogWhileAiming
                          : mayDive                       ? backlogBeforeDive
                                                          : BUFFER_MAX_COUNT;
    if (std::ssize(gameMsgBuffer) >= watermark) return;
    const int lasted = static_cast<int>(dt / FrameDt) + 1;   // frames that this update has used up, or more
    if (GamePhase == GamePhase::Normal)
        RequestData(
            std::min(mayDive ? lasted : hurry * lasted, watermark - static_cast<int>(gameMsgBuffer.size())));
}

void RemoteMatch::RequestData(int count) {
    if (!Common::VurireMatchAI::IsReady()) return;
    eventList->set_need_framecount(count);
    Common::VurireMatchAI::DoStep(eventList.get());
}

/// At hand when the opening ends or the wipe lifts: nobody is seen in the rest pose, and the camera stands
/// still.
void RemoteMatch::RequestFirstFrames() {
    constexpr int asFarAsADecision = 150;
    // What the player does before a dive must still reach the engine in time.
    const bool looksAhead =
        !_match.IsCinematic() && !GameDataEffective::Now().SavePenalty && !ABTest::BulletTimeNew();
    RequestData(looksAhead ? asFarAsADecision : 2);
}

void RemoteMatch::ClearGameBuffer() {
    bufferedInput.reset();
    setCameraTarget = false;
    _frameBuffer.clear();
}

EngineFrame RemoteMatch::NewestFrame() const {
    const auto newest = std::ranges::find(gameMsgBuffer.rbegin(), gameMsgBuffer.rend(), OpCode::FrameDetail,
                                          &BufferMessage::Opcode);
    return newest == gameMsgBuffer.rend() ? LastFrameDetail : newest->Frame;
}

rt::Vec3 RemoteMatch::BallOf(const EngineFrame& frame) {
    return ::BallIn(frame);
}

rt::Vec3 RemoteMatch::BallIn(float seconds) const {
    const rt::Vec3 now = _match.GetBallPos();
    if (const auto* body = _match.GetBall()->Get<rt::RigidBody>(); body && !body->IsKinematic())
        return now + body->Velocity() * seconds;   // play has let go of it
    float ahead = (gameTime + seconds) / FrameDt;
    EngineFrame before;
    for (const BufferMessage& waiting : gameMsgBuffer) {
        if (!waiting.Frame) continue;
        if (ahead < 1 && before) return rt::Lerp(BallOf(before), BallOf(waiting.Frame), ahead);
        before = waiting.Frame;
        --ahead;
    }
    return before ? BallOf(before) : now;
}

float RemoteMatch::SecondsUntil(int frame) const {
    return static_cast<float>(frame - _match.FrameCount) * FrameDt - gameTime;
}

void RemoteMatch::PlayLastFrameDetail() {
    if (LastFrameDetail) _match.UpdateFrame(LastFrameDetail);
}

}   // namespace PZ
