#include <algorithm>

#include "game/level/Court.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/CameraTurn.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"

namespace PZ {

void RemoteMatch::SetFollowSpeed(float speed) {
    PitchcraftCamera& camera = *PitchcraftCamera::Instance();
    camera.SetLerpSpeed(speed);
    camera.PlaneOffsetLerpSpeed = speed;
}

/// An outfield man of ours runs with the ball: the view swings round to the goal.
void RemoteMatch::TurnCameraOnDribble(const EngineMessages::IntValues& values) {
    const int decision = _match.ballDestInput->InputSequenceId();
    if (decision <= cameraMoveSequenceId) return;
    if (values.values().empty() || values.values(0) < 1 || values.values(0) >= Match::teamPlayerCount) return;
    const CameraTurn turn;
    if (turn.MayTurn(turn.dribbleSpeed) &&
        turn.TurnTo(_match.GetBallPos(), Court::pitchHalfW, turn.dribbleSpeed))
        cameraMoveSequenceId = decision;
}

/// While the wipe still covers the picture, the camera jumps to the view of the level's first decision.
void RemoteMatch::FaceFirstDecision() {
    constexpr int unseenFrames = 10;
    PitchcraftCamera& camera = *PitchcraftCamera::Instance();
    if (!bufferedInput || bufferedInput->sequenceid() != 0 || _match.FrameCount > unseenFrames ||
        camera.LevelStartAngle >= 0)
        return;
    _match.ballDestInput->CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput);
    camera.Arrive();
}

/// The camera sets off, also from behind a shot, and play slows before the next one.
void RemoteMatch::PrepareDecision(int framesAhead) {
    constexpr int slowFrames = 25;
    BallDestInput& input = *_match.ballDestInput;
    if (!std::exchange(setCameraTarget, true)) {
        _match.picture.FollowBall();
        input.CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput,
                                         static_cast<float>(framesAhead) * FrameDt);
    }
    if (framesAhead <= slowFrames && !IsSlowMotion()) input.SlowDownForShot();
}

/// After each frame: the camera gets ready for a decision that is about to come, and lets a ball go that has
/// left the pitch.
void RemoteMatch::LerpCamera(const EngineFrame& frame) {
    if (PitchcraftCamera::Instance()->LevelStartAngle >= 0) return;
    if (bufferedInput) {
        const int64_t ahead = int64_t{bufferedInput->framecount()} - frame.Number();
        if (ahead < 0) {
            bufferedInput.reset();
            setCameraTarget = false;
        } else if (ahead > 0 && ahead < BUFFER_MAX_COUNT) {
            PrepareDecision(static_cast<int>(ahead));
        }
    }

    const rt::Vec3 ball = _match.GetBallPos();
    if (Court::IsPointInCourt(ball)) {
        if (GamePhase == GamePhase::Retry) SetFollowSpeed(PitchcraftCamera::FastLerpSpeed);
    } else if (frame->BallTouchNet() || Court::IsPointInGoal(ball)) {
        SetFollowSpeed(PitchcraftCamera::SlowLerpSpeed);
    } else {
        SetFollowSpeed((2 - std::clamp(Court::OutCourtDistance(ball), 0.f, 2.f)) *
                       PitchcraftCamera::MediumLerpSpeed);
    }
}

}   // namespace PZ
