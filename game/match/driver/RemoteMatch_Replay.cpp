#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/engine/Connection.h"
#include "game/gamedata/GameData.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/GoalReplay.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/replay/RetryEffectManager.h"
#include "game/match/scene/Match.h"
#include "game/match/scene/StadiumBoard.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/draw/Renderer.h"

namespace PZ {

// ---- Goal replay ----

void RemoteMatch::StartReplay(bool restartCurrent, rt::Delegate<> onCycleOver) {
    const auto clip = ReplayManager::Instance().ChooseClip(restartCurrent);
    if (!clip) return;
    if (onCycleOver)
        OnCycleOver = std::move(onCycleOver);   // the closing scene's own start must not drop a recording's
    CheerInStands(false, true);
    _match.picture.LeaveToOthers();
    GamePhase = GamePhase::Replay;
    pace = 1;   // each shot has its own
    _frameBuffer.clear();
    if (!replay || !replay->IsOf(*clip)) replay = std::make_unique<GoalReplay>(_match, clip);
    OnReplay.Invoke(replay->Played());
    replay->Begin(IsFilming());
}

void RemoteMatch::StopFilm() {
    OnCycleOver = {};
    if (GamePhase == GamePhase::Replay) StartReplay(true);
}

/// At the end of a clip the next one begins.
void RemoteMatch::ShowReplay(float dt) {
    if (replay->Advance(dt)) return;
    std::exchange(OnCycleOver, {})();
    if (GamePhase == GamePhase::Replay) StartReplay(false);
}

void RemoteMatch::CelebrateAgain(int levelId, bool isGoal) {
    CelebrateInStadium(isGoal);
    const GameData::Level* level = GameData::GetLevelById(levelId);
    if (level && isGoal) StadiumBoard::Show(level->AfterGoal(true));
}

void RemoteMatch::SwitchReplayCamera() {
    if (replay) replay->TakeOtherView();
}

// ---- Rewind ----

void RemoteMatch::DoRetryAnimation(std::vector<EngineFrame> messages) {
    ClearGameBuffer();
    if (!ABTest::ShowReplayPlayerEffect()) {
        gameTime = 0;
    } else if (!messages.empty()) {
        _retryEffectManager->Start(messages, _match);
        ShowAtOnce(messages.front());
    }
    _frameBuffer = std::move(messages);
    ShowGlitch(true);
    GamePhase = GamePhase::Retry;

    const auto frames = static_cast<float>(_frameBuffer.size());
    pace = rt::Lerp(1.2f, 3.2f, std::min(frames / 400, 1.f));   // a long way back is gone faster
    rt::Log::Info("timeScale {0} {1}", pace, _frameBuffer.size());
}

void RemoteMatch::RequestRetryBuff() {
    if (_frameBuffer.size() > 1) return;
    _retryEffectManager->Clear();
    ShowGlitch(false);
    gameMsgBuffer.clear();   // what was to come after the miss; a quick rewind leaves some

    EngineMessages::IntValues steps;
    steps.add_values(ReplayManager::Instance().StepsBack());   // as far as the recording has been shown
    Common::Connection::Instance().WriteMessage(OpCode::CsPzRetry, steps);
    _match.picture.SwitchToPzCamera();
    GamePhase = GamePhase::Normal;
    gameOverReceived = false;
    pace = 1;
    ShowAutoShoot(true);
}

/// The engine has gone back: by how many decisions, and to which frame.
void RemoteMatch::OnRetryAnswer(const EngineMessages::IntValues& values) {
    _frameBuffer.clear();
    EngineFrame frame;
    if (values.values_size() >= 2)
        frame = ReplayManager::Instance().ClearBufferByStep(values.values(0), values.values(1));
    SoundEffect::Instance().Stop(SoundID::rewind);
    _match.TakeOverBallWithPhysics(false);
    _match.ballDestInput->TakeBackDecision();
    if (frame) ShowAtOnce(frame);
    if (values.values_size() < 2) return;
    _match.tools->TakeBack(values.values(1));
    Effects::Instance().TakeBackTackleMarks(values.values(1));
}

/// For developers: the engine plays the last kick once more, from this frame on.
void RemoteMatch::OnStepReplayed(const EngineMessages::IntValues& values) {
    _frameBuffer.clear();
    if (!values.values().empty()) ReplayManager::Instance().ClearBufferByStep(1, values.values(0) - 1);
    _match.ballDestInput->ReplayLastStep();
}

void RemoteMatch::DebugRetry() {
    GamePhase = GamePhase::Normal;
    gameOverReceived = false;
    ClearGameBuffer();
    rt::Log::Info("[_Running] DebugRetry => Resume");
    _match.Resume();
    ShowAutoShoot(true);
}

/// A jump: play goes on from there.
void RemoteMatch::ShowAtOnce(const EngineFrame& frame) {
    LastFrameDetail = frame;
    _match.UpdateFrame(frame);
}

void RemoteMatch::ShowGlitch(bool show) {
    const PitchcraftCamera* camera = PitchcraftCamera::Instance();
    AnalogGlitch* glitch = camera ? camera->Get<AnalogGlitch>() : nullptr;
    if (!glitch) return;
    // Its pictures are slow to draw: play would look coarse for minutes because of them.
    if (auto* meter = camera->Get<MeasureFrameTime>()) meter->SetEnabled(!show);
    glitch->SetEnabled(show);
    glitch->scanLineJitter = glitch->horizontalShake = 0.4f;
    glitch->colorDrift = 0.357f;
}

}   // namespace PZ
