#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "game/engine/EngineFrame.h"
#include "game/foundation/Event.h"
#include "game/match/input/AimedLevel.h"
#include "game/match/input/BaseMatchCompo.h"
#include "game/match/input/Framing.h"
#include "runtime/device/Input.h"
#include "runtime/tween/Tween.h"

class GroundLine;
class SectorRadiusMaskController;
class SlideArea;
class TouchTrail;
namespace Common {
class PlayerBoneHolder;
}
namespace EngineMessages {
class PzInput;
}
namespace PZLevel {
struct LevelTarget;
}

namespace PZ {

class PitchcraftCamera;
class PlayerInfo;
class TutorialHint;

/// The player's hand in a match, on the object of `PZ::Match`. When the engine asks for a decision it shows
/// the sector (*hero time*), lets a drag turn the camera, and turns a swipe from the ball into the answer.
///
/// Angles are degrees about the vertical axis: 0 along +x, positive towards -z. Touches are pixels.
class BallDestInput : public BaseMatchCompo, public AimedLevel {
public:
    static constexpr float MaxSlideAngle = 180;
    static constexpr const char* TurnedView = "has_turned_view";   // key of the save

    static void Describe(rt::Fields<BallDestInput>& saved);
    BallDestInput();
    ~BallDestInput() override;

    // A level

    /// `hint` may be none.
    void Init(const PZLevel::LevelTarget* hint, int levelId);
    void OnUpdate();
    void FailedSublevel(const int& levelId);

    // A decision

    /// `frame`: that of the decision when it comes ahead of play, else empty. The same request again only
    /// frees the camera.
    void WaitInput(const EngineMessages::PzInput& request, EngineFrame frame = {});
    /// Sends the camera to the view of a request, where it is after so many seconds. `frame`: the last one
    /// before it, if play is not yet there; a request that was seen coming changes the view no more. Gives
    /// the ball's place then.
    rt::Vec3 CalculateCameraPoseByInput(const EngineMessages::PzInput& request, const EngineFrame& frame = {},
                                        float seconds = 0);
    /// A request that will come, and the frame before it: the camera nears its view while play still runs.
    void Foresee(const EngineMessages::PzInput& request, const EngineFrame& frame);
    /// The share of its speed that play keeps, so many seconds before the decision: it runs up to a shot.
    float PaceBeforeShot(float seconds) const;
    /// The player wants to see these places beside the ball.
    void LookAt(std::span<const rt::Vec3> places);
    /// Shows the sector, anew after each item or `buff`.
    void SetupHeroTime(rt::Vec3 ball, bool buff);
    /// Sends the kick, or blinks when it is out of the sector. `ground` is zero when the ray met none.
    void HitTest(bool shotCast, rt::Vec3 aim, rt::Vec3 ground);
    /// The end of every decision; `slideSqr` is the kick's squared length.
    void FinishInput(float slideSqr);
    /// By the keeper or by the woodwork: what the last kick sent there.
    void NoteStopped(bool byKeeper);
    /// Once after each kick, when the first man has touched the ball.
    void DrawDribble(const PlayerInfo& first);
    /// From now on the player may aim all round.
    void ExpandAngle();
    /// Of this decision: which of the four he has got by video, and that a mark shows him a mate.
    void NoteVideoBuff(int index);
    void NoteMateMark() { teammateMark = true; }
    /// A rewind begins: back to how the player saw the decision that it goes to.
    void FrameAgain(int steps);
    /// With the answer in place of the request, the same request counts as new when it comes again.
    void TakeBackLastInput();
    /// The engine has gone back: the next request counts, also when it equals the last.
    void TakeBackDecision();
    void ReplayLastStep();
    void ResetInputStep() { _inputStep = INPUT_STATE::INPUT_NONE; }
    void MutateFormationConfig();

    INPUT_STATE InputStep() const { return _inputStep; }
    bool GoesNowhere() const { return goesNowhere; }   // the last swipe, as far as it was drawn
    bool IsSwiping() const { return _inputStep == INPUT_STATE::KICK_BALL || isDiving; }
    int InputSequenceId() const;   // of the level's last request; -1 before the first
    /// The clip that the man on the ball played at the decision before; empty at the first.
    std::string KickersLastMove() const;
    bool IsHeroTime() const { return isHeroTime; }   // until `FinishInput`, whatever of the sector is drawn
    /// True when the aim lies *outside* the sector. `offset` is the flat way from the ball.
    bool AngleTest(rt::Vec3 aim, rt::Vec3 ground, rt::Vec3& offset) const;
    bool AngleTest(rt::Vec3 aim) const;
    bool MayPassTo(rt::Vec3 mate) const { return !AngleTest(WithinEdge(mate)); }
    /// A shot makes sense, and the sector holds both posts without a boost.
    bool HoldsGoal() const { return usualSector.holdsGoal; }
    /// This decision is meant for a shot: the drawn hand says so, or without one the engine.
    bool HintsShot() const;

    // The sector

    void StartBlink();
    void HideSlideRange();
    rt::Vec3 GetSlideRangePos() const;
    void ShowCurveRange(rt::Vec3 ball, float startAngle, float endAngle, float radius);

    // Boosts: `Boost.h` says what each does

    /// Switches an item on or off. It is paid with the kick.
    void UseItem(GameData::ItemID item, bool active);
    void Feint(bool active) { UseItem(GameData::ItemID::Feint, active); }
    void TargetMate(bool active) { UseItem(GameData::ItemID::TargetMate, active); }
    void Shoot(bool active) { UseItem(GameData::ItemID::ForceShoot, active); }
    void Sight(bool active) { UseItem(GameData::ItemID::Sight, active); }
    void AutoShoot();   // the hero's, which costs nothing
    /// For the decision that is open, or else for the next one.
    void ChargeBall(BallCharge charge);
    /// What decides which boosts are offered.
    ComingKick KickAfter(const EngineMessages::PzInput& request) const;
    bool IsOffered(BallCharge charge) const;

    // The keeper's dive

    void ResetSave();
    void CancelSwipe();
    void SaveTest(rt::Vec3 dir);   // on the screen
    static rt::Vec3 SnapSaveDirection(rt::Vec3 dir);

    // The hint

    void ShowArrowOfBall();
    /// With its words. False when this level does not teach it, or he has turned the view already.
    bool TeachTurning();
    void ShowItemArrow();
    void HideItemArrow();
    void HideTutorial();

    // Swipes, as points on the screen

    /// The bend, positive for a swipe that bulges to the left.
    static float GetArcNormalizedAngle(std::span<const rt::Vec2> points, bool shot, bool& chip,
                                       bool bendsFar = false);
    static rt::Vec2 GetShootCurve(std::span<const rt::Vec2> points);

    // Video buffs that outlast a level: for the team, for the hero
    static bool& EnableCapabilityUp0();
    static bool& EnableCapabilityUp1();
    static bool EnableCapabilityUp() { return EnableCapabilityUp0() || EnableCapabilityUp1(); }

    Common::Event<float> OnSlideCamera;                  // pixels to the right
    Common::Event<bool, float, float> OnInputBallKick;   // with an item, squared length, seconds of aiming
    Common::Event<int> OnMateTargeted;                   // his player id
    Common::Event<> OnAsked;                             // a decision is open
    Common::Event<int> OnVideoBuffAtWork;                // which of the four
    Common::Event<std::string_view> OnAdvice;   // its text id; empty when the old one is out of place

    std::shared_ptr<EngineMessages::PzInput> LastInput;   // the last answer, never none
    bool HasShot() const;                                 // with it
    float slideAngle = 35;                                // half the sector's width
    float BallGoalAngle = 0;
    int TargetCount = 0;                         // mates in sector and picture
    rt::Vec3 LastHitBallPos;                     // zero while aiming
    std::optional<GameData::ItemID> spentItem;   // on the last kick; none while aiming
    rt::Vec3 LastSaveNormalDir;
    std::vector<rt::Vec2> gestures;   // of the swipe

    rt::Ref<rt::Object> AngleExpansion, AngleExpansionBuff;   // effects of the wide aim: at ball and kicker

    // What the player saw and did in this decision, for analytics
    bool teammateMark = false, offsideMark = false, swipeMark = false;
    int zoomMark = 0;   // first pinch: 1 nearer, 2 farther

private:
    static constexpr float besideEdge = 5;   // degrees; a mate there may be passed to
    struct Aim;

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    // BallDestInput.cpp
    void DrawDeflections();
    void TakeHint(const PZLevel::LevelTarget* hint);
    bool HasHint() const { return hintType >= 0; }
    void StartWaiting(EngineFrame frame);
    void FlushReplay();
    void ReportMarks();
    void OnZoomInOut(const float& offset);
    Common::PlayerBoneHolder* Kicker() const;
    bool IsHeroKicking() const;
    rt::Vec2 ToScreen(rt::Vec3 world) const;
    static PitchcraftCamera& PlayCamera();

    // _Wait.cpp
    rt::Routine DelayWaitInput(std::shared_ptr<const EngineMessages::PzInput> input, EngineFrame frame);
    static float HalfAngle();
    using Men = std::array<std::vector<rt::Vec3>, 3>;   // of both teams, by slot, then the officials
    Sector SectorOf(const EngineMessages::PzInput& request, rt::Vec3 ball, const Men& men) const;
    std::vector<rt::Vec3> GatesAhead(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                     const Men& men) const;
    rt::Routine ShowArrowWithDelay();
    rt::Routine DelayEnableSavePenalty();

    // _Touch.cpp
    void DetectQuickDecisionDoubleTap();
    void UpdateInput();
    bool IsSwipeBroken(std::span<const rt::Touch> touches) const;
    void EndSwipe();
    void Refuse(std::string_view reason);
    void EndSlide();
    void TouchWhileWaiting(const rt::Touch& touch);
    void TouchForMate(const rt::Touch& touch);
    PlayerInfo* MateUnder(rt::Vec2 pixel) const;
    void TouchToSlide(const rt::Touch& touch);
    void TouchToKick(const rt::Touch& touch);
    void TouchToSave(const rt::Touch& touch);
    Aim AimAt(rt::Vec2 pixel) const;
    rt::Vec3 ReadAsMeant(rt::Vec3 place) const;
    bool IsGroundShot(rt::Vec3 point) const;
    rt::Vec3 WithinEdge(rt::Vec3 mate) const;
    rt::Vec3 GroundOf(const Aim& aim) const;

    // _Kick.cpp
    bool IsBackPass(rt::Vec3 ball, rt::Vec3 aim) const;
    void Remember(const EngineMessages::PzInput& answer);
    void AllowDribble(bool isAllowed);
    void NoteInputPlace(rt::Vec3 place);

    // _Boosts.cpp
    const Boost& Item() const;   // one that does nothing when none is on
    BallCharge ChargeFor(int decision) const;
    bool HasMateInReach(const EngineMessages::PzInput& request) const;
    bool IsPickingMate() const { return Item().picksMate && !chosen.mate; }
    bool ShootsByHimself() const;
    void ForgetItem();
    void PickMate(PlayerInfo& mate);
    void ShowMates();
    Common::PlayerBoneHolder* BoostedMan() const;
    void WearLook(bool isOn);
    void ShowCharge();
    void AimWithBoosts(rt::Vec3 ball);
    void PayForItem(bool isForcedShot);
    void EndItem();

    // _Camera.cpp
    Men MenOf(const EngineFrame& frame) const;
    Framing ViewOf(const EngineMessages::PzInput& request, rt::Vec3 ball, const Men& men) const;
    void FrameForNewWindow();
    void NoteView();
    static Motif MotifOf(rt::Vec3 ball, int kicker, const Men& men);
    void Show(std::span<const rt::Vec3> places);
    void ShowGoal();
    Motif MotifTowards(rt::Vec3 place) const;
    void Show(const Motif& motif) const;

    // _HeroTime.cpp
    void ApplyAngleExpansion(rt::Vec3 ball);
    void ApplyCapabilityUp(bool buff);
    void PlaceSector(rt::Vec3 ball);
    void ShowGuides(bool shown);
    void ShowKickedBall() const;
    void HideSector();
    void InkSector();
    void ShowMarks();
    void PlaceMask() const;
    void ShowOffside(int slot, bool shown);
    void ScheduleArrow();
    void ShowSuggestion();
    void ShowArrow(rt::Vec3 start, rt::Vec3 end, bool isBent = false);

    // Of the scene
    std::array<rt::Ref<rt::Object>, 2> _slideRange, _slideRange1;   // the sector's edges; dotted ones
    rt::Ref<GroundLine> _slideCurveRange;                           // how far a pass may go
    rt::Ref<SectorRadiusMaskController> _sector;                    // its lighter grass
    rt::Ref<SlideArea> _slideArea;                                  // darkens all outside it
    rt::Ref<rt::Object> _touchTrack, _tutorialArrow;
    rt::Ref<TutorialHint> _tutorialHint;
    Common::Listening zooms, failures;
    rt::Tween blink;
    bool dotStyle = false;

    // Of the level
    int hintType = -1;   // a `TutorialHint::HintType`
    bool hintsWhatEngineSuggests = false;
    int _sublevel = 0;
    std::vector<int> _failedLevels;                 // their hints come sooner
    bool _delayTutorialRuning = false;              // sic
    std::pair<bool, bool> deflectDirectionConfig;   // without and with a video ready

    // Of the decision
    rt::RoutineHandle waiting, arrowDelay;

    // Of the hand
    rt::Vec2 _lastTouch, touchBeganPos;
    double touchBeganTime = 0;
    double readyTime = 0;               // when the keeper said so
    std::optional<rt::Vec2> readyTap;   // and where
    std::optional<double> _lastQuickDecisionTapTime;
    rt::Vec2 swipeStart;         // where the ball or its ring was seen, whichever he took
    rt::Rect swipePicture;       // as it was when the swipe began
    bool goesNowhere = false;    // it has left the sector, or points into the sky
    bool waitsForLift = false;   // a swipe was given up: its fingers do nothing more
};

}   // namespace PZ
