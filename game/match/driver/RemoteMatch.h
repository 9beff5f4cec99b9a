#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "game/engine/LoadLevelData.h"
#include "game/foundation/Event.h"
#include "game/match/driver/DrivenLevel.h"
#include "game/match/state/MatchLevels.h"
#include "runtime/math/Vec.h"
#include "runtime/scene/Routine.h"

class RetryEffectManager;
namespace Common {
class GameMessage;
}
namespace google::protobuf {
class MessageLite;
}
namespace EngineMessages {
class CineAnimData;
class InputData;
class IntValues;
class PzGameOver;
class PzInput;
}   // namespace EngineMessages

namespace PZ {

class GoalReplay;
class Match;
namespace GameData {
struct Level;
}

/// Drives one match scene with the match engine. `PZ::Match` owns it and gives it game time in every frame.
///
/// The engine never runs ahead by itself. The driver asks it for frames, keeps its messages in their order,
/// spends 0.01 s of game time on each frame, handles everything else in its place between them, and shows
/// the moment that an update has reached, between the last frame and the next.
///
/// Its routines run on the match's component (`_match.StartCoroutine`) and end with `Stop`.
class RemoteMatch : public rt::Referable, public DrivenLevel {
public:
    static constexpr float FrameDt = 0.01f;   // s of game time
    /// Messages that wait before the engine is asked no more: so early the camera knows where the ball goes.
    static constexpr int BUFFER_MAX_COUNT = 60;

    explicit RemoteMatch(Match& match);
    ~RemoteMatch() override;

    // ---- Life and levels: RemoteMatch.cpp ----

    void Start();
    void Stop();
    /// Sets the scene up for the current level; the caller then sends it to the engine. `switchScene`: the
    /// opening cutscenes come first.
    void Restart(bool switchScene, bool startOver);
    Common::Event<> OnEntered;   // now the opening plays, and leads to `OnStartLevel`
    /// Play begins or goes on after the opening.
    void OnStartLevel();
    static std::shared_ptr<EngineMessages::MatchConfig> GetMatchConfig(const LevelView& data);

    int ScoreCount = 0;   // in this attempt
    bool GameOverReceived() const { return gameOverReceived; }
    float LastInputKickRealtime() const { return lastInputKickRealtime; }

    // ---- Frames: RemoteMatch_Frames.cpp ----

    /// Game time for each second of real time.
    float TimeScale() const;
    /// `dt` is game time in seconds.
    void UpdateFrame(float dt);
    /// Drops the frames that are due.
    void ClearGameBuffer();
    void PlayLastFrameDetail();
    /// Play comes to it up to 0.6 s later. None in a level without frames.
    EngineFrame NewestFrame() const;
    /// Where the ball will be after so many seconds of play, as far as the frames that wait can tell.
    rt::Vec3 BallIn(float seconds) const;
    float SecondsUntil(int frame) const;   // of play
    void RequestData(int count);           // frames
    /// Of a level that nobody sees yet: as far as its first decision, if that comes soon.
    void RequestFirstFrames();

    int RecordFrameCount = 0;   // the newest recorded frame
    bool PlayerReady = false;   // a frame has been shown
    /// A cutscene plays: nothing is shown or asked for.
    bool pauseUpdate = false;

    // ---- Messages: RemoteMatch_Messages.cpp ----

    /// The listener on the engine's channel.
    void ReceiveMessage(const Common::GameMessage& message);
    /// Its own part, then that of all others.
    void ConsumeMessage(const BufferMessage& message);
    /// None for frames and for ops without a body.
    Common::Event<OpCode, const google::protobuf::MessageLite*> OnMessage;

    // ---- Goal replay and rewind: RemoteMatch_Replay.cpp ----

    /// Loops over the stored clips until the phase changes. `onCycleOver` runs once, when this clip ends.
    void StartReplay(bool restartCurrent, rt::Delegate<> onCycleOver = {});
    // With what was played there: a clip begins, and one that has the screen to itself comes to its end
    Common::Event<MatchLevels::Entry> OnReplay, OnGoalOfFilm;
    bool IsFilming() const { return bool(OnCycleOver); }
    /// Nobody films any more: the replay goes back behind the result.
    void StopFilm();
    void SwitchReplayCamera();
    /// The stadium's joy at the goal of that level; `isGoal`: not at a penalty that was held.
    void CelebrateAgain(int levelId, bool isGoal);
    /// Shows these frames in their order, then asks the engine to go back.
    void DoRetryAnimation(std::vector<EngineFrame> messages);
    /// Back to play without a rewind; the caller tells the engine.
    void DebugRetry();

    // ---- Detail of the men, frame rate: RemoteMatch_Detail.cpp ----

    /// The finest bodies for everybody whom the playing cutscene moves.
    void CheckForceLOD3();
    void CancelForceLOD3();
    void LogFPS() const;

    // ---- What the cutscenes around the levels share with it ----

    void ShowAutoShoot(bool show);
    static void CheerInStands(bool standup, bool immediately);
    void CelebrateInStadium(bool isGoal);   // or a penalty that he has saved

private:
    Match& _match;

    // Life and levels
    void BallDestInput_OnInputBallKick(bool itemUsed, float slideSqr, float seconds);
    void StartCameraForLevel();
    void StopCameraGroups();
    void NextAdBoards();
    void StartDuelLimits();

    Common::Listening kickListening;
    float lastInputKickRealtime = -1000;
    int levelCount = 0;   // rises with every start of a level
    float _aiFPS = 0;     // as the engine told it with the game over

    // Frames
    void ConsumeMessageBuffer(float dt);
    void VurireMatchAI_OnGetServerFrame(const EngineFrame& frame);
    int TakeFrames();
    int TakeRetryFrames(float dt);
    EngineFrame NextFrame() const;
    void ShowMoment(int framesTaken);
    void Refill(float dt);

    std::unique_ptr<EngineMessages::InputData> eventList;

    // Messages
    void Foresee(const Common::GameMessage& message);
    void HandOverEarly(std::shared_ptr<const EngineMessages::PzInput> input);
    void Expect(std::shared_ptr<const EngineMessages::PzInput> input, EngineFrame frame);
    static rt::Vec3 BallOf(const EngineFrame& frame);
    rt::Routine DelayConsumeWaitInput(BufferMessage message);
    void NoteAnimation(const Common::GameMessage& message);

    std::unique_ptr<EngineMessages::CineAnimData> animation;   // the last that was told; kept for its memory

    // What a message brings about: RemoteMatch_Reactions.cpp
    void Handle(const BufferMessage& message);
    void OnGameOver(const EngineMessages::PzGameOver& message);
    void SetHeroBurst(bool on);
    void ShowTackle(const EngineMessages::IntValues& values);
    void ShowNetHit();
    void OnGoalScored();
    void CountKindOfGoal();

    // The camera: RemoteMatch_Camera.cpp
    void LerpCamera(const EngineFrame& frame);
    void PrepareDecision(float seconds);
    void FaceFirstDecision();
    void ForgetDecision();

    EngineFrame bufferedFrameForInput;   // the last frame before the decision that is on its way
    EngineFrame foreseenFrame;           // the same, while its decision has not yet been told

    // Goal replay and rewind
    void ShowReplay(float dt);
    void RequestRetryBuff();
    void OnRetryAnswer(const EngineMessages::IntValues& values);
    void OnStepReplayed(const EngineMessages::IntValues& values);
    void ShowAtOnce(const EngineFrame& frame);
    void ShowGlitch(bool show);

    std::unique_ptr<GoalReplay> replay;
    rt::Delegate<> OnCycleOver;
    std::unique_ptr<RetryEffectManager> _retryEffectManager;
};

}   // namespace PZ
