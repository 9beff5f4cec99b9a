#include <algorithm>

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
    if (Length(BallOf(bufferedFrameForInput) - ball) > near) return;
    setCameraTarget = true;
    _match.ballDestInput->CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput, seconds);
    PitchcraftCamera::Instance()->ComeFrom(ball);
}

/// The camera sets off, also from behind a shot. Play slows while it turns far, and before the next shot.
void RemoteMatch::PrepareDecision(float seconds) {
    BallDestInput& input = *_match.ballDestInput;
    if (!std::exchange(setCameraTarget, true)) {
        input.CalculateCameraPoseByInput(*bufferedInput, bufferedFrameForInput, seconds);
    }
    const GameDataEffective& mode = GameDataEffective::Now();
    if (mode.ScoreMode || mode.RealPvP) return;   // there the clock counts
    pace = std::min(PitchcraftCamera::Instance()->CalmPace(), input.PaceBeforeShot(seconds));
}

/// After each frame: the camera gets ready for a decision that is about to come.
void RemoteMatch::LerpCamera(const EngineFrame& frame) {
    if (!bufferedInput) return;
    const float seconds = static_cast<float>(bufferedInput->framecount() - frame.Number()) * FrameDt;
    if (seconds <= 0)
        ForgetDecision();
    else if (setCameraTarget || seconds < PitchcraftCamera::Instance()->SecondsToGo())
        PrepareDecision(seconds);
}

void RemoteMatch::ForgetDecision() {
    bufferedInput.reset();
    setCameraTarget = false;
    pace = 1;
}

}   // namespace PZ
