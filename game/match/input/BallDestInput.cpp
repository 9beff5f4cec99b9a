// Life, the start of a level, and the beginning and end of a decision.

#include "game/match/input/BallDestInput.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/PlayerInfo.h"
#include "game/engine/VurireMatchAI.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/level/Court.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/SkillManager.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/GroundLine.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/input/marks/SectorRadiusMaskController.h"
#include "game/match/input/marks/SlideArea.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/reports/DebugCineData.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

// LastInput begins as an empty message, because HasShot and TakeBackLastInput read it without
// asking whether there is one.
BallDestInput::BallDestInput() : LastInput(std::make_shared<EngineMessages::PzInput>()) {}
BallDestInput::~BallDestInput() = default;

void BallDestInput::Describe(rt::Fields<BallDestInput>& saved) {
    saved("_slideRange", &BallDestInput::_slideRange);
    saved("_slideRange1", &BallDestInput::_slideRange1);
    saved("_slideCurveRange", &BallDestInput::_slideCurveRange);
    saved("_sector", &BallDestInput::_sector);
    saved("_slideArea", &BallDestInput::_slideArea);
    saved("_touchTrack", &BallDestInput::_touchTrack);
    saved("_tutorialArrow", &BallDestInput::_tutorialArrow);
    saved("_tutorialHint", &BallDestInput::_tutorialHint);
}

bool& BallDestInput::EnableCapabilityUp0() {
    static rt::Static<bool> isOn;
    return *isOn;
}

bool& BallDestInput::EnableCapabilityUp1() {
    static rt::Static<bool> isOn;
    return *isOn;
}

void BallDestInput::Created() {
    dotStyle = ABTest::SlideAngleStyle() == 1;
    // From here on the dotted edges stand in for the plain ones, so code that uses _slideRange
    // needs no case for the style.
    if (dotStyle) _slideRange = _slideRange1;
}

void BallDestInput::Enabled() {
    BaseMatchCompo::Enabled();
    HideSector();
    zooms = {PitchcraftCamera::OnZoomInOut(), this, &BallDestInput::OnZoomInOut};
    failures = {_match->OnLevelFailedEvent, this, &BallDestInput::FailedSublevel};
}

void BallDestInput::Disabled() {
    zooms.Stop();
    failures.Stop();
}

// --- A level

void BallDestInput::Init(const PZLevel::LevelTarget* hint, int levelId) {
    // Both routines belong to the level before. They stop first, so that neither goes on with the
    // fresh state that BeginLevel puts in place.
    waiting.Stop();
    arrowDelay.Stop();
    BeginLevel();
    if (auto* look = _match->BallLook()) look->ShowOverMen(false);
    _sublevel = levelId;
    DrawDeflections();

    GameDataEffective::Now().SavePenalty = PlayCamera().UseCineCameraPos = MatchLevels::SavePenaltyLevel();
    _touchTrack->SetActive(false);
    HideTutorial();
    // Needs _sublevel from above, since it looks that level up among the failed ones.
    TakeHint(hint);
    SkillManager::Instance().EndAllEffects();
    HideSector();
    // The field is emptied before its object is destroyed, so it never keeps hold of a dead
    // effect.
    for (rt::Ref<rt::Object>* effect : {&AngleExpansion, &AngleExpansionBuff})
        if (const auto old = std::exchange(*effect, nullptr)) old->Destroy();
}

void BallDestInput::DrawDeflections() {
    const auto [plain, withVideo] = GameData::GetAutoDifficultyDeflectDirection(
        {MatchLevels::LevelIndex(), static_cast<int>(MatchLevels::Entries().size())});
    // Each flag has its own draw: with plain at 30, a draw of 12 turns the first on and one of 45
    // leaves it off, whatever the second does.
    const int first = rt::Random::Shared().Int(0, 100), second = rt::Random::Shared().Int(0, 100);
    deflectDirectionConfig = {first < plain, second < withVideo};
    rt::Log::Info("DeflectDirectionConfig: {0}:{1}, {2}:{3}", plain, first, withVideo, second);
}

// A real PvP level that he has failed before gets the engine's suggestion, at once and in place of
// its own hint. Otherwise the level's hint is used if there is one and its type is allowed.
void BallDestInput::TakeHint(const PZLevel::LevelTarget* hint) {
    const bool hasFailed = std::ranges::count(_failedLevels, _sublevel) > 0;
    hintsWhatEngineSuggests = hasFailed && CurrentMode().RealPvP;   // it comes again until he gets on
    const bool isWanted = hint && (hint->Type() <= 1 || ABTest::SlideZoomTutorial());
    hintType = hintsWhatEngineSuggests ? TutorialHint::Normal : isWanted ? hint->Type() : TutorialHint::None;
    if (hintType == TutorialHint::SlideCamera && EasySave::GetInt(TurnedView, 0) == 1)
        hintType = TutorialHint::None;   // once is enough
    ForgetItem();
    if (hintsWhatEngineSuggests) _tutorialHint->HintDelay = 0;
    // Past this line the hint is not null: without one the type would be None, and the engine's
    // suggestion has returned as well.
    if (!HasHint() || hintsWhatEngineSuggests) return;
    if (const auto* target = hint->Target()) _tutorialHint->Target = {target->X(), target->Y(), target->Z()};
    // After a failure he waits a second at most: a delay of 3 becomes 1, one of 0.5 stays.
    _tutorialHint->HintDelay = hasFailed ? std::min(hint->Delay(), 1.f) : hint->Delay();
    _tutorialHint->Curve = hint->Curve();
    _tutorialHint->Peak = hint->Peak();
    _tutorialHint->Pow = hint->Pow();
    _tutorialHint->Strength = hint->Strength();
}

void BallDestInput::OnUpdate() {
    if (!IsEnabled()) return;
    DetectQuickDecisionDoubleTap();
    UpdateInput();
    ShowKickedBall();
    // updateTime stands still until there is a remote match, so the trail is cleared once in a
    // level, in the first frame that has one.
    if (_match->remoteMatch && updateTime++ == 0) KickEffects::ClearBallTrail(*_match);
}

void BallDestInput::FailedSublevel(const int& levelId) {
    // Each level is listed once, however often it fails. Init does not clear the list, so it still
    // holds when the level begins again.
    if (!std::ranges::count(_failedLevels, levelId)) _failedLevels.push_back(levelId);
}

void BallDestInput::OnZoomInOut(const float& offset) {
    if (offset == 0) return;
    if (_tutorialArrow->IsActive() && _tutorialHint->Type == TutorialHint::Zoom) HideTutorial();
    // Only the first pinch is noted; later ones find the mark set until ReportMarks clears it.
    if (zoomMark == 0) zoomMark = offset < 0 ? 1 : 2;
}

// --- A decision

void BallDestInput::WaitInput(const EngineMessages::PzInput& request, EngineFrame frame) {
    preInput = false;
    // Stands before the comparison, because a request that was asked ahead comes again unchanged
    // when play reaches it, and then this is all that has to happen.
    if (_inputStep == INPUT_STATE::WAITING_INPUT_WITH_NO_SLIDE) _inputStep = INPUT_STATE::WAITING_INPUT;
    // The flag is used up by this one request, whether or not it equals the last. Without it, an
    // equal request after a rewind would return here and no decision would open.
    if (!std::exchange(isTakenBack, false) && CurrentInput &&
        CurrentInput->sequenceid() == request.sequenceid() && CurrentInput->angle() == request.angle() &&
        CurrentInput->framecount() == request.framecount())
        return;
    preInput = static_cast<bool>(frame);
    CurrentInput = std::make_shared<EngineMessages::PzInput>(request);
    // The first time a decision is asked, the answer before it is stored; asked again, the stored
    // one comes back. If decision 5 was opened after answer A and he then kicked B, a rewind to 5
    // makes A the last answer again. CurrentInput must already be the new request, as the key is
    // read from it.
    LastInput = answerBefore.try_emplace(InputSequenceId(), LastInput).first->second;
    ForgetItem();
    refusals = 0;
    InputAngle = CurrentInput->angle();
    _match->EnablePlayerCollision(CurrentInput->playerid());
    StartWaiting(std::move(frame));
}

std::string BallDestInput::KickersLastMove() const {
    // Clips are kept by decision, so at decision 6 this looks under 5. No entry gives an empty
    // name.
    const auto moves = _match->CurrentAnimsBySequenceId.find(InputSequenceId() - 1);
    if (!CurrentInput || moves == _match->CurrentAnimsBySequenceId.end()) return {};
    const int kicker = CurrentInput->playerid();
    // The slot is checked before it is used as an index. Without "_mirror", a clip and its
    // mirrored twin give the same name.
    return kicker >= 0 && kicker < Match::teamPlayerCount
               ? rt::Replace(moves->second[0][kicker], "_mirror", "")
               : "";
}

void BallDestInput::TakeBackLastInput() {
    CurrentInput = std::make_shared<EngineMessages::PzInput>(*LastInput);
    heroTimeFrameCount = 0;
}

void BallDestInput::TakeBackDecision() {
    isTakenBack = true;
    framedDecision = -1;
    // The camera's notes go too, so that the next request is framed afresh.
    ballPosFrame.reset();     // the next one may have been on its way
    heroTimeFrameCount = 0;   // it may lie after the frame gone back to
}

void BallDestInput::StartWaiting(EngineFrame frame) {
    waiting.Stop();
    // The routine holds its own share of the request, which therefore lives on even if
    // CurrentInput is replaced meanwhile.
    waiting = StartCoroutine(DelayWaitInput(CurrentInput, std::move(frame)));
}

/// A pass that is aimed beyond the goal line is one, too.
bool BallDestInput::HasShot() const {
    // A feinted shot is none, so the function decides here and does not go on to the passes.
    if (LastInput->func() == EngineMessages::SHOT) return !LastInput->feint();
    const bool isPass =
        LastInput->func() == EngineMessages::LONGPASS || LastInput->func() == EngineMessages::SHORTPASS;
    // The first number of the aim is its x. The size is checked first, since an answer may carry
    // no aim.
    return isPass && LastInput->vec_size() > 0 && LastInput->vec(0) > Court::pitchHalfW;
}

void BallDestInput::FinishInput(float slideSqr) {
    if (const rt::Camera* camera = _match->PlayCamera())
        DebugCineData::SetCameraPos(camera->Place().Position());
    FlushReplay();   // before the event, which ends a slow motion
    NoteView();
    // Closed before the event below, so its listeners already find no decision open.
    Waitinput = isHeroTime = false;
    framedDecision = -1;
    _inputStep = INPUT_STATE::INPUT_NONE;
    _match->EnablePlayerCollision(-1);
    if (ABTest::SlideRangeOnTouch() > 0) _match->HideBallMark();
    HideSector();
    // A decision that was taken back has the same number again: what became of its first kick counts no more.
    for (int* mark : {&SavedInputSequenceId, &WoodworkInputSequenceId})
        if (*mark >= InputSequenceId()) *mark = -1;
    // Must come before EndItem, as it still reads the chosen item. An item that waits for a mate
    // to be picked does not count as used.
    OnInputBallKick.Invoke(chosen.item && !IsPickingMate(), slideSqr,
                           static_cast<float>(rt::Clock::GameTime() - heroStartTime));
    HideTutorial();
    EndItem();
    _match->PlayClimate(0, 0);
    for (int slot = 0; slot < Match::teamPlayerCount; ++slot) ShowOffside(slot, false);
    if (const auto& hero = _match->heroBoneHolder; hero && hero->heroMark) hero->heroMark->SetActive(false);
    ReportMarks();

    // Sets the engine's "goal_shootable" to true again at the end of a decision whose charge opens
    // the goal.
    if (BoostOf(BuffType).opensGoal) Common::VurireMatchAI::ChangeConfigs({{"goal_shootable", "true"}});
    if (AngleExpansionBuff) AngleExpansionBuff->SetActive(false);
    if (BuffType != BallCharge::NoCharge) {
        SoundEffect::Instance().Play(SoundID::sfx_buff_power_whoosh);
        SoundEffect::Instance().Stop(SoundID::sfx_buff_power_loop);
    }
}

/// In slow motion the player may answer before the decision's frame is recorded.
void BallDestInput::FlushReplay() {
    // If the decision lies at frame 120 and 112 are recorded, 8 are missing. Without a remote
    // match the count is 0, which also keeps the next line from reading its pace.
    const int missing = _match->remoteMatch ? heroTimeFrameCount - _match->remoteMatch->RecordFrameCount : 0;
    if (missing <= 0 || _match->remoteMatch->pace == 1)
        ReplayManager::Instance().Flush();
    else
        ReplayManager::Instance().SetRemainCount(missing);
}

void BallDestInput::ReportMarks() {
    if (!ABTest::RemoteMark()) return;
    const int level = MatchLevels::CurrentLevelId();
    EventLog::LogEvent("mark_sub_move", {{"sub_level_id", level},
                                         {"sub_player_id", CurrentInput ? CurrentInput->playerid() : -1},
                                         {"teammate", teammateMark},
                                         {"offside", offsideMark},
                                         {"swipe", swipeMark},
                                         {"zoom", zoomMark > 0 ? 1 : 0}});
    EventLog::LogEvent("player_swipe_sub_move",
                       {{"sub_level_id", level}, {"teammate", teammateMark}, {"offside", offsideMark}});
    // Cleared only after both events, which read the same marks.
    teammateMark = offsideMark = swipeMark = false;
    zoomMark = 0;
}

void BallDestInput::ReplayLastStep() {
    // Closes the decision without a kick. Listeners of OnInputBallKick are still called, with a
    // squared length of 0.
    FinishInput(0);
    PlayCamera().Arrive();
}

int BallDestInput::InputSequenceId() const {
    return CurrentInput ? static_cast<int>(CurrentInput->sequenceid()) : -1;
}

Common::PlayerBoneHolder* BallDestInput::Kicker() const {
    return CurrentInput ? _match->GetPlayerById(CurrentInput->playerid()) : nullptr;
}

bool BallDestInput::IsHeroKicking() const {
    return CurrentInput && _match->heroInfo && CurrentInput->playerid() == _match->heroInfo->PlayerId;
}

rt::Vec2 BallDestInput::ToScreen(rt::Vec3 world) const {
    // The depth is dropped, so a caller cannot tell from the result whether the place lies in
    // front of the camera.
    const rt::Vec3 pixels = PlayCamera().ControlCamera->WorldToPixels(world);
    return {pixels.x, pixels.y};
}

PitchcraftCamera& BallDestInput::PlayCamera() {
    PitchcraftCamera* camera = PitchcraftCamera::Instance();
    // A play camera has to exist before Init or any other caller comes here; the reference leaves
    // them no way to ask.
    RT_ASSERT(camera);
    return *camera;
}

}   // namespace PZ
