#pragma once

#include <array>
#include <optional>

#include "game/foundation/Event.h"
#include "game/match/input/Framing.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"

namespace PZ {

class BallDestInput;
class Match;

/// The camera of live play, on the rendering camera of the match scene. It looks at the ball from behind
/// along a yaw; height and tilt follow from its distance. For a decision it glides to a view that holds what
/// the player needs, and stands there when he is asked. A drag turns it, a pinch changes the distance, a kick
/// gives it back to play. `MatchPicture` says whether it has the picture; a rewind hijacks it.
///
/// A *height* is the share of the way from the nearest to the farthest distance of play; a decision may be
/// seen from a little farther. At yaw 0 it looks along +x.
class PitchcraftCamera : public rt::Component {
public:
    static void Describe(rt::Fields<PitchcraftCamera>& saved);
    static PitchcraftCamera* Instance();   // none outside a match
    /// By how much a pinch has changed the height; 0 while there is none.
    static Common::Event<float>& OnZoomInOut();

    // A level

    /// Takes field of view, tilt and limits of the current level.
    void RefreshCameraParam();
    /// The first pose of a level that the match has set up: its own, else towards the opponents' keeper.
    void StartLevel();
    void ResetLookat();
    void ResetDefaultValue();

    // Who has the camera

    /// `retrack`: when it is given back, go on from where the other one has left it.
    void HijackCamera(bool hijack, bool retrack);
    /// For whoever has hijacked it.
    void PlaceAt(rt::Vec3 position, rt::Quat rotation);

    // The frame

    void OnUpdate();                  // the pinch
    void UpdateFromFrame(float dt);   // after the engine's frames
    void UpdateCamera();              // one step behind the ball
    void Arrive();                    // stands at once where it was going

    // Framing a decision

    float Shape() const;   // of the picture: its width through its height
    /// Glides there from whatever the picture shows now, is there after so many seconds of play, and stays
    /// until the kick.
    void Frame(const Framing& framing, float seconds);
    /// Back to the last decision, while a rewind runs there.
    void FrameAgain();
    /// The last decision's, as the player has turned and zoomed it.
    const std::optional<Framing>& Framed() const { return framed; }

    // Height

    float GetNormalizedHeight() const { return HeightOf(lengthPos2Lookat); }
    void SetNormalizeCameraHeight(float norVal);
    void AdjustCameraHeight(float norOffset);
    void RevertCameraLookLength() { lengthPos2Lookat = defaultPos2Lookat; }
    float LengthPos2Lookat() const { return lengthPos2Lookat; }
    /// Metres above the grass at that distance.
    float GetCameraY(float cameraLookAtLen) const;
    float GetCameraDefaultHeight() const { return GetCameraY(defaultPos2Lookat); }
    /// Reaches the height after `time` seconds.
    void StartGoUp(float time, float targetNorHeight);
    void SetUpAndDownSpeed(float val) { upAndDownSpeed = val; }

    // Following

    static constexpr float SlowLerpSpeed = 0.01f, MediumLerpSpeed = 0.05f, FastLerpSpeed = 0.12f;
    /// Share of the rest that a 60th of a second covers.
    float LerpSpeed() const;
    void SetLerpSpeed(float speed) { _lerpSpeed_ = std::max(speed, 0.f); }
    /// Grows with the default distance.
    void SetTargetPlaneOffset(rt::Vec3 offset);

    void OnSlideCamera(const float& deltaX);
    void OnInputBallKick(const bool& usedItem, const float& slideSqr, const float& seconds);

    rt::Ref<rt::Camera> ControlCamera;
    rt::Ref<rt::CameraBrain> CameraBrain;

    bool AutoMoving = false;   // follows play; off while the player turns it
    bool BulletTime = false;
    bool UseCineCameraPos = false;   // stands at the level's fixed place
    bool constantPos = false;        // only turns
    rt::Quat Direction, TargetDirection;
    rt::Vec3 PlaneOffset;   // from the ball to the point it follows
    float PlaneOffsetLerpSpeed = FastLerpSpeed;
    float CameraTan = 25, TargetCameraTan = 25, DefaultCameraTan = 25;       // tilt, degrees
    float LookAtY = 3, TargetLookAtY = 3, DefaultLookAtY = 3;                // of the point it looks at
    float LevelStartAngle = -1, LevelStartHeight = -1, LevelStartTan = -1;   // until the first kick; -1: none
    float LastInputHeight = 0;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    struct Look {
        rt::Vec3 eye, ahead;
        float lens = 50;
    };
    /// The same in numbers that may glide: the point looked at, yaw, flat distance from it, height of the
    /// eye, lens.
    using View = std::array<float, 7>;
    /// What is left of another picture while this one takes its place.
    struct Glide {
        View rest{}, speed{};
        float passed = 0, seconds = 0;
    };

    void TakeStartHeight();
    void SetLength(float length);
    float FarthestView() const;
    void MoveRamp(float dt);
    rt::Vec3 FollowedPoint() const;
    float HeightOf(float length) const;
    float TiltAt(float length) const;
    Look Seen() const;
    static View ViewOf(const Look& look, float distance);
    View ViewOf(const Framing& framing) const;
    void TakePicture();
    void GlideTo(const View& view, float seconds);
    void Show(View view);
    Look Follow();
    void BackToPlay();
    rt::Vec3 WantedPosition(rt::Vec3 middle) const;
    void ReadPinch();

    rt::Ref<Match> _match;
    rt::Ref<BallDestInput> ballDestInput;
    rt::Ref<rt::VirtualCamera> _vcam;   // stands for this camera among the brain's
    Common::Listening slides, kicks;

    float lengthPos2Lookat = 26, defaultPos2Lookat = 26;
    float minLengthPos2LookAt = 18, maxLengthPos2LookAt = 34;
    float upAndDownSpeed = 0;   // height per second
    float targetHeight = 0.5f;
    std::optional<float> oldDistance;   // between the fingers of a pinch

    float _lerpSpeed_ = 0;
    bool withLerp = false;           // else it jumps
    std::optional<Framing> framed;   // the last decision
    bool isFraming = false;          // it is open: else the camera follows play
    std::optional<Glide> glide;
    Look lately;   // of the last frame
    float lastStep = 0;
    bool _isHijacked = false;
    rt::Vec3 _targetPlaneOffset;
    rt::Vec3 lookat, shouldlookat;
    rt::Vec3 _lastPos{0, 11, 30}, _lastLookat;
    std::optional<float> eulerX;
};

}   // namespace PZ
