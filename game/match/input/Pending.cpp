// Empty bodies, until the controller and the player's bones can be called.

#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/protocol/game.pb.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"
namespace PZ {
BallDestInput::BallDestInput() = default;
BallDestInput::~BallDestInput() = default;
void BallDestInput::Describe(rt::Fields<BallDestInput>& saved) {}
bool& BallDestInput::EnableCapabilityUp0() {
    static bool none;
    return none;
}
bool& BallDestInput::EnableCapabilityUp1() {
    static bool none;
    return none;
}
void BallDestInput::Created() {}
void BallDestInput::Enabled() {}
void BallDestInput::Disabled() {}
void BallDestInput::Init(const PZLevel::LevelTarget* hint, int levelId) {}
void BallDestInput::DrawDeflections() {}
void BallDestInput::TakeHint(const PZLevel::LevelTarget* hint) {}
void BallDestInput::OnUpdate() {}
void BallDestInput::FailedSublevel(const int& levelId) {}
void BallDestInput::OnZoomInOut(const float& offset) {}
void BallDestInput::WaitInput(const EngineMessages::PzInput& request, EngineFrame frame) {}
void BallDestInput::StartWaiting(EngineFrame frame) {}
void BallDestInput::FinishInput(float slideSqr) {}
void BallDestInput::FlushReplay() {}
void BallDestInput::ReportMarks() {}
void BallDestInput::ReplayLastStep() {}
int BallDestInput::InputSequenceId() const {
    return {};
}
Common::PlayerBoneHolder* BallDestInput::Kicker() const {
    return {};
}
bool BallDestInput::IsHeroKicking() const {
    return {};
}
rt::Vec2 BallDestInput::ToScreen(rt::Vec3 world) const {
    return {};
}
rt::Vec3 BallDestInput::CalculateCameraPoseByInput(const EngineMessages::PzInput& request,
                                                   const EngineFrame& frame,
                                                   std::optional<float> goDownTime) {
    return {};
}
void BallDestInput::FramePass(const EngineMessages::PzInput& request, rt::Vec3 ball, rt::Vec3 receiver) {}
float BallDestInput::ExtraHeight(const EngineMessages::PzInput& request, rt::Vec3 ball,
                                 std::optional<rt::Vec3> receiver) const {
    return {};
}
void BallDestInput::TweenCameraToGoal() {}
void BallDestInput::TweenCameraAfterShot() {}
void BallDestInput::SetupHeroTime(rt::Vec3 ball, bool buff) {}
void BallDestInput::ApplyShotBuff() {}
bool BallDestInput::ApplyAngleExpansion(rt::Vec3 ball) {
    return {};
}
void BallDestInput::ApplyCapabilityUp(bool buff) {}
bool BallDestInput::IsHeroTime() const {
    return {};
}
rt::Vec3 BallDestInput::GetSlideRangePos() const {
    return {};
}
void BallDestInput::PlaceSector(rt::Vec3 ball, bool showsLines) {}
void BallDestInput::ShowCurveRange(rt::Vec3 ball, float startAngle, float endAngle, float radius) {}
void BallDestInput::HideSlideRange() {}
void BallDestInput::ShowGuides(bool shown) {}
void BallDestInput::HideSector() {}
void BallDestInput::SetRangeColors(rt::Color lines, rt::Color arc) {}
void BallDestInput::SetRangeScale(float scale) {}
void BallDestInput::StartBlink() {}
void BallDestInput::ShowMarks() {}
void BallDestInput::ShowOffside(int slot, bool shown) {}
void BallDestInput::ScheduleArrow() {}
void BallDestInput::ShowArrowOfBall() {}
void BallDestInput::ShowArrow(rt::Vec3 start, rt::Vec3 end) {}
void BallDestInput::ShowItemArrow() {}
void BallDestInput::HideItemArrow() {}
void BallDestInput::HideTutorial() {}
void BallDestInput::ResetItemState() {}
void BallDestInput::Feint(bool active) {}
void BallDestInput::TargetMate(bool active) {}
void BallDestInput::PickMate(PlayerInfo& mate) {}
void BallDestInput::Shoot(bool active) {}
void BallDestInput::AutoShoot() {}
void BallDestInput::Sight(bool active) {}
void BallDestInput::SpendItem(EngineMessages::PzInput& kick) {}
void BallDestInput::EndItems() {}
bool BallDestInput::AngleTest(rt::Vec3 aim, rt::Vec3 ground, rt::Vec3& offset) const {
    return {};
}
bool BallDestInput::AngleTest(rt::Vec3 aim) const {
    return {};
}
float BallDestInput::GetArcNormalizedAngle(std::span<const rt::Vec2> points, bool shot, bool& chip) {
    return {};
}
rt::Vec2 BallDestInput::GetShootCurve(std::span<const rt::Vec2> points) {
    return {};
}
bool BallDestInput::IsBackPass(rt::Vec3 ball, rt::Vec3 aim) const {
    return {};
}
void BallDestInput::HitTest(bool shotCast, rt::Vec3 aim, rt::Vec3 ground) {}
void BallDestInput::ResetSave() {}
rt::Vec3 BallDestInput::SnapSaveDirection(rt::Vec3 dir) {
    return {};
}
void BallDestInput::SaveTest(rt::Vec3 dir) {}
void BallDestInput::NoteInputPlace(rt::Vec3 place) {}
void BallDestInput::MutateFormationConfig() {}
bool BallDestInput::IsAwayFromEdges(rt::Vec2 pixel, rt::Vec2 screen) {
    return {};
}
void BallDestInput::DetectQuickDecisionDoubleTap() {}
void BallDestInput::UpdateInput() {}
bool BallDestInput::IsSwipeBroken(std::span<const rt::Touch> touches) const {
    return {};
}
void BallDestInput::CancelSwipe() {}
void BallDestInput::EndSwipe() {}
bool BallDestInput::MayDrawLine() const {
    return {};
}
void BallDestInput::TouchWhileWaiting(const rt::Touch& touch) {}
void BallDestInput::TouchForMate(const rt::Touch& touch) {}
void BallDestInput::TouchToSlide(const rt::Touch& touch) {}
void BallDestInput::EndSlide() {}
bool BallDestInput::IsGroundShot(rt::Vec3 point) const {
    return {};
}
void BallDestInput::TouchToKick(const rt::Touch& touch) {}
void BallDestInput::TouchToSave(const rt::Touch& touch) {}
void PitchcraftCamera::Describe(rt::Fields<PitchcraftCamera>& saved) {}
PitchcraftCamera* PitchcraftCamera::Instance() {
    return {};
}
Common::Event<float>& PitchcraftCamera::OnZoomInOut() {
    static Common::Event<float> none;
    return none;
}
void PitchcraftCamera::Created() {}
void PitchcraftCamera::Enabled() {}
void PitchcraftCamera::Disabled() {}
void PitchcraftCamera::RefreshCameraParam() {}
void PitchcraftCamera::StartLevel() {}
void PitchcraftCamera::ResetLookat() {}
void PitchcraftCamera::ResetDefaultValue() {}
void PitchcraftCamera::EnableSelf(bool needCut) {}
void PitchcraftCamera::DisableSelf() {}
void PitchcraftCamera::HijackCamera(bool hijack, bool retrack) {}
void PitchcraftCamera::PlaceAt(rt::Vec3 position, rt::Quat rotation) {}
void PitchcraftCamera::OnUpdate() {}
void PitchcraftCamera::ReadPinch() {}
void PitchcraftCamera::UpdateFromFrame(float dt) {}
rt::Vec3 PitchcraftCamera::FollowedPoint() const {
    return {};
}
rt::Vec3 PitchcraftCamera::WantedPosition() const {
    return {};
}
void PitchcraftCamera::UpdateCamera(float dt) {}
void PitchcraftCamera::TurnTowardsTarget(float dt) {}
float PitchcraftCamera::GetNormalizedHeight() const {
    return {};
}
void PitchcraftCamera::SetLength(float length) {}
void PitchcraftCamera::SetNormalizeCameraHeight(float norVal) {}
void PitchcraftCamera::AdjustCameraHeight(float norOffset) {}
float PitchcraftCamera::GetCameraY(float cameraLookAtLen) const {
    return {};
}
void PitchcraftCamera::StartRamp(float time, float target) {}
void PitchcraftCamera::StartGoUp(float time, float targetNorHeight) {}
void PitchcraftCamera::StartGoDown(float time, float targetNorHeight) {}
void PitchcraftCamera::StartGoHeight(float time, float targetNorHeight) {}
void PitchcraftCamera::StartGoDefaultHeight() {}
void PitchcraftCamera::MoveRamp(float dt) {}
float PitchcraftCamera::LerpSpeed() const {
    return {};
}
void PitchcraftCamera::SetTargetPlaneOffset(rt::Vec3 offset) {}
void PitchcraftCamera::LerpToTargetDirByTime(float time) {}
void PitchcraftCamera::OnSlideCamera(const float& deltaX) {}
void PitchcraftCamera::OnInputBallKick(const bool&, const float& slideSqr, const float&) {}
PitchcraftCamera& BallDestInput::PlayCamera() {
    return *PitchcraftCamera::Instance();
}
}   // namespace PZ
