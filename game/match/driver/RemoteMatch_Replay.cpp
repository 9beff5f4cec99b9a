#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/engine/Connection.h"
#include "game/gamedata/GameData.h"
#include "game/level/effects/Ball.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/replay/RetryEffectManager.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/draw/Renderer.h"
#include "runtime/ui/Controls.h"

namespace PZ {

// ---- Goal replay ----

void RemoteMatch::StartReplay(bool restartCurrent, rt::Delegate<> onCycleOver) {
    if (!ReplayManager::Instance().HasReplayClip()) return;
    if (onCycleOver)
        OnCycleOver = std::move(onCycleOver);   // the closing scene's own start must not drop a recording's
    CheerInStands(false, true);
    _match.picture.LeaveToOthers();

    const std::string camera = _match.replayCameraGroup->StartReplayCamera(restartCurrent, true);
    const bool onlyLast1 = camera == "Goal_Close" || camera.find("Goal_Inside_") != camera.npos;
    _match.TimeScale = onlyLast1 ? 0.25f : 0.5f;
    replayIEnumerator = ReplayManager::Instance().Replay(restartCurrent, onlyLast1);
    GamePhase = GamePhase::Replay;
    _frameBuffer.clear();
    lastFrame = {};
    _replayTime = 0;
    RequestReplayBuff(0.03f, true);
    gameTime = 0;
    if (!_frameBuffer.empty()) ShowAtOnce(_frameBuffer.front());

    if (Ball* look = _match.BallLook()) {
        look->ClearTrail();
        if (!ABTest::ReplayTrail()) look->EnableTrail(false, false);
    }
    if (_match.gameView) _match.gameView->SetPvPInfoVisible(false);
}

/// At the end of a clip the next one begins, unless this one has only just begun.
void RemoteMatch::RequestReplayBuff(float dt, bool afterReset) {
    for (_replayTime += dt; _replayTime >= FrameDt;) {
        _replayTime -= FrameDt;
        if (EngineFrame frame = replayIEnumerator->Next()) {
            _frameBuffer.push_back(std::move(frame));
        } else if (!afterReset) {
            std::exchange(OnCycleOver, {})();
            if (GamePhase == GamePhase::Replay) StartReplay(false);
            return;
        }
    }
}

/// When the replay comes to its goal, the stadium celebrates once more.
void RemoteMatch::ShowReplayMoment(int shownBefore) {
    _match.replayCameraGroup->UpdateCamera();
    const int clip = ReplayManager::Instance().CurrentReplayClip();
    if (clip < 0 || clip >= std::ssize(GameView::Entries())) return;
    const int goal = GameView::Entries()[clip].GoalTime;
    if (goal <= 0 || goal <= shownBefore || goal > _match.FrameCount) return;
    CelebrateInStadium();
    const GameData::Level* level = GameData::GetLevelById(GameView::Entries()[clip].LevelId());
    if (level && _match.GetBallPos().x > 0) ShowGoalOnScoreBoard(*level);
}

rt::Routine RemoteMatch::DelayStartReplay() {
    co_await rt::NextFrame();
    if (_match.gameView && _match.gameView->switchReplayBtn)
        _match.gameView->switchReplayBtn->Owner().SetActive(true);
}

void RemoteMatch::SwitchReplayCamera() {
    _match.replayCameraGroup->StartReplayCamera(false, false);
}

// ---- Rewind ----

void RemoteMatch::DoRetryAnimation(std::vector<EngineFrame> messages) {
    ClearGameBuffer();
    lastFrame = {};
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
    _match.TimeScale = rt::Lerp(1.2f, 3.2f, std::min(frames / 400, 1.f));   // a long way back is gone faster
    rt::Log::Info("timeScale {0} {1}", _match.TimeScale, _frameBuffer.size());
}

void RemoteMatch::RequestRetryBuff() {
    if (_frameBuffer.size() > 1) return;
    _retryEffectManager->Clear();
    ShowGlitch(false);
    gameMsgBuffer.clear();   // what was to come after the miss; a quick rewind leaves some

    EngineMessages::IntValues steps;
    steps.add_values(ABTest::RewindSteps() == 2 ? 2 : 1);   // as far as the recording has been shown
    Common::Connection::Instance().WriteMessage(OpCode::CsPzRetry, steps);
    _match.picture.SwitchToPzCamera();
    GamePhase = GamePhase::Normal;
    gameOverReceived = false;
    _match.TimeScale = _match.DefaultTimeScale();
    ShowAutoShoot(true);
}

/// The engine has gone back: by how many decisions, and to which frame.
void RemoteMatch::OnRetryAnswer(const EngineMessages::IntValues& values) {
    _frameBuffer.clear();
    EngineFrame frame;
    if (values.values_size() >= 2) {
        frame = ReplayManager::Instance().ClearBufferByStep(values.values(0), values.values(1));
        _match.tools->TakeBackGates(values.values(1));
    }
    SoundEffect::Instance().Stop(SoundID::rewind);
    _match.TakeOverBallWithPhysics(false);
    _match.ballDestInput->TakeBackDecision();
    if (frame) ShowAtOnce(frame);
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

/// A jump: the cursor goes there too, or a slow motion that was under way would blend it with an old frame.
void RemoteMatch::ShowAtOnce(const EngineFrame& frame) {
    FrameCount = static_cast<float>(frame.Number());
    _match.UpdateFrame(frame);
}

void RemoteMatch::ShowGlitch(bool show) {
    const PitchcraftCamera* camera = PitchcraftCamera::Instance();
    AnalogGlitch* glitch = camera ? camera->Get<AnalogGlitch>() : nullptr;
    if (!glitch) return;
    glitch->SetEnabled(show);
    glitch->scanLineJitter = glitch->horizontalShake = 0.4f;
    glitch->colorDrift = 0.357f;
}

}   // namespace PZ
