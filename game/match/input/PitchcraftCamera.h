#pragma once

#include <array>
#include <optional>

#include "game/foundation/Event.h"
#include "game/match/input/PlayView.h"
#include "runtime/draw/Camera.h"
#include "runtime/motion/VirtualCamera.h"

namespace PZ {

class BallDestInput;
class Match;

/// From where and whereto one looks. `lens`: degrees from top to bottom of the picture.
struct Look {
    rt::Vec3 eye, ahead;
    float lens = 50;
};

/// The camera of live play, on the rendering camera of the match scene. While play runs it goes with the ball
/// and looks towards the goal. For a decision it glides to a view that holds what the player needs, and
/// stands there when he is asked. A drag turns it, a pinch changes the distance, a kick gives it back to
/// play. `MatchPicture` says whether it has the picture; a rewind hijacks it.
///
/// A *height* is the share of the way from the nearest to the farthest distance of play; a decision may be
/// seen from a little farther.
class PitchcraftCamera : public rt::Component {
public:
    static void Describe(rt::Fields<PitchcraftCamera>& saved);
    static PitchcraftCamera* Instance();   // none outside a match
    /// By how much a pinch has changed the height; 0 while there is none.
    static Common::Event<float>& OnZoomInOut();

    // A level

    /// Takes field of view and limits of the current level.
    void RefreshCameraParam();
    /// Of a level that the match has set up.
    void StartLevel();
    /// Of a decision before the first kick, if the level names any part of it. `yaw`: when it leaves that
    /// free.
    std::optional<Framing> StartView(rt::Vec3 ball, float yaw) const;

    // Who has the camera

    /// `retrack`: when it is given back, go on from where the other one has left it.
    void HijackCamera(bool hijack, bool retrack);
    /// For whoever has hijacked it.
    void PlaceAt(rt::Vec3 position, rt::Quat rotation);

    // The frame

    void OnUpdate();                  // the pinch
    void UpdateFromFrame(float dt);   // after the engine's frames
    void Arrive();                    // stands at once where it was going
    /// Back to play, from whatever the picture shows now.
    void FollowPlay();
    /// The last kick was a shot: the camera stays on its side, with the goal.
    bool WatchesGoal() const { return shotYaw.has_value(); }

    // Framing a decision

    float Shape() const;   // of the picture: its width through its height
    /// So the decision that will come at that frame of play will be seen: what play shows nears it.
    void Expect(const Framing& framing, int frame) { coming = {framing, frame}; }
    void ExpectNothing() { coming.reset(); }
    /// So long before it the camera should set off to it.
    float SecondsToGo() const;
    /// Glides there from whatever the picture shows now, is there after so many seconds of play, and stays
    /// until the kick.
    void Frame(const Framing& framing, float seconds);
    /// The same to the picture of a penalty to save.
    void ReturnToGoal(float seconds);
    /// A level opens: it comes there from about the same view of that ball, and not from what was seen
    /// before.
    void ComeFrom(rt::Vec3 ball);
    /// By how much play must slow so that nobody gets dizzy on the way there; 1: not at all.
    float CalmPace() const;
    /// The last decision's, as the player has turned and zoomed it.
    const std::optional<Framing>& Framed() const { return framed; }

    // Height

    float GetNormalizedHeight() const { return HeightOf(lengthPos2Lookat); }
    void SetNormalizeCameraHeight(float norVal);
    void AdjustCameraHeight(float norOffset);
    float GetCameraDefaultHeight() const;   // metres above the grass, halfway between its limits

    void OnSlideCamera(const float& deltaX);
    void OnInputBallKick(const bool& usedItem, const float& slideSqr, const float& seconds);

    rt::Ref<rt::Camera> ControlCamera;
    rt::Ref<rt::CameraBrain> CameraBrain;

    bool UseCineCameraPos = false;   // stands at the level's fixed place, and turns after the ball

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    struct Coming {
        Framing view;
        int frame = 0;
    };
    /// The same in numbers that may glide: the point looked at, yaw, flat distance from it, height of the
    /// eye, lens.
    using View = std::array<float, 7>;
    struct Motion {
        View at{}, speed{};
    };
    /// What is left of another picture while this one takes its place.
    struct Glide {
        Motion rest;
        float passed = 0, seconds = 0;
    };

    void SetLength(float length);
    float FarthestView() const;
    float HeightOf(float length) const;
    float LengthAt(float height) const;
    static float LengthFor(const Framing& framing);
    float Rise() const;
    Look Seen() const;
    static View ViewOf(const Look& look, float distance);
    View ViewOf(const Framing& framing) const;
    Look LookOf(const Framing& framing) const;
    static Look LookOf(const View& view);
    Motion MotionOfPicture() const;
    rt::Vec3 BallAway() const;
    View Wanted() const;
    void GlideFrom(Motion from, float seconds);
    void Show(View view);
    void Show(const Look& look);
    void Step(float dt);
    Play::Usual Usual() const;
    Framing PlayNow() const;
    bool IsReturned() const;
    void GoWithPlay(float dt);
    Look FromGoal() const;
    void ReadPinch();

    rt::Ref<Match> _match;
    rt::Ref<BallDestInput> ballDestInput;
    rt::Ref<rt::VirtualCamera> _vcam;   // stands for this camera among the brain's
    Common::Listening slides, kicks;

    float lengthPos2Lookat = 26;
    float minLengthPos2LookAt = 18, maxLengthPos2LookAt = 34;
    float LevelStartAngle = -1, LevelStartHeight = -1, LevelStartTan = -1;   // until the first kick; -1: none
    std::optional<float> oldDistance;                                        // between the fingers of a pinch

    std::optional<Framing> framed;        // the last decision
    std::optional<Coming> coming;         // the next
    bool isFraming = false;               // it is open: else the camera goes with play
    std::optional<Glide> glide;           // to it
    std::optional<Motion> following;      // none: it begins by a cut
    std::optional<float> shotYaw;         // of play after a shot, until the next kick
    std::optional<Play::Kick> lastKick;   // of the level
    Look lately;                          // of the last frame
    float lastStep = 0;
    rt::Vec3 lastBall, ballSpeed;
    bool _isHijacked = false;
};

}   // namespace PZ
