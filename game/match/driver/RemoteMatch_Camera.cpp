#include "game/gamedata/GameDataEffective.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"

namespace PZ {

/// A level opens near the view of its first decision, if play stays there, and goes on into it until he is
/// asked.
void RemoteMatch::FaceFirstDecision() {
    constexpr int unseenFrames = 10;   // the wipe still covers the picture
    constexpr float near = 5;          // m
    if (!bufferedInput || bufferedInput->sequenceid() != 0 || _match.FrameCount > unseenFrames ||
        setCameraTarget)
        return;
    const float seconds = static_cast<float>(bufferedInput->framecount() - _match.FrameCount) * FrameDt;
    const rt::Vec3 ball = _match.GetBallPos();
    if (Length(BallIn(seconds) - ball) > near) return;
    setCameraTarget = true;
    _match.ballDestInput->CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput, seconds);
    PitchcraftCamera::Instance()->ComeFrom(ball);
}

/// The camera sets off, also from behind a shot, and play slows before the next one.
void RemoteMatch::PrepareDecision(int framesAhead) {
    constexpr int slowFrames = 25;
    BallDestInput& input = *_match.ballDestInput;
    if (!std::exchange(setCameraTarget, true)) {
        _match.picture.FollowBall();
        input.CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput,
                                         static_cast<float>(framesAhead) * FrameDt);
        const GameDataEffective& mode = GameDataEffective::Now();
        if (!mode.ScoreMode && !mode.RealPvP)   // there the clock counts
            _match.TimeScale *= PitchcraftCamera::Instance()->CalmPace();
    }
    if (framesAhead <= slowFrames && !IsSlowMotion()) input.SlowDownForShot();
}

/// After each frame: the camera gets ready for a decision that is about to come.
void RemoteMatch::LerpCamera(const EngineFrame& frame) {
    if (!bufferedInput) return;
    const int64_t ahead = int64_t{bufferedInput->framecount()} - frame.Number();
    if (ahead <= 0) {
        bufferedInput.reset();
        setCameraTarget = false;
        _match.TimeScale = _match.DefaultTimeScale();
    } else if (ahead > 0 && ahead < BUFFER_MAX_COUNT) {
        PrepareDecision(static_cast<int>(ahead));
    }
}

}   // namespace PZ
